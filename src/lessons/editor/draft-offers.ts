import { html, nothing, render } from 'lit-html';
import { keyed } from 'lit-html/directives/keyed.js';
import { page } from '../../core/page';
import { storage } from '../../core/store';
import { parseStamp } from '../../domain/basics/dates';
import { field } from '../../ui/elements';
import { draftId, draftTime } from './draft';
import { editor } from './editor-state';
import { dropDraft, type KeptDraft, keptDrafts } from './kept-drafts';

const titleOf = ({ title }: KeptDraft) => title.trim() || 'a lesson without a title';

function discard(draft: KeptDraft): void {
  if (!confirm(`Discard the draft of ${titleOf(draft)}? It can't be brought back.`)) return;
  dropDraft(draft.id);
  offerDrafts();
  // The next draft's button may have moved under the pointer or the focus.
  field('lesson-title-input').focus({ preventScroll: true });
}

/** The page was closed while it saved the lesson, and could not clear the draft. */
const wasSaved = ({ edited, code, title, timestamp = '' }: KeptDraft) =>
  !edited &&
  storage.lessons.some(
    lesson =>
      lesson.code === code.trim() &&
      lesson.title === title.trim() &&
      parseStamp(lesson.createdAt) >= Date.parse(timestamp),
  );

/** Keyed: where the next draft takes the place of this one, the second press of a double click meets another control. */
const offer = (draft: KeptDraft) =>
  keyed(
    draft.id,
    html`<div class="notice info row apart">
      <span>${draft.edited ? 'Unsaved changes to' : 'You began'} <strong>${titleOf(draft)}</strong> (${draftTime(draft)})</span>
      <span class="row">
        <button class="btn" type="button" @click=${() => page.continueLessonDraft(draft)}>Continue it</button>
        <button class="btn btn-quiet" type="button" @click=${() => discard(draft)}>Discard</button>
      </span>
    </div>`,
  );

/** Lists what the teacher began and did not save: everything beside a new lesson, beside a stored one its own. */
export function offerDrafts(): void {
  const { editingLessonId, currentEditingLesson } = editor;
  const fits = (draft: KeptDraft) =>
    draft.id !== draftId &&
    !wasSaved(draft) &&
    (editingLessonId === null || draft.edited?.code === currentEditingLesson!.code);
  const [newest, ...older] = keptDrafts().filter(fits).map(offer);
  const more = html`<details><summary>Older drafts: ${older.length}</summary><div class="stack">${older}</div></details>`;
  const offers = newest && [newest, older.length ? more : nothing];
  render(offers ?? nothing, document.getElementById('lesson-drafts')!);
}
