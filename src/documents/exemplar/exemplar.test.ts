/*
 * Drives the exemplar screen in a real browser through its own markup and checks what a teacher
 * would see, what is sent to the server and what is left in localStorage. A typical test fills in
 * form fields, runs a generation or a section regeneration against a mocked reply, then compares
 * the recorded alerts and requests, the drawn document and the saved list. The form, the document
 * on the screen, the shared state object and the stored history are tested together, because much
 * of the expected behaviour is about which of them wins when they disagree. The setup must empty
 * the storage and reset the state before it starts the screen, as both outlive a single test.
 */
import { jsPDF } from 'jspdf';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { TEACHER_KEYS } from '../../core/device/teacher-keys';
import { publish } from '../../core/page';
import type { QuotaHandlers } from '../../domain/ai';
import type { Row } from '../../domain/basics/wire';
import { normalizeExemplarData } from '../../domain/documents/exemplar';
import { chooseFiles, fillStorage } from '../../testing/device';
import { enter, planReply, shownText, watchRequests } from '../../testing/generators';
import { planFault } from '../../testing/platform';
import { showScreen, type, until } from '../../testing/screen';
import quotaDialog from '../../ui/dialogs/quota-dialog.html?markup';
import { byId, field } from '../../ui/elements';
import { startExemplar } from '.';
import markup from './exemplar.html?markup';
import { handleGenerate, regenerateSection } from './generate';
import { markupOf } from './preview/copy';
import { documentRoot, renderExemplarTable } from './preview/preview';
import { renderSavedList } from './saved-list';
import { state } from './state';
import { cleanCopy } from './word/clean-copy';

const GENERATE = 'lesson-exemplar-generate';
/**
 * Parses the storage anew at every call, so a test compares what was really persisted and not an
 * object in memory. A missing key reads as an empty list. The newest entry comes first, which is
 * why tests look at index 0 after a generation.
 */
const history = (): Row[] => JSON.parse(localStorage.getItem(TEACHER_KEYS.exemplars) ?? '[]');
/**
 * Matches the end of the data-field path, so 'integration' finds the cell whatever section name
 * stands before it. Where several paths end alike, the first in document order is taken, hence
 * longer tails such as '0.citation' further down. The result is looked up at each call because a
 * new drawing replaces the cells.
 */
const cell = (name: string) => document.querySelector<HTMLElement>(`[data-field$="${name}"]`)!;

let alerts: string[];
let requests: Row[];

beforeEach(() => {
  localStorage.clear();
  // The state is one object shared with the modules under test, so it is reset in place. Fields
  // that are not listed here, such as savedId, keep their value from the test before.
  Object.assign(state, { currentExemplarData: null, isEditMode: false, isUnsaved: false });
  // The quota dialog is added to the screen's markup because a later test expects it to open in
  // the same page.
  showScreen(markup + quotaDialog);
  startExemplar();
  alerts = [];
  requests = watchRequests();
  // Alerts are recorded instead of shown, and void drops the number that push returns. Since the
  // list is compared as a whole in several tests, an additional alert fails them too.
  vi.spyOn(window, 'alert').mockImplementation(text => void alerts.push(text));
  // These two fields make the form valid for a generation; a test of a refusal blanks one of them
  // again. The spaces around the topic are deliberate: requests and history entries are expected
  // to carry ' Cells ' untrimmed.
  enter('grade-level', 'Grade 7');
  enter('topic', ' Cells ');
});

// Puts back the spies on confirm and Storage.prototype as well. A setItem that still refused long
// texts, or a clock that stood still, would break the tests that follow.
afterEach(() => {
  vi.restoreAllMocks();
  vi.useRealTimers();
});

describe('the form', () => {
  // The columns are the field, its value, the field that must get the focus, and the message. The
  // focus differs from the field in the second row, where the choice of a custom subject is fine
  // in itself but its text box is still blank.
  it.each([
    ['grade-level', '', 'grade-level', 'Please select a Grade Level (Kindergarten to Grade 12).'],
    [
      'learning-area',
      'Other / Custom Subject',
      'learning-area-other',
      'Please select or enter a Learning Area / Subject.',
    ],
    ['topic', ' ', 'topic', 'Please provide a Content / Topic or a Learning Competency.'],
  ])('sends nothing with %s set to "%s"', async (id, value, focused, message) => {
    enter(id, value);
    await handleGenerate();
    expect([alerts, document.activeElement?.id, requests]).toEqual([[message], focused, []]);
  });

  it('keeps a teacher’s details while she types, and has no browser fill them in for a colleague after Back', async () => {
    type('#teacher-name', 'Ana Reyes');
    // Putting the screen up again without clearing the storage stands for a reload. No save button
    // is pressed in between, so the name must have been stored by the typing itself.
    showScreen(markup);
    startExemplar();
    expect(field('teacher-name').value).toBe('Ana Reyes');

    // The browser refills form fields only on a real history navigation, so the markup is loaded
    // as a page of its own in a frame, where the test can go away and come back.
    const frame = document.createElement('iframe');
    frame.src = URL.createObjectURL(new Blob([markup], { type: 'text/html' }));
    const inFrame = (id: string) => frame.contentDocument?.querySelector<HTMLInputElement>(`#${id}`);
    // A page that is left before it has loaded gets no place in the browser's history.
    const loaded = new Promise(resolve => frame.addEventListener('load', () => setTimeout(resolve)));
    // The load listener is attached before this line, because the frame starts loading once it is
    // in the page.
    document.body.append(frame);
    await loaded;
    const details = ['teacher-name', 'school-name', 'section-name'];
    // The topic is the control. Once it shows 'Ana' again after Back, the browser has done its
    // refilling, so blank details mean that they were left out and not that the check came too
    // early.
    for (const id of ['topic', ...details]) inFrame(id)!.value = 'Ana';
    frame.contentWindow!.location.href = 'about:blank';
    await until(() => frame.contentDocument && !inFrame('topic'));
    frame.contentWindow!.history.back();
    await until(() => inFrame('topic')?.value === 'Ana');
    expect(details.map(id => inFrame(id)!.value)).toEqual(['', '', '']);
  });

  it('keeps the learning area where the new grade has it', () => {
    enter('learning-area', 'Science');
    // The grades are entered one after another on the same form. Science survives Grade 8, gives
    // way to Filipino at Grade 2, and is not brought back at Grade 3, where Filipino is by then
    // the current choice.
    const areas = ['Grade 8', 'Grade 2', 'Grade 3'].map(grade => {
      enter('grade-level', grade);
      return field('learning-area').value;
    });
    expect(areas).toEqual(['Science', 'Filipino', 'Filipino']);
  });

  it('says which documents the exemplar had to do without', async () => {
    // Four different cases: a picture, a .doc file, a PDF whose one page has no text, and a text
    // file that is still being read when the generation starts.
    chooseFiles(
      '#notes-file-input',
      new File(['x'], 'parade.png'),
      new File(['x'], 'old.doc'),
      new File([new jsPDF().output('blob')], 'b.pdf'),
      new File(['Notes'], 'waiting.txt'),
    );
    // Waits for the moment when reading has begun but not ended. Generating now, without waiting
    // for 'Ready', is what puts "waiting.txt" among the unread files.
    await until(() => shownText('notes-file-list').includes('Processing...'));
    await handleGenerate();
    const unread = 'Made without the text of "old.doc", "b.pdf", "waiting.txt".';
    expect(shownText('status-indicator')).toContain(`${unread} Sample`);
    // The picture is missing from the first message and is named only after the switch to this
    // engine, so the report depends on the engine as well as on the file.
    document.querySelector<HTMLElement>('[value="workers-ai"]')!.click();
    await handleGenerate();
    expect(shownText('status-indicator')).toContain('Made without looking at "parade.png".');
    // The setup does not reset attached files, so the test removes its own; otherwise they could
    // go out with the requests of a later test.
    byId('clear-all-notes-files-btn').click();
  });

  it('asks whether a document of the last subject is meant for the next one too', async () => {
    chooseFiles('#notes-file-input', new File(['Cells divide.'], 'cells.txt'));
    await until(() => shownText('notes-file-list').includes('Ready'));
    // Answering false means that the file is not for the new subject. The first two generations
    // share a subject and must not ask; the third, for English, asks once and then goes out
    // without the file, which gives the counts 1, 1, 0.
    const asked = vi.spyOn(window, 'confirm').mockReturnValue(false);
    await handleGenerate();
    await handleGenerate();
    enter('learning-area', 'English');
    await handleGenerate();
    expect(asked.mock.calls).toEqual([[expect.stringContaining('attached from Filipino: cells.txt.')]]);
    expect(requests.map(({ attachedFiles }) => attachedFiles.length)).toEqual([1, 1, 0]);
  });

  it('sends every document with a new section, whatever the form showed when it was attached', async () => {
    await handleGenerate();
    enter('learning-area', 'English');
    // The file is attached while the form says English, although the document was made for
    // Filipino. Unlike a new generation, the regeneration has to send it without any question
    // about the subject, so the counts are 0 and 1.
    chooseFiles('#notes-file-input', new File(['Notes'], 'notes.txt'));
    await until(() => shownText('notes-file-list').includes('Ready'));
    enter('learning-area', 'Filipino');
    await regenerateSection('section4_evaluation');
    byId('clear-all-notes-files-btn').click();
    expect(requests.map(({ attachedFiles }) => attachedFiles.length)).toEqual([0, 1]);
  });

  it('sends the stored key with either engine, and keeps it out of the history', async () => {
    // The saved key comes back as 'stored' without its spaces. The later 'typed' is not saved with
    // the button, so it must not be the one that is sent.
    enter('api-key-input', ' stored ');
    byId('save-key-btn').click();
    enter('api-key-input', 'typed');
    document.querySelector<HTMLElement>('[value="workers-ai"]')!.click();
    await handleGenerate();
    expect(requests).toMatchObject([
      { subject: 'Filipino', topic: ' Cells ', provider: 'workers-ai', apiKey: 'stored' },
    ]);
    expect(byId('api-key-container').hidden).toBe(true);
    expect(history()).toHaveLength(1);
    // Searches the whole history as text, so the key is found in whatever field it might have
    // ended up.
    expect(JSON.stringify(history())).not.toContain('stored');
  });

  it('calls a key saved only when it is', () => {
    // The storage is filled before the key is entered. The comparison with a list of exactly one
    // alert also rules out a success message next to the failure.
    fillStorage();
    enter('api-key-input', 'key');
    byId('save-key-btn').click();
    expect(alerts).toEqual(['Could not save. Browser storage may be full.']);
  });

  it('unpacks into the blank standard only', async () => {
    enter('content-standard', 'Mine');
    byId('unpack-btn').click();
    await until(() => shownText('unpacked-preview'));
    expect(field('content-standard').value).toBe('Mine');
    expect(field('performance-standard').value).toContain('Cells');
  });

  it('gives each unpacked target a bullet of its own', async () => {
    const unpacked = { unpackedTargets: ['Name a cell', 'Draw one'], skills: 'Use a microscope' };
    // The planned reply has to be in place before the click that causes the request.
    await planReply('unpack-competency', { success: true, unpacked });
    byId('unpack-btn').click();
    await until(() => shownText('unpacked-preview'));
    // The two targets stand as they are, while the skills, a plain string beside the list, get a
    // label and a bullet of their own. That makes three bullets from two fields.
    const bullets = [...byId('unpacked-preview').querySelectorAll('li')].map(
      ({ textContent }) => textContent,
    );
    expect(bullets).toEqual(['Name a cell', 'Draw one', 'Skills: Use a microscope']);
  });

  it('reads unpacked targets in any form, and says when there are none', async () => {
    // Here the reply is text with a sentence in front, a fenced JSON block, and targets as a
    // record instead of a list. The record's key becomes the label, so knowledge is shown as
    // "Knowledge: Name a cell".
    const unpacked = `Here:\n\`\`\`json\n${JSON.stringify({ unpackedTargets: { knowledge: 'Name a cell' }, skills: 'Draw one' })}\n\`\`\``;
    await planReply('unpack-competency', { success: true, unpacked });
    byId('unpack-btn').click();
    await until(() => /Knowledge: Name a cell\s+Skills: Draw one/.test(shownText('unpacked-preview')));
    await planReply('unpack-competency', { success: true, unpacked: 'Sorry, I cannot do that.' });
    byId('unpack-btn').click();
    await until(() => alerts.length);
    expect(alerts[0]).toContain('Could not unpack competency: Failed to unpack competency.');
  });

  it('leaves no autofilled standard for the next lesson', async () => {
    const standards = () => ['content-standard', 'performance-standard'].map(id => field(id).value);
    byId('unpack-btn').click();
    await until(() => standards()[0]);
    // Both standards have been filled by the unpacking at this point. Typing over one of them
    // makes it the teacher's own, so from here on the two fields must be treated differently when
    // the lesson changes.
    enter('performance-standard', 'Mine');
    enter('melc', 'Describe cells');
    // 'Cels' for ' Cells ' counts as a correction of the same lesson, so the autofilled standard
    // stays. 'Volcanoes' below counts as another lesson and empties it.
    enter('topic', 'Cels');
    expect(standards()).toEqual([expect.stringContaining('Cells'), 'Mine']);
    // Assigning the value fires no input or change event, so the form's listeners do not hear of
    // the new topic. handleGenerate has to notice the change itself before it builds the request.
    field('topic').value = 'Volcanoes';
    await handleGenerate();
    expect(requests.at(-1)).toMatchObject({ contentStandards: '', performanceStandards: 'Mine' });

    // The topic changes while the unpacking is still under way. The button becoming enabled again
    // marks its end, and the late reply must then have filled in nothing for the new lesson.
    byId('unpack-btn').click();
    enter('topic', 'Earthquakes');
    await until(() => !field('unpack-btn').disabled);
    expect(standards()).toEqual(['', 'Mine']);
  });
});

describe('generation', () => {
  // The rows cover replies that look successful but hold no usable section, an error that
  // outweighs the exemplar sent along with it, bodies that are not JSON, and a refused key. A
  // status of 200 alone therefore proves nothing: the third row has both 200 and sections, and
  // must still fail.
  it.each([
    [{ status: 200, json: {} }, 'Error: Failed to generate exemplar.'],
    [{ status: 200, json: { exemplar: { meta: {} } } }, 'Error: Failed to generate exemplar.'],
    [{ status: 200, json: { error: 'Busy', exemplar: { sectionI: {} } } }, 'Error: Busy'],
    [{ as: 'html', status: 200 }, "The server's reply could not be read. What you entered is still here"],
    [{ as: 'html', status: 413 }, 'Server error (413). Try again with a shorter text or fewer files.'],
    [{ as: 'html', status: 504 }, 'Server error (504). The AI took too long'],
    [{ status: 400, json: { error: 'API key not valid' } }, 'not valid. Check your API key'],
  ])('fails on %j and leaves the earlier document', async (fault, message) => {
    // Drawn directly and not generated, so the history starts out empty. The last check can then
    // show that a failed generation stores nothing.
    renderExemplarTable({ sectionI: { integration: 'Earlier' } });
    await planFault({ method: 'POST', path: `/api/${GENERATE}`, ...fault });
    await handleGenerate();
    expect(alerts).toEqual([expect.stringContaining(message)]);
    expect(shownText('status-indicator')).toBe(alerts[0]);
    expect(shownText('generated-output')).toContain('Earlier');
    expect(history()).toEqual([]);
  });

  it('offers the quota dialog, whose retry goes out with the engine chosen there', async () => {
    const handleQuotaExceeded = vi.fn<(handlers: QuotaHandlers) => void>();
    publish({ SharedApiKey: { handleQuotaExceeded } });
    await planReply(GENERATE, { error: 'Quota exceeded' }, 429);
    await handleGenerate();
    expect([alerts, shownText('status-indicator')]).toEqual([[], '']);
    const [[handlers]] = handleQuotaExceeded.mock.calls;
    // Choosing an engine sends nothing yet; the request goes out with onRetry. Two requests are
    // therefore expected, the refused one with gemini and the retry with workers-ai.
    handlers.onUseWorkers!();
    await handlers.onRetry!();
    expect(requests.map(({ provider }) => provider)).toEqual(['gemini', 'workers-ai']);

    // The storage has refused the new keys, and still holds the exhausted one.
    localStorage.setItem(TEACHER_KEYS.geminiKey, 'exhausted');
    // A refused Groq key must lead back to the dialog, now with groq named as the provider. The
    // handlers of the first call stay usable for the next attempt.
    handlers.onUseGroq!('gsk_typo');
    await planReply(GENERATE, { error: 'Invalid API Key' }, 401);
    await handlers.onRetry!();
    expect(handleQuotaExceeded.mock.calls[1][0].provider).toBe('groq');
    handlers.onUseGroq!('gsk_1');
    await handlers.onRetry!();
    await regenerateSection('section4_evaluation');
    // The Gemini key must be sent as an empty string although the storage still holds one. The
    // section regeneration is checked along with the retry, since both have to follow the chosen
    // engine.
    const groq = { provider: 'groq', apiKey: '', groqApiKey: 'gsk_1' };
    expect(requests.slice(-2)).toMatchObject([groq, groq]);
    expect(shownText('groq-note')).toContain('Using Groq');
    expect(JSON.stringify(history())).not.toContain('gsk_1');

    // A new Gemini key ends the use of Groq: the provider goes back, the Groq key is gone from the
    // request and the note is emptied.
    handlers.onKeyUpdated!('fresh');
    await handlers.onRetry!();
    expect(requests.at(-1)).toMatchObject({ provider: 'gemini', apiKey: 'fresh' });
    expect([requests.at(-1)!.groqApiKey, shownText('groq-note')]).toEqual([undefined, '']);
    byId('clear-key-btn').click();
  });

  it('takes a bare exemplar under the lesson of the form, and says when the server changed the engine', async () => {
    enter('teacher-name', 'Mr. Abueva');
    // The sections stand at the top level here, without an exemplar property around them. The
    // lesson comes from the form, so the blank subject becomes Filipino and Week 1 beats the
    // reply's Week 5, while the school year of the reply is kept.
    await planReply(GENERATE, {
      meta: { schoolYear: '2027-2028', subject: '', weeks: 'Week 5' },
      sectionI: { integration: 'Bare' },
      gemini_quota_hit: true,
      warning: 'Other',
    });
    await handleGenerate();
    // Hides the global document for the rest of this test, so the page is reached through byId and
    // shownText.
    const document = shownText('generated-output');
    expect(document).toContain('Bare');
    expect(document).toMatch(/Filipino Grade 7\s+Quarter 1: Lesson 1 \(Week 1\) \| 2027-2028/);
    expect(document).toContain('Teacher: Mr. Abueva');
    expect(shownText('status-indicator')).toContain('Gemini free tier limit reached');
    expect(byId('ovr-quota-modal').classList).toContain('active');
  });

  it('shows the document and warns when the history refuses it', async () => {
    fillStorage();
    await handleGenerate();
    expect(shownText('generated-output')).toContain('Cells');
    expect(shownText('status-indicator')).toBe(
      'Could not save. Browser storage may be full. Sample made without a language model.',
    );
    // dispatchEvent returns false when a listener has called preventDefault, which is how a page
    // asks the browser to confirm leaving. The negation turns that into "the user is asked".
    const isAsked = !dispatchEvent(new Event('beforeunload', { cancelable: true }));
    expect(isAsked).toBe(true);
    const confirm = vi.spyOn(window, 'confirm').mockReturnValue(false);
    // The document on the screen exists nowhere else, so generating again asks first. With false
    // as the answer, the count of requests stays at 1.
    await handleGenerate();
    expect([requests.length, confirm.mock.calls.length]).toEqual([1, 1]);
  });

  it('stays at the last step while the clock goes on', () => {
    // The fake clock must be set before handleGenerate starts, or its progress display would run
    // on real timers.
    vi.useFakeTimers();
    let refuse!: (error: Error) => void;
    // The promise executor runs at once, so refuse is assigned before it is called below. Until
    // then the request hangs, and progress depends on the clock alone.
    vi.mocked(fetch).mockReturnValue(new Promise((_, reject) => (refuse = reject)));
    const running = handleGenerate();
    vi.advanceTimersByTime(4400);
    expect(shownText('gen-step-badge')).toBe('STEP 3 OF 6');
    // Together with the 4.4 seconds above this makes 64.4 seconds, shown as 01:04. The percentage
    // stays at 96, as no reply has come.
    vi.advanceTimersByTime(60_000);
    expect([shownText('gen-pct-display'), shownText('gen-timer-badge')]).toEqual(['96%', '01:04']);
    // Ends the hanging request. Returning the running promise makes the test wait until
    // handleGenerate has dealt with the failure, so nothing of it runs on into the next test.
    refuse(new Error('Offline'));
    return running;
  });

  // The first reply has no exemplar. The second has one, but with content for another section and
  // an error in the one that was asked for, so the presence of an exemplar is not enough.
  it.each([
    { success: true },
    { exemplar: { sectionI: { integration: 'x' }, section4_evaluation: { error: 'y' } } },
  ])('fails a regeneration that brings nothing for its section: %j', async reply => {
    const held = { sectionI: {}, section4_evaluation: { teacherReflection: { students: 'Mine' } } };
    renderExemplarTable(held);
    await planReply('lesson-exemplar-regenerate-section', reply);
    await regenerateSection('section4_evaluation');
    expect(requests).toMatchObject([{ section: 'section4_evaluation', exemplar: held }]);
    expect(shownText('status-indicator')).toContain('Failed to regenerate section.');
    expect(shownText('generated-output')).toContain('Mine');
    expect(history()).toEqual([]);
    expect(field('regen-s4-btn').disabled).toBe(false);
  });

  it('writes a section anew for its own lesson, also when the form is about the next one', async () => {
    await handleGenerate();
    // The competency is changed while the form is still about the document's lesson, so it belongs
    // to the document. The values entered after the first regeneration describe Grade 8 and must
    // not reach the second request.
    enter('melc', 'Describe a cell');
    await regenerateSection('section3_procedures');
    enter('grade-level', 'Grade 8');
    enter('topic', 'Volcanoes');
    enter('melc', 'Describe a volcano');
    await regenerateSection('section3_procedures');
    const own = { gradeLevel: 'Grade 7', topic: ' Cells ', competency: 'Describe a cell' };
    expect(requests.slice(1)).toMatchObject([own, own]);
    // Each regeneration adds an entry and leaves the earlier versions, so one generation and two
    // regenerations make three. The last one listed is the oldest and was made before the
    // competency was typed.
    expect(history()).toMatchObject([own, own, { topic: ' Cells ' }]);
  });

  it('a regenerated section leaves the others as they are', async () => {
    await handleGenerate();
    const { section3_procedures } = history()[0].data;
    // The new section brings instructions and nothing else. What it lacks is filled from the
    // earlier text, and the status has to say so, with the server's own warning after it.
    const section4_evaluation = { formativeAssessment: { instructions: 'Fresh' } };
    const reply = { exemplar: { section4_evaluation }, warning: 'Check it.' };
    await planReply('lesson-exemplar-regenerate-section', reply);
    await regenerateSection('section4_evaluation');
    expect(history()[0].data).toMatchObject({ section3_procedures, section4_evaluation });
    expect(shownText('status-indicator')).toBe(
      'Section IV: Evaluation came back incomplete. What was missing keeps its earlier text. Check it.',
    );
  });
});

describe('the document', () => {
  it('draws any value in any field as text', async () => {
    await handleGenerate();
    const sample = JSON.stringify(state.currentExemplarData);
    // Markup and a script address test that values are drawn as text. The last value is an object
    // whose toString is not a function, so turning it into a string directly would throw.
    for (const odd of [
      '<img src=x onerror=alert(1)>',
      'javascript:alert(1)',
      null,
      7,
      [null],
      { toString: 1 },
    ]) {
      // The reviver runs for every value in the sample. This line replaces the leaves, the next
      // one swaps each list for a list of one odd item, and the third puts the odd value where a
      // list was expected. As typeof null is 'object', a null in the sample stays.
      const leaves = JSON.parse(sample, (_, value) => (typeof value === 'object' ? value : odd));
      const items = JSON.parse(sample, (_, value) => (Array.isArray(value) ? [odd] : value));
      const lists = JSON.parse(sample, (_, value) => (Array.isArray(value) ? odd : value));
      for (const exemplar of [{ ...leaves, section2_resources: [{ url: odd }] }, items, lists, odd]) {
        renderExemplarTable(exemplar);
        // The number has to be the same for every input. An image or link made from the odd value
        // would raise it, and a document that was not drawn would lower it.
        expect(byId('generated-output').querySelectorAll('.exemplar-container, img, a')).toHaveLength(2);
      }
    }
  });

  it('shows lists, records and tables in words, and letters the choices that a key names', () => {
    // The answer is a bare letter while the options have none, so the letters have to be added for
    // "A" to mean Iraq.
    const multipleChoiceQuestions = [{ question: 'Where?', options: ['Iraq', 'Egypt'], answer: 'A' }];
    renderExemplarTable({
      section1_curriculum: {
        integration: { Filipino: 'Essay', Science: ['Floods', 'Soil'] },
        contentStandards: '| River | People |\n|:--|---|\n| Nile | Egypt |',
      },
      section4_evaluation: {
        formativeAssessment: { multipleChoiceQuestions, notesToTeachers: ['Bring a map.', 'Wait.'] },
      },
    });
    const document = shownText('generated-output');
    // A record becomes one line per key, with a list below its key. The table loses its outer bars
    // and its dashed row.
    for (const text of [
      'Filipino: Essay\nScience:\nFloods\nSoil',
      'River | People\nNile | Egypt',
      'A) Iraq\nB) Egypt',
      'Bring a map.\nWait.',
    ])
      expect(document).toContain(text);
  });

  it.each(['SY 2026-2027', 'S.Y. 2026-2027', 'School Year 2026-2027', '2026-2027'])(
    'names the school year of "%s" once',
    schoolYear => {
      // The sentence in the document has the words "School Year" itself, so any such prefix in the
      // value has to be dropped. Otherwise the first row would read "School Year SY 2026-2027".
      renderExemplarTable({ meta: { schoolYear } });
      expect(shownText('generated-output')).toContain('during the School Year 2026-2027.');
    },
  );

  it('writes back only what was changed, and stays editable after a new drawing', async () => {
    const held = { sectionI: { contentStandards: 'Old' } };
    renderExemplarTable(held);
    byId('edit-btn').click();
    // This cell is entered and left without typing. It shows the placeholder 'None provided',
    // which must not be written into the data as if it were the teacher's text.
    await userEvent.click(cell('performanceStandards'));
    await userEvent.click(cell('integration'));
    await userEvent.keyboard('One{Enter}{Enter}Two{Enter}Three');
    byId('edit-btn').click();
    // Two presses of Enter make a blank line and one makes a line break. The changed data is held
    // under section1_curriculum with the old standard carried over, and the untouched performance
    // standard does not appear at all.
    expect(state.currentExemplarData).toEqual({
      sectionI: { contentStandards: 'Old' },
      section1_curriculum: { contentStandards: 'Old', integration: 'One\n\nTwo\nThree' },
    });
    expect(cell('performanceStandards').innerText).toBe('None provided');

    byId('edit-btn').click();
    // Drawn while editing is still on, so the new cells have to be made editable as well.
    renderExemplarTable({ sectionI: { integration: 'New' } });
    expect([cell('integration').innerText, cell('integration').isContentEditable]).toEqual(['New', true]);
  });

  it('takes an undo back to the cell that was edited before', async () => {
    renderExemplarTable({ section1_curriculum: { contentStandards: 'One', integration: 'Two' } });
    byId('edit-btn').click();
    for (const name of ['contentStandards', 'integration']) {
      await userEvent.click(cell(name));
      await userEvent.keyboard('{End}!');
    }
    // Control is held for two presses of z. The first undoes the exclamation mark in the second
    // cell, and the next has to go back to the first cell although the focus has left it.
    await userEvent.keyboard('{Control>}zz{/Control}');
    byId('edit-btn').click();
    expect([cell('contentStandards').innerText, cell('integration').innerText]).toEqual(['One', 'Two']);
  });

  it('keeps the lines of a cell that is hidden before it loses the focus', () => {
    renderExemplarTable({ section1_curriculum: { integration: 'One\nTwo' } });
    byId('edit-btn').click();
    cell('integration').focus();
    cell('integration').append('!');
    // innerText of an element that is not rendered gives the same as textContent, without the line
    // breaks of the layout. The lines must therefore survive even though the cell is hidden when
    // it is read on blur.
    byId('exemplar-preview-panel').hidden = true;
    cell('integration').blur();
    expect(state.currentExemplarData).toEqual({ section1_curriculum: { integration: 'One\nTwo!' } });
  });

  it('lets a wrong key, question and reference be corrected, and a missing key added', () => {
    // The questions are single strings with options and key inside, and the second has no key. The
    // references come both as a string and as a record. An edit has to work on the parts that are
    // shown, whatever form the data had.
    const held = {
      resources: ['DepEd (2020). Science 7.', { citation: 'Old', url: 'https://example.com/old' }],
      sectionIII: {
        activatingPriorKnowledge: { reviewItems: ['Rain is salty.'], processingQuestions: 'Why?' },
      },
      sectionIV: {
        formativeAssessment: {
          multipleChoiceQuestions: ['Where?\nA. Cebu\nB. Manila\nAnswer: A', 'Who?\nA. Ana\nB. Ben'],
        },
      },
    };
    renderExemplarTable(held);
    byId('edit-btn').click();
    // Focus comes before the change and blur after it, as with real typing. Setting innerText
    // turns the newlines in the text into separate lines.
    const edit = (name: string, text: string) => {
      cell(name).focus();
      cell(name).innerText = text;
      cell(name).blur();
    };
    edit('0.citation', 'DepEd (2024). Science 7.');
    edit('1.url', 'https://example.com/new');
    edit('0.prompt', 'The sea is salty.');
    edit('Knowledge.processingQuestions', 'Why?\nSince when?');
    // The index in the field name starts at 0 while the document numbers from 1, so this question
    // is shown as "2. Whose?".
    edit('1.question', 'Whose?');
    edit('0.options', 'A. Cebu\nB. Davao');
    edit('0.answer', 'B');
    edit('1.answer', 'B');
    byId('edit-btn').click();
    const shown = shownText('generated-output');
    for (const text of [
      '(2024)',
      'The sea is salty.',
      'Since when?',
      '1. Where?',
      'B. Davao',
      'Answer: B',
      '2. Whose?',
    ])
      expect(shown).toContain(text);
    expect(document.querySelector<HTMLAnchorElement>('.ex-resource a')!.href).toBe('https://example.com/new');
    // The data was given under older section names, so it is compared after normalizing, which
    // puts resources under section2_resources and sectionIV under section4_evaluation.
    expect(normalizeExemplarData(state.currentExemplarData)).toMatchObject({
      section2_resources: [{ citation: 'DepEd (2024). Science 7.' }, { url: 'https://example.com/new' }],
      section4_evaluation: {
        formativeAssessment: { multipleChoiceQuestions: [{ answer: 'B' }, { answer: 'B' }] },
      },
    });
  });

  it('leaves room in the Word file and in the clipboard where teachers write by hand', async () => {
    renderExemplarTable({ sectionI: {} });
    const clipboard = document.createElement('div');
    clipboard.innerHTML = markupOf(documentRoot()!);
    // Both ways out of the screen are checked alike. A blank curriculum cell says 'None provided',
    // but the cells for remarks by hand must be blank on paper.
    for (const copy of [await cleanCopy(documentRoot()!), clipboard]) {
      const read = (name: string) => copy.querySelector(`[data-field$="${name}"]`)!.textContent.trim();
      expect(['integration', 'others.effectivePractices', 'waysForward'].map(read)).toEqual([
        'None provided',
        '',
        '',
      ]);
    }
  });

  it('bears the name that is typed after it was made, but not what is for the next lesson', async () => {
    await handleGenerate();
    enter('teacher-name', 'Ana Reyes');
    expect(shownText('generated-output')).toContain('Ana Reyes\nPrepared by');
    // A slight change to the topic counts as the same lesson, so the section name typed next still
    // goes into the document. After 'Volcanoes' the form is about another lesson, and neither the
    // dates nor the second teacher may reach the saved entry.
    enter('topic', 'Cels');
    enter('section-name', 'Rizal');
    enter('topic', 'Volcanoes');
    enter('teaching-dates', 'June 22-26');
    enter('teacher-name', 'Ben Cruz');
    expect(history()[0].data.meta).toMatchObject({
      teacher: 'Ana Reyes',
      section: 'Rizal',
      teachingDates: '',
    });
  });

  it('goes on for the form where a week was corrected there first, and then in the document', async () => {
    await handleGenerate();
    // With this the form and the document name different weeks. Once the document is corrected to
    // Week 3 too, they agree again, and the section name typed afterwards has to arrive in it.
    enter('week', 'Week 3');
    byId('edit-btn').click();
    await userEvent.fill(cell('meta.weeks'), 'Week 3');
    byId('edit-btn').click();
    enter('section-name', 'Rizal');
    expect(shownText('generated-output')).toContain('Section: Rizal');
  });

  it('lets the quarter, lesson and week be corrected, on its cover, in the history and in the form too', async () => {
    await handleGenerate();
    byId('edit-btn').click();
    await userEvent.fill(cell('meta.quarter'), 'Quarter 2');
    // Enter must not add a line to a cell that holds a single value, so the text is compared right
    // after it.
    await userEvent.keyboard('{Enter}');
    expect(cell('meta.quarter').innerText).toBe('Quarter 2');
    await userEvent.fill(cell('meta.weeks'), 'Week 3');
    await userEvent.fill(cell('meta.lessonNumber'), 'Lesson 7');
    cell('meta.lessonNumber').blur();
    // The default of an exemplar that names none would be another lesson.
    await userEvent.fill(cell('meta.lessonNumber'), '');
    byId('edit-btn').click();
    // The s flag lets the dots run across lines, so one pattern covers the cover, the title and
    // the footer in their order. Lesson 7 is expected although its cell was emptied last, since a
    // blank falls back to the value before.
    expect(shownText('generated-output')).toMatch(
      /Quarter 2\s+Lesson 7\s.*\sQuarter 2: Lesson 7 \(Week 3\).*Filipino \/ Quarter 2 \/ GRADE 7/s,
    );
    expect(shownText('saved-exemplars-list')).toContain('Quarter 2 · Week 3');
    expect([field('term').value, field('week').value]).toEqual(['Quarter 2', 'Week 3']);
  });

  it('takes no typing that a running generation would replace', async () => {
    byId('edit-btn').click();
    // Not awaited, so that the next lines run during the generation. Even a document drawn
    // meanwhile has to stay closed, and it opens again when the generation ends because editing
    // was switched on before.
    const running = handleGenerate();
    renderExemplarTable({ sectionI: { integration: 'From the history' } });
    const isOpen = () => [cell('integration').isContentEditable, !field('regen-s3-btn').disabled];
    expect(isOpen()).toEqual([false, false]);
    await running;
    expect(isOpen()).toEqual([true, true]);
  });

  it('pastes plain text', () => {
    renderExemplarTable({ sectionI: {} });
    byId('edit-btn').click();
    cell('integration').focus();
    const clipboardData = new DataTransfer();
    clipboardData.setData('text/html', '<b>Bold</b>');
    clipboardData.setData('text/plain', 'Bold');
    // A paste event made by a script inserts nothing by itself, so the text in the cell can only
    // come from the screen's own handler.
    cell('integration').dispatchEvent(
      new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }),
    );
    expect([cell('integration').innerText, cell('integration').querySelector('b')]).toEqual(['Bold', null]);
  });
});

describe('the history', () => {
  it('keeps a hundred, and asks before an older version goes, or else the oldest exemplar', async () => {
    // These are 1 + 97 + 1 = 99 entries, so the first generation makes a hundred without a
    // question. Volcanoes stands for a lesson with older versions, Rain for the oldest exemplar,
    // which has none.
    const lessons = ['Atoms', ...Array(97).fill('Volcanoes'), 'Rain'];
    const entries = lessons.map((topic, id) => ({ id: `${id}`, topic, data: {} }));
    localStorage.setItem(TEACHER_KEYS.exemplars, JSON.stringify(entries));
    const asked = vi.spyOn(window, 'confirm').mockReturnValue(false);
    const topics = () => history().map(({ topic }) => topic);
    await handleGenerate();
    expect([topics(), asked.mock.calls]).toEqual([[' Cells ', ...lessons], []]);

    enter('topic', 'Tissues');
    await handleGenerate();
    expect([topics(), state.isUnsaved]).toEqual([[' Cells ', ...lessons], true]);
    expect(shownText('status-indicator')).toContain('the older exemplars stay');
    // Two questions follow: the first is about giving up the unsaved document, the second about
    // deleting an entry. During the second, another entry arrives in the storage, so the list read
    // before the question is out of date.
    asked.mockReturnValueOnce(true).mockImplementationOnce(() => {
      // Another tab's generation ends while she reads this.
      const all = [{ id: 'other', topic: 'Other' }, ...history()];
      localStorage.setItem(TEACHER_KEYS.exemplars, JSON.stringify(all));
      return true;
    });
    await handleGenerate();
    expect(asked).toHaveBeenLastCalledWith(expect.stringMatching(/^There is no room.*Volcanoes$/s));
    // Index 97 is the last Volcanoes, an older version, so Rain stays although it is older. Only
    // the entry that was agreed on goes, which leaves 3 + 98 = 101 entries for now, and the other
    // tab's exemplar is not lost.
    expect(topics()).toEqual(['Tissues', 'Other', ' Cells ', ...lessons.toSpliced(97, 1)]);
  });

  it('asks which older exemplar may go when the storage is full, and deletes none unasked', async () => {
    await handleGenerate();
    enter('topic', 'Tissues');
    // Taken before the spy replaces it, so the mock can pass on to the real method without calling
    // itself.
    const { setItem } = Storage.prototype;
    // Half as much again as one entry needs, so one exemplar fits and two do not.
    const room = JSON.stringify(history()).length * 1.5;
    vi.spyOn(Storage.prototype, 'setItem').mockImplementation(function (this: Storage, key, text) {
      if (text.length > room) throw new DOMException('The store is full', 'QuotaExceededError');
      setItem.call(this, key, text);
    });
    // The first answer refuses the deletion, so Cells stays and Tissues is not stored. The later
    // answers accept, and Tissues then takes its place.
    const asked = vi.spyOn(window, 'confirm').mockReturnValueOnce(false).mockReturnValue(true);
    await handleGenerate();
    expect(history().map(({ topic }) => topic)).toEqual([' Cells ']);
    await handleGenerate();
    expect(history().map(({ topic }) => topic)).toEqual(['Tissues']);
    expect(asked.mock.calls.flat()).toContainEqual(expect.stringMatching(/ Cells .*Filipino/));
  });

  it('keeps the edits of its exemplar, also of a cell that the page is closed on', async () => {
    await handleGenerate();
    await handleGenerate();
    byId('edit-btn').click();
    cell('integration').focus();
    cell('integration').textContent = 'Edited';
    // The cell has not lost the focus, so this event has to save the edit by itself.
    dispatchEvent(new Event('pagehide'));
    const integration = () => history().map(({ data }) => data.section1_curriculum.integration);
    expect(integration()).toEqual(['Edited', expect.not.stringContaining('Edited')]);

    // Every entry has two buttons, Load and then delete, so index 2 is Load of the second, older
    // entry. The edit after it must go to that entry and leave the newer one alone.
    byId('saved-exemplars-list').querySelectorAll('button')[2].click();
    cell('integration').focus();
    cell('integration').textContent = 'Older';
    cell('integration').blur();
    expect(integration()).toEqual(['Edited', 'Older']);
  });

  it('leaves the edits of another tab in the entry, and asks before edits are left that have none', async () => {
    await handleGenerate();
    byId('edit-btn').click();
    const edit = (text: string) => {
      cell('integration').focus();
      cell('integration').textContent = text;
      cell('integration').blur();
    };
    // Writing to the storage directly stands for another tab. It changes a different field, so
    // both changes have to end up in the one entry.
    const [entry] = history();
    entry.data.section1_curriculum.contentStandards = 'From another tab';
    localStorage.setItem(TEACHER_KEYS.exemplars, JSON.stringify([entry]));
    edit('Edited');
    expect(history()[0].data.section1_curriculum).toMatchObject({
      contentStandards: 'From another tab',
      integration: 'Edited',
    });
    const isAsked = () => !dispatchEvent(new Event('beforeunload', { cancelable: true }));
    expect(isAsked()).toBe(false);

    // Now the other tab has changed the very field that is edited here. The edit goes into an
    // entry of its own, and the second edit must go on in that entry, so there are two entries and
    // not three.
    const [both] = history();
    both.data.section1_curriculum.integration = 'Edited there';
    localStorage.setItem(TEACHER_KEYS.exemplars, JSON.stringify([both]));
    for (const text of ['Edited here', 'Edited here again']) edit(text);
    expect(history().map(({ data }) => data.section1_curriculum.integration)).toEqual([
      'Edited here again',
      'Edited there',
    ]);
    expect(shownText('status-indicator')).toContain('changed in another tab');
    localStorage.setItem(TEACHER_KEYS.exemplars, '[]');
    edit('Edited again');
    expect(isAsked()).toBe(true);
  });

  it('leaving asks about nothing that only Load has put into the form, also once the exemplar is edited or deleted', async () => {
    const isAsked = () => !dispatchEvent(new Event('beforeunload', { cancelable: true }));
    // The form must hold no typed lesson, or leaving would ask about that and hide what is tested
    // here.
    enter('topic', '');
    const section1_curriculum = { content: { topic: 'Gears' }, learningCompetency: 'Build gears' };
    // The entry has no topic of its own and an empty meta, so the lesson has to be found in the
    // sections of the data.
    const entry = { id: '1', gradeLevel: 'Grade 9', data: { meta: {}, section1_curriculum } };
    localStorage.setItem(TEACHER_KEYS.exemplars, JSON.stringify([entry]));
    renderSavedList();
    byId('saved-exemplars-list').querySelector('button')!.click();
    expect([field('melc').value, isAsked()]).toEqual(['Build gears', false]);
    // After Back the form is as it was, without the document.
    state.savedId = '';
    expect(isAsked()).toBe(false);
    byId('saved-exemplars-list').querySelector('button')!.click();
    byId('edit-btn').click();
    await userEvent.fill(cell('learningCompetency'), 'Design gears');
    byId('edit-btn').click();
    expect(isAsked()).toBe(false);
    // The entry is gone, but the form still holds nothing that was typed. Only the competency
    // entered below is the teacher's own work, and from then on leaving asks.
    localStorage.setItem(TEACHER_KEYS.exemplars, '[]');
    expect(isAsked()).toBe(false);
    enter('melc', 'Design levers');
    expect(isAsked()).toBe(true);
  });

  it('asks once before Load costs a typed lesson, and not where the form is about a saved one', async () => {
    const asked = vi.spyOn(window, 'confirm').mockReturnValue(false);
    const load = () => byId('saved-exemplars-list').querySelector('button')!.click();
    await handleGenerate();
    load();
    expect(asked).not.toHaveBeenCalled();

    enter('topic', 'Volcanoes');
    load();
    expect([asked.mock.calls.length, field('topic').value]).toEqual([1, 'Volcanoes']);
    // Now there are two things to lose, the unsaved document and the typed lesson. They have to be
    // named in one question, so the count goes from 1 to 2 and not to 3.
    state.isUnsaved = true;
    asked.mockReturnValue(true);
    load();
    expect([asked.mock.calls.length, field('topic').value]).toEqual([2, ' Cells ']);
    expect(asked).toHaveBeenLastCalledWith(
      expect.stringMatching(/exemplar on the screen.*lesson in the form/),
    );

    // The exemplar has no notes, so these stay. Leaving would still lose them.
    enter('additional-notes', 'Speak Bikol');
    load();
    expect([asked.mock.calls.length, field('additional-notes').value]).toEqual([2, 'Speak Bikol']);
    expect(dispatchEvent(new Event('beforeunload', { cancelable: true }))).toBe(false);
  });

  it('a loaded exemplar takes its aims, dates and notes with it, and leaves what is typed for the next', () => {
    enter('topic', '');
    const section1_curriculum = { contentStandards: 'Of gears', learningCompetency: 'Build gears' };
    const texts = { performanceStandards: 'Use gears', additionalNotes: 'Speak Bikol' };
    // The aims come from different places: two from the sections of the data, the performance
    // standard and the notes from the entry itself, and the dates from meta.
    const gears = { id: '1', gradeLevel: 'Grade 9', topic: 'Gears', ...texts };
    const history = [
      { ...gears, data: { meta: { teachingDates: 'June 15-19' }, section1_curriculum } },
      { id: '2', gradeLevel: 'Grade 9', topic: 'Levers', data: { meta: {} } },
    ];
    localStorage.setItem(TEACHER_KEYS.exemplars, JSON.stringify(history));
    renderSavedList();
    // The gap skips the first entry's delete button.
    const [loadGears, , loadLevers] = byId('saved-exemplars-list').querySelectorAll('button');
    const ids = ['melc', 'content-standard', 'performance-standard', 'teaching-dates', 'additional-notes'];
    const shown = () => ids.map(id => field(id).value);
    const ofGears = ['Build gears', 'Of gears', 'Use gears', 'June 15-19', 'Speak Bikol'];
    loadGears.click();
    expect(shown()).toEqual(ofGears);
    const details = field('teaching-dates').closest('details')!;
    expect(details.open).toBe(true);
    // This exemplar has none of the five values. The fields have to be emptied, or it would be
    // shown with the aims and dates of the other one.
    loadLevers.click();
    expect(shown()).toEqual(['', '', '', '', '']);
    loadGears.click();
    details.open = false;
    // A new topic takes the loaded aims and dates away but leaves the notes. As nothing is filled
    // in, the closed details must not spring open.
    enter('topic', 'Pulleys');
    expect(details.open).toBe(false);
    expect(shown()).toEqual(['', '', '', '', 'Speak Bikol']);

    enter('teaching-dates', 'July 6-10');
    expect(details.open).toBe(true);
    enter('additional-notes', 'Speak Waray');
    vi.spyOn(window, 'confirm').mockReturnValue(true);
    // The dates and notes were typed after the topic changed, so loading an exemplar that has
    // neither leaves them in the form.
    loadLevers.click();
    expect(shown()).toEqual(['', '', '', 'July 6-10', 'Speak Waray']);

    // As Back fills the form in again
    for (const [index, text] of ['Build gears', 'Of gears', 'Use gears'].entries()) enter(ids[index], text);
    loadGears.click();
    enter('topic', 'Screws');
    expect(shown()).toEqual(['', '', 'Use gears', '', 'Speak Bikol']);
  });

  it('loads a custom learning area into the form, and deleting leaves the document', async () => {
    const data = { meta: { gradeLevel: '9', subject: 'Robotics', quarter: 'Third Quarter' }, sectionI: {} };
    const form = { gradeLevel: 'Grade 9', topic: 'Gears', term: 'Quarter 3', week: 'Week 3' };
    // The null stands for a damaged entry. It must be passed over, so that the first two buttons
    // belong to the real one.
    localStorage.setItem(TEACHER_KEYS.exemplars, JSON.stringify([null, { id: '1', ...form, data }]));
    renderSavedList();
    const [load, remove] = byId('saved-exemplars-list').querySelectorAll('button');
    vi.spyOn(window, 'confirm').mockReturnValue(true);
    load.click();
    remove.click();
    expect(shownText('saved-exemplars-list')).toBe('No saved exemplars yet.');
    // The entry is already deleted, so the request can only be built from the document and the
    // form. Its grade is expected as 'Grade 9' and not the bare '9' of the meta, with Robotics as
    // the custom subject.
    await regenerateSection('section3_procedures');
    expect(requests).toMatchObject([{ ...form, subject: 'Robotics' }]);
  });
});
