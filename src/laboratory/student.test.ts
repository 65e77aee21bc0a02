/*
 * Tests the laboratory as a student meets it, from the gate through ticks, links and the
 * assessment, mostly by pressing what is on the page and reading its words. Faults and held
 * requests stand for a bad connection, direct requests for another device or a teacher, and writes
 * to the browser's stores for another tab. A reload is played by emptying memory and starting
 * again from what the stores hold. Many tests then compare three places that must agree in the
 * end: the page, the outbox and the platform.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { labAnswersKey, labLinkKey, STUDIO_KEYS } from '../core/device/studio-keys';
import { keepUnsent, sendUnsent, unsentOf } from '../core/outbox/outbox';
import { UNSENT_LAB_PROGRESS } from '../core/outbox/unsent-lab-progress';
import { marksOf } from '../domain/laboratory/assessment';
import { fillStorage } from '../testing/device';
import { find, type, until } from '../testing/screen';
import { lab } from './facade';
import { dropLink } from './link-sender';
import { rememberedStep, state } from './state';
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
} from './testing';

/**
 * Filled anew before each test. The helpers below read it when they are called, so they work
 * inside a test but not while the tests are being declared.
 */
let school: Awaited<ReturnType<typeof newLaboratory>>;
beforeEach(async () => {
  school = await newLaboratory();
});

/**
 * Clicks the box rather than setting it, so a second call for the same step takes the tick back.
 * The step is awaited first, because its checkbox comes with the drawing.
 */
async function toggle(step: number): Promise<void> {
  await lab.goToStep(step);
  find('#mlab-step-complete').click();
}
/**
 * The share of nine steps, rounded: one tick reads 11%, two 22%, three 33% and six 67%.
 */
const ring = () => textOf('.mlab-lab-cover-progress-ring');
const waiting = () => unsentOf(UNSENT_LAB_PROGRESS);
/**
 * An empty outbox tells that nothing waits any more, not what has arrived. The tests therefore ask
 * the platform for its ticks afterwards.
 */
const allSent = () => until(() => !waiting().length);
/**
 * Compares whole entries, so the name must be given as method and path, like 'PUT lab-progress'.
 */
const count = (request: string) => requests.filter(each => each === request).length;

/** Replaces the ticks on the platform, as another device or tab does. */
const tickElsewhere = (...steps: number[]) =>
  ask('PUT', 'lab-progress', {
    ...school.entrant,
    step_progress: Object.fromEntries(steps.map(step => [step, true])),
  });

/**
 * Sent with the teacher's id, as a change to the code itself; the student's page is not told.
 */
const closeCode = () =>
  ask('PUT', `lab-codes?id=${school.entrant.lab_code_id}`, { teacher_id: school.teacherId, active: false });

/**
 * Empties the memory that a new page would not have and leaves both browser stores alone. The
 * state object is changed and not replaced, because the other modules hold on to the same one. The
 * step is read again from the tab, as when the state is first made.
 */
async function reload(): Promise<void> {
  Object.assign(state, { labAccess: null, progress: {}, currentStep: rememberedStep() });
  await lab.init('mapeh-lab-portal-root');
}

describe('the gate', () => {
  // The rows fall into three answers. An empty username is refused before anything else, an
  // unknown one is told apart from a refusal, and 403 and 'denied' share their words. The last
  // three faults all count as trouble with the network, so the student isn't told that her code is
  // wrong.
  it.each([
    ['', undefined, 'Please enter both lab code and username.'],
    ['nobody', undefined, 'This username is not registered yet.'],
    ['nobody', 403, 'Invalid lab code or username. Please try again.'],
    ['nobody', 'denied', 'Invalid lab code or username. Please try again.'],
    ['nobody', 500, 'Network error. Please check your connection and try again.'],
    ['nobody', 'html', 'Network error. Please check your connection and try again.'],
    ['nobody', 'cut', 'Network error. Please check your connection and try again.'],
  ] as const)('refuses "%s" (%s) in words', async (username, fault, message) => {
    if (fault) faults.set('POST lab-access', fault);
    await lab.init();
    // As copied from a chat
    type('#mlab-access-code', `${school.code}\u200b`);
    type('#mlab-access-lrn', username);
    press('Enter Laboratory');
    await shows(message);
    expect(find('#mlab-access-code').value).toBe('');
    // A refused entry must leave no admission behind, or the next reload would take the student as
    // admitted.
    expect(localStorage.getItem('mapeh-lab-access')).toBeNull();
  });

  // Index 2 is shown as step 3. The remembered step serves a page that was dropped; after an exit
  // the same student begins at step 1 again.
  it('opens the step that the student was on when the phone dropped the page', async () => {
    await school.enter();
    await lab.goToStep(2);
    await reload();
    await shows('Step 3 of 9');
    press('Exit Laboratory');
    await school.enter();
    await shows('Step 1 of 9');
  });

  it('takes a code and an LRN as they are written and copied', async () => {
    // Takes twelve digits after the decimal point. A random number may have fewer, and these are
    // filled up with 7: 0.5 would give 5 and eleven sevens.
    const lrn = String(Math.random()).slice(2, 14).padEnd(12, '7');
    await ask('POST', 'students', { username: lrn, fullName: 'Ana', teacher_id: school.teacherId });
    await lab.init();
    // Puts a space after the third character and wraps the code in curly quotes with a full stop
    // and a space, so ABCDEF is typed as “ABC DEF”. and must still be found.
    type('#mlab-access-code', `“${school.code.replace(/^(...)/, '$1 ')}”. `);
    // Groups the digits by four. The lookahead keeps a space from following the last group:
    // 123456789012 becomes 1234 5678 9012.
    type('#mlab-access-lrn', lrn.replace(/(....)(?=.)/g, '$1 '));
    press('Enter Laboratory');
    await shows('Continue as Ana?');
  });

  it('lets nobody in whose username was a classmate’s by one wrong digit', async () => {
    await lab.init();
    type('#mlab-access-code', school.code);
    type('#mlab-access-lrn', school.entrant.student_lrn);
    press('Enter Laboratory');
    // The name has tags in it, and the page must show them as plain characters instead of turning
    // them into markup.
    await shows('Continue as <i>Juan</i>?');
    press('Not you?');
    // Saying no before the confirmation leaves nothing stored. The code stays in its box and the
    // focus goes to the username, since that is the part to correct.
    expect(localStorage.getItem('mapeh-lab-access')).toBeNull();
    expect(find<HTMLInputElement>('#mlab-access-code').value).toBe(school.code);
    expect(document.activeElement?.id).toBe('mlab-access-lrn');
  });

  it("replaces the last student's ticks, and keeps later ones through a reload", async () => {
    // A tick for step 4 left by somebody else. The entry must put the new student's own ticks in
    // its place, so the ring starts at 0%.
    localStorage.setItem('mapeh-lab-progress', '{"av-capcut":{"4":true}}');
    await school.enter();
    expect(ring()).toBe('0%');
    expect(textOf('.mlab-who')).toContain('<i>Juan</i>');
    await toggle(1);
    await reload();
    expect(ring()).toBe('11%');
    await allSent();
  });

  it('asks once who is there in a tab that has not been in the laboratory, and keeps what the last student made', async () => {
    await school.enter();
    await toggle(0);
    await allSent();
    const another = `n${school.code}`;
    await ask('POST', 'students', { username: another, fullName: 'Ben', teacher_id: school.teacherId });
    // The step and its owner are kept in the tab's session store. Without them the tab counts as
    // one that nobody has used, although the device still holds the admission.
    sessionStorage.clear();
    await reload();
    expect(textOf()).toContain('Continue as <i>Juan</i>?');
    press('Continue');
    // The answer has marked the tab as this student's, so the second reload goes straight to the
    // page with its one tick.
    await reload();
    expect(ring()).toBe('11%');

    sessionStorage.clear();
    await reload();
    press('Not you?');
    type('#mlab-access-code', school.code);
    type('#mlab-access-lrn', another);
    press('Enter Laboratory');
    await shows('Continue as Ben?');
    press('Continue');
    // The ring is the new student's and empty, while the platform still has the first one's tick
    // for step 0. Changing over must not carry ticks in either direction.
    expect([ring(), await school.ticks()]).toEqual(['0%', '0']);
  });

  it('shows the ticks of another device when the student comes back, also once the code is closed', async () => {
    await school.enter();
    await tickElsewhere(0, 1, 2);
    await reload();
    await until(() => ring() === '33%');
    await closeCode();
    // The other device adds step 4 while this page knows of 0, 1 and 2. The tick for 3 must join
    // them, not replace them, and the closed code must not stop it.
    await tickElsewhere(0, 1, 2, 4);
    await toggle(3);
    await allSent();
    expect(await school.ticks()).toBe('01234');
    await tickElsewhere(0, 1, 2, 3, 4, 5);
    await reload();
    // Six of nine steps. The ticks come from the platform here, because this device never made 5.
    await until(() => ring() === '67%');
  });

  it('says before an exit without a signal that coming back needs one', async () => {
    await school.enter();
    faults.set('POST lab-access', 'cut');
    await toggle(0);
    await sendUnsent();
    // The student answers no to the warning, so the exit is called off and its button is still
    // there.
    asked.mockReturnValue(false);
    press('Exit Laboratory');
    expect([asked.mock.lastCall?.[0], textOf()]).toEqual([
      expect.stringContaining('you will need a connection'),
      expect.stringContaining('Exit Laboratory'),
    ]);
    faults.clear();
    await sendUnsent();
    // The answer is still set to no, so reaching the gate shows that no warning stood in the way
    // once the tick had been sent.
    press('Exit Laboratory');
    expect(button('Enter Laboratory')).toBeDefined();
  });

  it('shows the empty gate for damaged stores', async () => {
    // The first value can't be parsed at all; the second parses but is no admission. Neither may
    // keep the gate from being drawn.
    localStorage.setItem('mapeh-lab-progress', '{');
    localStorage.setItem('mapeh-lab-access', '[1]');
    await reload();
    expect(button('Enter Laboratory')).toBeDefined();
  });
});

describe('progress', () => {
  beforeEach(() => school.enter());

  it('goes one request at a time, the newest last, and an un-tick goes at once', async () => {
    // Keeps the first request open while two more ticks are made. They must wait for it and then
    // go together: three ticks, two requests.
    const release = hold('PUT lab-progress');
    await toggle(0);
    await until(() => count('PUT lab-progress'));
    await toggle(1);
    await toggle(2);
    release();
    await allSent();
    expect([await school.ticks(), count('PUT lab-progress')]).toEqual(['012', 2]);

    // Taking back step 1 leaves 0 and 2 on the platform, and two of nine in the ring.
    await toggle(1);
    await allSent();
    expect([await school.ticks(), ring()]).toEqual(['02', '22%']);
  });

  // The page is open at the topic of the code. The tick for the other topic counts on the device,
  // but neither the platform nor the ring may take it for step 2 of this one.
  it('counts for the topic that a caller names, and only the topic of the code is sent', async () => {
    lab._markStepComplete('av-podcast', 2);
    lab._markStepComplete('av-capcut', 0);
    await allSent();
    expect([await school.ticks(), ring(), lab._getTopicProgress('av-podcast').done]).toEqual(['0', '11%', 1]);
  });

  it('leaves in place what another device has ticked, and gone what it has taken back', async () => {
    await toggle(0);
    await toggle(1);
    await allSent();
    // The other device replaces the ticks 0 and 1 by 0, 2 and 3. This page still remembers 1, and
    // its exit must neither bring that back nor drop 2 and 3.
    await tickElsewhere(0, 2, 3);
    press('Exit Laboratory');
    await allSent();
    expect(await school.ticks()).toBe('023');
  });

  it('sends a tick taken back while its own request was under way, or when the reply was lost', async () => {
    const release = hold('PUT lab-progress');
    await toggle(0);
    await until(() => count('PUT lab-progress'));
    // The request with the tick is on its way and can't be called back. The change must be sent
    // after it, or the platform would keep a tick that the page no longer shows.
    await toggle(0);
    release();
    await allSent();
    expect([await school.ticks(), ring()]).toEqual(['', '0%']);

    faults.set('PUT lab-progress', 'lost');
    await toggle(4);
    // Waits for the platform and not for the outbox: the tick has arrived, but without a reply the
    // page must still treat it as unsent.
    await until(async () => (await school.ticks()) === '4');
    faults.clear();
    // Although the page never learnt that step 4 had arrived, taking it back must reach the
    // platform too.
    await toggle(4);
    await allSent();
    expect([await school.ticks(), ring()]).toEqual(['', '0%']);
  });

  // Leaves a tick for step 0 waiting on this device, tried once more in vain, and one for step 5
  // on the platform. Requests made through ask pass by the fault, so the other device gets
  // through.
  async function tickOfflineAndElsewhere(fault: 'cut' | 'html' | 'denied' | 500 = 'cut'): Promise<void> {
    faults.set('PUT lab-progress', fault);
    await toggle(0);
    await sendUnsent();
    await tickElsewhere(5);
  }

  it.each(['cut', 'html', 'denied', 500] as const)(
    'arrives after a failure (%s), and keeps the ticks of another device',
    async fault => {
      await tickOfflineAndElsewhere(fault);
      faults.clear();
      await sendUnsent();
      // The waiting 0 and the other device's 5 are joined, on the platform as well as in the ring.
      // A later tick builds on both.
      expect([await school.ticks(), ring()]).toEqual(['05', '22%']);
      await toggle(1);
      await allSent();
      expect(await school.ticks()).toBe('015');
    },
  );

  it('that still waits is part of a new entry', async () => {
    await tickOfflineAndElsewhere();
    press('Exit Laboratory');
    await sendUnsent();
    faults.clear();
    await school.enter();
    // Shows two ticks at once: the one still in the outbox and the one that the platform gave at
    // the entry.
    expect(ring()).toBe('22%');
    await allSent();
    expect(await school.ticks()).toBe('05');
  });

  it('leaves all in place at the exit from a closed code, where nothing was changed here', async () => {
    await toggle(0);
    await allSent();
    await tickElsewhere(0, 1, 2);
    await closeCode();
    // This page knows only step 0, all of it sent. Writing it again at the exit would wipe out 1
    // and 2.
    press('Exit Laboratory');
    await allSent();
    expect(await school.ticks()).toBe('012');
  });

  it('goes as it is where the platform tells a closed code no steps', async () => {
    await tickOfflineAndElsewhere();
    faults.clear();
    // Without the platform's own ticks there is nothing to join. The device's state goes as it
    // stands, and the 5 of the other device is lost.
    faults.set('POST lab-access', 403);
    await sendUnsent();
    expect(await school.ticks()).toBe('0');
  });
});

describe('a second tab', () => {
  beforeEach(() => school.enter());

  // A browser sends the storage event to the other tabs, not to the one that writes. As the write
  // happens in this tab here, the event is sent by hand.
  function storeFromOtherTab(key: string, value: object): void {
    localStorage.setItem(key, JSON.stringify(value));
    dispatchEvent(new StorageEvent('storage', { key }));
  }

  it('keeps its ticks when this one ticks', async () => {
    storeFromOtherTab('mapeh-lab-progress', { 'av-capcut': { 5: true } });
    await tickElsewhere(5);
    // Step 5 came from the other tab and 1 from this one. If this page saved its old memory over
    // the store, the tally would say 1 of 9.
    await toggle(1);
    await allSent();
    expect([await school.ticks(), textOf('#mlab-tally')]).toEqual(['15', '2 of 9 steps complete']);
  });

  // The functions run after the test has put the second student's admission aside in the store, so
  // they may read it although it isn't there when the table is made.
  it.each([
    ['another student', () => localStorage.setItem('mapeh-lab-access', localStorage.ben)],
    ['nobody', () => localStorage.removeItem('mapeh-lab-access')],
  ])('that the Back button brings back does not show the last student to %s', async (who, leave) => {
    const access = JSON.parse(localStorage.getItem('mapeh-lab-access')!);
    localStorage.ben = JSON.stringify({ ...access, student_lrn: 'ben', student_name: 'Ben' });
    await lab.goToStep(2);
    // A persisted pageshow is how a page returns from the browser's back and forward cache: with
    // its old memory and without loading. It must compare that memory with the store itself.
    const comeBack = () => dispatchEvent(new PageTransitionEvent('pageshow', { persisted: true }));
    // With the admission unchanged, the return must disturb nothing. The same event then has to
    // change the screen once somebody else, or nobody, is admitted.
    comeBack();
    await shows('Step 3 of 9');
    leave();
    comeBack();
    await shows(who === 'nobody' ? 'Enter your lab code' : 'Continue as Ben?');
    expect(textOf()).not.toContain('Juan');
  });

  it("asks whether the next student is here, who doesn't get this one's step, ticks or open assessment", async () => {
    await school.addAssessment();
    await toggle(7);
    await allSent();
    await shows('Start Assessment');
    press('Start Assessment');
    storeFromOtherTab('mapeh-lab-access', { ...state.labAccess, student_lrn: 'next', student_name: 'Maria' });
    storeFromOtherTab('mapeh-lab-progress', { 'av-capcut': {} });
    // The open dialog holds the first student's answers and must go as soon as the other tab
    // changes the admission, before any reload.
    expect(find('#mlab-assessment-modal')).toBeNull();
    await reload();
    expect(textOf()).toContain('Continue as Maria?');
    press('Continue');
    // The tab still remembers the first student's last step, index 7. Since that belongs to
    // another number, the next student starts at step 1.
    await shows('Step 1 of 9');
    expect([ring(), textOf('.mlab-who')]).toEqual(['0%', expect.stringContaining('Maria')]);
  });
});

it('what a student writes into the reflection journal stays on the device, for her alone', async () => {
  const journal = async () => {
    await lab.goToStep(8);
    return find<HTMLTextAreaElement>('.mlab-reflection textarea').value;
  };
  await school.enter();
  await journal();
  type('.mlab-reflection textarea', 'Natutunan ko…');
  await lab.goToStep(0);
  expect(await journal()).toBe('Natutunan ko…');
  await reload();
  expect(await journal()).toBe('Natutunan ko…');
  // Changes the student in memory alone. The text is still on the device, so an empty box shows
  // that it is looked up by student.
  state.labAccess!.student_lrn = 'next';
  expect(await journal()).toBe('');
});

describe('links', () => {
  beforeEach(() => school.enter());

  // Returns right after the press, without waiting for a reply. The tests can so look at what
  // happens while the request is under way.
  async function save(step: number, link: string): Promise<void> {
    await lab.goToStep(step);
    type('.mlab-upload input', link);
    press('Save Link');
  }

  // Asks with the teacher's id, to see what she would see. A later link of the same student takes
  // the place of the earlier one, so the list stays at one entry.
  async function handedIn(): Promise<string[]> {
    const { submissions } = await ask('GET', `lab-submissions?teacher_id=${school.teacherId}`);
    return submissions.map(({ output_link }: { output_link: string }) => output_link);
  }

  it('are kept for their step, and only the create step sends its own', async () => {
    await save(5, 'practice');
    expect(textOf()).toContain('Link saved.');
    await save(6, ' ');
    expect(textOf()).toContain('Please paste a link first.');
    // Neither the link of step 5 nor the blank one of step 6 may have caused a request by now.
    expect(count('POST lab-submissions')).toBe(0);
    faults.set('POST lab-submissions', 'cut');
    await save(6, 'plain words');
    await shows('Link saved locally but submission failed. Please check your connection and try again.');
    await lab.goToStep(5);
    // The failed link of step 6 must not have touched the one that was saved for step 5.
    expect(find('.mlab-upload input').value).toBe('practice');
  });

  it('that were only pasted are handed in with the next step, the exit and a look at another app', async () => {
    await lab.goToStep(6);
    type('.mlab-upload input', 'nasa Messenger po');
    expect(textOf('.mlab-upload')).toContain('This text is not a link');
    type('.mlab-upload input', 'https://canva.com/first');
    expect(textOf('.mlab-upload')).not.toContain('This text is not a link');
    // Save was never pressed. Moving on must hand in what stands in the box.
    press('Next');
    await shows('Link submitted to your teacher.');
    expect(await handedIn()).toEqual(['https://canva.com/first']);

    await lab.goToStep(6);
    type('.mlab-upload input', 'https://canva.com/second');
    // A test can't send the page to the background, so the property is faked and the event sent by
    // hand. The real value is back before the next link is typed.
    const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
    document.dispatchEvent(new Event('visibilitychange'));
    hidden.mockRestore();
    await shows('Link saved and submitted to your teacher.');
    type('.mlab-upload input', 'https://canva.com/third');
    press('Exit Laboratory');
    await until(async () => (await handedIn())[0] === 'https://canva.com/third');
    // Three links by three different ways, one request for each. More would mean that a way out
    // hands in a link that has already gone.
    expect(count('POST lab-submissions')).toBe(3);
  });

  it('that were just handed in are taken again without a question', async () => {
    await save(6, 'https://canva.com/first');
    await shows('Link saved and submitted to your teacher.');
    press('Save Link');
    await until(() => count('POST lab-submissions') === 2);
    await shows('Link saved and submitted to your teacher.');
    // The no-break space that comes with copied text doesn't make this a new link, so moving on
    // sends nothing: the count stays at the two requests made by the button.
    type('.mlab-upload input', 'https://canva.com/first\u00a0');
    press('Next');
    await shows('Step 8 of 9');
    expect([asked.mock.calls, count('POST lab-submissions')]).toEqual([[], 2]);
  });

  it('arrive in the order in which they were saved', async () => {
    const release = hold('POST lab-submissions');
    await save(6, 'wrong');
    await until(() => count('POST lab-submissions'));
    faults.clear();
    await save(6, 'corrected');
    // The correction must not overtake the first link. Were both on their way at once, the wrong
    // one could arrive last and stay.
    expect(count('POST lab-submissions')).toBe(1);
    release();
    await shows('Link saved and submitted to your teacher.');
    expect(await handedIn()).toEqual(['corrected']);
  });

  it.each(['cut', 500, 'html'] as const)(
    'that did not arrive (%s) say so, and are sent when the student agrees',
    async fault => {
      faults.set('POST lab-submissions', fault);
      await save(6, 'mine');
      await shows('submission failed');
      await lab.goToStep(5);
      await lab.goToStep(6);
      // Drawing the step anew must not hide the failure, or the student would believe that the
      // link had arrived.
      expect(textOf('.mlab-upload')).toContain('Link saved locally but submission failed.');
      faults.clear();
      // The connection is back, but a link that has waited isn't sent for that reason alone. The
      // student is asked first.
      await sendUnsent();
      await shows('Hand it in?');
      press('Yes, hand it in');
      await shows('Link saved and submitted to your teacher.');
      expect(await handedIn()).toEqual(['mine']);
    },
  );

  it.each([
    ['', '', ''],
    ['corrected', 'corrected', 'Link saved and submitted to your teacher.'],
  ])('that another tab has dropped for "%s" are not called submitted', async (other, shown, words) => {
    faults.set('POST lab-submissions', 'cut');
    await save(6, 'mine');
    await shows('submission failed');
    // As the other tab does it.
    const key = labLinkKey('av-capcut', 6);
    // The link is changed or removed in the store before the outbox entry goes, so this page finds
    // the new state when it looks. With no link left, it must not claim that one was submitted.
    if (other) localStorage.setItem(key, other);
    else localStorage.removeItem(key);
    dropLink(state.labAccess!);
    expect([find('.mlab-upload input').value, textOf('.mlab-upload .mlab-feedback-area')]).toEqual([
      shown,
      words,
    ]);
  });

  it('whose page was left before the reply are handed in by the next one', async () => {
    const link = { ...school.entrant, topic_id: 'av-capcut', output_link: 'mine' };
    // Puts the record straight into the outbox, under the key made of lab code, student and
    // suffix, as a page would leave it that closed while its request was open.
    keepUnsent(UNSENT_LAB_PROGRESS, `${link.lab_code_id}_${link.student_lrn}_link`, link);
    await sendUnsent();
    expect([await handedIn(), waiting()]).toEqual([['mine'], []]);
  });

  it('that have waited never replace a newer one from another device by themselves', async () => {
    faults.set('POST lab-submissions', 'cut');
    await save(6, 'old');
    await shows('submission failed');
    press('Exit Laboratory');
    await shows('Your link has not reached your teacher yet.');
    await ask('POST', 'lab-submissions', { ...school.entrant, output_link: 'corrected' });
    faults.clear();
    // The old link may still be known to the device, but sending what waits must leave the newer
    // one on the platform alone.
    await sendUnsent();
    expect(await handedIn()).toEqual(['corrected']);

    await school.enter();
    await shows('You wrote this link on');
    press('No');
    await lab.goToStep(6);
    // A no clears both places, the box of the step and the outbox. If either kept the link, it
    // could be offered or sent again.
    expect([find('.mlab-upload input').value, waiting()]).toEqual(['', []]);
    await sendUnsent();
    expect(await handedIn()).toEqual(['corrected']);
  });

  it('that stood in the box before replace one from another device only when the student agrees', async () => {
    await save(6, 'old');
    await shows('Link saved and submitted to your teacher.');
    expect(asked).not.toHaveBeenCalled();
    await ask('POST', 'lab-submissions', { ...school.entrant, output_link: 'corrected' });
    await lab.goToStep(5);
    await lab.goToStep(6);
    // Applies to one question. The second press gets the usual answer again, which is yes, and the
    // old link goes out.
    asked.mockReturnValueOnce(false);
    press('Save Link');
    expect(asked.mock.lastCall?.[0]).toContain('this one will take its place');
    // After the refusal the platform still has the other device's link, and no second request has
    // been made.
    expect([await handedIn(), count('POST lab-submissions')]).toEqual([['corrected'], 1]);
    press('Save Link');
    await shows('Link saved and submitted to your teacher.');
    expect(await handedIn()).toEqual(['old']);
  });

  it('and ticks that a deleted code has refused go to the one made in its place', async () => {
    await toggle(1);
    await allSent();
    await ask('DELETE', `lab-codes?id=${school.entrant.lab_code_id}`);
    await toggle(2);
    await shows('Your newest steps have not reached your teacher. You are no longer in this laboratory.');
    await save(6, 'mine');
    await shows('submission failed. You are no longer in this laboratory.');
    press('Exit Laboratory');
    // Tick and link have to be refused by the deleted code first. Making the new one sooner would
    // test another case.
    await until(() => waiting().every(({ refused }) => refused));
    // The same characters, but a record with an id of its own. What was refused under the old id
    // has to find its way to this one.
    const { id } = await ask('POST', 'lab-codes', {
      teacher_id: school.teacherId,
      topic_id: 'av-capcut',
      code: school.code,
    });
    await school.enter();
    await shows('Hand it in?');
    press('Yes, hand it in');
    await shows('Link submitted to your teacher.');
    await allSent();
    const { access } = await ask('GET', `lab-access?lab_code_id=${id}&teacher_id=${school.teacherId}`);
    // Step 1 was accepted by the deleted code and so no longer waits; step 2 was refused and moves
    // over. The link moves too, after the student's yes.
    expect([await handedIn(), access[0].step_progress]).toEqual([['mine'], { 2: true }]);
  });

  it('are sent from a full device too, which says so', async () => {
    // Makes the device's store refuse writes while the link is saved. Sending must not depend on
    // having stored it first, and the message tells both outcomes.
    const full = fillStorage();
    await save(6, 'mine');
    full.mockRestore();
    await shows('Link submitted to your teacher. This device could not keep the link.');
  });
});

describe('the assessment', () => {
  beforeEach(async () => {
    await school.addAssessment();
    await school.enter();
  });

  // Waits for the card, opens the quiz and picks the first choice of its one question, which is
  // the right one and worth 2 points. The tags in the question must show as plain characters.
  async function answer(): Promise<void> {
    await shows('1 question(s) · Passing score: 75%');
    press('Start Assessment');
    await until(() => find('.mlab-question'));
    expect(textOf('.mlab-question p')).toBe('Q1. Which <b>order</b>? (2 pts)');
    find('[name="q-0"]').click();
  }

  it('tells of failures, keeps the answers and ticks its step', async () => {
    faults.set('GET lab-assessments', 500);
    await lab.goToStep(7);
    await shows('Failed to load');
    faults.clear();
    press('Try Again');
    await answer();
    // The message is cleared in each round, so that the second fault can't pass on the words of
    // the first. The dialog stays open with its answers throughout.
    for (const fault of ['html', 'denied'] as const) {
      said.mockClear();
      faults.set('POST lab-assessment-results', fault);
      press('Submit Assessment');
      await until(() =>
        said.mock.lastCall?.[0].startsWith('Failed to submit assessment. Your answers are kept.'),
      );
    }
    faults.clear();
    press('Submit Assessment');
    await shows('Your score: 2/2 (100%)');
    // Handing in ticks the assess step without a click on its box.
    expect([find('#mlab-step-complete').checked, ring()]).toEqual([true, '11%']);
    await allSent();
  });

  it('is taken as the teacher has mended it meanwhile', async () => {
    await lab.goToStep(7);
    await shows('Start Assessment');
    const { assessment } = await ask('GET', `lab-assessments?lab_code_id=${state.labAccess!.lab_code_id}`);
    const questions = assessment.questions.map((one: object) => ({ ...one, question: 'Which one first?' }));
    // The card has already been drawn with the old question. Start must fetch the assessment again
    // and not use what the card was made from.
    await ask('PUT', `lab-assessments?id=${assessment.id}`, { ...assessment, questions });
    press('Start Assessment');
    await until(() => textOf('.mlab-question p')?.includes('Which one first?'));
  });

  it('is closed with answers in it only when the student agrees', async () => {
    await lab.goToStep(7);
    await answer();
    const isOpen = () => Boolean(find('.mlab-question'));
    asked.mockReturnValue(false);
    find('.mlab-dialog [data-close]').click();
    const leaving = new Event('beforeunload', { cancelable: true });
    dispatchEvent(leaving);
    // The prevented event is what makes a browser ask before it closes the page. Both ways out
    // must hold while the dialog has unsent answers.
    expect([isOpen(), leaving.defaultPrevented]).toEqual([true, true]);
    asked.mockReturnValue(true);
    find('.mlab-dialog [data-close]').click();
    expect(isOpen()).toBe(false);
  });

  it('keeps the answers of a page that the phone has dropped, also where another question comes before, until they are sent or given up', async () => {
    await lab.goToStep(7);
    await answer();
    const assessment = await school.assessment();
    const [old] = assessment.questions;
    // Puts a new question before the one that was answered. The choice was made at position 0 and
    // must turn up at position 1, so it has to follow the question and not the number.
    const questions = [{ ...old, question: 'Which cut?' }, old];
    await ask('PUT', `lab-assessments?id=${assessment.id}`, { ...assessment, questions });
    // All apps were closed, and the tab with them.
    sessionStorage.clear();
    await reload();
    press('Continue');
    // Somebody else needs the phone for a moment.
    press('Exit Laboratory');
    await school.enter();
    await lab.goToStep(7);
    await shows('Continue Assessment');
    press('Continue Assessment');
    await until(() => find('[name="q-1"]')?.checked);
    lab._closeLabAssessment();
    // Starting, unlike continuing, gives up the kept answers, so the box is empty now.
    press('Start Assessment');
    await until(() => find('[name="q-1"]')?.checked === false);
  });

  it('that was sent without a signal is offered the next day, with the key that the teacher has mended since', async () => {
    await lab.goToStep(7);
    await answer();
    faults.set('POST lab-assessment-results', 'cut');
    press('Submit Assessment');
    await until(() => said.mock.lastCall?.[0].includes('Your answers are kept.'));
    find('.mlab-dialog [data-close]').click();
    // The answers have been submitted once and are kept on the device, so closing the dialog loses
    // nothing and asks nothing.
    expect(asked).not.toHaveBeenCalled();
    sessionStorage.clear();
    await reload();
    press('Continue');
    await lab.goToStep(7);
    await shows('Your teacher does not have them yet.');
    press('Continue Assessment');
    await until(() => find('[name="q-0"]')?.checked);

    const assessment = await school.assessment();
    // The questions stay and the key alone changes. The kept choice remains valid but is now
    // wrong, so the score is 0 of 2 and not the one from the day before.
    const questions = [{ ...assessment.questions[0], answer: 'Export, trim' }];
    await ask('PUT', `lab-assessments?id=${assessment.id}`, { ...assessment, questions });
    faults.clear();
    press('Submit Assessment');
    await shows('Your score: 0/2 (0%)');
  });

  // The second way to the old answers, without a reload: the card on the page was drawn before the
  // teacher changed the quiz.
  const continueFromCard = async () => {
    lab._closeLabAssessment();
    press('Continue Assessment');
  };
  it.each([
    ['the step is opened', reload],
    ['its card still offers it', continueFromCard],
  ])(
    'that was sent without a signal arrives when %s, although it is another quiz by now',
    async (_, open) => {
      await lab.goToStep(7);
      await answer();
      faults.set('POST lab-assessment-results', 'cut');
      press('Submit Assessment');
      await until(() => said.mock.lastCall?.[0].includes('Your answers are kept.'));
      const assessment = await school.assessment();
      const questions = [{ ...assessment.questions[0], question: 'Which cut?' }];
      await ask('PUT', `lab-assessments?id=${assessment.id}`, { ...assessment, questions });
      await open();
      // Only the request for results is cut, yet the card reports a failure: the kept answers have
      // to go out before the new quiz is offered.
      await shows('Failed to load');
      faults.clear();
      press('Try Again');
      await shows('Start Assessment');
      expect(textOf()).not.toContain('Your answers are kept.');
      const { results } = await ask('GET', `lab-assessment-results?teacher_id=${school.teacherId}`);
      // Judged by the questions that the student saw. The assessment was read before the change,
      // so its marks are the old ones and the score is the full 2.
      expect(results).toMatchObject([{ score: 2, answers: { asked: marksOf(assessment.questions) } }]);
    },
  );

  it('that was sent without a signal makes nothing sent of the one that replaces it', async () => {
    await lab.goToStep(7);
    await answer();
    faults.set('POST lab-assessment-results', 'cut');
    press('Submit Assessment');
    await until(() => said.mock.lastCall?.[0].includes('Your answers are kept.'));
    lab._closeLabAssessment();
    const { id } = await school.assessment();
    await ask('DELETE', `lab-assessments?id=${id}`);
    // A new record with another question. The note that the first quiz was submitted must not be
    // taken for this one, or closing it would lose the answers without a question.
    await school.addAssessment([{ ...QUESTIONS[0], question: 'Which cut?' }]);
    await lab.goToStep(7);
    await shows('Start Assessment');
    press('Start Assessment');
    (await until(() => find('[name="q-0"]'))).click();
    find('.mlab-dialog [data-close]').click();
    expect(asked.mock.lastCall?.[0]).toContain('Your answers have not been submitted');
  });

  it('keeps what was not handed in while another laboratory’s is opened and closed', async () => {
    await lab.goToStep(7);
    await answer();
    faults.set('POST lab-assessment-results', 'cut');
    press('Submit Assessment');
    await until(() => said.mock.lastCall?.[0].includes('Your answers are kept.'));
    faults.clear();
    // The last release had one place for all laboratories.
    const place = labAnswersKey(school.entrant.lab_code_id);
    // Moves the kept answers from the place of this laboratory to the common one, in both stores.
    // The names are listed before the loop changes them.
    for (const store of [localStorage, sessionStorage]) {
      for (const key of Object.keys(store).filter(name => name.includes(place))) {
        store.setItem(key.replace(place, STUDIO_KEYS.assessmentAnswers), store.getItem(key)!);
        store.removeItem(key);
      }
    }
    const first = state.labAccess!;
    const { teacherId: teacher_id, code } = school;
    const other = { teacher_id, topic_id: 'dim-pixel-art', code: `${code}X` };
    const { id } = await ask('POST', 'lab-codes', other);
    await ask('POST', 'lab-assessments', { lab_code_id: id, title: 'Pixels', questions: QUESTIONS });
    // Puts the student into another laboratory without passing the gate. Opening and closing its
    // quiz must not overwrite the answers that wait for the first.
    state.labAccess = { ...first, lab_code_id: id, ...other };
    await lab.goToStep(7);
    await shows('Pixels');
    await answer();
    lab._closeLabAssessment();
    state.labAccess = first;
    await lab.goToStep(7);
    // The wait returns the button's label, once the button is there, for press to use.
    press(await until(() => button('Continue Assessment') && 'Continue Assessment'));
    await until(() => find('[name="q-0"]')?.checked);
  });

  it('with other questions is another quiz, which nobody has taken yet', async () => {
    await lab.goToStep(7);
    await answer();
    press('Submit Assessment');
    await shows('Your score: 2/2 (100%)');
    const assessment = await school.assessment();
    // The id of the assessment stays the same. The changed question alone must make the earlier
    // result count no longer.
    const questions = [{ ...assessment.questions[0], question: 'Which cut?' }];
    await ask('PUT', `lab-assessments?id=${assessment.id}`, { ...assessment, questions });
    await lab.goToStep(7);
    await shows('Start Assessment');
    expect(textOf()).not.toContain('You have taken this assessment');
  });

  it('names open questions, and tells of the best score before another try', async () => {
    await lab.goToStep(7);
    await answer();
    press('Submit Assessment');
    await shows('Your score: 2/2 (100%)');
    expect(asked).not.toHaveBeenCalled();
    // The first round refuses and closes the dialog, the second agrees and hands in an empty try.
    // That scores 0 of 2, and the card still names the better 2 of 2.
    for (const isAgreed of [false, true]) {
      await lab.goToStep(7);
      await shows('You have taken this assessment. Your best score: 2/2 (100%)');
      press('Start Assessment');
      await until(() => find('.mlab-question'));
      asked.mockReturnValue(isAgreed);
      press('Submit Assessment');
      expect(asked.mock.lastCall?.[0]).toContain('These questions have no answer yet: 1.');
      if (!isAgreed) lab._closeLabAssessment();
    }
    await shows('Your score: 0/2 (0%)');
    await lab.goToStep(7);
    await shows('Your best score: 2/2 (100%)');
  });

  it('is sent once, and ticks the assess step when the student has moved on', async () => {
    await lab.goToStep(7);
    await answer();
    const release = hold('POST lab-assessment-results');
    // Two calls in a row, as by a double tap, while the reply is held back. The second has to
    // notice the first.
    void lab._submitLabAssessment();
    void lab._submitLabAssessment();
    lab._closeLabAssessment();
    await lab.goToStep(8);
    release();
    await until(async () => (await school.ticks()) === '7');
    // One request, and the box on the page is that of step 8. The late reply must tick step 7 and
    // not the step that happens to be open.
    expect([count('POST lab-assessment-results'), find('#mlab-step-complete').checked]).toEqual([1, false]);
    await allSent();
  });
});
