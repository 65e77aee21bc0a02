/*
 * Draws the saved exemplars from the browser's storage as cards, each with a button that loads its
 * exemplar and one that deletes it. Deleting only writes the shortened history: storeExemplars
 * calls the redraw listener registered with it, so no redraw is asked for here.
 */
import bin from 'icon:trash-can';
import { html, render } from 'lit-html';
import { howLongKept } from '../../core/device/stored-list';
import { recordOf, STORAGE_FULL, textOf } from '../../domain/documents/values';
import { byId } from '../../ui/elements';
import { keepFocus } from '../../ui/keep-focus';
import { dayOf, getSavedExemplars, type SavedExemplar, storeExemplars } from './saved-exemplars';
import { showStatusMessage } from './status';
import { loadSavedExemplar } from './sync-form';

function deleteSavedExemplar(id: string): void {
  if (!confirm('Are you sure you want to delete this saved exemplar?')) return;
  // The history is read after the question is answered, so an entry that another tab saved
  // meanwhile stays in it.
  if (!storeExemplars(getSavedExemplars().filter(saved => saved.id !== id)))
    showStatusMessage(STORAGE_FULL, 'warning');
}

function card({ id, subject, gradeLevel, topic, term, week, createdAt, data }: SavedExemplar) {
  // They can be corrected in the document.
  const { quarter, weeks } = recordOf(recordOf(data).meta);
  // The document's own quarter and weeks go before the form's, and empty parts are filtered out so
  // that no separator stands alone.
  return html`
  <li class="file-card saved-exemplar">
    <div>
      <p class="row"><strong class="one-line">${textOf(subject)}</strong><span class="badge info">${textOf(gradeLevel)}</span></p>
      <p class="one-line">${textOf(topic || 'Untitled Lesson')}</p>
      <p class="soft">${textOf([quarter || term || 'Quarter 1', weeks || week, dayOf(createdAt)].filter(Boolean), ' · ')}</p>
    </div>
    <button class="btn" type="button" @click=${() => loadSavedExemplar(id)}>Load</button>
    <button class="btn btn-quiet btn-icon" type="button" title="Delete" aria-label="Delete"
      @click=${() => deleteSavedExemplar(id)}>${bin}</button>
  </li>`;
}

export function renderSavedList(): void {
  const history = getSavedExemplars();
  byId('saved-exemplars-note').textContent = howLongKept() || 'Saved in browser';
  const cards = history.length ? history.map(card) : html`<li class="soft">No saved exemplars yet.</li>`;
  // A deleted card takes its focused button with it, so the focus then moves to the list's title.
  keepFocus(
    () => render(cards, byId('saved-exemplars-list')),
    lost => lost.closest('.saved-exemplar') && byId('saved-exemplars-title').focus(),
  );
}
