/*
 * Makes the weekly plan, from the click on Generate to the matrix on the page. handleGenerate
 * checks that there is something to work from, reads the document, sends the request and passes
 * the reply to showReply, or any failure to showFallback, which offers a sample template. Both ask
 * before they replace an earlier plan, and both end in showPlan. The shared state records what the
 * plan was made from, whether it is in a Word file yet and whether it is only a sample. workToKeep
 * and bringBack carry unsaved work over.
 */
import { askAi } from '../../core/api/ai-request';
import { keepAgain } from '../../core/device/keep-while-hidden';
import { adviceOn, refusedRequest } from '../../domain/ai-advice';
import { messageOf } from '../../domain/basics/errors';
import { type Fields, recordOf, textOf } from '../../domain/documents/values';
import { buildFallback } from '../../domain/documents/weekly-fallback';
import { hasSessions, readWeeklyPlan, type WeeklyPlan } from '../../domain/documents/weekly-plan';
import { showQuotaModal } from '../../ui/dialogs/quota-dialog';
import { byId, field } from '../../ui/elements';
import { restoreLostFocus } from '../../ui/keep-focus';
import { getProvider } from '../elements';
import { askAboutOldAttachments, imagesRead } from './attachments';
import { fetchWordWriter } from './export';
import { renderMatrix } from './matrix';
import { readDocument, type WeeklyPlanDocument } from './reference-document';
import { gapsIn } from './rows';
import { formData, isTyped, state } from './state';
import { setStatus, showError, showExtractStatus, showLine } from './status';

type WeeklyPlanRequest = ReturnType<typeof buildRequest>;
/**
 * A snapshot of the form at this moment. The file stays null until the document has been read, and
 * pictures go along only for Gemini.
 */
function buildRequest() {
  const provider = getProvider();
  return {
    ...formData(),
    provider,
    apiKey: field('api-key-input').value.trim(),
    file: null as WeeklyPlanDocument | null,
    images: provider === 'gemini' ? state.refImages.map(({ mimeType, data }) => ({ mimeType, data })) : [],
  };
}

async function askForPlan(request: WeeklyPlanRequest): Promise<{ reply: Fields; plan: WeeklyPlan }> {
  const response = await askAi('sivra-weekly-generate', request);
  const reply = recordOf(response.reply);
  const error = reply.error || recordOf(reply.data).error;
  // A good HTTP status isn't enough: the reply can carry an error at its top level or inside data,
  // and it must say success and have data. With no error text, status 500 falls back to "Request
  // failed (500)".
  if (!response.ok || error || reply.success !== true || !reply.data) {
    throw refusedRequest(textOf(error), response.status, `Request failed (${response.status})`);
  }
  const plan = readWeeklyPlan(reply.data);
  if (!hasSessions(plan)) throw new Error('The reply has no text for any session.');
  return { reply, plan };
}

/** On a phone the preview lies below the form, and on a computer the form may be scrolled past it. */
const scrollToPreview = () => byId('weekly-preview').scrollIntoView({ block: 'start' });

/** `notices` stand above the matrix, since the form's own messages may be out of view there. */
function showPlan(plan: WeeklyPlan, ...notices: string[]): void {
  state.generatedData = plan;
  renderMatrix();
  showLine('plan-notice', notices.filter(Boolean).join('\n'));
  setStatus('done');
  restoreLostFocus(byId('plan-title'), { preventScroll: true });
  scrollToPreview();
}

/** Shows the earlier plan again if there is one and the teacher doesn't agree to the change. */
function keepsEarlierPlan(question: string, notice: string): boolean {
  const { generatedData, isSample, isUnsaved } = state;
  // A sample template is replaced without a question, since it holds nothing of the teacher's.
  // False means that the caller may go ahead.
  if (!generatedData || isSample) return false;
  if (confirm(`${question} the earlier plan${isUnsaved ? ', which is in no Word file yet' : ''}?`))
    return false;
  showPlan(generatedData, notice, 'This is the earlier plan.');
  return true;
}

function showReply(
  plan: WeeklyPlan,
  madeFrom: typeof state.madeFrom,
  { warning, gemini_quota_hit }: Fields,
  documentNotice = '',
): void {
  const gaps = gapsIn(plan, formData());
  const gapsNotice = gaps.length
    ? `⚠️ The AI left these parts empty: ${gaps.map(({ text }) => text).join('; ')}.`
    : '';
  const notice = warning ? `⚠️ ${textOf(warning)}` : '';
  // Only a row that is empty as a whole raises the question. Smaller gaps are just listed above
  // the new plan.
  const lacksRow = gaps.some(({ isWholeRow }) => isWholeRow);
  if (!lacksRow || !keepsEarlierPlan(`${gapsNotice}\n\nPut the new plan in the place of`, gapsNotice)) {
    // If the teacher keeps the earlier plan, this is skipped, so its own madeFrom and isUnsaved
    // still hold. The warning and the quota message below are shown either way.
    Object.assign(state, { madeFrom, isUnsaved: true, isSample: false });
    // Repeated word for word, it comes from the form, where its typos can be mended.
    if (plan.competency.trim() === madeFrom?.competency.trim()) plan.competency = '';
    showPlan(plan, documentNotice, gapsNotice, notice);
    fetchWordWriter();
  }
  if (notice) showExtractStatus(notice, 'warn');
  if (gemini_quota_hit !== true) return;
  showError(
    'Your Gemini API key has hit its quota limit. Please subscribe to a paid plan or switch API key.',
  );
  showQuotaModal();
}

function showFallback(error: unknown): void {
  console.warn('⚠️ The weekly plan could not be generated', error);
  const message = messageOf(error);
  const notice = `Your plan could not be generated. ${adviceOn(error) ?? 'Please try again in a minute.'}`;
  const question = 'Your plan could not be generated. Put a sample template in the place of';
  if (keepsEarlierPlan(question, notice)) {
    showError(`${notice} The earlier plan is still here.`);
    return;
  }
  Object.assign(state, { madeFrom: null, isUnsaved: false, isSample: true });
  // A full stop at the end of the message is dropped, since the text around it adds one: "The
  // reply has no text for any session." would otherwise end in two.
  showError(
    message
      ? `API Note: ${message.replace(/\.$/, '')}. Loaded structured preview template instead.`
      : 'API call failed. Loaded default template.',
  );
  showPlan(buildFallback(formData()), notice, 'This is a sample template, not made from your materials.');
}

function refuseWithoutSource(): boolean {
  if (state.file || state.refImages.length || formData().competency.trim()) return false;
  showError('Please upload a file, attach reference images, or provide a Learning Competency.');
  return true;
}

export async function handleGenerate(): Promise<void> {
  showExtractStatus('Reading your images...');
  // Pictures picked just before the click may still be loading, and the check for a source counts
  // them.
  await imagesRead;
  showExtractStatus('');
  // The status is tested after the wait, because a second click may have come during it.
  if (state.status === 'generating' || refuseWithoutSource()) return;
  if (state.isUnsaved && !confirm('This plan is in no Word file yet. Put a new one in its place?')) return;
  askAboutOldAttachments(formData().subject);
  // They may have been all there was.
  if (refuseWithoutSource()) return;
  const { file, refImages } = state;
  const request = buildRequest();
  // The picture list is copied, since removing a picture later changes the array in state.
  // askAboutOldAttachments compares with these same objects to tell old attachments from new ones.
  const madeFrom = { ...formData(), source: file, images: [...refImages] };
  setStatus('generating');
  showError('');
  try {
    // Without a file the empty object leaves document null and the other two undefined.
    const { document = null, unread, notice } = file ? await readDocument(file, refImages.length) : {};
    request.file = document;
    // Here the unreadable document was all there was to go on, as this provider gets no pictures
    // and no competency was typed. The request isn't sent, and the status returns to "done" if a
    // plan is still shown, otherwise to "idle".
    if (unread && request.provider === 'workers-ai' && !request.competency.trim()) {
      setStatus(state.generatedData ? 'done' : 'idle');
      restoreLostFocus(byId('generate-btn'));
      return showError(unread.refusal);
    }
    scrollToPreview();
    const { reply, plan } = await askForPlan(request);
    showReply(plan, madeFrom, reply, notice);
    keepAgain();
  } catch (error) {
    showFallback(error);
  }
}

/** The plan that is in no file yet, and what was typed. The files behind the plan can be too large to be kept. */
export const workToKeep = () =>
  (state.isUnsaved || isTyped()) && {
    plan: state.isUnsaved && state.generatedData,
    notice: byId('plan-notice').textContent,
    madeFrom: { ...state.madeFrom, source: null, images: [] },
    form: formData(),
  };

type KeptWork = Exclude<ReturnType<typeof workToKeep>, false>;

/**
 * The fields are filled first, because drawing the plan compares its details with the form. Each
 * name has to match an input's id, so competency goes into f-competency. The plan is false when
 * only typed text was kept, and then nothing is drawn.
 */
export function bringBack({ plan, notice, madeFrom, form }: KeptWork): void {
  for (const [name, value] of Object.entries(form)) field(`f-${name}`).value = value;
  if (!plan) return;
  Object.assign(state, { madeFrom, isUnsaved: true });
  showPlan(plan, notice);
  fetchWordWriter();
}
