/*
 * Runs the quiz screen, from the form through the request to the finished quiz and its printing
 * and copying. `qgGenerate` reads the form into a `QuizRequest`, checks it, reads the attachments,
 * sends the prompt and stores the parsed reply in `generatedQuiz`, which the printing, copying,
 * naming and reset functions share. `show` switches between form, waiting view and result.
 * `startQuiz` needs the markup in place; it connects the listeners and brings kept work back
 * through the same `renderQuiz`.
 */
import { html, render } from 'lit-html';
import { getGeminiKey, onGeminiKeyChange, setGeminiKey } from '../../core/device/ai-keys';
import { keepAgain, keepWhileHidden } from '../../core/device/keep-while-hidden';
import { savedMessage } from '../../core/device/stored-list';
import { TEACHER_KEYS } from '../../core/device/teacher-keys';
import { copyToClipboard } from '../../core/files/clipboard';
import { retryImport } from '../../core/retry-import';
import { GEMINI_KEY_PAGE_URL } from '../../core/settings';
import { messageOf } from '../../domain/basics/errors';
import { quizText, quizTitle } from '../../domain/tools/quiz';
import { type QuizRequest, quizPrompt, quizRequestProblem } from '../../domain/tools/quiz-prompt';
import type { GeneratedQuiz } from '../../domain/tools/quiz-reply';
import { askBeforeLeaving } from '../../ui/ask-before-leaving';
import { byId, field, fieldValue, updateElementText } from '../../ui/elements';
import { namePrints } from '../../ui/print/print-title';
import { openPrintWindow } from '../../ui/print/print-window';
import { showTimeGoneBy } from '../../ui/waiting/time-gone-by';
import { reveal } from '../controls';
import answerKeyCss from './answer-key.css?inline';
import { clearAttachments, listenForFiles, qgAttachedFiles, readAttachments } from './attachments';
import { generateContent } from './gemini';
import { answerKeyView, itemView } from './quiz-views';

/**
 * Set once a reply has been parsed or a kept quiz restored, and cleared by `qgReset`. While it is
 * undefined, copying and the answer key do nothing and a reset asks no question.
 */
let generatedQuiz: GeneratedQuiz | undefined;

const keyField = () => byId<HTMLInputElement>('qg-api-key');

/** The fields that hold the teacher's own words. */
const TYPED = ['topic', 'instructions'] as const;

/** Shows one of the three views, and over it the message, if there is one. */
function show(view: 'qg-form-card' | 'qg-loading' | 'qg-result', message = ''): void {
  byId('qg-form-card').hidden = view !== 'qg-form-card';
  // These two views are switched by a class, the form by its `hidden` property; `startQuiz` relies
  // on the latter to know whether a quiz is being made or shown.
  for (const id of ['qg-loading', 'qg-result']) byId(id).classList.toggle('active', id === view);
  const error = byId('qg-error');
  error.textContent = message;
  error.classList.toggle('active', Boolean(message));
  // A message over the form sends the focus to the generate button, since a form that was hidden
  // during the wait could not keep it. The form has to be visible again before this line.
  if (!message || view === 'qg-result') reveal(byId(view));
  else byId('qg-generate-btn').focus();
  if (message) error.scrollIntoView({ block: 'nearest' });
}

/**
 * Takes a snapshot of the form. `types` is empty when no box is ticked, and `fileCount` counts all
 * attached files, readable or not.
 */
function readForm(): QuizRequest {
  const ticked = document.querySelectorAll<HTMLInputElement>('[name="qg-type"]:checked');
  return {
    subject: fieldValue('qg-subject'),
    grade: fieldValue('qg-grade'),
    itemCount: fieldValue('qg-num'),
    bloom: fieldValue('qg-bloom'),
    topic: fieldValue('qg-topic').trim(),
    instructions: fieldValue('qg-instructions').trim(),
    types: [...ticked].map(box => box.value),
    isPisa: byId<HTMLInputElement>('qg-pisa').checked,
    isHotSolo: byId<HTMLInputElement>('qg-hotsolo').checked,
    fileCount: qgAttachedFiles.length,
  };
}

/**
 * The title comes from the quiz, the subtitle from the request. Empty parts are dropped, so
 * without a topic it reads "Grade 5 — Science". `nameOfQuiz` and `qgCopyText` read the subtitle
 * back from the page, so it must be filled before they run.
 */
function renderQuiz(quiz: GeneratedQuiz, { grade, subject, topic, bloom }: QuizRequest): void {
  updateElementText('qg-result-title', quizTitle(quiz));
  updateElementText('qg-result-subtitle', [grade, subject, topic].filter(Boolean).join(' — '));
  updateElementText('qg-result-count', `${quiz.questions.length} Items`);
  updateElementText('qg-result-bloom', bloom);
  render(quiz.questions.map(itemView), byId('qg-questions'));
  render(answerKeyView(quiz), byId('qg-answer-key'));
}

export async function qgGenerate(): Promise<void> {
  const request = readForm();
  // A typed key wins over the stored one and is used without being stored; storing is left to
  // `qgSaveKey`.
  const key = keyField().value.trim() || getGeminiKey();
  const problem = quizRequestProblem(request, key);
  if (problem) return show('qg-form-card', problem);

  show('qg-loading');
  showTimeGoneBy('qg-loading-time', () => byId('qg-loading').matches('.active'));
  if (request.fileCount) updateElementText('qg-loading-text', 'Reading attached files...');
  const { parts, unread } = await readAttachments();
  if (request.fileCount)
    updateElementText('qg-loading-text', 'Crafting questions from your source materials...');
  const unreadNotice = unread.length ? `Could not read: ${unread.join(', ')}.` : '';
  // Without a topic at least one file must have been read. The case of no topic and no files,
  // where 0 equals 0, has already been stopped by `quizRequestProblem`.
  if (!request.topic && unread.length === request.fileCount)
    return show('qg-form-card', `${unreadNotice} Attach pictures of the pages, or enter a topic.`);

  try {
    // The prompt announces only the files that were read: 4 attached and 3 unread make 1.
    const prompt = quizPrompt({ ...request, fileCount: request.fileCount - unread.length });
    // The parser is loaded while the service works, so its loading adds no wait of its own unless
    // it is slower. If either fails, the `catch` brings the form back with the reason.
    const [reply, { parseQuiz }] = await Promise.all([
      generateContent([{ text: prompt }, ...parts], key),
      retryImport(() => import('../../domain/tools/quiz-reply')),
    ]);
    // The assignment happens only if parsing succeeds, so an unreadable reply never becomes the
    // current quiz.
    generatedQuiz = parseQuiz(reply, prompt);
    renderQuiz(generatedQuiz, request);
    show('qg-result', unreadNotice);
    // If the page was hidden during the request, what was kept then had no quiz in it. This must
    // follow the assignment to `generatedQuiz`, because `work` reads that variable.
    keepAgain();
  } catch (error) {
    show('qg-form-card', `Generation failed: ${messageOf(error)}`);
  }
}

/**
 * An empty field passes an empty key on; when that succeeds, no message appears.
 */
export function qgSaveKey(): void {
  const key = keyField().value.trim();
  if (!setGeminiKey(key)) alert('This browser did not keep the key. It works until you leave this page.');
  else if (key) alert(savedMessage('API key saved!'));
}

export function qgToggleKey(): void {
  // Holds the state after the press: a field of type "password" gives true, becomes "text" and
  // marks the button as pressed.
  const isShown = keyField().type === 'password';
  keyField().type = isShown ? 'text' : 'password';
  byId('qg-toggle-key').setAttribute('aria-pressed', String(isShown));
}

/** Two quizzes with one title differ in their grade, subject or topic. */
const nameOfQuiz = () =>
  generatedQuiz && `${quizTitle(generatedQuiz)} - ${byId('qg-result-subtitle').textContent}`;

export function qgPrint(): void {
  window.print();
}

export async function qgPrintAnswerKey(): Promise<void> {
  if (!generatedQuiz) return;
  // The window is opened before anything is awaited, while the press still counts, because
  // browsers tend to block windows opened later. Without a window the rest is skipped.
  const printout = openPrintWindow(`Answer Key - ${nameOfQuiz()}`, answerKeyCss);
  printout?.show(
    html`<main class="qg-key-sheet">
      <h1>${generatedQuiz.title || 'Answer Key'}</h1>
      <p>${fieldValue('qg-grade')} — ${fieldValue('qg-subject')}</p>
      ${answerKeyView(generatedQuiz)}
    </main>`,
  );
  await printout?.print();
}

export async function qgCopyText(): Promise<void> {
  if (!generatedQuiz) return;
  const isCopied = await copyToClipboard(quizText(generatedQuiz, byId('qg-result-subtitle').textContent));
  alert(isCopied ? 'Quiz copied to clipboard!' : 'Failed to copy.');
}

/**
 * Refusing the question leaves quiz, files and view untouched. Otherwise the quiz and the files
 * go, but the fields keep their values for the next one.
 */
export function qgReset(): void {
  if (generatedQuiz && !confirm('Start a new quiz? This one is stored nowhere and will be lost.')) return;
  generatedQuiz = undefined;
  clearAttachments();
  show('qg-form-card');
}

export function startQuiz(): void {
  byId<HTMLAnchorElement>('qg-key-page').href = GEMINI_KEY_PAGE_URL;
  // Fills the field only when it is empty, so a key already standing there is not overwritten. A
  // later change of the stored key does replace it.
  keyField().value ||= getGeminiKey();
  onGeminiKeyChange(key => {
    keyField().value = key;
  });
  listenForFiles();
  namePrints(nameOfQuiz);
  const isTyped = () => TYPED.some(name => fieldValue(`qg-${name}`).trim());
  // The form is hidden while a quiz is being made or shown.
  askBeforeLeaving(() => Boolean(byId('qg-form-card').hidden) || isTyped());
  // Returns false when there is neither a quiz nor a typed word, so an untouched form is not worth
  // keeping. `quiz` may be undefined beside words that were typed.
  const work = () =>
    (generatedQuiz !== undefined || isTyped()) && { quiz: generatedQuiz, request: readForm() };
  const kept = keepWhileHidden(TEACHER_KEYS.quiz, work);
  if (!kept) return;
  // The grade and the subject also stand on the answer key.
  for (const name of ['grade', 'subject', ...TYPED] as const) field(`qg-${name}`).value = kept.request[name];
  // Work kept before any quiz existed ends here, with the words back in the visible form.
  if (!kept.quiz) return;
  generatedQuiz = kept.quiz;
  // Uses the kept request and not the form, because fields such as `bloom` are not put back.
  renderQuiz(kept.quiz, kept.request);
  show('qg-result');
}
