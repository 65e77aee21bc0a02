/*
 * Asks the AI to unpack the competency or topic in the form, shows the reply as a preview and
 * fills in the two standards where they are blank. It also remembers which field texts came from
 * the page and for which lesson. When the form turns to another lesson, those texts are taken out
 * again, unless someone has changed them.
 */
import cross from 'icon:xmark';
import { html, nothing, render } from 'lit-html';
import { withAdvice } from '../../../domain/ai-advice';
import { nonBlankLines } from '../../../domain/basics/text';
import { isSameButForTypos } from '../../../domain/documents/typos';
import { type Fields, fromReply, recordOf, textOf } from '../../../domain/documents/values';
import { placeFields } from '../../../domain/reply-fields';
import { byId, field } from '../../../ui/elements';
import { restoreLostFocus } from '../../../ui/keep-focus';
import { askForExemplar } from '../request';
import { engineFields } from './engine';
import { askFor, getSubjectValue } from './form';

const UNPACK_FAILED = 'Failed to unpack competency.';

const standard = (label: string, value: unknown) =>
  value ? html`<p><strong>${label}</strong> ${textOf(value)}</p>` : nothing;

/**
 * A list in the reply and a text with several lines both end up as one bullet for each line, and
 * nothing is drawn when no line has text.
 */
const bullets = (label: string, value: unknown) => {
  const lines = nonBlankLines(textOf(value));
  return lines.length
    ? html`<div><strong>${label}</strong><ul>${lines.map(line => html`<li>${line}</li>`)}</ul></div>`
    : nothing;
};

function closePreview(): void {
  byId('unpacked-preview').hidden = true;
  byId('unpack-btn').focus();
}

/**
 * Patterns for the names that a reply may use. Both `contentStandards` and `content_standard` fit
 * the first, and any name that ends in objectives fits the third.
 */
const PLACES = {
  contentStandards: /content_?standard/i,
  performanceStandards: /performance_?standard/i,
  suggestedObjectives: /objectives$/i,
  unpackedTargets: /^unpackedTargets$/,
};

const preview = (unpacked: Fields) => html`
  <div class="row apart nowrap">
    <h4>DepEd Unpacked Targets Preview</h4>
    <button class="btn btn-quiet btn-icon" type="button" aria-label="Close the preview" @click=${closePreview}>${cross}</button>
  </div>
  ${standard('Anchored Content Standard:', unpacked.contentStandards)}
  ${standard('Anchored Performance Standard:', unpacked.performanceStandards)}
  ${bullets('Unpacked Cognitive & Skill Dimensions:', [unpacked.unpackedTargets, unpacked.unplaced].flat())}
  ${bullets('Suggested SMART Objectives:', unpacked.suggestedObjectives)}`;

const lessonInForm = () => ({
  gradeLevel: field('grade-level').value,
  subject: getSubjectValue(),
  competency: field('melc').value.trim(),
  topic: field('topic').value.trim(),
});
type Lesson = ReturnType<typeof lessonInForm>;

/** What the page has filled in and nobody typed, by field, and the lesson that it belongs to. */
const autofilled = new Map<string, string>();
let autofilledFor: Lesson | undefined;

/** For fields filled from an exemplar's own text. */
export function noteAutofilled(ids: string[]): void {
  // Stores what the field holds after filling, since a form control may change line breaks and
  // `clearAutofilled` compares with the field.
  for (const id of ids) autofilled.set(id, field(id).value);
  autofilledFor = lessonInForm();
}

/** Whether the form is still about this lesson. Fields that were empty then don't count. */
const isStillInForm = (lesson: Lesson) => {
  // If only the competency was filled in then, adding a topic keeps the lesson the same, but
  // another competency makes it a different one.
  const now = lessonInForm();
  return (Object.keys(now) as (keyof Lesson)[]).every(
    name => !lesson[name] || isSameButForTypos(lesson[name], now[name]),
  );
};

function fillIfBlank(id: string, value: unknown): void {
  // Text that is already there stays, whether typed or filled in earlier.
  if (!value || field(id).value.trim()) return;
  field(id).value = textOf(value);
  autofilled.set(id, field(id).value);
}

/** Empties what the page has filled in for another lesson, or the next request would carry it. */
export function clearAutofilled(): void {
  if (!autofilledFor || isStillInForm(autofilledFor)) return;
  // A text that the teacher has edited no longer equals the stored one and is kept.
  for (const [id, text] of autofilled) if (field(id).value === text) field(id).value = '';
  autofilled.clear();
  autofilledFor = undefined;
}

function showBusy(isBusy: boolean): void {
  byId('unpack-spinner').hidden = !isBusy;
  field('unpack-btn').disabled = isBusy;
}

export async function handleUnpackPreview(): Promise<void> {
  // Taken before the request, because the form can change while the reply is on its way.
  const lesson = lessonInForm();
  if (!lesson.competency && !lesson.topic) {
    askFor('melc', 'Please enter a Learning Competency or Topic first to unpack.');
    return;
  }
  showBusy(true);
  try {
    const reply = await askForExemplar('unpack-competency', { ...lesson, ...engineFields() }, UNPACK_FAILED);
    const unpacked = placeFields(recordOf(fromReply(reply.unpacked)), PLACES);
    // A reply without any text counts as a failure, so no empty preview opens.
    if (!textOf(unpacked).trim()) throw new Error(UNPACK_FAILED);
    fillIfBlank('content-standard', unpacked.contentStandards);
    fillIfBlank('performance-standard', unpacked.performanceStandards);
    // The order matters. The fields were filled for the lesson that was asked about, and the next
    // call empties them again if the form has moved on to another one meanwhile.
    autofilledFor = lesson;
    clearAutofilled();
    byId('unpacked-preview').hidden = false;
    render(preview(unpacked), byId('unpacked-preview'));
  } catch (error) {
    alert(`Could not unpack competency: ${withAdvice(error)}`);
  } finally {
    showBusy(false);
    // The button was disabled during the request and can take the focus only after
    // `showBusy(false)`. This also runs after a failure.
    restoreLostFocus(byId('unpack-btn'), { preventScroll: true });
  }
}
