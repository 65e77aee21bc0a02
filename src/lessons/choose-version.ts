/*
 * Settles a save whose lesson was changed elsewhere as well. A merge without conflicts is returned
 * at once; otherwise a dialog asks which side wins, and the losing version is put into a draft
 * before the winning one is returned. The module holds a single pending answer, which the buttons
 * and the closing of all dialogs both resolve. An undefined result means that nothing is to be
 * saved yet.
 */
import { html } from 'lit-html';
import { type LessonConflict, reconcileLesson, type Side } from '../domain/lessons/reconcile';
import { hideDialog, onModalsClosed, showDialog } from '../ui/dialogs/dialog';
import { drawDialog } from '../ui/dialogs/draw-dialog';
import { keepVersion } from './editor/kept-drafts';
import { changeTime, type Merge } from './unsent-lessons';

/**
 * Set only while a question is open; at other times closing the dialogs does nothing here.
 */
let decide: ((side?: Side) => void) | undefined;

/** Closing all dialogs, as Escape does, counts as "Not now". */
onModalsClosed(() => decide?.());

const versions = ({ part, here, there }: LessonConflict) => html`
  <dt>${part}</dt>
  <dd>Yours: <strong>${here || 'empty'}</strong><br />The other: <strong>${there || 'empty'}</strong></dd>
`;

/** Undefined: the teacher wants to look at it again first. */
async function ask(title: string, when: string, conflicts: LessonConflict[]): Promise<Side | undefined> {
  // Looks up `decide` at the click, so the buttons can be built before the promise exists.
  const choose = (side?: Side) => () => decide?.(side);
  const content = html`
    <div class="modal-header">
      <h2 id="lesson-versions-title">Changed elsewhere too</h2>
    </div>
    <div class="modal-body stack">
      <p><strong>${title}</strong> was also changed on another device or in another tab${when}. Which of these should students get?</p>
      <dl class="facts">${conflicts.map(versions)}</dl>
      <p class="soft">All other changes are kept from both. The version that you don’t choose stays as a draft.</p>
    </div>
    <div class="modal-footer">
      <button class="btn btn-quiet" type="button" data-close @click=${choose()}>Not now</button>
      <button class="btn" type="button" @click=${choose('there')}>Keep the other</button>
      <button class="btn btn-primary" type="button" @click=${choose('here')}>Keep mine</button>
    </div>
  `;
  const dialog = drawDialog('lesson-versions', content, 'static');
  showDialog(dialog);
  const side = await new Promise<Side | undefined>(resolve => {
    decide = resolve;
  });
  // Cleared before the dialog is hidden, so that this closing can't count as an answer.
  decide = undefined;
  // The save button gets the focus back only if nothing else has it.
  (document.activeElement as HTMLElement | null)?.blur();
  hideDialog(dialog);
  return side;
}

const NO_ROOM = `This device can store no more, so the other version can't be kept as a draft.

Go on without it?`;

/** Puts a change over what stands there, and lets the teacher decide what both have changed. */
export const mergeWithTeacher: Merge = async (loaded, here, there) => {
  const mine = reconcileLesson(loaded, here, there);
  if (!mine.conflicts.length) return mine;
  const side = await ask(there.title, changeTime(there), mine.conflicts);
  if (!side) return undefined;
  // Both merges differ only in who wins the conflicts. After "Keep the other", `theirs` is saved
  // and `mine` becomes the draft.
  const theirs = reconcileLesson(loaded, here, there, 'there');
  const [chosen, other] = side === 'here' ? [mine, theirs] : [theirs, mine];
  // The confirmation appears only if the draft could not be stored. Refusing it ends like "Not
  // now".
  return keepVersion(other.lesson, chosen.lesson) || confirm(NO_ROOM) ? chosen : undefined;
};
