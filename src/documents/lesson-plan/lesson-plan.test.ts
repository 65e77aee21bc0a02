/*
 * Drives the lesson plan tab through its published operations, as the dashboard would, and checks
 * the screen, the requests and the browser storage. Before each test the storage is emptied, the
 * generator is opened on a new screen, and a subject and topic are typed. Replies are replaced
 * with planReply or planFault where a test needs a special one. The state object is shared by all
 * the tests, so whatever a test leaves there reaches the next one unless it is reset.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { setGeminiKey } from '../../core/device/ai-keys';
import { TEACHER_KEYS } from '../../core/device/teacher-keys';
import { page, publish } from '../../core/page';
import type { Row } from '../../domain/basics/wire';
import { dropHiddenPage, fillStorage } from '../../testing/device';
import { enter, planReply, shownText, watchRequests } from '../../testing/generators';
import { planFault } from '../../testing/platform';
import { showScreen } from '../../testing/screen';
import { byId, field } from '../../ui/elements';
import '.';
import { state } from './state';

const ENDPOINT = 'lesson-plan-generate';
/**
 * Reads the storage afresh at each call, so it shows what was really written and not what the page
 * holds in memory.
 */
const saved = (): Row[] => JSON.parse(localStorage.getItem(TEACHER_KEYS.lessonPlans) ?? '[]');
/**
 * Gives null while the part is not being edited, which tests use to check that an editor has
 * closed.
 */
const editor = (key: string) => byId(`lp-section-body-${key}`).querySelector('textarea');

let requests: Row[];

beforeEach(() => {
  localStorage.clear();
  // Stored under the presentation generator's name, which generation falls back on when
  // getGeminiKey finds nothing. That is why a request below is expected to carry "older".
  localStorage.setItem(TEACHER_KEYS.pptGeminiKey, 'older');
  // Done before the generator opens, or the plan of the test before would be drawn in place of the
  // form.
  Object.assign(state, { generatedLessonPlan: null, currentSavedId: null });
  showScreen('<div id="lp-generator-app" hidden></div>');
  page.lpOpenGenerator();
  requests = watchRequests();
  // "Other" has to be chosen first, since the text field beside the list counts only then.
  enter('lp-subject', 'Other');
  enter('lp-subject-other', ' Robotics ');
  enter('lp-topic', ' Gears ');
});
afterEach(() => vi.restoreAllMocks());

it('asks for the subject, then for a key, before it sends anything', async () => {
  const openGuideModal = vi.fn();
  publish({ SharedApiKey: { openGuideModal } });
  // Takes away the key from the setup, so that the second press gets past the form check and stops
  // at the missing key.
  localStorage.clear();
  // A single space is trimmed to nothing, so the subject counts as missing although "Other" is
  // chosen.
  enter('lp-subject-other', ' ');
  await page.lpGenerateLessonPlan();
  expect(shownText('lp-error')).toBe('Subject and Topic are required.');
  enter('lp-subject', 'Science');
  await page.lpGenerateLessonPlan();
  expect(openGuideModal).toHaveBeenCalledOnce();
  expect(requests).toEqual([]);
});

it('opens the guide to the key that was refused, and sends the corrected one', async () => {
  const openGuideModal = vi.fn();
  publish({ SharedApiKey: { openGuideModal } });
  await planReply(ENDPOINT, { error: 'API key not valid.' }, 400);
  await page.lpGenerateLessonPlan();
  expect(shownText('lp-error')).toContain('Check your API key');
  // The second argument tells the guide that a key was refused, not that none was there.
  expect(openGuideModal.mock.calls).toEqual([[expect.any(Function), true]]);
  // This key is asked for before the older one, so it wins without the older one being removed.
  // Request 0 was the refused one, and request 1 carries the correction.
  setGeminiKey('corrected');
  await page.lpGenerateLessonPlan();
  expect(requests[1].apiKey).toBe('corrected');
});

// The cases are an error page without readable text, which leaves the status to be named; an error
// with its own text; a good status that reports failure; and a plan whose one part has no content.
// The last two give the same message, because the text sent with a good status is not shown.
it.each([
  [{ as: 'html', status: 500 }, 'API error: 500'],
  [{ status: 429, json: { error: 'Quota' } }, 'Quota'],
  [{ status: 200, json: { success: false, error: 'Not read' } }, 'Invalid lesson plan response from server'],
  [
    {
      status: 200,
      json: { success: true, lessonPlan: { title: 'Gears', sections: [{ key: 'intentions' }] } },
    },
    'Invalid lesson plan response from server',
  ],
])('stays on the form after %j', async (fault, message) => {
  await planFault({ method: 'POST', path: `/api/${ENDPOINT}`, ...fault });
  await page.lpGenerateLessonPlan();
  // The button must work again after a failure, or the teacher could not try a second time.
  expect([shownText('lp-error'), byId('lp-input-panel').hidden, field('lp-generate-btn').disabled]).toEqual([
    expect.stringContaining(message),
    false,
    false,
  ]);
});

it('sends one request for two presses, saves the plan, and updates that entry', async () => {
  // The first call runs as far as its request before it gives way, and by then it has set the busy
  // mark. The second call finds the mark and returns.
  await Promise.all([page.lpGenerateLessonPlan(), page.lpGenerateLessonPlan()]);
  // The subject arrives trimmed and the topic with its spaces, because the form trims just the
  // text typed behind "Other".
  expect(requests).toMatchObject([
    { subject: 'Robotics', topic: ' Gears ', provider: 'google-user', apiKey: 'older' },
  ]);
  page.lpEditSection('intentions');
  page.lpEditSection('ways_forward');
  editor('intentions')!.value = '';
  editor('ways_forward')!.value = 'Rest';
  page.lpSaveSectionEdit('intentions');
  // Saving one part redraws the plan, and the other editor must come through that with its typed
  // text.
  expect([editor('ways_forward')?.value, shownText('lp-section-body-intentions')]).toEqual([
    'Rest',
    expect.stringContaining('No content.'),
  ]);
  page.lpCancelSectionEdit('ways_forward');
  // Saving a part changes the plan in memory alone. The stored entry keeps the generated text
  // until the whole plan is saved.
  expect(saved()[0].lessonPlan.sections[0].content).not.toBe('');

  dropHiddenPage();
  // Empties the state as a fresh page would. The cleared part is expected back even so, although
  // the stored entry did not have it yet.
  Object.assign(state, { generatedLessonPlan: null, currentSavedId: null });
  showScreen('<div id="lp-generator-app" hidden></div>');
  page.lpOpenGenerator();
  expect(shownText('lp-section-body-intentions')).toContain('No content.');
  page.lpSaveLessonPlan();
  // One entry and not two: the plan came back together with the id of its entry.
  expect(saved().map(({ lessonPlan }) => lessonPlan.sections[0].content)).toEqual(['']);

  // The first question is answered with no and later ones with yes, so the same deletion is first
  // refused and then carried out.
  const asked = vi.spyOn(window, 'confirm').mockReturnValueOnce(false).mockReturnValue(true);
  page.lpDeleteSavedLessonPlan(saved()[0].id);
  expect([asked.mock.calls.length, saved().length]).toEqual([1, 1]);
  page.lpDeleteSavedLessonPlan(saved()[0].id);
  expect(saved()).toEqual([]);
  // The deleted plan is still open, so saving it makes a new entry.
  page.lpSaveLessonPlan();
  expect(saved()).toHaveLength(1);
});

it('saves what stands in the open editors before it calls the plan updated', async () => {
  await page.lpGenerateLessonPlan();
  for (const key of ['intentions', 'ways_forward']) {
    page.lpEditSection(key);
    editor(key)!.value = `My ${key}`;
  }
  page.lpSaveLessonPlan();
  const { sections } = saved()[0].lessonPlan;
  // In the standard reply, ways_forward is the fourth part, hence index 3.
  expect([sections[0].content, sections[3].content]).toEqual(['My intentions', 'My ways_forward']);
  expect([shownText('lp-error'), editor('intentions')]).toEqual(['Lesson plan updated.', null]);
});

it('lets a part be edited that came without its key', async () => {
  // Editors and sections are found by key, so two parts without one could not be told apart unless
  // reading the plan gave them keys.
  const sections = ['Aims', 'Tasks'].map(content => ({ label: content, content }));
  await planReply(ENDPOINT, { success: true, lessonPlan: { sections } });
  await page.lpGenerateLessonPlan();
  // Buttons come in the order drawn, not the order of the reply: the second one opens "Aims",
  // which was sent first.
  document.querySelectorAll<HTMLElement>('.lp-part button')[1].click();
  expect(document.querySelector<HTMLTextAreaElement>('.lp-part textarea')?.value).toBe('Aims');
});

it('reads parts that come by their keys, and names those without text', async () => {
  // Here the sections are an object instead of a list, with a part given either as plain text or
  // as an object with content.
  const sections = {
    intentions: 'Name the gears.',
    learning_experience: { content: 'Turn them.' },
    ways_forward: '',
  };
  await planReply(ENDPOINT, { success: true, lessonPlan: { sections } });
  await page.lpGenerateLessonPlan();
  const plan = shownText('lp-result-content');
  for (const text of ['INTENTIONS', 'Name the gears.', 'Turn them.']) expect(plan).toContain(text);
  // Shown in place of the message about saving, because the note on empty parts comes after a save
  // that worked.
  expect(shownText('lp-error')).toBe('The AI left these parts empty: WAYS FORWARD.');
});

it('hands on what stands in an open editor too, which can still be cancelled', async () => {
  const pptLoadLessonPlanForPPT = vi.fn();
  publish({ pptLoadLessonPlanForPPT });
  await page.lpGenerateLessonPlan();
  page.lpEditSection('intentions');
  editor('intentions')!.value = 'My aims';
  page.lpConvertToPPT();
  // The handoff is made from a copy of the plan with the editor's text put in. The plan itself is
  // unchanged, so cancelling brings the old text back.
  expect(pptLoadLessonPlanForPPT.mock.calls[0][0].text).toContain('My aims');
  expect(editor('intentions')?.value).toBe('My aims');
  page.lpCancelSectionEdit('intentions');
  expect(shownText('lp-section-body-intentions')).not.toContain('My aims');
});

it('keeps what stands in an open editor during a look at other tools', async () => {
  await page.lpGenerateLessonPlan();
  page.lpEditSection('intentions');
  editor('intentions')!.value = 'My aims';
  page.initLessonPlanTools();
  page.lpBackToTools();
  page.lpOpenGenerator();
  expect(editor('intentions')?.value).toBe('My aims');
});

it("keeps another tab's changes to a plan, and both plans where both changed the same part", async () => {
  await page.lpGenerateLessonPlan();
  const changeHere = (key: string, text: string) => {
    page.lpEditSection(key);
    editor(key)!.value = text;
    page.lpSaveLessonPlan();
  };
  // Writes to the storage behind the page's back, as a second tab would, so the open plan knows
  // nothing of it.
  const changeThere = (part: number, text: string) => {
    const plans = saved();
    plans[0].lessonPlan.sections[part].content = text;
    localStorage.setItem(TEACHER_KEYS.lessonPlans, JSON.stringify(plans));
  };
  const texts = () => saved().map(({ lessonPlan }) => [0, 3].map(part => lessonPlan.sections[part].content));
  changeThere(3, 'There');
  changeHere('intentions', 'Here');
  // Part 3 changed there and part 0 here, so both changes fit into one entry.
  expect([texts(), shownText('lp-error')]).toEqual([[['Here', 'There']], 'Lesson plan updated.']);
  changeThere(0, 'There too');
  changeHere('intentions', 'Here too');
  // Now both sides changed part 0. Neither text may be lost, so the plan from here stands first
  // and the other one is kept as a second entry.
  expect(texts()).toEqual([
    ['Here too', 'There'],
    ['There too', 'There'],
  ]);
  expect(shownText('lp-error')).toContain('changed in another tab');
});

it('updates a stored plan whose parts are as a model wrote them', () => {
  // Content may be a list or an object instead of text, and neither part has a key. The list is
  // joined line by line, and the first part answers to "intentions".
  const sections = [{ content: ['Aims', 'Words'] }, { content: { warmUp: 'Sing' } }];
  localStorage.setItem(TEACHER_KEYS.lessonPlans, JSON.stringify([{ id: 'lp_1', lessonPlan: { sections } }]));
  page.lpLoadSavedLessonPlan('lp_1');
  page.lpEditSection('intentions');
  expect(editor('intentions')!.value).toBe('Aims\nWords');
  editor('intentions')!.value = 'Mine';
  page.lpSaveLessonPlan();
  expect(saved().map(({ lessonPlan }) => lessonPlan.sections[0].content)).toEqual(['Mine']);
});

it('goes back to the form for the next plan, and asks where the last one is not saved', async () => {
  // Every question is answered with no, so a plan may be left only where nothing is asked.
  const asked = vi.spyOn(window, 'confirm').mockReturnValue(false);
  await page.lpGenerateLessonPlan();
  page.lpEditSection('intentions');
  editor('intentions')!.value = 'Mine';
  page.lpNewLessonPlan();
  // An open editor alone makes the plan count as unsaved. The refusal must leave both the plan and
  // the typed text in place.
  expect([asked.mock.calls.length, editor('intentions')!.value]).toEqual([1, 'Mine']);
  page.lpSaveLessonPlan();
  page.lpNewLessonPlan();
  // The count stays at 1, so after saving the form came back without a question.
  expect([asked.mock.calls.length, byId('lp-input-panel').hidden]).toEqual([1, false]);
});

it('asks before the page is left with a typed form, and no longer once its plan is saved', async () => {
  // dispatchEvent answers false when a listener has cancelled the event, which is how a page asks
  // before it is left. The event must be cancelable for that to show.
  const asks = () => !dispatchEvent(new Event('beforeunload', { cancelable: true }));
  expect(asks()).toBe(true);
  await page.lpGenerateLessonPlan();
  expect(asks()).toBe(false);
});

it('counts aims for the next plan as typed until it is generated, also after a look at a saved one', async () => {
  const asks = () => !dispatchEvent(new Event('beforeunload', { cancelable: true }));
  await page.lpGenerateLessonPlan();
  page.lpNewLessonPlan();
  enter('lp-competency', 'Explain levers');
  page.lpLoadSavedLessonPlan(saved()[0].id);
  page.lpSaveLessonPlan();
  // The open plan is saved, but the competency typed for the next one has not been used yet, so
  // leaving would still lose it.
  expect(asks()).toBe(true);
  page.lpNewLessonPlan();
  dropHiddenPage();
  // Clears the form and its typed mark as a new page would. Both must come back when the generator
  // opens.
  Object.assign(state, { form: { ...state.form, competency: '' }, isFormTyped: false });
  showScreen('<div id="lp-generator-app" hidden></div>');
  page.lpOpenGenerator();
  expect([field('lp-competency').value, asks()]).toEqual(['Explain levers', true]);
  await page.lpGenerateLessonPlan();
  page.lpNewLessonPlan();
  page.lpLoadSavedLessonPlan(saved()[0].id);
  // Generating has used up the typed form, so looking at a saved plan leaves nothing to ask about.
  expect(asks()).toBe(false);
});

it('keeps the form for the next plan during a look at a saved one, and the name of a plan whose reply had none', async () => {
  const form = () => ['subject', 'grade', 'topic', 'no-of-sessions'].map(name => field(`lp-${name}`).value);
  await planReply(ENDPOINT, { success: true, lessonPlan: { sections: [{ content: 'Aims' }] } });
  enter('lp-grade', 'Grade 5');
  await page.lpGenerateLessonPlan();
  page.lpNewLessonPlan();
  const next = ['Mathematics', 'Grade 6', 'Fractions', '3'];
  for (const [index, name] of ['subject', 'grade', 'topic', 'no-of-sessions'].entries())
    enter(`lp-${name}`, next[index]);
  page.lpLoadSavedLessonPlan(saved()[0].id);
  // The heading comes from the form the plan was made with, not from the Mathematics form typed
  // since.
  expect(shownText('lp-result-content')).toMatch(/^Gears\s+Robotics • 1 session\n/);
  page.lpSaveLessonPlan();
  expect(saved()).toMatchObject([{ title: ' Gears ', subject: 'Robotics', grade: 'Grade 5' }]);
  page.lpNewLessonPlan();
  expect(form()).toEqual(next);
});

it('draws an odd plan as text, with the focus part first', async () => {
  const sections = [
    null,
    { key: '"><img>', content: '<img src=x>' },
    { key: 'learning_experience', label: 7 },
  ];
  // An object whose toString is a number throws when it is turned into text, so such values must
  // be caught before they are drawn.
  const lessonPlan = { title: { toString: 1 }, noOfSessions: { toString: 1 }, materials: [null], sections };
  await planReply(ENDPOINT, { success: true, lessonPlan });
  await page.lpGenerateLessonPlan();
  const headings = [...document.querySelectorAll<HTMLElement>('.lp-part h4')].map(
    ({ innerText }) => innerText,
  );
  // The empty first part takes the key "intentions", and the label 7, which is no text, gives way
  // to the key.
  expect(headings).toEqual(['Preview Focus learning_experience', 'intentions', '"><img>']);
  expect(document.querySelector('img')).toBeNull();
});

it('reads a plan that came as JSON in a fence', async () => {
  const lessonPlan = `\`\`\`json\n${JSON.stringify({ title: 'Rain', sections: [{ key: 'a', content: 'Drops' }] })}\n\`\`\``;
  await planReply(ENDPOINT, { success: true, lessonPlan });
  await page.lpGenerateLessonPlan();
  expect(shownText('lp-result-content')).toContain('Drops');
});

it('says when a plan could be neither saved nor copied', async () => {
  fillStorage();
  await page.lpGenerateLessonPlan();
  // Nothing was stored, so no later message may cover this one, and the plan must still be on the
  // screen.
  expect(shownText('lp-error')).toBe('Could not save. Browser storage may be full.');
  expect(shownText('lp-result-content')).toContain('Gears');
  vi.spyOn(navigator.clipboard, 'writeText').mockRejectedValue(new Error('Denied'));
  // Both the clipboard and the older copy command have to fail before copying counts as failed.
  vi.spyOn(document, 'execCommand').mockReturnValue(false);
  await page.lpCopyLessonPlan();
  expect(shownText('lp-error')).toBe('Failed to copy to clipboard.');
});

it('loads a saved plan and hands it to the presentation generator', () => {
  const pptLoadLessonPlanForPPT = vi.fn();
  publish({ pptLoadLessonPlanForPPT });
  localStorage.setItem(
    TEACHER_KEYS.lessonPlans,
    JSON.stringify([
      { id: 'lp_1', lessonPlan: { title: 'Rain', subject: 'Weather', competency: 'Tell rain' } },
    ]),
  );
  const aims = () => ['lp-competency', 'lp-learning-objectives'].map(id => field(id).value);
  for (const id of ['lp-competency', 'lp-learning-objectives']) enter(id, 'Typed');
  page.lpLoadSavedLessonPlan('lp_1');
  // Typed aims win over those of the loaded plan. Once the typed mark is off, the plan fills the
  // form, and the objectives it lacks become empty.
  expect(aims()).toEqual(['Typed', 'Typed']);
  state.isFormTyped = false;
  page.lpLoadSavedLessonPlan('lp_1');
  expect(aims()).toEqual(['Tell rain', '']);
  expect([field('lp-topic').value, field('lp-subject').value, field('lp-subject-other').value]).toEqual([
    'Rain',
    'Other',
    'Weather',
  ]);
  page.lpConvertToPPT();
  // The stored plan names no session, so the default goes along.
  expect(pptLoadLessonPlanForPPT).toHaveBeenCalledWith({
    text: expect.stringMatching(/^Rain\n/),
    subject: 'Weather',
    session: 'Session 1',
  });
});
