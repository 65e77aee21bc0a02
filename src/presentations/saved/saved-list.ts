/*
 * Shows the saved presentations as cards and opens, downloads or deletes the one whose button is
 * pressed. The list is read from storage, and each card's buttons call the exported functions with
 * the card's id. Edit and Download share one loading step, which makes the chosen deck the open
 * one before anything else happens. Deleting first detaches the record from a deck in use, then
 * removes it from storage and draws the list again.
 */
import slides from 'icon:file-powerpoint';
import folder from 'icon:folder-open';
import pen from 'icon:pen';
import trash from 'icon:trash';
import { render as draw, html, nothing } from 'lit-html';
import { repeat } from 'lit-html/directives/repeat.js';
import { DEFAULTS, toText } from '../../domain/presentations/deck';
import { findTemplate } from '../../domain/presentations/templates';
import { findById } from '../../ui/elements';
import { keepFocus } from '../../ui/keep-focus';
import { showToolsView } from '../../ui/tools-view';
import { generatePPTX } from '../export-pptx';
import { render, showFailure, state } from '../state';
import { getLatestRecord, getSavedPresentations, idbDelete } from './deck-store';
import {
  autoSavePresentation,
  cancelAutoSave,
  deckOf,
  flushAutoSave,
  mayReplaceDeck,
  replaceDeck,
} from './save-deck';
import { changedAt, type SavedCard } from './saved-record';

/**
 * The open deck comes first, so it wins when several of the three hold the same record. A deck
 * without a record never matches.
 */
const deckInUse = (id: string) =>
  [state.deck, state.researchedDeck, state.exportedDeck].find(deck => deck?.record?.id === id);

/**
 * True means that the deck is now the open one; callers go on only then.
 */
async function loadSavedPresentation(id: string): Promise<boolean> {
  flushAutoSave();
  // A record without a deck and a failed read both leave `stored` falsy, so both end in the branch
  // that redraws the list.
  const stored = await getLatestRecord(id)
    .then(record => record?.presentationData && deckOf(record))
    .catch(error => {
      console.error('❌ Failed to read the saved presentation:', error);
      showFailure('This presentation could not be opened. Reload this page and try again.');
    });
  if (!stored) {
    // Another tab may have deleted it.
    void renderSavedPresentations();
    return false;
  }
  // Pictures or research may still be on their way to the deck in use. Only another tab's newer save beats it.
  const inUse = deckInUse(id);
  // The deck in use is looked up after the read, so changes made meanwhile count. A tie keeps it:
  // with both at 2000 the deck in use stays, with 2500 in storage the stored one wins.
  const deck = inUse && changedAt(inUse.record!) >= changedAt(stored.record!) ? inUse : stored;
  // Going on with the deck that is already open replaces nothing, so `mayReplaceDeck` is not
  // asked.
  if (deck !== state.deck && !mayReplaceDeck()) return false;
  replaceDeck(deck);
  return true;
}

export async function editSavedPresentation(id: string): Promise<void> {
  if (!(await loadSavedPresentation(id))) return;
  state.activeTab = 'generate';
  showToolsView('ppt-generator-app');
  render();
  findById('ppt-topic-title')?.focus();
}

export async function downloadSavedPresentation(id: string): Promise<void> {
  // `generatePPTX` gets no deck passed, so the saved one has to be opened first; a download
  // therefore also changes which deck is open.
  if (await loadSavedPresentation(id)) await generatePPTX();
}

export async function deleteSavedPresentation(id: string): Promise<void> {
  const inUse = deckInUse(id);
  const record = inUse?.record ?? null;
  if (inUse === state.deck) cancelAutoSave();
  // Done before the first `await`, so that work finishing during the deletion already finds no
  // record and a higher count. The first deletion takes the count from undefined to 1.
  if (inUse) Object.assign(inUse, { record: null, deletions: (inUse.deletions ?? 0) + 1 });
  try {
    await idbDelete(id);
    await renderSavedPresentations();
  } catch (error) {
    console.error('❌ Failed to delete the saved presentation:', error);
    // `??=` leaves a record that the deck has been given in the meantime. The raised count stays
    // even though the deletion failed.
    if (inUse) inUse.record ??= record;
    // Compared again, since another deck may have been opened during the wait; the save cancelled
    // above is then not restarted.
    if (inUse === state.deck) autoSavePresentation();
    showFailure('This presentation could not be deleted. Reload this page and try again.');
  }
}

function askToDelete({ id, name }: SavedCard): void {
  const question = `Delete "${toText(name) || DEFAULTS.topic}" and its pictures? They can't be brought back.`;
  if (confirm(question)) void deleteSavedPresentation(id);
}

/**
 * A card without any time has `changedAt` 0 and shows a blank instead of a date in 1970.
 */
const cardView = (card: SavedCard) => html`<li class="card row apart ppt-saved-card">
  <div class="stack ppt-tight">
    <div class="row">
      <h4>${toText(card.name) || DEFAULTS.topic}</h4>
      <span class="badge info">${toText(card.session) || DEFAULTS.session}</span>
    </div>
    <p class="soft small">
      ${toText(card.subject) || DEFAULTS.subject} • ${findTemplate(card.templateId)?.name ?? 'Default'}<br />
      ${changedAt(card) ? new Date(changedAt(card)).toLocaleString() : ''}
    </p>
  </div>
  <div class="row ppt-tight">
    <button class="btn btn-primary" type="button" @click=${() => downloadSavedPresentation(card.id)}>${slides} Download</button>
    <button class="btn" type="button" @click=${() => editSavedPresentation(card.id)}>${pen} Edit</button>
    <button class="btn btn-danger" type="button" @click=${() => askToDelete(card)}>${trash} Delete</button>
  </div>
</li>`;

/**
 * Keyed by id, so deleting one card leaves the elements of the others, and a focus on them, in
 * place.
 */
const listView = (cards: SavedCard[]) =>
  cards.length
    ? html`<ul class="stack">${repeat(cards, ({ id }) => id, cardView)}</ul>`
    : html`<div class="card empty-state">
        ${folder}
        <p>No saved presentations yet. Switch to <strong>Generate</strong> to create one.</p>
      </div>`;

const loadingView = html`<p class="row soft" role="status"><span class="spinner" aria-hidden="true"></span> Loading your saved presentations...</p>`;

/** Reads every record, so it runs when the list changes or comes into view, and not with each `render`. */
export async function renderSavedPresentations(): Promise<void> {
  const list = findById('ppt-saved-list');
  if (!list || state.activeTab !== 'saved') return;
  // The read waits for running writes, and pictures make it slow.
  if (!list.querySelector('li')) draw(loadingView, list);
  try {
    const cards = await getSavedPresentations();
    // Has to be read before drawing, which may remove the focused card; -1 when the focus is in no
    // card.
    const place = [...list.querySelectorAll('li')].findIndex(card => card.contains(document.activeElement));
    // If the last of three cards goes, `place` is 2 and the limit 1, so the card now last gets the
    // focus. With no cards left the index is -1, which finds nothing, and the active tab gets it.
    keepFocus(
      () => draw(listView(cards), list),
      () => {
        // Not on the next Delete: a held key would answer its question, too, and empty the list.
        const next = list.querySelectorAll('li')[Math.min(place, cards.length - 1)]?.querySelector('button');
        (next ?? document.querySelector<HTMLElement>('.ppt-tab-active'))?.focus();
      },
    );
  } catch (error) {
    console.error('❌ Failed to list the saved presentations:', error);
    // Clears only the loading note; cards drawn earlier stay.
    if (!list.querySelector('li')) draw(nothing, list);
    showFailure('Your saved presentations could not be read. Reload this page to see them.');
  }
}
