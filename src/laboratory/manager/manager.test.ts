/*
 * Drives the Laboratory Manager in a browser through its own buttons and fields, with a new
 * laboratory for every test. `ask` speaks to the platform directly and so plays the student or
 * another device, while `press` and `type` play the teacher. `faults` makes a named request fail
 * and `hold` keeps one back until it is released; both have to be set before the action that sends
 * the request. `requests`, `asked` and `said` record what was sent, asked and told, and are
 * emptied within a test where only later entries should count.
 */
import { render } from 'lit-html';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { KEYS } from '../../core/device/storage-keys';
import { page, publish } from '../../core/page';
import { storage } from '../../core/store';
import { readStudent } from '../../domain/people/student';
import { find, showScreen, type, until } from '../../testing/screen';
import { lab } from '../facade';
import {
  ask,
  asked,
  button,
  faults,
  hold,
  newLaboratory,
  press,
  QUESTIONS,
  requests,
  said,
  shows,
  textOf,
} from '../testing';
import { submittedLink } from './submitted-link';

let school: Awaited<ReturnType<typeof newLaboratory>>;
beforeEach(async () => {
  school = await newLaboratory();
});

/**
 * Looks at the latest message and is content with a part of it. Where the same words are expected
 * twice, the test has to clear `said` in between, or the old message would do.
 */
const says = (words: string) => until(() => said.mock.lastCall?.[0].includes(words));

/**
 * Waits for the first step to be drawn before it moves on. The tests below use step 7 for the
 * assessment and step 8 for "Finish".
 */
async function openPreview(step: number): Promise<void> {
  press('Open');
  await until(() => find('.mlab-step'));
  await lab.goToStep(step);
}

describe('lab codes', () => {
  it('are made once, found, refused in words and deleted', async () => {
    await school.signInTeacher();
    // Writes the existing code as a person might: in lower case, with a space after the second
    // character and a full stop and a space behind, so abc12 becomes "ab c12. ". The refusal shows
    // that it was still taken for the same code.
    type('#code-inp-av-podcast', `${school.code.toLowerCase().replace(/^../, '$& ')}. `);
    find('#code-save-av-podcast').click();
    await says('already in use');

    type('#code-inp-av-podcast', '');
    // Emptied here so that the exact comparison below covers just the two submits.
    requests.length = 0;
    const form = find('#code-save-av-podcast').form!;
    form.requestSubmit();
    // The second submit comes while the first is under way and must send nothing, hence one POST
    // and the one reload after it.
    form.requestSubmit();
    await until(() => textOf('#code-save-av-podcast') === 'Update');
    expect(requests).toEqual(['POST lab-codes', 'GET lab-codes']);

    type('#mlab-codes-search', school.code.toLowerCase());
    // Codes are part of the search text, and just one laboratory has this code.
    expect(document.querySelectorAll('.mlab-code-card:not([hidden])')).toHaveLength(1);
    press('Delete');
    expect(asked.mock.lastCall?.[0]).toContain('Its assessment goes too');
    await until(() => textOf('#code-save-av-capcut') === 'Create Code');
  });

  it('are deleted only with the work that the teacher has been told of', async () => {
    await school.signInTeacher();
    // The student comes in and hands in a link after the teacher's cards were drawn, so those
    // still say 0.
    await ask('POST', 'lab-access', { code: school.code, student_lrn: school.entrant.student_lrn });
    await ask('POST', 'lab-submissions', { ...school.entrant, output_link: 'mine' });
    // The teacher agrees to the first question, with the old numbers, and refuses the second, with
    // the new ones.
    asked.mockReturnValueOnce(true).mockReturnValueOnce(false);
    press('Delete');
    await until(() => asked.mock.calls.length === 2);
    expect(asked.mock.lastCall?.[0]).toContain('meanwhile: 1 entered, 1 submissions.');
    // Refusing the second question redraws the card, so the teacher now sees the numbers that were
    // news.
    await shows('1 entered');
    press('Delete');
    await until(() => textOf('#code-save-av-capcut') === 'Create Code');
    // The one request belongs to the second press. The first, which ended in a refusal, sent none.
    expect(requests.filter(request => request === 'DELETE lab-codes')).toHaveLength(1);
  });

  it('typed on other cards outlive a save, also when the codes could not be read after it', async () => {
    await school.signInTeacher();
    type('#code-inp-av-podcast', 'MIKROPONO');
    find('#code-act-av-capcut').click();
    // Creating the code succeeds and reading the list after it fails, so the failure line takes
    // the place of all cards.
    faults.set('GET lab-codes', 'html');
    find('#code-save-dim-chiptune').click();
    await until(() => textOf('#mlab-teacher-codes').includes('Failed to load lab codes.'));
    faults.clear();
    find('#mlab-teacher-codes button').click();
    await until(() => textOf('#code-save-dim-chiptune') === 'Update');
    // The two drafts were on cards that had left the page; they can only have come back from the
    // cache.
    expect([find('#code-inp-av-podcast').value, find('#code-act-av-capcut').checked]).toEqual([
      'MIKROPONO',
      false,
    ]);
    await openPreview(0);
    press('Back to Manager');
    await until(() => find('#code-inp-av-podcast')?.value === 'MIKROPONO');
    // The note is in the markup of all cards, so this relies on `textOf` leaving out what is
    // hidden.
    const notSaved = () => textOf('#mlab-codes-list').match(/Not saved/g)?.length;
    expect(notSaved()).toBe(2);
    // This second click brings the box back to what is stored, so its draft goes and one unsaved
    // card is left.
    find('#code-act-av-capcut').click();
    expect(notSaved()).toBe(1);
    // Ticking and unticking a box ends where it began and must leave no draft behind.
    find('#code-act-dim-chiptune').click();
    find('#code-act-dim-chiptune').click();
    expect(notSaved()).toBe(1);
  });

  it('leave the next card as it is while one is saved, and keep a correction typed meanwhile', async () => {
    await school.signInTeacher();
    // The elements are kept from the start, so the comparisons below also show that the redraw did
    // not replace them.
    const [first, second] = [find('#code-inp-av-podcast'), find('#code-inp-dim-chiptune')];
    const code = `P${school.code}`;
    const release = hold('POST lab-codes');
    await userEvent.type(first, `${code.toLowerCase()}{Enter}`);
    // Typed while the first card's request is held back, so the redraw comes in the middle of a
    // word.
    await userEvent.type(second, 'aw');
    release();
    await until(() => textOf('#code-save-av-podcast') === 'Update');
    // Goes to whatever has the focus. The word becomes "awit" only if the redraw has moved neither
    // focus nor text.
    await userEvent.keyboard('it');
    expect([first.value, document.activeElement, second.value]).toEqual([code, second, 'awit']);

    const finish = hold('PUT lab-codes');
    await userEvent.type(first, '2{Enter}');
    // The code ending in 2 has been sent by now, and the 3 comes while it is under way. The card
    // then shows the stored 2, and the field must still end in 23.
    await userEvent.type(first, '3');
    finish();
    await until(() => textOf('.mlab-code-card:has(#code-inp-av-podcast) strong') === `${code}2`);
    expect([first.value, second.value]).toEqual([`${code}23`, 'awit']);
  });

  it('can be saved after a lost reply', async () => {
    await school.signInTeacher();
    // The platform carries the request out, but its reply does not arrive, so the code exists
    // without the page knowing.
    faults.set('POST lab-codes', 'lost');
    find('#code-save-av-podcast').click();
    await says('Network error while saving lab code.');
    faults.clear();
    // This press meets the code made by the first one. Since the field is blank, the save goes on
    // as an update of that code instead of ending in a refusal.
    find('#code-save-av-podcast').click();
    await until(() => textOf('#code-save-av-podcast') === 'Update');
  });

  it('can be made anew after they were deleted elsewhere, or here under a lost reply', async () => {
    await school.signInTeacher();
    const id = school.entrant.lab_code_id;
    await ask('DELETE', `lab-codes?id=${id}`);
    // The card still offers "Update" for a code that is gone. The refusal is told, and the card is
    // loaded anew as one without a code.
    find('#code-save-av-capcut').click();
    await says('This lab code no longer exists.');
    await until(() => textOf('#code-save-av-capcut') === 'Create Code');
    find('#code-save-av-capcut').click();
    await until(() => textOf('#code-save-av-capcut') === 'Update');

    faults.set('DELETE lab-codes', 'lost');
    press('Delete');
    await says('Network error.');
    faults.clear();
    // The first deletion went through without its reply, so this one asks for a code that no
    // longer exists and must still end with an empty card.
    press('Delete');
    await until(() => textOf('#code-save-av-capcut') === 'Create Code');
  });

  it('keep what was changed on another device and not here', async () => {
    await school.signInTeacher();
    const id = school.entrant.lab_code_id;
    // Elsewhere the code gets a new name and stays active; here only the box is changed. The two
    // changes do not touch each other, so both have to survive.
    const elsewhere = { teacher_id: school.teacherId, code: `${school.code}X`, active: true };
    await ask('PUT', `lab-codes?id=${id}`, elsewhere);
    find('#code-act-av-capcut').click();
    find('#code-save-av-capcut').click();
    await until(() => textOf('.mlab-code-card .badge') === 'Inactive');
    // The field here still had the old code, which must not be written back over the new one.
    expect(textOf(`#code-val-${id}`)).toBe(elsewhere.code);
  });

  it.each(['html', 'denied'] as const)('that could not be read (%s) are not shown as none', async fault => {
    // Set before the sign-in, because that already loads the codes.
    faults.set('GET lab-codes', fault);
    await school.signInTeacher();
    press('Results');
    await until(() => textOf('#mlab-teacher-results').includes('Failed to load lab codes.'));
    faults.clear();
    // The button with the focus disappears in the redraw, and the focus is expected on the panel
    // afterwards and not lost to the body.
    button('Try Again', '#mlab-teacher-results').focus();
    press('Try Again', '#mlab-teacher-results');
    await shows('No students have entered a lab code yet.');
    expect(document.activeElement).toBe(find('#mlab-teacher-results'));
  });

  it('that come late never reach the next teacher', async () => {
    const first = school;
    const release = hold('GET lab-codes');
    const loading = first.signInTeacher();
    // Makes sure that the first teacher's request is under way before the second laboratory is set
    // up.
    await until(() => requests.includes('GET lab-codes'));
    const second = await newLaboratory();
    await second.signInTeacher();
    // The first teacher's reply arrives now, with the second teacher signed in. It must reach
    // neither the cache nor the screen of the second.
    release();
    await loading;
    press('Assessments');
    await shows(second.code);
    expect(document.body.textContent).not.toContain(first.code);
  });
});

describe('a preview', () => {
  it("neither acts nor stores for the device's student, and ends with its teacher", async () => {
    await school.addAssessment();
    await school.enter();
    // The device's earlier projects are its student's from now on.
    const owner = JSON.parse(localStorage.getItem(KEYS.labAccess)!).student_lrn.toLowerCase();
    // Taken after the student has entered, with the one entry added that the sign-in is expected
    // to make. Everything done in the preview is measured against it.
    const stored = { ...localStorage, [KEYS.firstPupil]: owner };
    await school.signInTeacher();
    expect(textOf('#mapeh-lab-portal-root')).toBe('');
    requests.length = 0;
    await openPreview(6);
    // From here on come the acts that a student's progress consists of: completing a step, ticking
    // the list, handing in a link and finishing.
    find('#mlab-step-complete').click();
    find('.mlab-checklist input').click();
    type('.mlab-upload input', 'mine');
    press('Save Link');
    await lab.goToStep(8);
    press('Finish');
    // Compares the whole storage, so an entry under an unexpected key would be noticed as well.
    expect([requests, { ...localStorage }]).toEqual([[], stored]);

    // A page change that does nothing stands in for the real one, since the test is about the
    // laboratory clearing its own screen once the teacher is gone.
    publish({ showPage: () => {} });
    storage.currentTeacher = null;
    page.showPage('landing-page');
    expect(textOf()).toBe('');
    await lab.init('mapeh-lab-portal-root');
    await shows('Exit Laboratory');
    // The student enters the same laboratory on the same device and starts at zero: nothing done
    // in the preview was counted.
    expect(textOf('.mlab-lab-cover-progress-ring')).toBe('0%');
    await lab.goToStep(7);
    await shows('Start Assessment');
    // The teacher's controls must have ended together with the preview.
    expect(button('Edit Assessment')).toBeUndefined();
  });

  it("edits each topic's own assessment", async () => {
    await school.signInTeacher();
    await openPreview(8);
    press('Finish');
    lab.selectTopic('av-podcast');
    // This topic has no code, so the id of the one previewed before must not stay behind, or its
    // assessment would be edited under the wrong topic.
    expect(lab._state.exploreLabCodeId).toBeNull();
    lab.selectTopic('av-capcut');
    expect(lab._state.exploreLabCodeId).toBe(school.entrant.lab_code_id);
    lab.backToTopics();
    press('Back to Manager');
    await shows('Lab Codes (one per laboratory)');
  });
});

describe('assessments', () => {
  it('the builder asks before it leaves a question out', async () => {
    await school.signInTeacher();
    await openPreview(7);
    await shows('No teacher assessment yet.');
    press('Create Assessment');
    type('#mlab-builder-title', 'Quiz');
    type('#mlab-builder-pages textarea', 'Q: Kept?\nA) Yes [correct]\nB) No\n\nQ: Unmarked?\nA) Yes\nB) No');
    press('Add Question Page');
    // Refused the first time, so nothing may be sent. At the second press the teacher agrees, and
    // one of the two questions is saved.
    asked.mockReturnValueOnce(false);
    press('Save Assessment');
    expect(asked.mock.lastCall?.[0]).toContain('Page 1, line 5 ("Q: Unmarked?")');
    expect(requests).not.toContain('POST lab-assessments');
    press('Save Assessment');
    // The empty second page adds nothing: the count is 1.
    await shows('1 question(s) set · Passing: 75%');
    expect(find('#mlab-assessment-builder-modal')).toBeNull();
  });

  it('the builder says that it keeps no points', async () => {
    await school.signInTeacher();
    await school.addAssessment();
    await openPreview(7);
    await shows('Edit Assessment');
    press('Edit Assessment');
    // The text format has no place for points, so the teacher is told before editing what saving
    // will do to them.
    expect(textOf('#mlab-assessment-builder-modal .notice')).toContain(
      'every question becomes worth 1 point',
    );
  });

  it('the card offers to edit what was created under a lost reply', async () => {
    await school.signInTeacher();
    await openPreview(7);
    await shows('No teacher assessment yet.');
    press('Create Assessment');
    type('#mlab-builder-title', 'Quiz');
    type('#mlab-builder-pages textarea', 'Q: Kept?\nA) Yes [correct]\nB) No');
    faults.set('POST lab-assessments', 'lost');
    press('Save Assessment');
    await says('Network error.');
    // The teacher closes the builder without a second try. The card must still have learnt that
    // the assessment exists.
    find('#mlab-assessment-builder-modal [data-close]').click();
    await shows('Edit Assessment');
  });

  // Leaves the builder open with one valid question and nothing sent, as the starting point of the
  // next two tests.
  async function writeNewAssessment(): Promise<void> {
    await school.signInTeacher();
    await openPreview(7);
    await shows('No teacher assessment yet.');
    press('Create Assessment');
    type('#mlab-builder-title', 'Quiz');
    type('#mlab-builder-pages textarea', 'Q: Kept?\nA) Yes [correct]\nB) No');
  }

  it('can be saved after a lost reply', async () => {
    await writeNewAssessment();
    faults.set('POST lab-assessments', 'lost');
    press('Save Assessment');
    await says('Network error.');
    faults.clear();
    // Changed between the two tries, so the second save has to replace what the first one stored
    // without its reply.
    type('#mlab-builder-title', 'Better quiz');
    press('Save Assessment');
    await says('Assessment saved.');
    // The assessment already there is the teacher's own, from the lost try, so there is nothing to
    // ask about.
    expect(asked).not.toHaveBeenCalled();
    expect((await school.assessment()).title).toBe('Better quiz');
  });

  it('replace one that was made meanwhile only when the teacher agrees', async () => {
    await writeNewAssessment();
    // Comes into being behind the open builder, which still believes that there is none.
    await school.addAssessment();
    type('#mlab-builder-title', 'Mine');
    asked.mockReturnValueOnce(false);
    press('Save Assessment');
    await says('already has an assessment');
    const { id, title } = await school.assessment();
    // The teacher's own title is "Mine" by now, so "Quiz" shows that the refusal left the other
    // assessment alone.
    expect(title).toBe('Quiz');
    // Changes the assessment while the teacher is answering. The answer has to be given at once
    // and cannot wait for the request, so the next read is held back until the change is stored.
    // The teacher has then agreed to replace something that no longer exists in that form and must
    // be asked again, with the new title.
    asked.mockImplementationOnce(() => {
      const release = hold('GET lab-assessments');
      void ask('PUT', `lab-assessments?id=${id}`, { title: 'Longer quiz', questions: QUESTIONS }).then(
        release,
      );
      return true;
    });
    press('Save Assessment');
    await says('Assessment saved.');
    expect(asked.mock.lastCall?.[0]).toContain('"Longer quiz"');
    expect((await school.assessment()).title).toBe('Mine');
  });

  it('replace what another device has changed only when the teacher agrees', async () => {
    await school.addAssessment();
    const { id } = await school.assessment();
    const changeElsewhere = (title: string) =>
      ask('PUT', `lab-assessments?id=${id}`, { title, questions: [...QUESTIONS, ...QUESTIONS] });
    await school.signInTeacher();
    press('Assessments');
    await shows('Assessment Overview');
    press('Edit');
    type('#mlab-assessment-title', 'Mine');
    // Comes after the form was loaded, so the form rests on an older state than the stored one.
    await changeElsewhere('Longer');
    asked.mockReturnValueOnce(false);
    press('Update Assessment');
    await says('Not saved.');
    expect((await school.assessment()).title).toBe('Longer');

    // Now the teacher agrees and the change is stored, but the reply is lost.
    faults.set('PUT lab-assessments', 'lost');
    press('Update Assessment');
    await says('Network error.');
    faults.clear();
    asked.mockClear();
    press('Update Assessment');
    await says('Assessment saved.');
    // What is stored at the third press is what this page sent itself, so it must not be taken for
    // a change from another device.
    expect([asked.mock.calls, (await school.assessment()).title]).toEqual([[], 'Mine']);
  });

  it('keep what is typed while the teacher looks at another tab, and ask before it goes', async () => {
    await school.signInTeacher();
    press('Assessments');
    await shows('Build / Edit Assessment');
    type('#mlab-assessment-code', String(school.entrant.lab_code_id));
    type('#question-q-0', 'Half written');
    press('Results');
    await shows('No students have entered');
    // Draws the whole manager anew, so the form cannot merely have stayed in a hidden panel.
    await lab.init();
    await shows('Lab Codes (one per laboratory)');
    press('Assessments');
    await until(() => find('#question-q-0')?.value === 'Half written');
    // Has to be cancelable: otherwise `preventDefault` has no effect and `defaultPrevented` stays
    // false.
    const leaving = new Event('beforeunload', { cancelable: true });
    dispatchEvent(leaving);
    expect(leaving.defaultPrevented).toBe(true);

    await openPreview(7);
    await shows('No teacher assessment yet.');
    press('Create Assessment');
    type('#mlab-builder-pages textarea', 'Q: Kept?');
    // The teacher does not want to lose the text after all, so the builder must stay open with it.
    asked.mockReturnValueOnce(false);
    find('#mlab-assessment-builder-modal [data-close]').click();
    expect(find('#mlab-builder-pages textarea').value).toBe('Q: Kept?');
  });

  it.each([
    ['form', 'Update Assessment', '#mlab-assessment-title'],
    ['builder', 'Save Assessment', '#mlab-builder-title'],
  ])('the %s stays for what is typed while it is being saved', async (editor, save, title) => {
    await school.addAssessment();
    await school.signInTeacher();
    if (editor === 'form') press('Assessments');
    else await openPreview(7);
    // The form and the builder are opened by buttons with different names; whichever is there is
    // pressed.
    await until(() => button('Edit') ?? button('Edit Assessment'));
    (button('Edit') ?? button('Edit Assessment')).click();
    const field = find(title);
    type(title, 'Sent');
    const release = hold('PUT lab-assessments');
    press(save);
    await until(() => requests.includes('PUT lab-assessments'));
    // The save with "Sent" is under way, so this part of the title is not in it.
    await userEvent.type(field, ' and');
    // Emptied so that the GET awaited below can only be the reading that follows the save.
    requests.length = 0;
    release();
    await says('Assessment saved.');
    await until(() => requests.includes('GET lab-assessments'));
    // Typed without naming a field, while the list is being refreshed. It reaches the title only
    // if the field was neither replaced nor left by the focus.
    await userEvent.keyboard(' more');
    expect([document.activeElement, field.value]).toEqual([field, 'Sent and more']);
    expect((await school.assessment()).title).toBe('Sent');
    press(save);
    // Nothing was typed during this second save, so the editor closes. That no question was asked
    // shows that the first save counts as the page's own.
    await until(() => !find(title));
    expect([asked.mock.calls, (await school.assessment()).title]).toEqual([[], 'Sent and more']);
  });

  it('the form saves untouched rows as they were loaded', async () => {
    // An empty answer is normal for an essay and has to come back as it was, not be filled in or
    // dropped.
    const essay = { type: 'essay', question: 'Why?', answer: '', points: 1 };
    await school.addAssessment([{ ...essay, question: 'Removed' }, ...QUESTIONS, essay]);
    await school.signInTeacher();
    press('Assessments');
    await shows('Assessment Overview');
    press('Edit');
    press('Add Question');
    type('#type-q-3', 'identification');
    type('#question-q-3', 'Speed?');
    type('#answer-q-3', 'tempo');
    // Held to show that removing the row above neither redraws nor renumbers the rows below: row 1
    // is still row 1, and the added one still number 3.
    const next = find('#row-q-1 button');
    find('#row-q-0 button').click();
    expect(find('#row-q-1 button')).toBe(next);
    // An identification question is answered in words, so its fields for options are put away.
    expect(find('#options-wrap-q-3').hidden).toBe(true);
    press('Update Assessment');
    await says('Assessment saved.');
    const added = { type: 'identification', question: 'Speed?', answer: 'tempo', points: 1 };
    // The removed row is gone, the untouched ones are equal to what was loaded, and the new one
    // comes last.
    expect((await school.assessment()).questions).toEqual([...QUESTIONS, essay, added]);
  });

  it('the form asks before it saves a key that no answer can meet', async () => {
    await school.addAssessment();
    await school.signInTeacher();
    press('Assessments');
    await shows('Assessment Overview');
    press('Edit');
    // Not among the answers a student can give to this question, so nobody could get it right.
    type('#answer-q-0', 'A');
    asked.mockReturnValueOnce(false);
    press('Update Assessment');
    // The question is quoted with its tags as plain text, as the teacher wrote it.
    expect(asked.mock.lastCall?.[0]).toContain('"Which <b>order</b>?" (correct answer: "A")');
    expect(requests).not.toContain('PUT lab-assessments');
  });

  it('say after a mended key, and only then, that scores stay as they were graded', async () => {
    await school.addAssessment();
    await school.signInTeacher();
    press('Assessments');
    await shows('Assessment Overview');
    press('Edit');
    // Changes the answer key, which is what decides whether the message speaks of earlier scores.
    type('#answer-q-0', 'Export, trim');
    press('Update Assessment');
    await says('their scores stay as they were graded');

    // Waits until the form of the first save has closed, so that the next press opens it afresh.
    await until(() => !find('#mlab-assessment-title') && button('Edit'));
    press('Edit');
    type('#mlab-assessment-title', 'Better quiz');
    press('Update Assessment');
    // Compared as a whole and not with `says`, which would also accept a longer message that
    // contains these words.
    await until(() => said.mock.lastCall?.[0] === 'Assessment saved.');
  });

  it('none can be created for a code that could not be read', async () => {
    await school.signInTeacher();
    faults.set('GET lab-assessments', 500);
    press('Assessments');
    await shows('Failed to load assessments.');
    // The last option is the code whose assessment is unknown. If it could be chosen, a new
    // assessment might replace an existing one.
    expect(find('#mlab-assessment-code option:last-child').disabled).toBe(true);
  });
});

it('an assessment takes no passing score above 100 and no half points', async () => {
  await school.addAssessment();
  await school.signInTeacher();
  press('Assessments');
  await shows('Edit');
  press('Edit');
  // A slip for 87.5, and far above the limit.
  type('#mlab-assessment-passing', '875');
  press('Update Assessment');
  expect(said.mock.lastCall?.[0]).toBe('The passing score is a whole number from 0 to 100.');
  // Put right first, so that the points are the one thing left to refuse.
  type('#mlab-assessment-passing', '75');
  type('[id^="points-"]', '2.5');
  press('Update Assessment');
  // The faulty field has the focus, and neither of the two presses has sent anything.
  expect([document.activeElement, requests]).toEqual([
    find('[id^="points-"]'),
    expect.not.arrayContaining(['PUT lab-assessments']),
  ]);
});

describe('results', () => {
  // Rows count from 1, and those hidden by a filter count too, so a row keeps its number while the
  // list is narrowed.
  const cell = (row: number, label: string) => `tbody tr:nth-of-type(${row}) [data-label="${label}"]`;

  beforeEach(async () => {
    // The first link is script instead of a web address, to show that it appears as text and
    // cannot be opened. The second is an ordinary one.
    const links = ['javascript:alert(1)', 'https://drive.google.com/file/d/abc/view'];
    for (const [n, output_link] of links.entries()) {
      const student_lrn = `${school.code}-${n}`;
      const student = {
        username: student_lrn,
        fullName: `Peña ${n}`,
        section: 'Rizal',
        teacher_id: school.teacherId,
      };
      await ask('POST', 'students', student);
      await ask('POST', 'lab-access', { code: school.code, student_lrn });
      // `student_lrn` stands after the spread, so it replaces the entrant's own and each link
      // belongs to its own student.
      await ask('POST', 'lab-submissions', { ...school.entrant, student_lrn, output_link });
    }
    await school.signInTeacher();
  });

  it('open only web addresses, and keep what is typed in other rows through a save', async () => {
    press('Results');
    await shows('2 student(s)');
    expect(textOf(cell(1, 'Submitted Link'))).toBe('javascript:alert(1)');
    // Collects the real links of the page. The script address is missing here although its text is
    // shown.
    expect([...document.links].map(({ host }) => host)).toEqual(['drive.google.com']);

    type(`${cell(1, 'Output Score')} input`, '7');
    type(`${cell(2, 'Notes')} input`, 'Later');
    press('Save');
    // The default value changes only when the list is drawn anew from the platform, so 7 here
    // means stored and read back.
    await until(() => find(`${cell(1, 'Output Score')} input`)?.defaultValue === '7');
    expect(find(`${cell(2, 'Notes')} input`).value).toBe('Later');
    // The note stays on the second row alone, whose text was not part of the save.
    expect([1, 2].map(row => textOf(cell(row, 'Actions')))).toEqual(['Save', 'Save Not saved']);

    press('Lab Codes');
    await until(() => find('#mlab-codes-list'));
    const leaving = new Event('beforeunload', { cancelable: true });
    dispatchEvent(leaving);
    press('Results');
    await shows('2 student(s)');
    // The draft holds the teacher back even while another tab is shown, and is still in its box on
    // return.
    expect([leaving.defaultPrevented, find(`${cell(2, 'Notes')} input`).value]).toEqual([true, 'Later']);
  });

  it('keep the next box, its text and its caret while a saved grade and a new student come in', async () => {
    press('Results');
    await shows('2 student(s)');
    const [first, second] = [1, 2].map(row => find(`${cell(row, 'Output Score')} input`));
    await userEvent.type(first, '88');
    // Lets the grade be saved but holds back the reading after it, so that there is time to type
    // in the next row.
    const release = hold('GET lab-access');
    press('Save');
    await says('Score and notes saved.');
    expect(textOf(cell(1, 'Actions'))).toBe('Save');

    const student = { username: `${school.code}-new`, fullName: 'Abad', teacher_id: school.teacherId };
    await ask('POST', 'students', student);
    await ask('POST', 'lab-access', { code: school.code, student_lrn: student.username });
    await userEvent.type(second, '95');
    // Puts the caret between the 9 and the 5. The 0 typed after the redraw must land there and
    // give 905; a caret moved to the end would give 950.
    second.setSelectionRange(1, 1);
    release();
    await shows('3 student(s)');
    await userEvent.keyboard('0');
    expect([document.activeElement, second.value, first.value]).toEqual([second, '905', '88']);
  });

  it('stay on the screen when they could not be read anew after a grade was saved', async () => {
    press('Results');
    await shows('2 student(s)');
    type(`${cell(1, 'Output Score')} input`, '88');
    // Hits the reading after the save and not the save itself.
    faults.set('GET lab-access', 500);
    press('Save');
    await shows('Failed to load results.');
    // The grade counts as saved and stays visible; the failure line is added to the rows and does
    // not replace them.
    expect([textOf(cell(1, 'Actions')), find(`${cell(1, 'Output Score')} input`).value]).toEqual([
      'Save',
      '88',
    ]);
  });

  it('take what is typed as it is stored for saved', async () => {
    const [score, actions] = [`${cell(1, 'Output Score')} input`, cell(1, 'Actions')];
    press('Results');
    await shows('2 student(s)');
    await userEvent.type(find(score), '9');
    expect(textOf(actions)).toBe('Save Not saved');
    // Takes the box back to its stored, empty state, so the draft goes without a save.
    await userEvent.keyboard('{Backspace}');
    expect(textOf(actions)).toBe('Save');

    // Typed here and not saved. The same score is then stored from elsewhere, so after the reload
    // there is no difference left to save.
    await userEvent.keyboard('90');
    const { submissions } = await ask('GET', `lab-submissions?teacher_id=${school.teacherId}`);
    for (const { id } of submissions)
      await ask('PUT', `lab-submissions?id=${id}`, { score: 90, status: 'graded' });
    press('Results');
    await until(() => find(score)?.defaultValue === '90' && textOf(actions) === 'Save');
    const leaving = new Event('beforeunload', { cancelable: true });
    dispatchEvent(leaving);
    // With no draft left the page may be closed without a question.
    expect(leaving.defaultPrevented).toBe(false);
  });

  it('stay narrowed to a laboratory and a name while one grade after the other is saved', async () => {
    press('Results');
    await shows('2 student(s)');
    type('#mlab-results-filter', String(school.entrant.lab_code_id));
    // Neither upper case nor the missing tilde may keep "Peña 1" from being found.
    type('#mlab-results-search', 'PENA 1');
    const shown = () => [
      find('#mlab-results-filter').value,
      [...document.querySelectorAll('tbody tr:not([hidden]) td:first-child')].map(name => name.textContent),
    ];
    const narrowed = [String(school.entrant.lab_code_id), ['Peña 1 Rizal']];
    expect(shown()).toEqual(narrowed);
    type(`${cell(2, 'Output Score')} input`, '88');
    // Pressed through its row, because the other student's "Save" comes first in the page although
    // it is hidden.
    find(`${cell(2, 'Actions')} button`).click();
    await until(() => textOf('#mlab-teacher-results dl').includes('88'));
    // The figures show the new score by now, so the list has been redrawn, and both filters still
    // hold.
    expect(shown()).toEqual(narrowed);
  });

  // A bare address is replaced by "Open", while text around one stays in view. The full stop at
  // the end of a sentence is not part of the address, one without a scheme gets https, and a full
  // stop followed by a space makes no address.
  it.each([
    ['https://canva.com/a', 'Open', 'https://canva.com/a'],
    [
      'Ito po sir: https://canva.com/a?b=1.',
      'Ito po sir: https://canva.com/a?b=1. Open',
      'https://canva.com/a?b=1',
    ],
    ['youtu.be/a', 'youtu.be/a Open', 'https://youtu.be/a'],
    ['nasa Messenger po. Salamat', 'nasa Messenger po. Salamat', undefined],
  ])('open the address in "%s"', (handedIn, text, address) => {
    // An empty page is enough here, since the link is drawn without the manager around it.
    showScreen('<main></main>');
    render(submittedLink(handedIn), find('main'));
    expect([textOf('main'), document.links[0]?.href]).toEqual([text, address]);
  });

  it('keep a grade that another device has saved meanwhile', async () => {
    const stored = async () =>
      (await ask('GET', `lab-submissions?teacher_id=${school.teacherId}`)).submissions[0];
    const gradeElsewhere = async (score: number) =>
      ask('PUT', `lab-submissions?id=${(await stored()).id}`, { score, status: 'graded' });
    press('Results');
    await shows('2 student(s)');
    await gradeElsewhere(90);
    // Only the note is changed here, so the score of 90 stored meanwhile must not be overwritten
    // with the empty box.
    type(`${cell(1, 'Notes')} input`, 'Good');
    press('Save');
    await says('Score and notes saved.');
    expect(await stored()).toMatchObject({ score: 90, teacher_notes: 'Good' });

    await until(() => find(`${cell(1, 'Output Score')} input`)?.value === '90');
    await gradeElsewhere(70);
    // Three values differ now: 90 was shown, 95 is typed and 70 is stored. The teacher must be
    // asked, and the refusal keeps the 70.
    type(`${cell(1, 'Output Score')} input`, '95');
    asked.mockReturnValueOnce(false);
    // The same message was said after the first save, so it is cleared to wait for the second one.
    said.mockClear();
    press('Save');
    await says('Score and notes saved.');
    expect(asked.mock.lastCall?.[0]).toContain('"70"');
    expect((await stored()).score).toBe(70);
  });

  it('tell of a link that is newer than its grade, and grade none that the teacher has not seen', async () => {
    const replace = (output_link: string) =>
      ask('POST', 'lab-submissions', { ...school.entrant, student_lrn: `${school.code}-0`, output_link });
    const [score, link] = [`${cell(1, 'Output Score')} input`, cell(1, 'Submitted Link')];
    press('Results');
    await shows('2 student(s)');
    type(score, '80');
    press('Save');
    await until(() => find(score)?.defaultValue === '80');
    await replace('second');
    press('Results');
    // The grade of 80 was given for the first link, and the list has to say so beside the second.
    await until(() => textOf(link) === 'second Newer than the grade');

    // Handed in without a reload, so the teacher is about to grade a link that is not on the
    // screen.
    await replace('third');
    type(score, '90');
    press('Save');
    await says('handed in a new link meanwhile');
    await until(() => textOf(link) === 'third Newer than the grade');
    // The save was refused and the new link shown, but the typed 90 is still there. The next press
    // then counts, as the link has now been seen.
    expect(find(score).value).toBe('90');
    press('Save');
    await says('Score and notes saved.');
    await until(() => textOf(link) === 'third');

    // Typed with "third" in view. Reloading brings "fourth" onto the screen, yet the score still
    // belongs to the earlier link, so the first press has to tell the teacher before the second
    // one saves.
    type(score, '70');
    await replace('fourth');
    press('Results');
    await until(() => textOf(link) === 'fourth Newer than the grade');
    said.mockClear();
    press('Save');
    await says('handed in a new link meanwhile');
    await until(() => button('Save') && textOf(link));
    press('Save');
    await says('Score and notes saved.');
  });

  it('have the name as it was put right in the class list', async () => {
    // Takes digits from the clock, so that the number differs from one run to the next.
    const student_lrn = String(Date.now()).slice(1);
    const student = {
      username: student_lrn,
      fullName: 'Zantos',
      section: 'Rizal',
      teacher_id: school.teacherId,
    };
    await ask('POST', 'students', student);
    await ask('POST', 'lab-access', { code: school.code, student_lrn });
    // The platform knows the student as "Zantos"; the class list on the device has the corrected
    // name, which must win.
    storage.students = [readStudent({ lrn: student_lrn, name: 'Santos' })];
    press('Results');
    await shows('3 student(s)');
    // Emptied at once, so that the list does not reach into later tests.
    storage.students = [];
    const names = [...document.querySelectorAll('tbody tr')].map(
      row => row.textContent!.trim().split(' ')[0],
    );
    expect(names).toEqual(['Peña', 'Peña', 'Santos']);
  });

  it('know of a first link that came after the list was read', async () => {
    const student_lrn = `${school.code}-late`;
    const student = { username: student_lrn, fullName: 'Late', teacher_id: school.teacherId };
    await ask('POST', 'students', student);
    await ask('POST', 'lab-access', { code: school.code, student_lrn });
    press('Results');
    await shows('3 student(s)');
    // Looked up by name at every use, since the redraw may change the rows and their order.
    const row = () =>
      [...document.querySelectorAll('tbody tr')].find(tr => tr.textContent?.includes('Late'))!;
    const save = () => row().querySelector<HTMLElement>('[id^=save-score]')!.click();
    // Nothing has been handed in, so there is nothing to grade, and the teacher is told why.
    save();
    await says('has not submitted a Google Drive link yet');

    await ask('POST', 'lab-submissions', { ...school.entrant, student_lrn, output_link: 'canva.com/a' });
    save();
    // The first link of a student counts as news too: it is shown before it can be graded.
    await says('handed in a new link meanwhile');
    expect(row().textContent).toContain('canva.com/a');
  });

  it('refuse in words a score that is no whole number from 0 to 100', async () => {
    const score = `${cell(1, 'Output Score')} input`;
    press('Results');
    await shows('2 student(s)');
    // A valid score is stored first, so the faulty ones below are tried against an existing grade.
    type(score, '92');
    press('Save');
    await says('Score and notes saved.');
    await until(() => find(score)?.defaultValue === '92');

    await userEvent.fill(find(`${cell(1, 'Notes')} input`), 'Good');
    requests.length = 0;
    // A fraction, a decimal point, a decimal comma, a number above 100 and one below 0. Each must
    // be refused with the text as it was typed.
    for (const typed of ['95/100', '87.5', '87,5', '880', '-5']) {
      said.mockClear();
      await userEvent.clear(find(score));
      await userEvent.type(find(score), typed);
      press('Save');
      expect(said.mock.lastCall?.[0]).toContain(`"${typed}" was not saved.`);
      // Refused before anything is sent, and with the focus back in the box that has to be
      // corrected.
      expect([requests, document.activeElement]).toEqual([[], find(score)]);
    }
    const goesOn = vi.spyOn(window, 'confirm').mockReturnValue(false);
    press('Export CSV');
    // The export would leave out what is typed and not saved, so it asks first and names how many
    // students are concerned.
    expect(goesOn.mock.lastCall?.[0]).toContain('1 student(s) are not saved yet');

    button('Save', cell(2, 'Actions')).click();
    await says('Score and notes saved.');
    await until(() => requests.includes('GET lab-assessment-results'));
    // Saving the other row reloads the list. The refused "-5", the last of the five, and the note
    // beside it must still be in their boxes.
    expect([find(score).value, find(`${cell(1, 'Notes')} input`).value]).toEqual(['-5', 'Good']);
  });

  it('stand by section and name, and are found by both', async () => {
    const student = { username: `${school.code}-9`, fullName: 'Abad', teacher_id: school.teacherId };
    // This section comes before "Rizal", so the student has to stand first although the other two
    // were there earlier.
    await ask('POST', 'students', { ...student, section: 'Bonifacio' });
    await ask('POST', 'lab-access', { code: school.code, student_lrn: student.username });
    press('Results');
    await shows('3 student(s)');
    const students = () =>
      [...document.querySelectorAll<HTMLElement>('tbody tr:not([hidden]) [data-label="Student"]')].map(
        ({ innerText }) => innerText.replace(/\s+/g, ' '),
      );
    expect(students()).toEqual(['Abad Bonifacio', 'Peña 0 Rizal', 'Peña 1 Rizal']);
    type('#mlab-results-search', 'rizal');
    // The word is in no name, so these two were found by their section.
    expect(students()).toHaveLength(2);
  });

  // Pairs each list with the words that would stand there if a failed reading were mistaken for an
  // empty list.
  it.each([
    ['lab-submissions', 'No link'],
    ['lab-assessment-results', 'Not taken'],
    ['lab-access', 'No students'],
  ])('whose %s could not be read never say "%s"', async (resource, text) => {
    faults.set(`GET ${resource}`, 500);
    press('Results');
    await shows('Failed to load results.');
    expect(textOf()).not.toContain(text);
    // An export made now would carry the gaps into a file where no failure line explains them.
    expect(button('Export CSV').disabled).toBe(true);
  });
});
