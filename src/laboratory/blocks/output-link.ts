/*
 * Draws the box for a link to the student's work, keeps that link on the device and, in the create
 * step, sends it to the teacher. Both the form and `saveTyped`, which runs when the studio is left
 * or the page hidden, go through `_submitLink`. That writes to local storage first and sends
 * afterwards, so a failed sending doesn't cost the saved link. While a failed link waits,
 * `showWaiting` follows it through the 'unsent-changed' event. The input's `defaultValue` stands
 * for the link last saved, and a differing `value` for one typed since.
 */
import check from 'icon:check';
import googleDrive from 'icon:google-drive';
import paperPlane from 'icon:paper-plane';
import { html, nothing, render, type TemplateResult } from 'lit-html';
import { readKey, removeKey, writeKey } from '../../core/device/browser-storage';
import { placeOf } from '../../core/device/places';
import { labLinkKey } from '../../core/device/studio-keys';
import type { Block } from '../../domain/laboratory/content';
import { CREATE_STEP } from '../../domain/laboratory/cycle';
import { addressIn, MEDIA_HOSTS } from '../../domain/links';
import { eventValue, findById } from '../../ui/elements';
import { showToastNotification } from '../../ui/messages';
import type { LabReply } from '../api';
import { isDone, type LinkSubmission, submitLink, waitingLink } from '../link-sender';
import { drawAnew, onSubmit } from '../screen';
import { isPreviewOnStudentDevice, state, studentAccess } from '../state';
import { feedbackArea } from './feedback';

const PLACEHOLDER = `Paste Google Drive shareable link here (e.g. https://${MEDIA_HOSTS.drive}/file/d/XXXX/view)`;
const NOT_KEPT = 'This device could not keep the link.';
const NO_LINK =
  'This text is not a link, so nobody can open it. Copy the link of your work and paste it here.';

const SAVED_BEFORE = `This link was saved here before. If you have handed in a newer one since, perhaps on a phone, this one will take its place.

Hand in this link?`;

let uploadUidCounter = 0;

const success = (text: string) => html`<p class="mlab-feedback success ok">${check}<span>${text}</span></p>`;
const failure = (text: string) => html`<p class="mlab-feedback error danger">${text}</p>`;

/** `reason` is why the platform refused it; null when there was no answer. */
const notSubmitted = (isKept: boolean, reason: string | null) =>
  failure(
    `${isKept ? 'Link saved locally but submission failed.' : `${NOT_KEPT} Submission failed.`} ${
      reason ?? 'Please check your connection and try again.'
    }`,
  );

const submitted = (isKept: boolean) =>
  success(
    isKept ? 'Link saved and submitted to your teacher.' : `Link submitted to your teacher. ${NOT_KEPT}`,
  );

/** Shows the failure of a link that still waits, and then what has become of it, perhaps in another tab. */
function showWaiting(
  result: HTMLElement,
  { output_link, ...entrant }: LinkSubmission,
  isKept: boolean,
  reason: string | null,
): void {
  const isShown = drawAnew(notSubmitted(isKept, reason), result);
  const update = () => {
    // The listener stays as long as this message is on show and the link still waits; when either
    // ends, it removes itself, so that repeated failures don't pile up listeners.
    if (isShown() && waitingLink(entrant)) return;
    document.removeEventListener('unsent-changed', update);
    // A later message has taken this one's place, and must not be overwritten with old news.
    if (!isShown()) return;
    // Another link may have been handed in, or none: then the student no longer wants this one.
    const handedIn = isKept
      ? readKey('localStorage', labLinkKey(entrant.topic_id, CREATE_STEP))
      : output_link;
    const input = result.closest('.mlab-upload')!.querySelector('input')!;
    // Text that the student has typed since stays. `defaultValue` changes along with `value`, or
    // `saveTyped` would take the replaced link for a newly typed one and send it.
    if (input.value === output_link) input.value = input.defaultValue = handedIn ?? '';
    drawAnew(handedIn === null ? nothing : submitted(isKept), result);
  };
  document.addEventListener('unsent-changed', update);
}

/** The box of the create step holds the saved link, and would look as if the teacher had it. */
export function showWaitingLink(step: HTMLElement): void {
  const access = studentAccess();
  const waiting = access && waitingLink(access);
  const result = step.querySelector<HTMLElement>('.mlab-upload .mlab-feedback-area');
  // A waiting link without a recorded refusal gives null, which shows the advice to check the
  // connection.
  if (waiting && result) showWaiting(result, waiting.record, true, waiting.refused ?? null);
}

/** A link that the student doesn't want to hand in would look, in its box, as if the teacher had it. */
export function forgetSavedLink({ topic_id, output_link }: LinkSubmission): void {
  const key = labLinkKey(topic_id, CREATE_STEP);
  // A newer link saved under the same key is left alone, as is other text in the input below.
  if (readKey('localStorage', key) === output_link) removeKey('localStorage', key);
  const box = state.currentStep === CREATE_STEP && document.querySelector<HTMLElement>('.mlab-upload');
  if (!box) return;
  drawAnew(nothing, box.querySelector<HTMLElement>('.mlab-feedback-area')!);
  const input = box.querySelector('input')!;
  if (input.value === output_link) input.value = input.defaultValue = '';
}

/** For whoever no longer sees the box. */
export const tellOutcome = (reply: LabReply | null): void =>
  isDone(reply)
    ? showToastNotification('Link submitted to your teacher.', 'success')
    : showToastNotification('The link could not be submitted. You will be asked again.', 'warning');

export async function _submitLink(uid: string, isOfficial: boolean): Promise<void> {
  const result = findById(`res-${uid}`);
  const topic = state.currentTopic;
  if (!result || !topic) return;
  const input = findById<HTMLInputElement>(`inp-${uid}`)!;
  const link = input.value.trim();
  if (!link) return void drawAnew(failure('Please paste a link first.'), result);
  if (isPreviewOnStudentDevice()) {
    return void drawAnew(
      failure('A student is using the laboratory on this device, so the preview keeps no link.'),
      result,
    );
  }

  // Falsy outside the create step or without a student's access; the link is then saved on the
  // device and not sent.
  const access = isOfficial && studentAccess();
  // The platform doesn't tell students which link their teacher has.
  const mayBeOlder = access && !box.isUsed && link === input.defaultValue && !waitingLink(access);
  // Asked for a link that was already in the box when it was drawn, has not been saved from it
  // since and isn't waiting to be sent. Declining leaves the stored link as it is.
  if (mayBeOlder && !confirm(SAVED_BEFORE)) return void drawAnew(nothing, result);
  box.isUsed = true;
  // Must come before the sending is awaited: if the student saves and then switches tabs,
  // `saveTyped` finds `value` equal to `defaultValue` and doesn't send the link a second time.
  input.defaultValue = link;
  const isKept = writeKey('localStorage', labLinkKey(topic.id, state.currentStep), link);
  const sending = access
    ? html`<p class="hint"><span class="spinner"></span> Sending it to your teacher...</p>`
    : nothing;
  const isShown = drawAnew([isKept ? success('Link saved.') : failure(NOT_KEPT), sending], result);
  if (!access) return;
  const { lab_code_id, student_lrn, student_name, section } = access;
  const submission = {
    lab_code_id,
    topic_id: topic.id,
    student_lrn,
    student_name,
    section,
    output_link: link,
  };
  const reply = await submitLink(submission);
  // The answer may come after the student has moved to another step. The result area is then off
  // the page, and a toast carries the outcome instead.
  if (!result.isConnected) tellOutcome(reply);
  if (!isShown()) return;
  if (isDone(reply)) drawAnew(submitted(isKept), result);
  else showWaiting(result, submission, isKept, reply && (reply.data.error ?? ''));
}

/** The last box that was drawn, whose link it holds, and whether a link has been saved in it since. */
let box = { uid: '', key: '', place: '', isUsed: false };

/** Who pastes a link means it, also without the button. */
function saveTyped(): void {
  const input = findById<HTMLInputElement>(`inp-${box.uid}`);
  const isTyped = input && !['', input.defaultValue].includes(input.value.trim());
  // If the key's place is no longer the one noted at the drawing, the typed text is not saved,
  // since it would end up somewhere other than where it was meant for.
  if (isTyped && box.place === placeOf(box.key)) void _submitLink(box.uid, state.currentStep === CREATE_STEP);
}
document.addEventListener('studio-left', saveTyped);
document.addEventListener('visibilitychange', () => document.hidden && saveTyped());

export function renderLinkUpload(
  { label }: Block<'upload'>,
  topicId: string,
  stepIndex: number,
): TemplateResult {
  uploadUidCounter += 1;
  // A fresh number for each drawing gives the elements new ids, so a call that still holds an old
  // uid finds no result area and stops.
  const uid = `ulink-${uploadUidCounter}`;
  const isOfficial = stepIndex === CREATE_STEP;
  const key = labLinkKey(topicId, stepIndex);
  const saved = readKey('localStorage', key) ?? '';
  box = { uid, key, place: placeOf(key), isUsed: false };
  // Warns while the student types, in an area of its own, so the outcome shown by `_submitLink` is
  // not wiped by the next keystroke. An empty box gets no warning.
  const judge = (event: Event) => {
    const link = eventValue(event).trim();
    render(link && !addressIn(link) ? failure(NO_LINK) : nothing, findById(`note-${uid}`)!);
  };
  return html`
    <form
      id=${uid}
      class="mlab-upload mlab-activity stack"
      novalidate
      @submit=${onSubmit(() => _submitLink(uid, isOfficial))}
    >
      <label class="mlab-prompt" for="inp-${uid}">${googleDrive}<span>${label}</span></label>
      <input
        id="inp-${uid}"
        class="input"
        type="url"
        value=${saved}
        placeholder=${PLACEHOLDER}
        autocomplete="off"
        @input=${judge}
      />
      <button class="btn btn-primary mlab-check" type="submit">${check} Save Link</button>
      ${feedbackArea(`res-${uid}`)} ${feedbackArea(`note-${uid}`)}
      ${
        isOfficial
          ? html`
            <p class="hint">
              ${paperPlane} This link will be submitted to your teacher as your final output.
            </p>
          `
          : nothing
      }
    </form>
  `;
}
