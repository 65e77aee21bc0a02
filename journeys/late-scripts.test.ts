/*
 * Delays, refuses, cuts or replaces the scripts and styles of a page and checks what the visitor
 * sees meanwhile and how the page recovers. Faults come from two places: planFault makes the
 * shared platform answer wrongly until the count runs out or a request to /test/usual ends it,
 * while page.route interferes in a single browser page. Tests that provoke a problem on purpose
 * take it out of the shared problems list at their end.
 */
import { expect, test } from 'vitest';
import { screenProblems } from './problems';
import { openSchool } from './school';
import { enterLesson } from './student';
import { openDashboard, signIn } from './teacher';

const school = openSchool();

test.each([
  ['are refused', { status: 503 }],
  ['are answered by a network’s sign-in page', { as: 'html', status: 200 }],
])('a student reaches the lesson although its scripts %s at first', async (_, fault) => {
  const { url, signIns } = school.platform;
  await school.planFault({ path: '/assets/student-bundle', times: 1000, ...fault });
  const page = await (await school.newDevice('phone')).newPage();
  // Most browsers remember a failed import until the page is reloaded, so none may fail.
  const failedImports: string[] = [];
  page.on('response', response => {
    const isScript = response.headers()['content-type']?.includes('javascript');
    // Counts script loads that were answered with something other than JavaScript. A check made
    // with fetch has another resource type and is not counted, so the page may test the line that
    // way before it imports.
    if (response.request().resourceType() === 'script' && !isScript) failedImports.push(response.url());
  });
  await page.goto(`${url}/student-portal`);
  await enterLesson(page, signIns!.student.code, signIns!.student.username);
  const notice = page.getByText('Waiting for the connection');
  await notice.waitFor({ timeout: 10_000 });

  await fetch(`${url}/test/usual`, { method: 'POST' });
  await page.getByRole('button', { name: 'Take Assessment' }).first().waitFor();
  expect(await notice.count()).toBe(0);
  expect(failedImports).toEqual([]);
});

test('a page whose own script does not arrive loads anew by itself once it can be had', async () => {
  const { url, signIns } = school.platform;
  await school.planFault({ path: '/assets/kit', times: 3, status: 503 });
  const page = await (await school.newDevice('phone')).newPage();
  await page.goto(`${url}/student-portal`);
  expect(await page.getByText('Loading Ovrana Online').isVisible()).toBe(true);
  // goto has already waited for the first load event, so this one can only belong to a load that
  // the page started itself.
  await page.waitForEvent('load');
  await enterLesson(page, signIns!.student.code, signIns!.student.username);
  await page.getByRole('button', { name: 'Take Assessment' }).first().waitFor();
});

test('a page whose HTML was cut, so that nothing asks for its script, loads anew as well', async () => {
  const page = await (await school.newDevice('phone')).newPage();
  const address = `${school.platform.url}/quiz-generator`;
  const whole = await (await page.request.get(address)).text();
  // The dot does not match a line break, so the script tag has to stand on one line of the HTML
  // for the cut to work.
  const body = whole.replace(/<script type="module".*?<\/script>/, '');
  // Used up by the first load, so the reload gets the whole page from the platform.
  await page.route('**/quiz-generator', route => route.fulfill({ body, contentType: 'text/html' }), {
    times: 1,
  });
  await school.planFault({ path: '/assets/kit', times: 1, status: 503 });
  await page.goto(address);
  await page.waitForEvent('load');
  await page.locator('#ovr-dock').waitFor();
});

test('a script of the browser’s own that fails leaves the page as it is', async () => {
  const page = await school.open('quiz-generator', 'phone');
  await page.locator('#ovr-dock').waitFor();
  await page.getByLabel('Topic').fill('Photosynthesis');
  // Listening starts before the script is added, so that an early navigation is not missed. Here
  // the timeout is the good outcome: three seconds without a navigation, and the typed topic still
  // in place.
  const reload = page.waitForEvent('framenavigated', { timeout: 3000 });
  await page.evaluate(() => {
    const script = document.createElement('script');
    script.type = 'module';
    script.src = 'https://extension.example/script.js';
    document.head.append(script);
  });
  await expect(reload).rejects.toThrow('Timeout');
  expect(await page.getByLabel('Topic').inputValue()).toBe('Photosynthesis');
  // splice both reads and empties the list, so the expected problem does not linger for the tests
  // that follow.
  expect(school.problems.splice(0)).toEqual([expect.stringContaining('extension.example')]);
});

test('a teacher who comes back on a slow line is not offered the login meanwhile', async () => {
  // A second page in the same context shares the session, which makes this a teacher who comes
  // back and not a new visitor.
  const page = await (await openDashboard(school, 'phone')).context().newPage();
  // Holds the bundle back until the checks inside are done, so they surely run while the page is
  // waiting. The trial click tests whether the field could be clicked without doing it, and must
  // fail because something covers the login.
  await page.route('**/assets/teacher-bundle*', async route => {
    await page.getByText('Bringing you back').waitFor();
    await expect(page.getByLabel('Password').first().click({ trial: true, timeout: 500 })).rejects.toThrow();
    await route.continue();
  });
  await page.goto(`${school.platform.url}/teacher-dashboard`);
  await page.locator('#teacher-dashboard-page.active').waitFor();
  expect(await page.getByText('Bringing you back').count()).toBe(0);
});

test('a teacher who signs in on a slow line waits for the dashboard, and never sees it without its styles', async () => {
  const page = await (await school.newDevice('phone')).newPage();
  const dashboard = page.locator('#teacher-dashboard-page');
  // Stays undefined unless the stylesheet is requested. The check for false at the end therefore
  // fails as well if the handler did not run.
  let isBare: boolean | undefined;
  await page.route('**/assets/teacher-bundle*.css', async route => {
    await page.getByText('Loading dashboard...').waitFor();
    isBare = await dashboard.isVisible();
    await route.continue();
  });
  await page.goto(`${school.platform.url}/teacher-dashboard`);
  const { email, password } = school.platform.signIns!.teacher;
  await signIn(page, email, password!);
  await dashboard.waitFor();
  expect(isBare).toBe(false);
});

test('half a page on a weak line already covers the login of a teacher who comes back', async () => {
  const page = await (await openDashboard(school, 'phone')).context().newPage();
  const address = `${school.platform.url}/teacher-dashboard`;
  const whole = await (await page.request.get(address)).text();
  // Keeps what comes before the first mention of the register form. That text has to occur in the
  // page, since indexOf would otherwise give -1 and cut off no more than the last character.
  const body = whole.slice(0, whole.indexOf('teacher-register-form'));
  // With the script files blocked, the cover has to come from the half page itself.
  await page.route('**/assets/*.js', route => route.abort());
  await page.route('**/teacher-dashboard', route => route.fulfill({ body, contentType: 'text/html' }));
  await page.goto(address);
  expect(await page.getByText('Loading Ovrana Online').isVisible()).toBe(true);
});

test('a page whose scripts a newer release has replaced says so at once, and offers the reload', async () => {
  const page = await school.open('student-portal', 'phone');
  await page.locator('#ovr-dock').waitFor();
  await school.planFault({ path: '/assets/', times: 1000, as: 'html', status: 404 });
  await page.getByRole('button', { name: 'Search' }).click();
  await page.getByText('This page was updated.').waitFor({ timeout: 8000 });
  await page.getByRole('tab', { name: 'Laboratory' }).click();
  await page.getByText('This part can be shown once the page is reloaded.').waitFor();
  // Trying again cannot bring back files that are gone, so a reload is the one way offered. Two
  // parts have failed by now, yet they must share a single message.
  expect(await page.getByRole('button', { name: 'Try Again' }).count()).toBe(0);
  expect(await page.locator('.banner, .toast').count()).toBe(1);
  expect(await screenProblems(page)).toEqual([]);
  await fetch(`${school.platform.url}/test/usual`, { method: 'POST' });
  // Waits for the load and clicks together, since a load that finished before the waiting began
  // would be missed.
  await Promise.all([page.waitForEvent('load'), page.getByRole('button', { name: 'Reload' }).click()]);
  await page.getByRole('button', { name: 'Search' }).click();
  await page.getByRole('combobox').waitFor();
  expect(school.problems.splice(0)).toEqual([expect.stringContaining('This page was updated')]);
});
