/*
 * Turns the text of an editor page into a mock-up of its questions with their answers, drawn by
 * lit-html into that page's preview box. The exported preview functions go through preview, which
 * fetches the text on demand, while refreshPreview follows the text of a box that is already open.
 * Both end in show, which reads the text, picks a drawing function from VIEWS and notes in
 * shownTexts what the box now holds. refreshPreview compares with that note, so unchanged text is
 * not drawn again.
 */
import { html, nothing, render, type TemplateResult } from 'lit-html';
import { groupBy } from '../../../domain/basics/group-by';
import { minimumWords } from '../../../domain/question-format/minimum-words';
import type { PageType, Question } from '../../../domain/question-format/question';
import { readPage } from '../../../domain/question-format/question-types';
import { acceptedAnswers } from '../../../domain/results/grading-rules';
import { pageAt, previewIds, questionArea, typeOf } from './builder-pages';

type View = string | TemplateResult | TemplateResult[];

/**
 * Counts from zero: 65 is the code of "A", so 0 gives "A" and 3 gives "D". After 25, "Z", come
 * signs that are not letters.
 */
const letter = (index: number) => String.fromCharCode(65 + index);
const field = (placeholder: string) => html`<input class="input" disabled placeholder=${placeholder} />`;
const card = (heading: View, content: View) =>
  html`<li class="preview-question"><p><strong>${heading}</strong></p>${content}</li>`;
/** A slash can separate answers or belong to one, so what comes of it is shown. */
const correct = (answer: string) => html`<p class="preview-answer">✓ Correct Answer: ${answer}</p>
  ${/[/|]/.test(answer) ? html`<p class="preview-answer">Accepts: ${acceptedAnswers({ answer }).join(', ')}</p>` : nothing}`;

/** Draws questions under a line that counts them. */
const list =
  (kind: string, how: string, draw: (question: Question, index: number) => TemplateResult) =>
  (questions: Question[]): TemplateResult => {
    // map also hands over the zero-based place, which is why the drawing functions add 1 when they
    // number a question.
    const cards = questions.map(draw);
    // kind brings its own space at the end, as in "essay ", because it is joined straight to
    // "question". An empty how makes the && yield an empty string, so no instructions appear.
    return html`<p class="preview-count">✅ Found ${cards.length} ${kind}question${cards.length > 1 ? 's' : ''}!</p>
      ${how && html`<p class="notice warn"><strong>📝 Instructions:</strong> ${how}</p>`}
      ${cards.length ? html`<ol class="preview-list stack">${cards}</ol>` : html`<p>No valid questions found. Check your format!</p>`}`;
  };

const noChoices = html`<p class="notice danger">❌ No valid questions found!
Please check your format:
• Start each question with "Q:"
• Use A) B) C) D) for options
• Mark one answer with [correct]</p>`;

/**
 * Here correctAnswer is compared as the zero-based place of the right option: with 2, the third
 * line, "C)", gets the mark. A question without options gets an empty list.
 */
const choiceList = list('valid ', '', ({ question, options = [], correctAnswer }, index) => {
  const lines = options.map(
    (option, place) => html`<li class=${place === correctAnswer ? 'preview-answer' : ''}>
      ${letter(place)}) ${option}${place === correctAnswer ? ' ✓ Correct Answer' : ''}
    </li>`,
  );
  return card(`Q${index + 1}: ${question}`, html`<ul class="preview-choices">${lines}</ul>`);
});
/**
 * Without questions the format help replaces the shorter message of list. preview recognises the
 * choice types by this very function, so both entries in VIEWS must keep pointing to it.
 */
const choices = (questions: Question[]) => (questions.length ? choiceList(questions) : noChoices);

const identification = list(
  'identification ',
  'Write your answers in UPPERCASE letters on the line provided.',
  ({ question, answer = '' }, index) =>
    card(
      `${index + 1}. ${question}`,
      html`Answer: ${field('TYPE YOUR ANSWER HERE IN UPPERCASE')}${correct(answer)}`,
    ),
);

const fillBlanks = list(
  'fill in the blanks ',
  'Type your answer directly in the blank space within each sentence.',
  ({ question, answer = '' }, index) => {
    // Splits at runs of five or more underscores. "A _____ has _____ legs" gives before "A " and
    // after [" has ", " legs"]. Only the first run becomes a box; later ones are joined again with
    // exactly five underscores, however long they were. Without a run, after is empty and the box
    // stands behind the whole sentence.
    const [before, ...after] = question.split(/_{5,}/);
    const blank = html`<span class="preview-blank">${field('?')}</span>`;
    return card(html`${index + 1}. ${before}${blank}${after.join('_____')}`, correct(answer));
  },
);

/**
 * The number of boxes comes from totalItems, not from the length of allValidAnswers. The ! only
 * quiets the compiler: with an undefined length Array.from makes no boxes.
 */
const enumeration = list(
  'enumeration ',
  "Write your answers in the numbered boxes provided. Order doesn't matter.",
  ({ question, allValidAnswers, totalItems }, index) =>
    card(
      `Question ${index + 1}: ${question}`,
      html`
        <p>Your Answers (Write in any order):</p>
        <ol class="preview-boxes">${Array.from({ length: totalItems! }, () => html`<li>${field('Type your answer here...')}</li>`)}</ol>
        <div class="notice ok plain">
          <strong>Correct Answers (Accept in ANY order):</strong>
          <p>Students can write these answers in any sequence. All ${totalItems} answers must be provided.</p>
          <ul>${allValidAnswers?.map(answer => html`<li>${answer}</li>`)}</ul>
        </div>
        <p class="notice warn"><strong>📝 Grading Note:</strong> Order does not matter: "RED, BLUE, YELLOW" and "YELLOW, RED, BLUE" count the same.</p>
      `,
    ),
);

const essay = list('essay ', '', ({ question, points }, index) => {
  // Compared with null below, not tested for truth, so a minimum of 0 would still be printed.
  const words = minimumWords(question);
  return card(
    `Q${index + 1}: ESSAY: ${question}`,
    html`
      <p class="row"><span class="badge info">POINTS: ${points}</span>${words === null ? '' : `Minimum words: ${words}`}</p>
      <textarea class="input" rows="6" disabled placeholder="Write your essay here..."></textarea>
      <p class="hint">This question requires manual grading by the teacher</p>
    `,
  );
});

/**
 * Expects the items of one group: both columns come from the first item, and each item adds only
 * its own answer row. An empty group falls back to {} and draws empty columns.
 */
function matchingGroup(items: Question[]): TemplateResult {
  const { allLeftItems = [], rightItems = [] } = items[0] ?? {};
  const column = (heading: string, items: string[]) =>
    html`<div><strong>${heading}</strong><ul class="preview-choices">${items.map(item => html`<li>${item}</li>`)}</ul></div>`;
  const left = allLeftItems.map((item, index) => `${index + 1}. ${item}`);
  const right = rightItems.map(({ letter, text }) => `${letter}. ${text}`);
  // value sets the number the browser prints before the row. A pairIndex of 2 is shown as 3, the
  // same counting as in Column A, even if rows are skipped or out of order.
  const rows = items.map(
    ({ pairIndex, correctAnswer }) =>
      html`<li value=${pairIndex! + 1}>${field('?')} <span class="preview-answer">✓ Correct: ${correctAnswer}</span></li>`,
  );
  return html`
    <div class="preview-columns">${column('Column A:', left)}${column('Column B:', right)}</div>
    <p>Your Answers (Write UPPERCASE letters only):</p>
    <ol class="preview-boxes preview-letters">${rows}</ol>
  `;
}

function matching(questions: Question[]): TemplateResult {
  // The items of a group share one list.
  const groups = [...groupBy(questions, ({ allLeftItems }) => allLeftItems).values()];
  // With no groups, a single empty one takes their place, so the two column headings still appear
  // below the instructions.
  return html`
    <p class="preview-count">✅ Preview of Matching Type Assessment</p>
    <p>Instructions: Match items from Column A with Column B. Write the LETTER of your answer in UPPERCASE.</p>
    ${(groups.length ? groups : [[]]).map(matchingGroup)}
  `;
}

/**
 * The Record type makes the compiler ask for an entry when PageType gains a type. words completes
 * the alert "Please enter … first!".
 */
const VIEWS: Record<PageType, { words: string; view(questions: Question[]): TemplateResult }> = {
  'multiple-choice': { words: 'some questions', view: choices },
  'true-false': { words: 'some questions', view: choices },
  matching: { words: 'matching questions', view: matching },
  identification: { words: 'identification questions', view: identification },
  'fill-blanks': { words: 'fill in the blanks questions', view: fillBlanks },
  enumeration: { words: 'enumeration questions', view: enumeration },
  essay: { words: 'essay questions', view: essay },
};

/** The type and text that each box shows. */
const shownTexts = new WeakMap<HTMLElement, string>();

/**
 * The ! checks nothing: callers rely on the box being in the document already.
 */
const boxOf = (type: PageType, number: number) => document.getElementById(previewIds(type, number).box)!;

/** Fills and shows the box; answers how many questions there are to look at. */
function show(type: PageType, number: number, text: string): number {
  const box = boxOf(type, number);
  const { questions } = readPage(type, text);
  // An enumeration counts once, however many answers it asks for.
  const view = VIEWS[type].view(questions.filter(({ itemIndex }) => !itemIndex));
  render(view, document.getElementById(previewIds(type, number).content)!);
  box.hidden = false;
  // Type and text together form the note, so the same text under another type counts as a change.
  // The WeakMap does not keep a removed box in memory.
  shownTexts.set(box, type + text);
  // Counts before the filter above: an enumeration read as three items is drawn as one card but
  // adds 3 here. preview only asks whether the number is 0.
  return questions.length;
}

/**
 * The type comes from the caller and may differ from the page's own; it decides which text area is
 * read and how. A page that doesn't exist ends in the same alert as one without text.
 */
function preview(type: PageType, number: number): void {
  const page = pageAt(number);
  const text = page ? questionArea(page, type).value.trim() : '';
  if (!text) {
    alert(`Please enter ${VIEWS[type].words} first!`);
    return;
  }
  // Where choices can't be read, the box only says what is wrong with the text that is being looked at.
  if (show(type, number, text) || VIEWS[type].view !== choices) {
    boxOf(type, number).scrollIntoView({ behavior: 'smooth', block: 'nearest' });
  }
}

/** An open preview follows the text; without text there is nothing to show. */
export function refreshPreview(page: HTMLElement, number: number): void {
  const type = typeOf(page);
  const box = boxOf(type, number);
  // A closed preview stays closed, so checking the text while typing doesn't open it.
  if (box.hidden) return;
  // Trimmed as in preview, so both make the same note and blank lines at either end cause no
  // redraw.
  const text = questionArea(page).value.trim();
  if (!text) box.hidden = true;
  else if (shownTexts.get(box) !== type + text) show(type, number, text);
}

/** The page as it is, whatever its type. */
export function previewPage(number: number): void {
  const page = pageAt(number);
  if (page) preview(typeOf(page), number);
}

/**
 * Every type but true-false is read as multiple choice. So is a page that doesn't exist, for which
 * preview then gives its alert.
 */
export function previewQuestionsForPage(number: number): void {
  const page = pageAt(number);
  preview(page && typeOf(page) === 'true-false' ? 'true-false' : 'multiple-choice', number);
}

export const previewMatching = (number: number): void => preview('matching', number);
export const previewIdentification = (number: number): void => preview('identification', number);
export const previewFillBlanks = (number: number): void => preview('fill-blanks', number);
export const previewEnumeration = (number: number): void => preview('enumeration', number);
export const previewEssay = (number: number): void => preview('essay', number);

export const previewQuestions = (): void => previewQuestionsForPage(1);
/** Page 1 read as multiple choice, whatever its type. */
export const previewQuestionsOld = (): void => preview('multiple-choice', 1);
