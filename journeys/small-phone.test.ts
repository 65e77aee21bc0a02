/*
 * Walks a student through lessons on phone-sized screens in a browser and checks that what is
 * needed can be seen, reached and kept in place. One school serves all the tests, and those that
 * need a classroom make one under a name of their own, so they do not meet each other's students.
 * The helpers from the student module do the walking, while isInView and screenProblems judge the
 * screen. Sizes, font settings, routes and init scripts belong to a device or page and are mostly
 * set before the portal opens, so that its first layout and scripts already meet them.
 */
import type { Locator } from 'playwright-core';
import { expect, test } from 'vitest';
import { moveFingers } from './fingers';
import { offerVideos } from './lesson-day/video-service';
import { screenProblems } from './problems';
import { openSchool } from './school';
import { answerQuestions, enterLesson, startAssessment } from './student';
import { newClassroom } from './submissions/classroom';
import { questionPages } from './submissions/questions';

const school = openSchool({ empty: true });

const PLANETS = ['Mercury', 'Venus', 'Earth', 'Mars', 'Jupiter', 'Saturn', 'Uranus', 'Neptune'];
/**
 * Both columns keep the same order, so the right letter follows from the place: Earth has n = 2
 * and gets C and "Planet number 3 from the sun". The string holds eight letters for eight planets;
 * a ninth planet would get an undefined letter.
 */
const rightItems = PLANETS.map((_, n) => ({
  letter: 'ABCDEFGH'[n],
  text: `Planet number ${n + 1} from the sun`,
}));
/**
 * One matching set becomes eight questions that share both columns and differ in leftItem and
 * pairIndex. The index starts at 0, so #question-card-4 further down is the fifth question,
 * Jupiter.
 */
const questions = PLANETS.map((leftItem, pairIndex) => ({
  type: 'matching-item',
  question: 'Match each planet with its place.',
  leftItem,
  allLeftItems: PLANETS,
  rightItems,
  pairIndex,
}));

/** On the screen without scrolling, and under nothing else, not even what lets a tap through. */
const isInView = (target: Locator) =>
  target.evaluate(element => {
    // These measures and elementFromPoint both count from the corner of the viewport, so no scroll
    // offset is added. Just the centre is probed: a box with left 10 and width 40 is tested at x =
    // 30.
    const { left, top, width, height } = element.getBoundingClientRect();
    const [x, y] = [left + width / 2, top + height / 2];
    // elementFromPoint passes over elements with pointer-events: none, so a notice of that kind
    // has to be found by its box. Height alone counts, even if the notice is narrow. One that is
    // not displayed has a box of zeros and matches nothing.
    const isUnderNotice = [...document.querySelectorAll('.banner')]
      .map(notice => notice.getBoundingClientRect())
      .some(box => box.top < y && y < box.bottom);
    // Outside the viewport elementFromPoint gives null, and contains(null) is false, so a target
    // that is scrolled away counts as not in view. A child of the target at that point is as good
    // as the target itself.
    return element.contains(document.elementFromPoint(x, y)) && !isUnderNotice;
  });

test('from the rules to the first answer, what a student needs is in view', async () => {
  const pages = [{ pageNumber: 1, type: 'matching', questions }];
  const { code, students } = await newClassroom(school.platform.url, 'small', pages);
  const page = await school.open('student-portal', 'phone');
  await enterLesson(page, code, students[0]);
  await page.getByRole('button', { name: 'Take Assessment' }).click();
  const box = page.getByLabel('I have read and understood all rules');
  await expect.poll(() => isInView(box)).toBe(true);

  // The button has this name until the box is ticked, and is then found as Start Assessment. With
  // force, Playwright skips its checks that the button is enabled and uncovered, so the press is
  // made regardless and the toast has to give the reason.
  await page.getByRole('button', { name: 'Confirm Rules to Start' }).click({ force: true });
  expect(await page.innerText('#ovrana-toast-notification')).toContain('confirm you have read the rules');
  await box.check();
  await page.getByRole('button', { name: 'Start Assessment' }).click();

  // The checks below look once and do not poll, so they wait until this message is up, when it
  // could be covering something.
  await page.getByText('Anti-Cheat System Activated').waitFor();
  for (const needed of ['#timer-display', '.letter-box', '#attempt-student']) {
    expect(await isInView(page.locator(needed).first()), needed).toBe(true);
  }
  expect(await page.innerText('#attempt-student')).toBe(students[0]);
  expect(await page.innerText('#violation-counter-main')).toMatch(/Violations:\s+0\/5/);
});

// The columns are the name, the screen width and the browser's standard font size in pixels. The
// name without its spaces also names the classroom, as in "averysmallphone", so two rows must not
// share one.
test.each([
  ['a very small phone', 320, 16],
  ['a common phone', 360, 16],
  ['text at twice its size', 360, 32],
])('%s: every step up to a set answer fits the screen', async (name, width, standard) => {
  const pages = [{ pageNumber: 1, type: 'matching', questions }, ...questionPages];
  const { code, students } = await newClassroom(school.platform.url, name.replace(/ /g, ''), pages);
  const page = await (await school.newDevice('phone', { viewport: { width, height: 740 } })).newPage();
  // The standard font size is set through the DevTools protocol, which ties this test to Chromium.
  // It is sent before the portal opens, so the first layout already uses it.
  const browser = await page.context().newCDPSession(page);
  await browser.send('Page.setFontSizes', { fontSizes: { standard } });
  await page.goto(`${school.platform.url}/student-portal`);
  // In large letters, the notice hides what is below it until it is answered.
  await page.getByRole('button', { name: 'Essential Only' }).click();
  expect(await screenProblems(page)).toEqual([]);
  await enterLesson(page, code, students[0]);
  await startAssessment(page);
  // A function, because the width is read twice: while the letter box is empty and again once it
  // holds a letter.
  const widthOfState = () => page.locator('#q-status-0').evaluate(({ clientWidth }) => clientWidth);
  const openWidth = await widthOfState();
  await page.locator('.letter-box').first().fill('A');
  expect(await widthOfState(), 'a narrower one can move the answers').toBe(openWidth);
  await page.getByRole('button', { name: 'Set Answer' }).first().click();
  await page.getByText('Answer is Final').waitFor();
  expect(await screenProblems(page)).toEqual([]);
  // A string is evaluated in the page itself, so this calls the page's own global function. With 0
  // the timer must come to read "No Limit", and those words have to fit as well.
  await page.evaluate('startQuizTimerWithTime(0)');
  await page.getByRole('timer').getByText('No Limit').waitFor();
  expect(await screenProblems(page)).toEqual([]);
});

test('a very long word in a title widens neither the lesson, a question nor the result', async () => {
  // 32 letters twice make 64 without a space, so the line can break nowhere unless the styles
  // allow it inside a word.
  const word = 'Pinakanakapagpapabagabagdamdamin'.repeat(2);
  const pages = [
    { pageNumber: 1, type: 'matching', questions: questions.map(item => ({ ...item, question: word })) },
  ];
  // The same video is handed over twice below, which gives the lesson the "Video 1 of 2" line that
  // is waited for before measuring.
  const video = { title: word, source: 'youtube', url: 'https://youtu.be/islands7641' };
  const { code, students } = await newClassroom(school.platform.url, word, pages, [video, video]);
  const page = await (await school.newDevice('phone')).newPage();
  await page.goto(`${school.platform.url}/student-portal`);
  await enterLesson(page, code, students[0]);
  await page.getByText('Video 1 of 2').waitFor();
  expect(await screenProblems(page)).toEqual([]);

  await startAssessment(page);
  expect(await screenProblems(page)).toEqual([]);
  await page.evaluate('autoSubmitAssessment()');
  await page.locator('#results-title').waitFor();
  expect(await screenProblems(page)).toEqual([]);
});

test('the portal itself names every file up to the first question, and they are few', async () => {
  const { code, students } = await newClassroom(school.platform.url, 'files');
  const address = `${school.platform.url}/student-portal`;
  const markup = await (await fetch(address)).text();
  // Takes script and link tags that are not disabled and whose quoted address starts with
  // "./assets/". The group leaves out the dot, so "./assets/a.js" becomes "/assets/a.js", the same
  // form as the pathname compared in the route below.
  const named = [...markup.matchAll(/<(?:script|link)(?![^>]* disabled)[^>]*"\.(\/assets\/[^"]+)"/g)];
  const files = named.map(([, path]) => path);
  expect(files.length).toBeLessThanOrEqual(9);

  const phone = await school.newDevice('phone');
  // A file the markup does not name is neither continued nor aborted, so its request hangs. If a
  // step up to the first question needs it, that step runs into its timeout.
  await phone.route('**/assets/*', route =>
    files.includes(new URL(route.request().url()).pathname) ? route.continue() : undefined,
  );
  const page = await phone.newPage();
  // A hanging request can hold back the load event for good, so the visit waits just for the
  // response to begin. enterLesson then waits for its fields by itself.
  await page.goto(address, { waitUntil: 'commit' });
  await enterLesson(page, code, students[0]);
  await startAssessment(page);
});

test('whoever zooms in can look to the side', async () => {
  const page = await school.open('student-portal', 'phone', { hasTouch: true, isMobile: true });
  await page.locator('.scroll-guard').waitFor();
  const view = () =>
    page.evaluate(() => ({ scale: visualViewport!.scale, left: visualViewport!.offsetLeft }));
  // The fingers start at x = 170 and 190, 20 pixels apart, and end at 50 and 310, 260 apart, so
  // the page is zoomed around x = 180.
  await moveFingers(
    page,
    [
      [170, 400],
      [50, 400],
    ],
    [
      [190, 400],
      [310, 400],
    ],
  );
  await expect.poll(async () => (await view()).scale).toBeGreaterThan(1);
  // The pinch may already have moved the view sideways, so the drag is measured from here and not
  // from 0. One finger going from 250 to 100 pulls the page left, which makes offsetLeft grow.
  const { left } = await view();
  await moveFingers(page, [
    [250, 400],
    [100, 400],
  ]);
  await expect.poll(async () => (await view()).left).toBeGreaterThan(left);
});

test('held sideways, the time stays in view while the question scrolls, and leaves with it', async () => {
  const pages = [{ pageNumber: 1, type: 'matching', questions }];
  const { code, students } = await newClassroom(school.platform.url, 'sideways', pages);
  const page = await school.open('student-portal', 'phone', { viewport: { width: 740, height: 360 } });
  await enterLesson(page, code, students[0]);
  await startAssessment(page);
  const bar = page.getByRole('region', { name: 'Time left and violations' });
  await page.evaluate(() => scrollTo(0, 400));
  await bar.getByRole('timer').waitFor();

  // The page keeps its height, so no scroll event tells of it.
  await page.evaluate(() => {
    // Without this height, hiding the section could shorten the page; the browser would then pull
    // the scroll position back and fire the very event that must not come. Scroll anchoring could
    // do the same, hence the next line. Both have to be set before the section is hidden.
    document.body.style.minHeight = '3000px';
    document.documentElement.style.overflowAnchor = 'none';
    document.getElementById('assessment-section')!.hidden = true;
  });
  await bar.waitFor({ state: 'hidden' });
});

test('held sideways, the whole video has room between the bars', async () => {
  const video = { title: 'Islands', source: 'youtube', url: 'https://youtu.be/islands7641' };
  const { code, students } = await newClassroom(school.platform.url, 'turnedvideo', undefined, [video]);
  const page = await school.open('student-portal', 'phone', { viewport: { width: 740, height: 360 } });
  await offerVideos(page);
  await page.getByRole('button', { name: 'Essential Only' }).click();
  await enterLesson(page, code, students[0]);
  const player = page.locator('#youtube-player-container');
  await player.getByText('Playing islands7641').waitFor();
  const isWhole = await player.evaluate(element => {
    // Instant, since a smooth scroll would still be under way when the box is read on the next
    // line.
    element.scrollIntoView({ block: 'start', behavior: 'instant' });
    const { left, top, bottom } = element.getBoundingClientRect();
    // Probes 8 pixels inside both edges: a player from 60 to 340 is tested at 68 and 332. A bar
    // lying over either point, or an edge off the screen, makes this false.
    return [top + 8, bottom - 8].every(y => element.contains(document.elementFromPoint(left + 40, y)));
  });
  expect(isWhole).toBe(true);

  const isDockCovered = await page.getByRole('button', { name: 'Take Assessment' }).evaluate(button => {
    const dock = document.getElementById('ovr-dock')!;
    const { left, top } = dock.getBoundingClientRect();
    // Brings the button level with the top of the dock: with the button at 500 and the dock at
    // 300, the page scrolls by 200. The point 8 pixels below that edge must then still belong to
    // the dock.
    scrollBy({ top: button.getBoundingClientRect().top - top, behavior: 'instant' });
    return !dock.contains(document.elementFromPoint(left + innerWidth / 2, top + 8));
  });
  expect(isDockCovered).toBe(false);
});

test('a phone that is turned stays at its question', async () => {
  const pages = [{ pageNumber: 1, type: 'matching', questions }];
  const { code, students } = await newClassroom(school.platform.url, 'turned', pages);
  const page = await school.open('student-portal', 'phone', { isMobile: true });
  await enterLesson(page, code, students[0]);
  await startAssessment(page);
  // This counts on a set answer closing its box and losing its button, so that the first of each
  // is the next open question.
  for (const letter of 'ABCD') {
    await page.locator('.letter-box:enabled').first().fill(letter);
    await page.getByRole('button', { name: 'Set Answer' }).first().click();
  }
  // Turning before the focus has reached the fifth card would test another question.
  await page.locator('#question-card-4:focus-within').waitFor();
  await page.setViewportSize({ width: 740, height: 360 });
  await page.getByRole('region', { name: 'Time left and violations' }).waitFor();
  // The position counts from the top of the viewport and may be negative: -50 passes, while 400 is
  // more than a screen of 360 away.
  expect(Math.abs((await page.locator('#question-card-4').boundingBox())!.y)).toBeLessThan(360);
});

test.each(['nothing', 'the first question'])(
  'a phone that is turned stays at the question scrolled to, with %s focused',
  async focused => {
    const pages = [{ pageNumber: 1, type: 'matching', questions }];
    const { code, students } = await newClassroom(school.platform.url, focused.replace(/ /g, ''), pages);
    const page = await school.open('student-portal', 'phone', { isMobile: true });
    await enterLesson(page, code, students[0]);
    await startAssessment(page);
    // Starting leaves a card focused. In the other case it keeps the focus though the page is
    // scrolled to another card, so the focus must not decide where the page stays.
    if (focused === 'nothing') await page.locator('.question-card:focus').blur();
    const card = page.locator('#question-card-4');
    // The listener is added in the same task as the scroll, so it cannot miss the end. The card
    // must not be centred already, as no scrollend would come and this would wait until the
    // timeout.
    await card.evaluate(element => {
      element.scrollIntoView({ block: 'center' });
      return new Promise(done => addEventListener('scrollend', done));
    });
    for (const [width, height] of [
      [740, 360],
      [360, 740],
    ]) {
      await page.setViewportSize({ width, height });
      // The bar shows that the page has taken up the new layout; before that, the check could pass
      // on the old one.
      await page.locator('#ovr-fixed-quizbar').waitFor({ state: width > height ? 'visible' : 'hidden' });
      await expect.poll(() => isInView(card.locator('.letter-box'))).toBe(true);
    }
  },
);

/** Such phones get no newer browser: an iPhone with iOS 15, or Android 5. */
const ofYear2021 = `
  for (const [owner, names] of [
    [window, ['structuredClone', 'requestIdleCallback', 'scheduler']],
    [AbortSignal, ['timeout', 'any']],
    [AbortSignal.prototype, ['throwIfAborted', 'reason']],
    [Array.prototype, ['findLast', 'findLastIndex', 'toSorted', 'toReversed', 'toSpliced', 'with']],
    [Object, ['groupBy']],
    [Promise, ['withResolvers', 'try']],
    [Element.prototype, ['checkVisibility']],
    [Response, ['json']],
  ]) for (const name of names) delete owner[name];
`;

test('a phone from 2021 takes an assessment, also where the platform hides its time', async () => {
  const { code, students } = await newClassroom(school.platform.url, 'old', questionPages);
  const phone = await school.newDevice('phone');
  // Init scripts run before the page's own, so its code finds these names gone from the start.
  await phone.addInitScript(ofYear2021);
  // An iPhone refuses the whole file for one pattern that looks back.
  await phone.route('**/*.js', async route => {
    const response = await route.fetch();
    // Turns /(?<=a)b/ into /(?<?a)b/, which no engine can parse, so a script with such a pattern
    // fails as a whole. Named groups stay as they are.
    const body = (await response.text()).replace(/\(\?<[=!]/g, '(?<?');
    await route.fulfill({ response, body });
  });
  await phone.route('**/api/**', async route => {
    const response = await route.fetch();
    // Without the date header, the page cannot learn the platform's time from these responses.
    const { date: _, ...headers } = response.headers();
    await route.fulfill({ response, headers });
  });
  const page = await phone.newPage();
  await school.planFault({ path: '/assets/kit', times: 2, status: 503 });
  await page.goto(`${school.platform.url}/student-portal`);
  // The page is loaded anew once the lost script is there.
  await page.waitForFunction(() => Reflect.get(window, '__ovrRestoreDone'));
  // Comes after the wait for the flag, because a reload halfway would empty the fields filled
  // here.
  await enterLesson(page, code, students[0]);
  await startAssessment(page);
  // The answer is the second word of the question, once answerQuestions has cut off the number.
  // Without a count it goes on until no question is open.
  await answerQuestions(page, question => question.split(' ')[1]);
  await page.getByRole('button', { name: 'Submit Assessment' }).click();
  await page.getByText('Your teacher has your answers').waitFor();
});
