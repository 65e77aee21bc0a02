/*
 * Tells beside each builder page how many questions were understood, which lines were not, and
 * what could help the page as a whole. checkQuestions walks through the pages, draws the result of
 * view into the check box of the active part and then lets an open preview follow. view takes one
 * reading of the page and hands it, or its problems, to the functions that draw hints and lists.
 * The buttons in those lists act later, on the text as it is when they are clicked.
 */
import { html, nothing, render } from 'lit-html';
import { nonBlankLines, shorten } from '../../../domain/basics/text';
import { countAnswerKeys, takesPrintedTest } from '../../../domain/question-format/printed-test';
import { PAGE_TYPE_NAMES } from '../../../domain/question-format/question';
import {
  QUESTION_TYPES,
  type QuestionProblem,
  type Reading,
} from '../../../domain/question-format/question-types';
import {
  builderPages,
  numberOf,
  otherTypesWritten,
  pageReading,
  questionArea,
  typeOf,
} from './builder-pages';
import { addOtherType } from './page-builder';
import { refreshPreview } from './previews';

const MOST_SHOWN = 20;

/** Puts the cursor on a line of the text and selects it. */
function showLine(area: HTMLTextAreaElement, line: number): void {
  const lines = area.value.split('\n');
  const start = lines.slice(0, line - 1).join('\n').length + (line > 1 ? 1 : 0);
  area.focus();
  area.setSelectionRange(start, start + lines[line - 1].length);
  // Browsers scroll to the cursor only when something is typed.
  area.scrollTop = (area.scrollHeight / lines.length) * Math.max(0, line - 3);
}

function problemList(page: HTMLElement, problems: QuestionProblem[]) {
  const items = problems.slice(0, MOST_SHOWN).map(
    ({ line, question, text, expected }) => html`<li>
      <button class="problem warn" type="button" @click=${() => showLine(questionArea(page), line)}>
        <strong>${question ? `Question ${question}, line` : 'Line'} ${line}</strong> <q>${text}</q> <span>${expected}</span>
      </button>
    </li>`,
  );
  // With 23 problems the list shows 20 and this gives "and 3 more"; at 20 or fewer it is not above
  // zero and nothing is added.
  const more = problems.length - MOST_SHOWN;
  return html`<ul class="problems stack">${items}</ul>${more > 0 ? html`<p class="hint">and ${more} more</p>` : nothing}`;
}

/** Half of a science quiz has units or dates. Their other spellings must not hide the lines that were not understood. */
function otherSpellings(page: HTMLElement, problems: QuestionProblem[]) {
  const { length } = problems;
  const which = length === 1 ? '1 answer has another spelling' : `${length} answers have other spellings`;
  return html`<details><summary>${which} that would get no point</summary>${problemList(page, problems)}</details>`;
}

/** What helps with the page as a whole. */
function hints(page: HTMLElement, { questions, problems }: Reading): string[] {
  const type = typeOf(page);
  const { value } = questionArea(page);
  const { keyword } = QUESTION_TYPES[type];
  // Everything before the first line that begins with the keyword, in capitals or not. It is empty
  // if the text opens with a question, and the whole text if no line begins so; the test above ===
  // value further down relies on that.
  const [above] = value.split(RegExp(`^${keyword}`, 'im'), 1);
  // Stays 0 for essays and for types that take no printed test, which switches off the hints about
  // answer keys.
  const keyCount = takesPrintedTest(type) && type !== 'essay' ? countAnswerKeys(value) : 0;
  const found: string[] = [];
  // Matches a "Q:" line with at least ten characters that is followed by the next "Q:" with no
  // choices between them, at most an "ANSWER:" line.
  if (type === 'multiple-choice' && /^Q:.{10,}\n\s*(?:ANSWER:.*\n\s*)?Q:/im.test(value))
    found.push(
      'Questions of another type need a page of their own: cut them out, click “Add Page”, select their type, and paste them. Do so for each type on its own.',
    );
  // Undefined when nothing stands above. The hint also needs an understood question, because
  // otherwise above can be the whole text.
  const lastAbove = nonBlankLines(above).at(-1);
  if (questions.length && lastAbove)
    found.push(
      `Students don’t see what stands above the first question: “${shorten(lastAbove, 80)}” (a story goes behind the “${keyword}” of each question about it)`,
    );
  // At most one hint comes from this chain, and its order matters: the plain keyCount test would
  // swallow the two more exact key cases if it came before them. This first case holds when
  // something follows a "Q:" line but no line starts with "A)".
  if (type === 'true-false' && /^Q:.*\n\s*\S/im.test(value) && !/^A\)/im.test(value))
    found.push(
      'Cut these questions out and paste them again: on this page they get the choices True and False.',
    );
  else if (keyCount > 1)
    found.push(
      'A page takes one answer key. Cut the next part out with its key, click “Add Page”, select its type, and paste it. Move a key to the page of its questions, and delete an old one.',
    );
  else if (keyCount && above === value)
    found.push(
      'Cut the questions out, without the answer key, and paste them again. If there are none, move the key to the page of its questions. Questions are numbered “1.”, “2.” and so on.',
    );
  else if (keyCount)
    found.push(
      'The answer key on this page marks nothing. It needs one answer for each question of this page and no others, numbered “1.”, “2.” and so on without a gap, not marked “Q:” or “ID:”. Mend what differs, then cut the key out with its heading and paste it again.',
    );
  else if (problems.filter(({ isUnanswered }) => isUnanswered).length > 1)
    found.push(
      'If you have an answer key, paste it into this page too, with “Answer Key” above it: only the answers to this page’s questions, numbered “1.”, “2.” and so on.',
    );
  return found;
}

function view(page: HTMLElement) {
  const reading = pageReading(page);
  const { questions, problems } = reading;
  const others = otherTypesWritten(page).map(
    type => html`<div class="notice warn row apart">
      <span>What is written under ${PAGE_TYPE_NAMES[type]} on this page is not part of the lesson.</span>
      <button class="btn" type="button" @click=${() => addOtherType(page, type)}>Add it</button>
    </div>`,
  );
  // The notices about other types stay even here, since this type's text can be empty while
  // something is written under another.
  if (!questions.length && !problems.length) {
    return html`${others}<p class="soft">${takesPrintedTest(typeOf(page)) ? 'Paste numbered questions from Word, or write them as in the sample' : 'Write the questions as in the sample'}: copy it, paste it here and change its words.</p>`;
  }
  const count = `${questions.length} ${questions.length === 1 ? 'question' : 'questions'}`;
  // Each of the two parts is cut at MOST_SHOWN for itself, so many minor problems push no unclear
  // line off the list.
  const unclear = problems.filter(({ isMinor }) => !isMinor);
  const strictKeys = problems.filter(({ isMinor }) => isMinor);
  // The preview counts an enumeration once, the attempt each of its answers.
  const how = questions[0]?.type === 'enumeration-item' ? ', one for each answer' : '';
  return html`
    ${others}
    <p><span class="badge ${questions.length ? 'ok' : 'danger'}">${count} understood${how}</span></p>
    ${hints(page, reading).map(hint => html`<p class="hint">${hint}</p>`)}
    ${unclear.length ? problemList(page, unclear) : nothing}
    ${strictKeys.length ? otherSpellings(page, strictKeys) : nothing}
  `;
}

/**
 * Says beside each page's text what was understood, and which lines to look at again. Its preview shows the questions as
 * students get them.
 */
export function checkQuestions(): void {
  for (const page of builderPages()) {
    // :scope limits the search to a direct child of this page that is active. Without such a box
    // nothing is drawn, but the preview is still refreshed.
    const box = page.querySelector<HTMLElement>(':scope > .active .question-check');
    if (box) render(view(page), box);
    refreshPreview(page, numberOf(page));
  }
}
