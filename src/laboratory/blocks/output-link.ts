import check from 'icon:check';
import googleDrive from 'icon:google-drive';
import paperPlane from 'icon:paper-plane';
import { html, nothing, type TemplateResult } from 'lit-html';
import { readKey, writeKey } from '../../core/device/browser-storage';
import { labLinkKey } from '../../core/device/storage-keys';
import type { Block } from '../../domain/laboratory/content';
import { CREATE_STEP } from '../../domain/laboratory/cycle';
import { MEDIA_HOSTS } from '../../domain/links';
import { findById } from '../../ui/elements';
import { api, type LabReply } from '../api';
import { drawAnew, fieldText, onSubmit } from '../screen';
import { isPreviewOnStudentDevice, state, studentAccess } from '../state';
import { feedbackArea } from './feedback';

const PLACEHOLDER = `Paste Google Drive shareable link here (e.g. https://${MEDIA_HOSTS.drive}/file/d/XXXX/view)`;
const NOT_KEPT = 'This device could not keep the link.';

let uploadUidCounter = 0;

/** Links go one after the other: a slow request must not replace the corrected link that followed it. */
let lastSubmission: Promise<LabReply | null> = Promise.resolve(null);

const success = (text: string) => html`<p class="mlab-feedback success ok">${check}<span>${text}</span></p>`;
const failure = (text: string) => html`<p class="mlab-feedback error danger">${text}</p>`;

/** `reply` is null when the request itself failed. */
function outcome(reply: LabReply | null, isKept: boolean) {
  if (reply?.ok && reply.data.success === true) {
    return success(
      isKept ? 'Link saved and submitted to your teacher.' : `Link submitted to your teacher. ${NOT_KEPT}`,
    );
  }
  const reason = reply ? (reply.data.error ?? '') : 'Please check your connection and try again.';
  return failure(
    `${isKept ? 'Link saved locally but submission failed.' : `${NOT_KEPT} Submission failed.`} ${reason}`,
  );
}

export async function _submitLink(uid: string, isOfficial: boolean): Promise<void> {
  const result = findById(`res-${uid}`);
  const topic = state.currentTopic;
  if (!result || !topic) return;
  const link = fieldText(`inp-${uid}`);
  if (!link) return void drawAnew(failure('Please paste a link first.'), result);
  if (isPreviewOnStudentDevice()) {
    return void drawAnew(
      failure('A student is using the laboratory on this device, so the preview keeps no link.'),
      result,
    );
  }

  const isKept = writeKey(localStorage, labLinkKey(topic.id, state.currentStep), link);
  const access = isOfficial && studentAccess();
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
  lastSubmission = lastSubmission.then(() => api('/lab-submissions', 'POST', submission)).catch(() => null);
  const reply = await lastSubmission;
  if (isShown()) drawAnew(outcome(reply, isKept), result);
}

export function renderLinkUpload(
  { label }: Block<'upload'>,
  topicId: string,
  stepIndex: number,
): TemplateResult {
  uploadUidCounter += 1;
  const uid = `ulink-${uploadUidCounter}`;
  const isOfficial = stepIndex === CREATE_STEP;
  const saved = readKey(localStorage, labLinkKey(topicId, stepIndex)) ?? '';
  return html`
    <form
      id=${uid}
      class="mlab-upload mlab-activity"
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
      />
      <button class="btn btn-primary mlab-check" type="submit">${check} Save Link</button>
      ${feedbackArea(`res-${uid}`)}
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
