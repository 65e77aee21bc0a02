/*
 * Drives the question screen in a browser: a test puts a session in place with open, acts by
 * clicks, input events or simulated keys, and then reads the DOM and currentSession. Functions of
 * the page that lead away from the questions are replaced by the spies in others. Before each test
 * the markup, storage, spies and timers are reset, so no test relies on what another left behind.
 * The groups cover keeping and setting answers, the order of questions, pages altered by a
 * translator or reader, and the countdown; a last test covers the words on saving.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import '../../core';
import '../../ui';
import '../../ui/styles/index.css';
import { listenForActions } from '../../core/actions';
import { page, publish } from '../../core/page';
import { currentSession, emptySession, replaceSession, type Session } from '../../core/session/session';
import { stopSession } from '../../core/session/stop-session';
import type { Lesson } from '../../domain/lessons/lesson';
import type { Question, QuestionPage, QuestionType } from '../../domain/question-format/question';
import { aLesson } from '../../testing/records';
import { findAll, isVisible, showScreen, until } from '../../testing/screen';
import { translatePage } from '../../testing/translator';
import { preventAccidentalInput } from '../../ui/accidental-input';
import { followTranslation } from '../../ui/translated-text';
import '..';
import { beginSending } from '../attempt/save-state';
import dialog from './lifeline.html?markup';
import screen from './question-screen.html?markup';

const others = {
  // A plain function and not a spy, so clearing the mocks does not touch it and its calls are not
  // counted.
  isDemoSession: () => true,
  showLanding: vi.fn(),
  showResults: vi.fn(),
  closeStudentLogoutModal: vi.fn(),
  autoSubmitQuiz: vi.fn(),
  submitQuiz: vi.fn(),
};
// Called once at load and not in beforeEach, so that whatever they attach is not attached again
// for every test.
listenForActions();
preventAccidentalInput();

const letters = [
  { letter: 'A', text: 'Largest planet' },
  { letter: 'B', text: 'Red planet' },
];
const planets = ['Mars', 'Jupiter'];

const choice = (question: string): Question => ({
  type: 'multiple-choice',
  question,
  options: ['One', 'Two', 'Three'],
});

/**
 * One question per item: all share the text and totalItems, and itemIndex runs from 0 to count -
 * 1. Because type and text agree, groupOf on the question screen sees them as one group.
 */
const enumeration = (question: string, count: number): Question[] =>
  Array.from({ length: count }, (_, itemIndex) => ({
    type: 'enumeration-item',
    question,
    itemIndex,
    totalItems: count,
  }));

/**
 * Gives every page the number 1. That is not the number on the screen: one page with three choices
 * opens as three pages, as "Page 3 of 3" below shows. A test that needs distinct numbers from the
 * start overrides pageNumber.
 */
const pageOf = (type: QuestionType, ...questions: Question[]): QuestionPage => ({
  pageNumber: 1,
  type,
  questions,
});

/**
 * The order of the spreads decides who wins: the empty session comes first, then a started
 * attempt, then the test's own session fields, which may replace any of these. Lesson fields are
 * merged into the lesson record instead. The questions are on the page when this returns, but the
 * palette is drawn only after a paint, so tests that read it wait with until.
 */
function open(
  questionPages: QuestionPage[],
  session: Partial<Session> = {},
  lesson: Partial<Lesson> = {},
): void {
  replaceSession({
    ...emptySession(),
    student: { lrn: '123456789012' },
    lesson: aLesson({ id: 7, code: 'ABC123', questionPages, ...lesson }),
    assignedSet: 'SET 1',
    assessmentStarted: true,
    quizStartTime: Date.now(),
    ...session,
  });
  page.loadQuiz();
}

/**
 * The "!" only satisfies the type checker. Without a match the result is still null, which text
 * turns into undefined, while isShown and press throw.
 */
const find = <E extends Element = HTMLElement>(selector: string) => document.querySelector<E>(selector)!;
const text = (selector: string) => find(selector)?.textContent?.replace(/\s+/g, ' ').trim();
const isShown = (id: string) => !find(`#${id}`).hidden;
const press = (selector: string) => find(selector).click();

/**
 * Sets the whole value at once and sends one bubbling input event. No key, focus or change event
 * takes place, so tests about keys and focus use userEvent instead.
 */
function type(name: string, value: string): void {
  const field = find<HTMLInputElement>(`[name="${name}"]`);
  field.value = value;
  field.dispatchEvent(new InputEvent('input', { bubbles: true }));
}

beforeEach(() => {
  // A test on the time leaves fake timers behind, so the real ones come back before anything else
  // runs.
  vi.useRealTimers();
  stopSession();
  // Forgets earlier calls, so that toHaveBeenCalledOnce counts those of one test alone.
  vi.clearAllMocks();
  publish(others);
  sessionStorage.clear();
  localStorage.clear();
  const lessonPage = `<div id="student-lesson-page" class="page active">${screen}</div>`;
  showScreen(`${lessonPage}<div id="modal-overlay" class="modal-overlay"></div>${dialog}`);
  find('#assessment-section').hidden = false;
});

describe('answers', () => {
  const question = 'Why?';
  const item = { question, leftItem: 'Mars', allLeftItems: planets, rightItems: letters, pairIndex: 0 };
  const grouped: Question = { type: 'matching', question, leftItems: planets, rightItems: letters };
  const pairs: Question = { type: 'matching', question, pairs: [{ left: 'H2O' }, { left: 'NaCl' }] };

  // Each row gives a name, the question, what is typed into which field, and the one string that
  // must be stored. Blanks, case and markup stay as typed. Matching boxes are joined with "|" by
  // position, so an "A" in pair 1 with pair 0 left empty is stored as "|A".
  test.each<[string, Question, Record<string, string>, string]>([
    ['identification', { type: 'identification', question }, { 'question-0': ' gravity ' }, ' gravity '],
    ['fill in the blank', { type: 'fill-blanks', question }, { 'question-0': '100' }, '100'],
    ['matching item', { type: 'matching-item', ...item }, { 'question-0': 'b' }, 'b'],
    ['enumeration item', enumeration(question, 1)[0], { 'question-0': '<b>"Red"</b>' }, '<b>"Red"</b>'],
    ['enumeration', { type: 'enumeration', question }, { 'question-0': 'red\nblue' }, 'red\nblue'],
    ['essay', { type: 'essay', question }, { 'question-0': 'Because.' }, 'Because.'],
    ['matching columns', grouped, { 'question-0-pair-1': 'A' }, '|A'],
    ['matching pairs', pairs, { 'question-0-pair-0': 'water', 'question-0-pair-1': 'salt' }, 'water|salt'],
    ['matching without either', { type: 'matching', question }, { 'question-0': '1-B' }, '1-B'],
  ])('%s: kept as typed, set, and shown again locked', (_, given, typed, stored) => {
    open([pageOf(given.type, given)]);
    for (const [name, value] of Object.entries(typed)) type(name, value);
    expect(currentSession.currentAnswers).toEqual({ 'question-0': stored });
    expect(text('#q-status-0')).toBe('Answered');
    // Looked for in its JSON form, because a line break or a quote is escaped in the stored
    // session.
    expect(sessionStorage.getItem('ovrana_session')).toContain(JSON.stringify(stored));

    press('#btn-set-answer-0');
    expect(text('#q-status-0')).toBe('Answer Set');
    // Compared with what was typed per field and not with the stored string, because a joined
    // matching answer has to be split over its boxes again.
    for (const [name, value] of Object.entries(typed)) {
      const field = find<HTMLInputElement>(`[name="${name}"]`);
      expect([field.value, field.disabled, field.readOnly]).toEqual([value, true, true]);
    }
  });

  test('a choice is kept by its position, and the other page brings its own', () => {
    // A saved 0 that is a number, and falsy, must still check the option with value "0" and count
    // as selected, although a click stores a string.
    open([pageOf('multiple-choice', choice('First'), choice('Second'))], {
      currentAnswers: { 'question-1': 0 },
    });
    press('[name="question-0"][value="2"]');
    expect(currentSession.currentAnswers['question-0']).toBe('2');
    press('#btn-set-answer-0');
    press('#next-page-btn');
    expect(text('.question-text')).toBe('Q2: Second');
    expect(find<HTMLInputElement>('[name="question-1"]:checked').value).toBe('0');
    expect(text('#q-status-1')).toBe('Option Selected (Click Set Answer)');
  });

  // The pages reuse the same radio buttons, so a check could linger from the page before. The
  // sequence passes from a choice to none, from none to a choice, and between two pages with the
  // same choice. The page without a choice holds an empty string and must show nothing checked.
  test('paging shows each question with its own choice, whichever the last one had', () => {
    const chosen = ['2', '0', undefined, '1', '1', '2'];
    const currentAnswers = Object.fromEntries(chosen.map((value, n) => [`question-${n}`, value ?? '']));
    const pages = chosen.map((_, n) => ({
      ...pageOf('multiple-choice', choice(`Q${n}`)),
      pageNumber: n + 1,
    }));
    open(pages, { currentAnswers });
    const shown = pages.map(({ pageNumber }) => {
      page.loadQuizPage(pageNumber);
      return find<HTMLInputElement>('#quiz-questions :checked')?.value;
    });
    expect(shown).toEqual(chosen);
  });

  // Two or more options are shown as the lesson gives them. A single option, or none at all, is
  // replaced by True and False.
  test.each([
    [['Fact', 'Opinion'], 'A) Fact B) Opinion'],
    [['One', 'Two', 'Three'], 'A) One B) Two C) Three'],
    [['True'], 'A) True B) False'],
    [undefined, 'A) True B) False'],
  ])('true or false shows the choices as written: %j', (options, shown) => {
    open([pageOf('true-false', { type: 'true-false', question: 'a', options })]);
    expect(text('.answer-options')).toBe(shown);
  });

  test('Enter in a text box goes on to Set Answer instead of handing everything in', () => {
    open([pageOf('identification', { type: 'identification', question: 'a' }), pageOf('essay', choice('b'))]);
    type('question-0', 'x');
    // It has to be cancelable, or defaultPrevented would stay false whatever the handler did.
    const enter = new KeyboardEvent('keydown', { key: 'Enter', bubbles: true, cancelable: true });
    find('[name="question-0"]').dispatchEvent(enter);
    expect(enter.defaultPrevented).toBe(true);
    expect(document.activeElement?.id).toBe('btn-set-answer-0');
  });

  test('a letter typed into a matching box takes the place of the one before', async () => {
    const items = [0, 1].map((pairIndex): Question => ({ type: 'matching-item', ...item, pairIndex }));
    open([pageOf('matching', ...items)], { currentAnswers: { 'question-1': 'a' } });
    await userEvent.click(find('.letter-box'));
    // In the first box "a" replaces "b". Tab then leads to the second box, where "b" replaces the
    // saved "a".
    await userEvent.keyboard('ba{Tab}b');
    expect(currentSession.currentAnswers).toEqual({ 'question-0': 'a', 'question-1': 'b' });

    open([pageOf('matching', items[0])]);
    // Here the letter after Enter must be dropped: in a box that holds one letter it would replace
    // the answer, not complete it.
    await userEvent.type(find('.letter-box'), 'a{Enter}b');
    expect(currentSession.currentAnswers).toEqual({ 'question-0': 'a' });
  });

  // Covers a box that was filled and emptied again, and a text of blanks only. Pressing Set Answer
  // on either must leave no lock and show the message.
  test('nothing, blanks and emptied boxes are no answer to set', () => {
    open([pageOf('matching', grouped, { type: 'essay', question })]);
    type('question-0-pair-0', 'A');
    type('question-0-pair-0', '');
    type('question-1', '  ');
    press('#btn-set-answer-0');
    press('#btn-set-answer-1');
    expect(currentSession.lockedAnswers).toEqual({});
    expect(text('.toast')).toContain('Please enter or select your answer first');
  });

  test.each([
    [' filled in ', 'filled in'],
    // Two blanks at the end, as a phone writes them
    ['filled in. ', 'filled in. '],
  ])('an answer that no event told of is taken from the card: %j', (value, stored) => {
    open([pageOf('identification', { type: 'identification', question })]);
    // Changing the value by script sends no input event, so the session knows nothing of it until
    // Set Answer reads the field itself.
    find<HTMLInputElement>('[name="question-0"]').value = value;
    press('#btn-set-answer-0');
    expect(currentSession.currentAnswers['question-0']).toBe(stored);
  });

  // With isBroughtBack set, a recorded violation leaves the count at 0. Pressing Set Answer lets
  // it count, but not necessarily at once, hence the wait for 1.
  test('"Set Answer" alone tells that the student is back after a reload: what has happened since counts', async () => {
    const given = { currentAnswers: { 'question-0': 'x' }, isBroughtBack: true };
    open([pageOf('identification', { type: 'identification', question })], given);
    page.antiCheat.activate();
    page.antiCheat.recordViolation('Tab Change');
    expect(page.antiCheat.violations).toBe(0);
    press('#btn-set-answer-0');
    await until(() => page.antiCheat.violations === 1);
  });
});

describe('the way through the questions', () => {
  const lesson = [pageOf('multiple-choice', choice('a'), choice('b'), choice('c'))];
  const answers = { 'question-0': '0', 'question-1': '0', 'question-2': '0' };
  // Reduces each palette button to its label without the leading "Question " and whether it is
  // disabled, such as ['2 - Locked', true].
  const palette = () =>
    Array.from(document.querySelectorAll<HTMLButtonElement>('.quiz-palette-item'), button => [
      button.getAttribute('aria-label')!.replace(/^Question /, ''),
      button.disabled,
    ]);

  test('one question opens the next, and the last page hands in', async () => {
    open(lesson, { currentAnswers: answers });
    await until(() => palette().length);
    expect(palette()).toEqual([
      ['1 - Available', false],
      ['2 - Locked', true],
      ['3 - Locked', true],
    ]);
    // All three questions already have a choice, but none is set. A choice alone does not open the
    // way, so Next must stay on page 1 and name Question 1.
    press('#next-page-btn');
    expect(text('.toast')).toBe(
      '🔒 Please set your answer for Question 1 before proceeding to the next page.',
    );
    expect(currentSession.currentQuizPage).toBe(1);

    // Setting an answer moves the focus to Next, and two rounds lead from page 1 to page 3.
    // Question 3 is still not set when Submit is pressed: the spy shows only that the press
    // arrives.
    for (const index of [0, 1]) {
      press(`#btn-set-answer-${index}`);
      expect(document.activeElement?.id).toBe('next-page-btn');
      press('#next-page-btn');
    }
    expect(text('#page-indicator')).toBe('Page 3 of 3');
    expect(['prev-page-btn', 'next-page-btn', 'submit-quiz-btn'].map(isShown)).toEqual([true, false, true]);
    press('#submit-quiz-btn');
    expect(others.submitQuiz).toHaveBeenCalledOnce();
  });

  test('Enter that is held down in a text sets no answer', async () => {
    open([pageOf('identification', { type: 'identification', question: 'Who?' })]);
    type('question-0', 'Riz');
    find('[name="question-0"]').focus();
    // Holds Enter through four keydown events and then lets it go. The first moves the focus to
    // Set Answer, and the repeats that land on that button must not press it. Only the fresh Enter
    // below sets the answer.
    await userEvent.keyboard('{Enter>4/}');
    expect([document.activeElement?.id, text('#q-status-0')]).toEqual(['btn-set-answer-0', 'Answered']);
    await userEvent.keyboard('{Enter}');
    expect(text('#q-status-0')).toBe('Answer Set');
  });

  test('a last letter that comes after Enter still goes into the one box of the page', async () => {
    open([pageOf('identification', { type: 'identification', question: 'Who?' })]);
    // The first Enter moves to Set Answer, the late "o" still reaches the box, and the second
    // Enter leads to the button again without pressing it. So the name is complete but not yet
    // set, and a third Enter sets it.
    await userEvent.type(find('[name="question-0"]'), 'Emilio Aguinald{Enter}o{Enter}');
    expect([currentSession.currentAnswers['question-0'], text('#q-status-0')]).toEqual([
      'Emilio Aguinaldo',
      'Answered',
    ]);
    await userEvent.keyboard('{Enter}');
    expect(text('#q-status-0')).toBe('Answer Set');
  });

  // After the first press something else can stand or act under the pointer: the way to change the
  // answer after Set Answer, and Submit after Next, because page 2 is the last. The second press
  // must trigger neither.
  test('the second press of a double one neither hands in nor asks for a lifeline', async () => {
    open([pageOf('multiple-choice', choice('First?')), pageOf('multiple-choice', choice('Second?'))]);
    press('[name="question-0"]');
    await userEvent.dblClick(find('#btn-set-answer-0'));
    expect(find('#lifeline-confirm-modal').classList).not.toContain('active');
    await userEvent.dblClick(find('#next-page-btn'));
    expect(isVisible('submit-quiz-btn')).toBe(true);
    expect(others.submitQuiz).not.toHaveBeenCalled();
  });

  test('Tab within an essay, or on the way to the next box, costs no letter and sets no answer', async () => {
    const [river, lake] = enumeration('Name two waters', 2);
    open([pageOf('essay', { type: 'essay', question: 'Tell of them' }, river, lake)]);
    // Focuses the field, presses Tab the given number of times and types wherever that leads. A
    // space presses a focused button, so texts with blanks would also reveal an answer set by
    // mistake.
    const typeWithTabs = async (field: HTMLElement, tabs: number, text: string) => {
      field.focus();
      for (let n = 0; n < tabs; n += 1) await userEvent.tab();
      await userEvent.keyboard(text);
    };
    await typeWithTabs(find('textarea'), 1, 'They are');
    await typeWithTabs(find('textarea'), 1, 'old and wide.');
    // No blank stands between "are" and "old": Tab itself adds nothing, and the second text is
    // added at the end of the first.
    expect(find<HTMLTextAreaElement>('textarea').value).toBe('They areold and wide.');
    await userEvent.type(find('[name="question-1"]'), 'Agno');
    await typeWithTabs(find('[name="question-1"]'), 1, 'Taal Lake');
    expect(find<HTMLInputElement>('[name="question-2"]').value).toBe('Taal Lake');
    expect(currentSession.lockedAnswers).toEqual({});
  });

  test('what is typed after "Next" goes into the box of the question', async () => {
    const who: Question = { type: 'identification', question: 'Who?' };
    const essays = ['Why?', 'How?'].map((question): Question => ({ type: 'essay', question }));
    open([pageOf('identification', who, { ...who, question: 'Where?' }), pageOf('essay', ...essays)]);
    await userEvent.type(find('[name="question-0"]'), 'Rizal');
    // Setting question 0 and pressing Next brings up question 1, and the same again brings up
    // question 2. In the last round Next is not pressed: once question 2 is set, the typing goes
    // on into question 3. That makes "Rizal" and three times "In Dapitan".
    for (const index of [0, 1, 2]) {
      press(`#btn-set-answer-${index}`);
      if (index < 2) press('#next-page-btn');
      // The second click of a double one takes the focus back.
      if (index === 0) find('#next-page-btn').focus();
      await userEvent.keyboard('In Dapitan');
    }
    expect(Object.values(currentSession.currentAnswers)).toEqual(['Rizal', ...Array(3).fill('In Dapitan')]);
  });

  test('a lifeline opens an answer again and closes the way behind it', async () => {
    // Locks may be keyed by index or by "question-1", and both forms have to count.
    const all = { 0: true, 'question-1': true, 2: true };
    open(lesson, { currentAnswers: answers, lockedAnswers: all, lifelineCredits: 1, currentQuizPage: 2 });
    press('.change-answer');
    expect([text('#lc-question-num'), text('#lc-credits-after')]).toEqual(['Q2', '0 left']);
    // Closing the dialog must cost nothing: the credit is spent only on confirming.
    press('[data-action="closeLifelineModal"]');
    expect(currentSession.lifelineCredits).toBe(1);

    press('.change-answer');
    press('#lc-confirm-btn');
    expect(find('#lifeline-confirm-modal').classList).not.toContain('active');
    expect(find<HTMLInputElement>('[name="question-1"]:checked').disabled).toBe(false);
    expect(text('#lifeline-counter')).toBe('Lifelines: 0');
    // Question 3 is still set, so its button can be clicked. Question 2 is open again and comes
    // before it, so the click is refused with a message that names Question 2.
    (await until(() => find('#palette-btn-2'))).click();
    expect(text('.toast')).toBe('🔒 Please set your answer for Question 2 first before proceeding.');

    press('#btn-set-answer-1');
    expect(text('.set-answer-bar')).toContain('0 Lifelines left (Answer cannot be changed)');
    // Called directly, since the bar no longer offers a change. With no credit left, the dialog
    // must stay closed.
    page.useLifelineToUnlock(1);
    expect(find('#lifeline-confirm-modal').classList).not.toContain('active');
  });

  test('on a shuffled page every item shows whose it is', () => {
    const items = [...enumeration('List 3 colors', 3), ...enumeration('Name 3 planets', 3)];
    open([pageOf('enumeration', ...items)], { assignedSet: 'SET 2' });
    // Carries the last visible heading forward, because a card whose own heading is hidden belongs
    // to the one above it.
    let shown = '';
    const shownFor = Array.from(document.querySelectorAll('.question-card'), card => {
      shown = card.querySelector('.question-context:not([hidden]) .context-question')?.textContent ?? shown;
      return shown;
    });
    // Read back from the session, since opening the lesson puts its pages into the order of the
    // assigned set. The check below makes sure that SET 2 really differs from the order given.
    const shuffled = currentSession.lesson!.questionPages![0].questions;
    expect(shuffled).not.toEqual(items);
    expect(shownFor).toEqual(shuffled.map(({ question }) => question));
    // Shown again within its items, it reads as another question, to be answered anew.
    const changes = shuffled.filter(({ question }, index) => question !== shuffled[index - 1]?.question);
    expect(findAll('.question-context:not([hidden])')).toHaveLength(changes.length);
    // Nobody who hears the page sees what stands above.
    const named = findAll('.question-card input').map(box =>
      box
        .getAttribute('aria-labelledby')!
        .split(' ')
        .map(id => document.getElementById(id)!.textContent!.trim()),
    );
    // Each box is named by two elements, and the second is the heading of its question, even where
    // that heading is hidden.
    expect(named.map(([, question]) => question)).toEqual(shownFor);
    open([pageOf('enumeration', ...items)]);
    // SET 1 keeps the items in order, so the two groups need just two headings.
    expect(findAll('.question-context:not([hidden])')).toHaveLength(2);
  });

  test('on a phone no term of a matching set breaks within its word', () => {
    const allLeftItems = ['Photosynthesis', 'Evaporation'];
    const rightItems = [{ letter: 'A', text: 'Plants make their food from light, water and air' }];
    const item = { question: 'Match', leftItem: 'Evaporation', allLeftItems, rightItems, pairIndex: 0 };
    open([pageOf('matching', { type: 'matching-item', ...item })]);
    // A text range yields a rectangle for each line it covers, so the number of different top
    // edges is the number of lines. One line means that the word was not broken.
    const linesOf = (term: Element) => {
      const range = document.createRange();
      range.selectNodeContents(term);
      return new Set(Array.from(range.getClientRects(), ({ top }) => top)).size;
    };
    const terms = findAll('.matching-columns > :first-child li');
    expect(terms.map(linesOf)).toEqual([1, 1]);
  });

  test('a saved page beyond the last opens the last, and a lesson without questions says so', () => {
    // Page 9 is brought back to the last of the three pages.
    open(lesson, { currentQuizPage: 9 });
    expect(text('#page-indicator')).toBe('Page 3 of 3');
    open([], {}, { questions: [] });
    expect(text('#quiz-questions')).toContain('No questions available');
    expect(isShown('quiz-palette-container')).toBe(false);
  });
});

describe('on a page that the browser translates or reads aloud', () => {
  const lesson = [
    pageOf('multiple-choice', choice('a'), { ...choice('b'), options: ['Four', 'Five', 'Six'] }),
  ];

  // Translating before each turn puts foreign elements around the texts that the next page would
  // reuse. The two questions have different options, so a leftover text from the other one would
  // show up here.
  test('each question stands over its own options, also where the translator ignores our mark', async () => {
    open(lesson);
    const shown = () => ['.question-text', '.answer-options', '#q-status-0, #q-status-1'].map(text);
    translatePage();
    press('[name="question-0"][value="1"]');
    press('#btn-set-answer-0');
    translatePage();
    press('#next-page-btn');
    expect(shown()).toEqual(['Q2: b', 'A) Four B) Five C) Six', 'Not Answered']);
    translatePage();
    press('#prev-page-btn');
    expect(shown()).toEqual(['Q1: a', 'A) One B) Two C) Three', 'Answer Set']);
  });

  test('a sentence that the browser reads aloud makes way for the next one', () => {
    open(lesson, { lockedAnswers: { 0: true } });
    const sentence = find('.question-text').lastChild!;
    const marked = document.createElement('msreadoutspan');
    // The wrapper has to take the node's place before it takes the node in. The node itself lives
    // on one level deeper, where a drawing that reuses elements would not expect it, so
    // loadQuizPage looks for this element and draws everything anew.
    sentence.replaceWith(marked);
    marked.append(sentence);
    press('#next-page-btn');
    expect(text('.question-text')).toBe('Q2: b');
  });

  // No page is turned here, so the full redraw of loadQuizPage does not help. The status, the bar
  // and the lifeline counter change within the question, each time after a fresh translation.
  test('what changes within a question is drawn too', async () => {
    followTranslation();
    open(lesson);
    translatePage();
    press('[name="question-0"][value="1"]');
    expect(text('#q-status-0')).toBe('Answered');
    translatePage();
    press('#btn-set-answer-0');
    expect([text('#q-status-0'), text('.set-answer-bar')]).toEqual([
      'Answer Set',
      'Answer is Final & Locked Change Answer 1 Credit (5 left)',
    ]);
    translatePage();
    press('.change-answer');
    press('#lc-confirm-btn');
    expect(text('#lifeline-counter')).toBe('Lifelines: 4');
  });
});

describe('the time', () => {
  const lesson = [pageOf('essay', { type: 'essay', question: 'Why?' })];

  test('runs from the start of the attempt, warns, and hands in once', () => {
    vi.useFakeTimers({ now: Date.parse('2026-03-02T08:00:00+08:00') });
    // Of the lesson's 30 minutes 19.5 are gone, which leaves 10:30. The fake clock must be in
    // place first, because the start is reckoned from it.
    open(lesson, { quizStartTime: Date.now() - 19.5 * 60_000 });
    expect(text('#timer-display')).toBe('10:30');
    // Lets the given minutes pass and returns what the timer's class holds besides sticky-timer.
    // The four looks fall at 10:00, 9:00, 5:00 and 4:00 left, so exactly 10 minutes give no
    // warning yet and exactly 5 are not yet danger.
    const look = (minutes: number) => {
      vi.advanceTimersByTime(minutes * 60_000);
      return find('#sticky-timer').className.replace('sticky-timer', '').trim();
    };
    expect([look(0.5), look(1), look(4), look(1)]).toEqual([
      '',
      'timer-warning',
      'timer-warning',
      'timer-danger',
    ]);
    expect(text('#quiz-news')).toBe('Less than 5 minutes left');
    // From 4:00 this leads to 0:30. The ten minutes after it run far past the end, where the
    // display must stay at 00:00 and the attempt be handed in only once.
    look(3.5);
    expect(text('#quiz-news')).toBe('Less than 1 minute left');
    look(10);
    expect(text('#timer-display')).toBe('00:00');
    expect(others.autoSubmitQuiz).toHaveBeenCalledOnce();
  });

  test('is right again after a sleep in which no timer ran', () => {
    vi.useFakeTimers();
    page.startQuizTimerWithTime(6000);
    expect(text('#timer-display')).toBe('100:00');
    // Moves the clock an hour on without running any timer. The next tick must work from the
    // clock: 6000 seconds less 3600.5 leave 2399.5, shown as 40:00. Counting ticks would still
    // show about 100 minutes.
    vi.setSystemTime(Date.now() + 3_600_000);
    vi.advanceTimersByTime(500);
    expect(text('#timer-display')).toBe('40:00');
  });

  test('has no limit where the lesson sets none, and is over where it ran out meanwhile', () => {
    vi.useFakeTimers();
    // The start lies 150 minutes back. With quizTimer at 0 that does not matter, while under the
    // usual 30 minutes the time is already over when the lesson opens.
    open(lesson, { quizStartTime: Date.now() - 9_000_000 }, { quizTimer: 0 });
    expect(text('#timer-display')).toBe('No Limit');
    vi.advanceTimersByTime(60_000);
    expect(others.autoSubmitQuiz).not.toHaveBeenCalled();
    open(lesson, { quizStartTime: Date.now() - 9_000_000 });
    // startCountdown hands in after a delay of 100 ms when no time is left, so the clock has to
    // pass that.
    vi.advanceTimersByTime(200);
    expect(others.autoSubmitQuiz).toHaveBeenCalledOnce();
  });
});

test('what is saved is said in words', () => {
  open([pageOf('identification', { type: 'identification', question: 'a' })]);
  beginSending()(true);
  expect(text('#save-state')).toBe('All answers saved');
  type('question-0', 'x');
  expect(text('#save-state')).toBe('Saved on this device');
  // beginSending marks the start of a transfer and returns a function that takes its outcome. "xy"
  // is typed while this one is under way, so its success does not cover the newest answer and must
  // not claim that all is saved.
  const sent = beginSending();
  type('question-0', 'xy');
  sent(true);
  expect(text('#save-state')).toBe('Saved on this device');
  beginSending()(false);
  expect(text('#save-state')).toBe('Not sent yet: answers are kept on this device');
  expect(text('#quiz-news')).toBe(text('#save-state'));
  // After a failure has been announced, the success that follows is announced as well, so that the
  // bad news does not stand.
  beginSending()(true);
  expect(text('#quiz-news')).toBe('All answers saved');
});
