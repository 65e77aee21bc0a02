/*
 * Plays out what happens when several people use one browser one after the other, or in several
 * tabs at once. A device is one browser context, so its tabs share cookies and local storage while
 * each has its own session storage. The tests sign teachers and pupils in and out in one tab and
 * look at what the others show, keep or give back. Hidden, frozen and dropped tabs are imitated by
 * scripts that must be in place before a page opens. Work is expected back for its owner and for
 * nobody else.
 */
import { type BrowserContext, chromium, type Page } from 'playwright-core';
import { expect, onTestFinished, test } from 'vitest';
import { chromium as installed } from '../build/chromium';
import { agree, openSchool } from './school';
import { enterLesson, startAssessment } from './student';
import { choose, openLastMail, register, signIn } from './teacher';

const school = openSchool();

/**
 * No account of the platform's own: the first test registers it, so the data here serves both the
 * registration and the sign-in.
 */
const ben = {
  email: 'ben@school.ph',
  firstName: 'Ben',
  lastName: 'Reyes',
  school: 'Rizal High School',
  password: 'secret of Ben',
};

async function enter(page: Page, { email, password }: { email: string; password?: string }): Promise<void> {
  await page.goto(`${school.platform.url}/teacher-dashboard`);
  await signIn(page, email, password!);
  // The sign-in counts as done only when the dashboard shows, so callers may go to another page at
  // once.
  await page.waitForSelector('#teacher-dashboard-page.active');
}

async function logout(page: Page): Promise<void> {
  // Goes to the dashboard first, because the tab may be showing a tool. Any entry this adds to the
  // history matters to the tests that go back.
  await page.goto(`${school.platform.url}/teacher-dashboard`);
  await page.getByRole('button', { name: 'Logout' }).click();
  await page.waitForURL(`${school.platform.url}/`);
}

async function logoutPupil(page: Page): Promise<void> {
  await page.getByRole('button', { name: 'Logout' }).first().click();
  // The first button only opens a question. The second, of the same name, is looked for inside
  // that dialog.
  await page.locator('#student-logout-modal').getByRole('button', { name: 'Logout' }).click();
  await page.getByLabel('Lesson code').waitFor();
}

const open = (page: Page, name: string) => page.goto(`${school.platform.url}/${name}`);

/** What the tools show of somebody's: the AI key, the exemplars, and whether the assistant greets a newcomer. */
async function records(page: Page) {
  // Loads two pages one after the other and leaves the tab on the second. The values are read at
  // once, so they must be in place when the page has loaded.
  await open(page, 'quiz-generator');
  const key = await page.getByLabel('Google Gemini API Key').inputValue();
  await open(page, 'lesson-exemplar');
  const exemplars = await page.locator('#saved-exemplars-list').innerText();
  return {
    key,
    hasExemplar: exemplars.includes('Araling Panlipunan'),
    teacher: await page.inputValue('#teacher-name'),
  };
}

test('two teachers share a computer, and each finds only what is hers', async () => {
  const ana = school.platform.signIns!.teacher;
  const device = await school.newDevice('computer');
  const page = await device.newPage();
  agree(page);

  await enter(page, ana);
  await open(page, 'quiz-generator');
  await page.getByLabel('Google Gemini API Key').fill('AIza-the-key-of-ana-0123456789');
  await page.getByRole('button', { name: 'Save' }).click();
  await open(page, 'lesson-exemplar');
  await page.getByLabel('Grade Level').selectOption('Grade 8');
  await page.getByLabel('Learning Area / Subject').selectOption('Araling Panlipunan');
  await page.getByLabel('Content / Topic').fill('Pista ng Santo Niño');
  await page.getByRole('button', { name: 'Generate Lesson Exemplar' }).click();
  await page.locator('.exemplar-container').waitFor();
  // Taken while she is signed in, and compared again at the end: the logout has to hide her
  // records without losing them.
  const hers = await records(page);
  expect(hers).toEqual({
    key: 'AIza-the-key-of-ana-0123456789',
    hasExemplar: true,
    teacher: 'Maria Luisa R. Santos',
  });

  // One tab stays on a tool during the logout. The other has shown that tool and then moved to the
  // pupils' portal.
  const [left, elsewhere] = [await device.newPage(), await device.newPage()];
  await open(left, 'quiz-generator');
  // Nothing there hears of a teacher's logout.
  await open(elsewhere, 'quiz-generator');
  await open(elsewhere, 'student-portal');
  await logout(page);
  const nothing = { key: '', hasExemplar: false };
  // Nobody touches or reloads this tab, so the key has to vanish through what it hears from the
  // other one. That takes a moment, hence the poll.
  await expect.poll(() => left.getByLabel('Google Gemini API Key').inputValue()).toBe('');
  // `nothing` leaves out the teacher's name, and `toMatchObject` ignores what it leaves out.
  for (const tab of [page, elsewhere]) expect(await records(tab)).toMatchObject(nothing);

  await register(page, school.platform.url, ben);
  await openLastMail(page, school.platform.url);
  await enter(page, ben);
  // Her records are still stored in this browser at this point, as the last comparison shows, yet
  // a new account must see none of them.
  expect(await records(page)).toMatchObject(nothing);
  await logout(page);

  await enter(page, ana);
  expect(await records(page)).toEqual(hers);
  await device.close();
});

/** What other tabs tell arrives in a frozen one only after it has been seen again. */
const hearNothing = (page: Page) =>
  page.addInitScript(() => addEventListener('storage', event => event.stopImmediatePropagation()));

const setHidden = (page: Page, isHidden: boolean) =>
  page.evaluate(value => {
    // An own property hides the getter that the document inherits. It must be configurable, since
    // a second call on the same document would otherwise throw.
    Object.defineProperty(document, 'hidden', { value, configurable: true });
    // Sent after the value has changed, because listeners read `document.hidden` when they are
    // called.
    document.dispatchEvent(new Event('visibilitychange'));
  }, isHidden);

async function findSignIn(page: Page): Promise<void> {
  // Until then every page shows the sign-in.
  await page.waitForFunction(() => Reflect.get(window, '__ovrRestoreDone'));
  await page.getByLabel('Lesson code').waitFor();
}

test.each(['a second tab', 'one that the phone had frozen'])(
  'a pupil’s logout holds in %s, and in new ones',
  async tab => {
    const { code, username } = school.platform.signIns!.student;
    const device = await school.newDevice('phone');
    const [first, second] = [await device.newPage(), await device.newPage()];
    const isFrozen = tab !== 'a second tab';
    // An init script takes effect at the next navigation, so this has to come before the tab opens
    // the portal. Its listener is then the first, and can stop the event before the page's own get
    // it.
    if (isFrozen) await hearNothing(second);
    await open(first, 'student-portal');
    await enterLesson(first, code, username);
    await first.getByRole('button', { name: 'Take Assessment' }).first().waitFor();
    await open(second, 'student-portal');
    await second.getByRole('button', { name: 'Take Assessment' }).first().waitFor();
    // Hidden before the logout and shown after it, so that being seen again is what tells the tab.
    if (isFrozen) await setHidden(second, true);

    await logoutPupil(first);
    if (isFrozen) await setHidden(second, false);
    await second.getByLabel('Lesson code').waitFor();
    // A tab opened only now has heard nothing, and has to learn of the logout from what the device
    // stores.
    const later = await device.newPage();
    await open(later, 'student-portal');
    await findSignIn(later);
    await device.close();
  },
);

test.each([
  ['lesson', '990001200001', '990001200113'],
  ['result', '990001200114', '990001200115'],
])(
  'a frozen tab with the last pupil’s %s that is seen again leaves the next one’s test where it is',
  async (shown, username, next) => {
    const { code } = school.platform.signIns!.student;
    const device = await school.newDevice('phone');
    const [first, frozen] = [await device.newPage(), await device.newPage()];
    await hearNothing(frozen);
    await open(first, 'student-portal');
    await enterLesson(first, code, username);
    await first.getByRole('button', { name: 'Take Assessment' }).first().waitFor();
    await open(frozen, 'student-portal');
    await frozen.getByRole('button', { name: 'Take Assessment' }).first().waitFor();
    // For a result the tab takes the test itself and hands it in through the page's own function.
    // It is ready once the session is gone from its session storage.
    if (shown === 'result') {
      await startAssessment(frozen);
      await frozen.evaluate('antiCheat.executeAutoSubmit()');
      await frozen.waitForFunction(() => !sessionStorage.getItem('ovrana_session'));
    }
    await setHidden(frozen, true);
    await logoutPupil(first);
    // The next pupil signs in and starts while the frozen tab still shows the last one's screen.
    await enterLesson(first, code, next);
    await startAssessment(first);

    // The frozen tab reloads by itself when it is seen. The wait starts first, or the load could
    // be over before anyone listened.
    await Promise.all([frozen.waitForEvent('load'), setHidden(frozen, false)]);
    await findSignIn(frozen);
    // The tab that was woken has to show the sign-in without ending the session that now belongs
    // to someone else.
    expect(await first.locator('.question-card').first().isVisible()).toBe(true);
    await device.close();
  },
);

test('who signs in after a pupil’s logout stays, also where the clock has been set back since', async () => {
  const { code, username } = school.platform.signIns!.student;
  const device = await school.newDevice('computer');
  const first = await device.newPage();
  await open(first, 'student-portal');
  await enterLesson(first, code, username);
  await logoutPupil(first);
  // With the tab gone, only what the device stores can tell of the logout.
  await first.close();

  // As on old computers, which forget the time when they are switched off.
  await device.clock.setFixedTime(new Date('2020-01-01T08:00:00+08:00'));
  const next = await device.newPage();
  await open(next, 'student-portal');
  await enterLesson(next, code, '990001200002');
  await next.getByRole('button', { name: 'Take Assessment' }).first().waitFor();
  // A sign-in that holds on the screen could still be dropped when it is restored, so the page is
  // loaded anew.
  await next.reload();
  await next.getByRole('button', { name: 'Take Assessment' }).first().waitFor();
  await device.close();
});

test('a test that is left by “Not you?” leaves nothing of its owner in other tabs', async () => {
  const device = await school.newDevice('computer');
  // Inside this body `test` is a tab and hides the function of that name from Vitest.
  const [lesson, test] = [await device.newPage(), await device.newPage()];
  agree(test);
  await open(lesson, 'student-portal');
  await enterLesson(lesson, school.platform.signIns!.student.code, '990001200112');
  await lesson.getByRole('button', { name: 'Take Assessment' }).first().waitFor();
  await open(test, 'student-portal');
  await startAssessment(test);
  // The question “Not you?” is looked for after a reload in the middle of the test.
  await test.reload();
  await test.getByRole('button', { name: 'Not you?' }).first().click();
  await test.getByRole('button', { name: 'Leave it' }).click();
  await test.getByLabel('Lesson code').waitFor();
  // Nothing has touched this tab since its lesson appeared, so the change must have come over from
  // the other one.
  await lesson.getByLabel('Lesson code').waitFor();
  await device.close();
});

test('after a pupil’s logout new tabs show nothing of the teacher, until she looks at her dashboard again', async () => {
  const { teacher, student } = school.platform.signIns!;
  const device = await school.newDevice('computer');
  const dashboard = await device.newPage();
  agree(dashboard);
  // Uses a fresh tab each time, so that no tab's own memory can help. The value is read once,
  // without a poll.
  const keyInNewTab = async () => {
    const tab = await device.newPage();
    await open(tab, 'quiz-generator');
    const key = await tab.getByLabel('Google Gemini API Key').inputValue();
    await tab.close();
    return key;
  };
  await enter(dashboard, teacher);
  await open(dashboard, 'quiz-generator');
  await dashboard.getByLabel('Google Gemini API Key').fill('AIza-the-key-of-ana-0123456789');
  await dashboard.getByRole('button', { name: 'Save' }).click();
  await open(dashboard, 'teacher-dashboard');
  await dashboard.waitForSelector('#teacher-dashboard-page.active');
  expect(await keyInNewTab()).toContain('ana');

  // The pupil uses the portal in a tab beside the dashboard, which stays open and is not told to
  // log out.
  const portal = await device.newPage();
  await open(portal, 'student-portal');
  await enterLesson(portal, student.code, student.username);
  await logoutPupil(portal);
  expect(await keyInNewTab()).toBe('');

  // The document is not hidden, so this event tells the dashboard that somebody is looking at it.
  // That alone has to bring her things back, without a new sign-in.
  await dashboard.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  expect(await keyInNewTab()).toContain('ana');
  await device.close();
});

test('a tab left open goes without a question at the logout, and keeps what was being written', async () => {
  const device = await school.newDevice('computer');
  const dashboard = await device.newPage();
  agree(dashboard);
  await enter(dashboard, school.platform.signIns!.teacher);
  const [certificates, exemplar] = [await device.newPage(), await device.newPage()];
  await open(certificates, 'certificate-maker');
  const citation = certificates.locator('textarea:visible').first();
  // Typed key by key, as a person would, so the browser counts the page as used and lets it ask
  // before it is left.
  await citation.pressSequentially('Juana Cruz');
  await open(exemplar, 'lesson-exemplar');
  await exemplar.getByLabel('Grade Level').selectOption('Grade 8');
  await exemplar.getByLabel('Learning Area / Subject').selectOption('Araling Panlipunan');
  await exemplar.getByLabel('Content / Topic').fill('Pista');
  await exemplar.getByRole('button', { name: 'Generate Lesson Exemplar' }).click();
  await exemplar.getByRole('button', { name: 'Edit Content' }).click();
  await exemplar.getByRole('textbox', { name: 'Learning Objectives' }).pressSequentially('Magsaya ');

  // The next person wants to stay.
  certificates.on('dialog', dialog => dialog.dismiss());
  await logout(dashboard);
  await expect.poll(() => citation.inputValue()).not.toContain('Juana Cruz');
  await expect.poll(() => exemplar.locator('.exemplar-container').count()).toBe(0);
  // After a reload, Firefox would fill the fields again.
  const navigation = await exemplar.evaluate(() => performance.getEntriesByType('navigation')[0].toJSON());
  // A reload would report `reload` here. The tab has to arrive by a navigation of its own.
  expect(navigation.type).toBe('navigate');

  await enter(dashboard, school.platform.signIns!.teacher);
  await open(dashboard, 'lesson-exemplar');
  // Her unfinished edit is looked for in the saved exemplar, and in another tab than the one she
  // wrote it in.
  await dashboard.getByRole('button', { name: 'Load' }).first().click();
  await dashboard.locator('.exemplar-container').getByText('Magsaya').waitFor();
  // The tab was in view all the time, so a focus is what shows it that its owner is back.
  await certificates.evaluate(() => dispatchEvent(new Event('focus')));
  await expect.poll(() => citation.inputValue()).toContain('Juana Cruz');
  await device.close();
});

test('what a hidden tab held at a logout in another one is there when its teacher comes back to it', async () => {
  const device = await school.newDevice('computer');
  // Pages without a window never count as hidden.
  await device.addInitScript("Object.defineProperty(document, 'hidden', { get: () => name === 'hidden' })");
  const dashboard = await device.newPage();
  agree(dashboard);
  const hide = (page: Page) =>
    page.evaluate(() => {
      // The getter above compares the window's name, so the name has to change before the event
      // goes out.
      window.name = 'hidden';
      document.dispatchEvent(new Event('visibilitychange'));
    });
  const comeBack = (page: Page) =>
    page.evaluate(async () => {
      // Chromium often sends the focus while the page still counts as hidden.
      dispatchEvent(new Event('focus'));
      // Leaves a gap in which the page has the focus but still counts as hidden. The text must
      // survive this order, and not be given up at the first event.
      await new Promise(resolve => setTimeout(resolve, 50));
      window.name = '';
      document.dispatchEvent(new Event('visibilitychange'));
    });

  await enter(dashboard, school.platform.signIns!.teacher);
  const typeAndLeave = async (tool: string, field: string) => {
    const page = await device.newPage();
    agree(page);
    await open(page, tool);
    await page.fill(field, 'Juana Cruz');
    await hide(page);
    // `text` is a function, so that `expect.poll` can read the field again at each try.
    return { page, text: () => page.inputValue(field) };
  };
  const tabs = [
    await typeAndLeave('certificate-maker', '#cm-name'),
    await typeAndLeave('ppt-generator', '#ppt-manual-text'),
  ];
  await logout(dashboard);
  // The fields must be emptied even though the tabs are out of sight.
  for (const { text } of tabs) await expect.poll(text).toBe('');
  await enter(dashboard, school.platform.signIns!.teacher);
  for (const { page, text } of tabs) {
    // The first tab has its text back before the second is woken, so neither may use up what was
    // kept for the other.
    await comeBack(page);
    await expect.poll(text).toBe('Juana Cruz');
  }
  await device.close();
});

test.each(['Back', 'Back to a page that the browser has kept'])(
  '%s fills a tool in again for a guest and for the teacher who typed there, but for nobody after her logout',
  async back => {
    const { teacher, student } = school.platform.signIns!;
    // Test browsers keep no page unless they are asked to, and the one without a window never does.
    const ignoreDefaultArgs = back === 'Back' ? [] : ['--disable-back-forward-cache'];
    // Launch arguments hold for a whole browser, so this test cannot use the shared one. It closes
    // its own, also after a failure.
    const browser = await chromium.launch({ executablePath: installed(), ignoreDefaultArgs });
    onTestFinished(() => browser.close());
    // Made without `school.newDevice`, so the screen, the language and the blocked service workers
    // set there do not apply.
    const device = await browser.newContext();
    const page = await device.newPage();
    agree(page);
    const names = page.getByLabel('Student Names');
    const textAtBack = async () => {
      await page.evaluate(() => {
        // Looks for the nearest earlier visit to the tool instead of counting steps, because
        // sign-ins and logouts put a varying number of entries in between. At index 4 the slice
        // holds the entries 0 to 3.
        const entries = navigation.entries().slice(0, navigation.currentEntry!.index);
        navigation.traverseTo(entries.findLast(({ url }) => url!.endsWith('group-generator'))!.key);
      });
      // A page that the browser has kept is not loaded again.
      await page.waitForURL('**/group-generator', { waitUntil: 'commit' });
      await names.waitFor();
      return names.inputValue();
    };

    await enter(page, teacher);
    await open(page, 'group-generator');
    // Where nobody has touched a page, it keeps its work by itself.
    await names.pressSequentially('Juana Cruz');
    await logout(page);
    // The same teacher signs in again before going back, so the text is hers to see.
    await enter(page, teacher);
    expect(await textAtBack()).toBe('Juana Cruz');
    // Counts as a touch without changing the text.
    await names.press('End');
    await open(page, 'student-portal');
    // This time a pupil's logout lies between her work and her return, instead of her own.
    await enterLesson(page, student.code, student.username);
    await logoutPupil(page);
    // A kept page begins anew, and waits for her.
    await textAtBack();
    await enter(page, teacher);
    expect(await textAtBack()).toBe('Juana Cruz');
    await names.press('End');
    await logout(page);
    // After her logout the same way back must show an empty field.
    expect(await textAtBack()).toBe('');
    // Typed by a guest. Signing in afterwards must not take these words away, nor put the
    // teacher's older ones in their place.
    await names.fill('Pedro Reyes');
    await enter(page, teacher);
    expect(await textAtBack()).toBe('Pedro Reyes');
    await device.close();
  },
);

test('a sign-in in a window beside a deck’s form costs no word there, and her waiting plan wins over a guest’s', async () => {
  const device = await school.newDevice('computer');
  const [dashboard, deck] = [await device.newPage(), await device.newPage()];
  for (const page of [dashboard, deck]) agree(page);
  const plan = deck.locator('#ppt-manual-text');
  const session = deck.locator('#ppt-session-select');
  // The document is not hidden here, yet the event gives the page an occasion to put its work by,
  // as it does when somebody turns to another window.
  const lookAway = () => deck.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  const comeBack = async () => {
    await deck.evaluate(() => dispatchEvent(new Event('focus')));
    // A fixed wait, because two of the checks expect that nothing changes. A poll would pass at
    // once, before a late change could do harm.
    await deck.waitForTimeout(300);
  };

  // The device has known a teacher before the deck is begun by someone signed out.
  await enter(dashboard, school.platform.signIns!.teacher);
  await logout(dashboard);
  await open(deck, 'ppt-generator');
  await plan.fill('Plants');
  await session.selectOption({ index: 2 });
  // Kept to tell her choice from the guest's at the end, where a different session is selected.
  const hers = await session.inputValue();
  await lookAway();
  // These words come after the last look away, so what was put by then holds only `Plants`. The
  // sign-in must not bring that shorter text back over them.
  await plan.fill('Plants eat light');
  await enter(dashboard, school.platform.signIns!.teacher);
  await comeBack();
  expect(await plan.inputValue()).toBe('Plants eat light');
  // The same again with her signed in: `Plants eat light` is put by, and the longer text has to
  // stay.
  await lookAway();
  await plan.fill('Plants eat light and air');
  await comeBack();
  expect(await plan.inputValue()).toBe('Plants eat light and air');

  await logout(dashboard);
  await expect.poll(() => plan.inputValue()).toBe('');
  // The logout empties the tab and may load it anew. Typing before that is over could be lost.
  await deck.waitForLoadState('networkidle');
  await plan.fill('Of a guest');
  await session.selectOption({ index: 1 });
  await lookAway();
  await enter(dashboard, school.platform.signIns!.teacher);
  await comeBack();
  // Both fields have to be hers. The guest's text with her session, or the other way round, would
  // be a mixture.
  expect([await plan.inputValue(), await session.inputValue()]).toEqual(['Plants eat light and air', hers]);
  await device.close();
});

/** Once its page is hidden, a reload is what Android does: it opens the tabs again with their history, but with empty stores. */
async function newAndroid(): Promise<BrowserContext> {
  const phone = await school.newDevice('phone', { hasTouch: true });
  // Runs at every load, before the page's own scripts. The window's name outlives a reload while
  // the variables do not, so `hidden` tells that the tab was dropped. The session storage is then
  // emptied, and the name is cleared so that the page starts in view.
  await phone.addInitScript(() => {
    if (window.name === 'hidden') sessionStorage.clear();
    window.name = '';
    Object.defineProperty(document, 'hidden', { get: () => window.name === 'hidden' });
  });
  return phone;
}

const hide = (page: Page) =>
  page.evaluate(() => {
    // The mark serves twice: `document.hidden` turns true at once, and the next load takes it as a
    // sign that the browser was ended.
    window.name = 'hidden';
    document.dispatchEvent(new Event('visibilitychange'));
  });

test('a phone that ends the browser costs a teacher nothing in either tab, and shows nobody else what was there', async () => {
  const phone = await newAndroid();
  const dashboard = await phone.newPage();
  agree(dashboard);
  await enter(dashboard, school.platform.signIns!.teacher);
  const typeAndLeave = async (names: string) => {
    const page = await phone.newPage();
    agree(page);
    // Deaf tabs cannot learn of each other's changes by storage events, so what they show has to
    // come from their own load or focus.
    await hearNothing(page);
    await open(page, 'group-generator');
    await page.waitForLoadState('networkidle');
    // The second tab must start empty although the first has already left its names behind. Work
    // belongs to a tab and not just to a tool.
    expect(await page.inputValue('#gg-names')).toBe('');
    await page.fill('#gg-names', names);
    await hide(page);
    return page;
  };
  const first = await typeAndLeave('Juana Cruz');
  const second = await typeAndLeave('Pedro Reyes');
  // The reload finds the session storage empty, so the names must have been kept elsewhere.
  await first.reload();
  await expect.poll(() => first.inputValue('#gg-names')).toBe('Juana Cruz');

  const [duplicate] = await Promise.all([
    phone.waitForEvent('page'),
    first.evaluate(() => void window.open(location.href)),
  ]);
  await duplicate.waitForLoadState('networkidle');
  // The original goes out of sight and the copy gets the focus, which is the moment at which the
  // copy might claim the names.
  await hide(first);
  await duplicate.evaluate(() => dispatchEvent(new Event('focus')));
  // An empty field is expected, so a poll would prove nothing. The wait gives a wrong return the
  // time to happen.
  await duplicate.waitForTimeout(500);
  expect(await duplicate.inputValue('#gg-names')).toBe('');

  await logout(dashboard);
  // Her names are still kept while she is logged out, but the tab must not show them. The sign-in
  // and the focus below bring them back.
  await second.reload({ waitUntil: 'networkidle' });
  expect(await second.inputValue('#gg-names')).toBe('');
  await enter(dashboard, school.platform.signIns!.teacher);
  await second.evaluate(() => dispatchEvent(new Event('focus')));
  await expect.poll(() => second.inputValue('#gg-names')).toBe('Pedro Reyes');
  await phone.close();
});

test('a phone that ends the browser costs a teacher nothing that she typed on the dashboard or for a deck', async () => {
  const phone = await newAndroid();
  const page = await phone.newPage();
  agree(page);
  // Hides the page first, which gives it the chance to put its work by, and then loads it with an
  // empty session storage. The sign-in has to outlast this, since nobody signs in again.
  const endBrowser = async () => {
    await hide(page);
    await page.reload();
  };
  await enter(page, school.platform.signIns!.teacher);
  const openForm = async () => {
    await choose(page, 'Laboratory');
    await page.getByRole('tab', { name: 'Assessments' }).click();
  };
  await openForm();
  await page
    .getByRole('button', { name: /^Edit / })
    .first()
    .click();
  const title = page.getByLabel('Assessment Title');
  await title.fill('Half a title');
  await endBrowser();
  // The reload closes the form. Opening the same assessment again has to show the unsaved title
  // and not the stored one.
  await openForm();
  expect(await title.inputValue()).toBe('Half a title');

  const openEssay = async () => {
    await choose(page, 'Results');
    // The search narrows the list to results that still wait for a score, so the same one comes
    // first both times.
    await page.getByRole('searchbox').fill('pending');
    await page
      .getByRole('button', { name: /^View the details/ })
      .first()
      .click();
  };
  const score = page.getByRole('dialog').getByLabel('Score:').first();
  await openEssay();
  // Chosen but not saved. The third option has the value `2`, which is looked for after the
  // reload.
  await score.selectOption({ index: 2 });
  await endBrowser();
  await openEssay();
  await expect.poll(() => score.inputValue()).toBe('2');

  await open(page, 'ppt-generator');
  const plan = page.locator('#ppt-input-panel textarea').first();
  await plan.fill('Objectives: Tell how plants eat');
  await endBrowser();
  await expect.poll(() => plan.inputValue()).toBe('Objectives: Tell how plants eat');
  await phone.close();
});

test('work that came back outlasts a reload before the first touch, and none comes back over what was done since', async () => {
  const phone = await school.newDevice('phone', { hasTouch: true });
  // Unlike `newAndroid`, this phone keeps its session storage. The name left by `hide` makes the
  // page count as hidden while it loads, and `pageshow` then ends that without an event.
  await phone.addInitScript(() => {
    Object.defineProperty(document, 'hidden', { get: () => window.name === 'hidden' });
    // Whatever a test asks of a page counts as a touch. So it comes into view by itself.
    addEventListener('pageshow', () => {
      window.name = '';
    });
  });
  const [tool, dashboard] = [await phone.newPage(), await phone.newPage()];
  for (const page of [tool, dashboard]) agree(page);
  const names = tool.locator('#gg-names');
  await open(tool, 'group-generator');
  await names.fill('Half the class');
  await hide(tool);
  // Two reloads with no touch in between. After the first the text has come back but nobody has
  // used the page, and the second must not lose it for that reason.
  for (const _ of ['dropped', 'loaded anew']) await tool.reload({ waitUntil: 'networkidle' });
  expect(await names.inputValue()).toBe('Half the class');

  await hide(tool);
  // The sign-in happens in the other tab, while this one is hidden with the guest's text put by.
  await enter(dashboard, school.platform.signIns!.teacher);
  await tool.evaluate(() => {
    window.name = '';
    document.dispatchEvent(new Event('visibilitychange'));
    dispatchEvent(new Event('focus'));
  });
  // Newer than what was put by, and `hide` is not called again before the reload.
  await names.fill('The whole class');
  await tool.reload({ waitUntil: 'networkidle' });
  // `Half the class` would be a return to what has been written over since, so an empty field is
  // the right outcome.
  expect(await names.inputValue()).toBe('');
  await phone.close();
});

const KEY = 'Google Gemini API Key';

async function saveKey(page: Page, key: string): Promise<void> {
  await open(page, 'quiz-generator');
  await page.getByLabel(KEY).fill(key);
  // Ends with the click. Callers that go on read the key only after a later load or in another
  // tab.
  await page.getByRole('button', { name: 'Save' }).click();
}

async function makeExemplar(page: Page, topic: string): Promise<void> {
  await open(page, 'lesson-exemplar');
  await page.getByLabel('Grade Level').selectOption('Grade 8');
  await page.getByLabel('Learning Area / Subject').selectOption('Araling Panlipunan');
  await page.getByLabel('Content / Topic').fill(topic);
  await page.getByRole('button', { name: 'Generate Lesson Exemplar' }).click();
  // The exemplar is complete only when its container shows. The tab stays on this page, so
  // `topics` can be read right after.
  await page.locator('.exemplar-container').waitFor();
}

/**
 * Gives the second paragraph of each saved exemplar, in the order of the list.
 */
const topics = (page: Page) => page.locator('.saved-exemplar p:nth-of-type(2)').allInnerTexts();

test('what is made signed out is for the eyes of its tab, until the teacher signs in there or comes back to it', async () => {
  const { teacher } = school.platform.signIns!;
  const device = await school.newDevice('computer');
  const first = await device.newPage();
  agree(first);
  // After this the device has known a teacher, and all that follows starts signed out.
  await enter(first, teacher);
  await logout(first);

  const [visitor, ana, other] = [await device.newPage(), await device.newPage(), await device.newPage()];
  for (const page of [visitor, ana, other]) agree(page);
  await saveKey(visitor, 'AIza-the-key-of-a-visitor-012345');
  await makeExemplar(visitor, 'Made by a visitor');
  await visitor.getByText('Kept until you close this tab, unless you log in').first().waitFor();

  await open(ana, 'quiz-generator');
  // The key was saved in another tab by somebody signed out, and must not appear in this one.
  expect(await ana.getByLabel(KEY).inputValue()).toBe('');
  await makeExemplar(ana, 'Made before the sign-in');
  expect(await topics(ana)).toEqual(['Made before the sign-in']);
  // Leaving the tools for the home page must not end what the tab holds.
  await open(ana, '');
  await makeExemplar(ana, 'Made after a look at the home page');
  await makeExemplar(other, 'Begun in another tab');

  await enter(ana, teacher);
  await open(ana, 'lesson-exemplar');
  // The newest comes first. Both were made signed out in the tab in which she then signs in, so
  // they become hers.
  const hers = ['Made after a look at the home page', 'Made before the sign-in'];
  await expect.poll(() => topics(ana)).toEqual(hers);
  // The focus is her coming back to the third tab. Its exemplar then joins her records and heads
  // the list, and her first tab shows it without being touched.
  await other.evaluate(() => dispatchEvent(new Event('focus')));
  await expect.poll(() => topics(other)).toEqual(['Begun in another tab', ...hers]);
  await expect.poll(() => topics(ana)).toEqual(['Begun in another tab', ...hers]);
  await other.getByText('Saved in this browser').waitFor();

  await logout(ana);
  await expect.poll(() => topics(other)).toEqual([]);
  // This tab had no focus since the sign-in, so its exemplar never became hers and the logout does
  // not take it away.
  expect(await topics(visitor)).toEqual(['Made by a visitor']);
  await device.close();
});

test('what is saved signed out outlasts a phone that ends the browser, and is nothing for the pupil who follows', async () => {
  const { teacher, student } = school.platform.signIns!;
  const phone = await newAndroid();
  const page = await phone.newPage();
  agree(page);
  await enter(page, teacher);
  await logout(page);
  await saveKey(page, 'AIza-the-key-of-a-visitor-012345');
  await hide(page);
  await page.reload();
  // The stores of the tab were emptied by the reload, so the key must have been kept outside them
  // for this guest.
  await expect.poll(() => page.getByLabel(KEY).inputValue()).toContain('visitor');

  await open(page, 'student-portal');
  // The pupil signs in on the same tab, which makes the guest's key a thing of somebody else.
  await enterLesson(page, student.code, student.username);
  await page.getByRole('button', { name: 'Take Assessment' }).first().waitFor();
  // Goes back to the tool where the key was shown. Waiting for the network to fall quiet gives the
  // page time to fill the field, should it do so.
  await page.goBack({ waitUntil: 'networkidle' });
  expect(await page.getByLabel(KEY).inputValue()).toBe('');
  await phone.close();
});
