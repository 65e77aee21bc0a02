/*
 * Drives the administrator's console, and the pages that its locks and reports concern, in a
 * browser against a running platform. The tests share one `school`, so some of them read a count
 * from the page first and compare with that later. Failures come from `school.planFault` or from
 * `page.route`, and have to be set up before the click that meets them. Most steps then wait for a
 * toast or for the loader to hide before the next one starts.
 */
import type { Page, Route } from 'playwright-core';
import { expect, test } from 'vitest';
import { signInAsAdmin } from './admin';
import { screenProblems } from './problems';
import { agree, openSchool } from './school';
import { enterLesson, startAssessment } from './student';
import { choose, signIn } from './teacher';

const school = openSchool();

/**
 * Serves as name, report text and lock note. It would run as markup through `onerror`, or inside a
 * quoted inline handler through the quotes and bracket that close a call, so it has to come out
 * everywhere as plain text.
 */
const HOSTILE = `<img src=x onerror=alert(1)>');alert("`;
const PICTURE = 'data:image/gif;base64,R0lGODlhAQABAAAAACwAAAAAAQABAAACAkQBADs=';

async function openConsole(kind: 'phone' | 'computer' = 'computer'): Promise<Page> {
  const page = await school.open('admin', kind);
  await signInAsAdmin(page, school.platform);
  return page;
}

const open = (page: Page, section: string) =>
  page.getByRole('navigation', { name: 'Sections' }).getByRole('link', { name: section }).click();
/** A write has happened, and its sender never learns of it. */
async function loseReply(route: Route): Promise<void> {
  // Reads pass untouched. For a write, `fetch()` lets the platform carry it out, and `abort()`
  // then shows the page a failed connection.
  if (route.request().method() === 'GET') return route.fallback();
  await route.fetch();
  await route.abort();
}
const toast = (page: Page, text: string) => page.locator('#toast.show', { hasText: text }).waitFor();

test('an administrator works through every section on a phone, and leaves nothing behind', async () => {
  await school.api('POST', 'students', { username: HOSTILE, fullName: HOSTILE, teacher_id: 1 });
  await school.api('POST', 'bug-reports', {
    description: HOSTILE,
    user_name: 'Lina',
    screenshot_data: PICTURE,
  });
  const page = await openConsole('phone');
  // Playwright dismisses a dialog that has no listener, so this must come before the first
  // question. The list it returns fills up as questions are asked.
  const asked = agree(page);
  // The student posted above comes on top of 30 others. Deleting that one below brings the number
  // back to 30.
  expect(await page.innerText('#stat-students')).toBe('31');
  expect(await page.locator('.bar-group').count()).toBe(30);

  for (const section of ['Overview', 'AI & Billing', 'Settings', 'Problem Reports', 'Danger', 'Users']) {
    await open(page, section);
    // Each round checks first and toggles after, so the section is seen in both themes, and the
    // second press restores the first theme for the next section.
    for (const _theme of ['light', 'dark']) {
      expect(await screenProblems(page), section).toEqual([]);
      await page.getByTitle('Toggle Light/Dark Mode').click();
    }
  }
  const [name, action] = await page
    .locator('#students-table tbody tr:first-child td:is(:nth-child(2), :last-child)')
    .evaluateAll(cells => cells.map(cell => cell.getBoundingClientRect()));
  // One pixel is allowed for fractions in the measured edges.
  expect(name.right, 'the name ends before the fixed column').toBeLessThanOrEqual(action.left + 1);

  // The search without a match stands between the two that find 15. Side by side, the second could
  // pass on the text that the first had left.
  for (const [words, count] of Object.entries({ 'Grade 6 - Sampaguita': 15, 'Grade 9': 0, '6-Narra': 15 })) {
    await page.getByLabel('Search students').fill(words);
    await page.getByText(`of ${count} found`).waitFor();
  }
  // As pasted from a list.
  await page.getByLabel('Search students').fill('<IMG\u00a0');
  // A click throws when several elements match, so this also proves that the search, in capitals
  // and with a non-breaking space, has left a single row.
  await page.getByTitle('Delete Student').click();
  await toast(page, 'Student deleted');
  expect(asked).toEqual([expect.stringContaining(HOSTILE)]);
  expect(asked[0]).toContain('can no longer open the lessons of Maria Luisa R. Santos.');
  await expect.poll(() => page.textContent('#stat-students')).toBe('30');

  await open(page, 'Problem Reports');
  expect(await page.innerText('.description')).toBe(HOSTILE);
  await page.getByRole('button', { name: 'View the screenshot' }).click();
  expect(await page.getByRole('dialog').getByRole('img').getAttribute('src')).toBe(PICTURE);
  await page.keyboard.press('Escape');
  await page.getByLabel('Status of report').selectOption('resolved');
  await toast(page, 'Status updated');
  // The refused write must not leave "closed" on show. The field has to return to "resolved", the
  // last status that was stored, even with a second fault waiting for the next request to the same
  // path.
  await school.planFault({ method: 'POST', path: '/api/admin/bug-reports', status: 500 });
  await school.planFault({ path: '/api/admin/bug-reports', status: 500 });
  await page.getByLabel('Status of report').selectOption('closed');
  await toast(page, 'Service unavailable');
  expect(await page.getByLabel('Status of report').inputValue()).toBe('resolved');

  await open(page, 'AI & Billing');
  await page.getByRole('button', { name: 'Cost & Traffic Simulator' }).click();
  expect(await page.innerText('#sim-res-monthly-bill')).toBe('$6.90 / mo');
  // Without slide decks the bill falls from $6.90 to $5.00, so the decks made up $1.90 of it.
  await page.getByLabel('PPT Slide Decks').fill('0');
  expect(await page.innerText('#sim-res-monthly-bill')).toBe('$5.00 / mo');

  await page.getByTitle('Logout').click();
  // `content()` gives the whole document, hidden parts too, so rows that were only hidden at
  // logout would be found here.
  expect(await page.content()).not.toMatch(/Santos|990001|onerror|Lina/);
  expect(await page.evaluate('sessionStorage.length')).toBe(0);
});

test('a late 401 ends no later session, and an unread list is not an empty one', async () => {
  const page = await openConsole();
  await open(page, 'AI & Billing');
  // This 401 belongs to a request of the first session but is held for 4 s, until the second has
  // begun. If the console took it for its own, the sections opened after `finished()` would be
  // gone.
  await school.planFault({ path: '/api/admin/ai-usage', status: 401, delay: 4000 });
  const late = page.waitForResponse(response => response.status() === 401);
  await page.getByLabel('Live Auto-Refresh').check();
  await page.getByTitle('Logout').click();
  await school.planFault({ path: '/api/admin/teachers', as: 'html' });
  await signInAsAdmin(page, school.platform);
  await toast(page, 'API error 502');
  await (await late).finished();
  await open(page, 'Users');
  // Typing a search makes the table draw itself again. It must still say that the list couldn't be
  // loaded, not that nobody matches.
  await page.getByLabel('Search teachers').fill('a');
  expect(await page.innerText('#teachers-table tbody')).toContain('could not be loaded');
  expect(await page.isVisible('#unread-note')).toBe(true);
  await page.getByTitle('Refresh').click();
  await page.locator('#unread-note').waitFor({ state: 'hidden' });
  await page.locator('#loader').waitFor({ state: 'hidden' });

  // As a school's network asks to sign in there first.
  const networkPage = { contentType: 'text/html', body: '<html><h1>Wi-Fi</h1></html>' };
  // The reply is HTML with status 200, so the status alone doesn't give it away. It is given once,
  // and the next refresh reaches the platform again.
  await page.route('**/admin/students', route => route.fulfill(networkPage), { times: 1 });
  await page.getByTitle('Refresh').click();
  await toast(page, 'Server returned HTML');
  await page.locator('#loader').waitFor({ state: 'hidden' });

  // Unlike the late one above, this 401 answers the current session, and so it must lead back to
  // the sign-in page.
  await school.planFault({ path: '/api/admin/init-db', status: 401 });
  await page.getByTitle('Refresh').click();
  await toast(page, 'Session expired');
  await page.locator('#login-page').waitFor();
});

test('the keyboard keeps its place when a list grows or its last row goes', async () => {
  for (let n = 0; n < 2; n += 1) await school.api('POST', 'bug-reports', { description: `Report ${n}` });
  const page = await openConsole();
  agree(page);
  await open(page, 'Users');
  const teacher = page.getByLabel('Teacher', { exact: true });
  await teacher.selectOption({ index: 1 });
  await page.getByRole('button', { name: 'Show more' }).press('Enter');
  // Focus has to move on to row 26 when the list grows, so that the keyboard continues from there.
  expect(await page.locator('#students-table tbody tr:nth-child(26):focus').count()).toBe(1);
  await page.getByTitle('Delete Student').last().click();
  await toast(page, 'Student deleted');
  await page.locator('#loader').waitFor({ state: 'hidden' });
  expect(await page.locator('#students-table tbody tr').count(), 'the list stays grown').toBe(29);
  expect(await teacher.inputValue(), 'and that of one teacher').not.toBe('');
  await open(page, 'Problem Reports');
  // Pressed by key, the button has focus and takes it along when its row is removed. Focus must
  // then land on the list's labelled element, or the keyboard would start again from the top of
  // the page.
  await page.getByTitle('Delete Report').last().press('Enter');
  await toast(page, 'Report deleted');
  expect(await page.getAttribute(':focus', 'aria-label')).toBe('Problem reports');
});

test('locks reach open pages within a minute and cost no running attempt', async () => {
  const { url, signIns } = school.platform;
  const [teacher, student, spare] = await Promise.all(
    (['computer', 'phone', 'phone'] as const).map(async kind => (await school.newDevice(kind)).newPage()),
  );
  // Must come before the page loads, so that its timers run on the clock that is moved forward a
  // minute below.
  await teacher.clock.install();
  await teacher.goto(`${url}/teacher-dashboard`);
  await signIn(teacher, signIns!.teacher.email, signIns!.teacher.password!);
  await choose(teacher, 'Lessons');
  for (const page of [spare, student]) {
    agree(page);
    await page.goto(`${url}/student-portal`);
    await enterLesson(page, signIns!.student.code, signIns!.student.username);
    await page.locator('#student-lesson-page.active').waitFor();
  }
  // The attempt starts before "Start Assessment" is locked. The spare phone is signed in as the
  // same student but hasn't started anything.
  await startAssessment(student);

  const admin = await openConsole();
  // The text given to `accept` answers the prompt for a note, so each lock carries it to the
  // teacher's dialog.
  admin.on('dialog', dialog => dialog.accept(HOSTILE));
  await open(admin, 'Settings');
  for (const feature of ['Create Lesson', 'Start Assessment', 'Lesson Plan to PPT']) {
    await admin.getByRole('button', { name: `Lock ${feature}` }).click();
    await admin.getByRole('button', { name: `Unlock ${feature}` }).waitFor();
  }

  await teacher.clock.fastForward(60_000);
  await teacher.waitForFunction(() => Reflect.get(window, 'AppSettings').isFeatureLocked('add-lesson'));
  await teacher.locator('#lessons-section').getByRole('button', { name: 'Create Lesson' }).click();
  await teacher.getByRole('dialog', { name: 'Feature Locked' }).getByText(HOSTILE).waitFor();
  expect(await screenProblems(teacher)).toEqual([]);
  await teacher.getByRole('button', { name: 'Got it' }).click();

  // Loading the page again picks up the new locks, and the question must still be there to answer.
  await student.reload();
  await student.locator('.question-card').waitFor();
  await student.getByRole('radio').first().check();
  await student.getByRole('button', { name: 'Set Answer' }).click();
  expect(await student.locator('#feature-lock-modal').count()).toBe(0);

  // The student's other phone signed in before the attempt began.
  await student.context().close();
  // The refresh makes sure that this phone knows of the lock. Starting must work all the same,
  // because the student's attempt is already running.
  await spare.evaluate('AppSettings.refresh()');
  await startAssessment(spare);
});

test('the console shows what the platform holds when two things fail at once', async () => {
  for (let n = 0; n < 2; n += 1) await school.api('POST', 'bug-reports', { description: `Twice ${n}` });
  const page = await openConsole();
  agree(page);
  await open(page, 'Settings');
  await school.planFault({ method: 'POST', path: '/api/admin/settings', status: 500, delay: 1000 });
  await school.planFault({
    method: 'POST',
    path: '/api/admin/settings',
    status: 500,
    json: { error: 'Again' },
  });
  // Both writes fail, so the platform still has ads on. Undoing just the second click would bring
  // back "off", which the first click had shown but never stored.
  for (let n = 0; n < 2; n += 1) await page.locator('#ads-slider').click();
  await toast(page, 'Again');
  expect(await page.innerText('#ads-status-label')).toBe('Ads ON');

  // After a lost reply the browser gives up, or repeats the request by itself.
  const repeat = async (route: Route) => {
    // The platform gets the same request twice, and the page sees only the second reply, from when
    // the work was already done.
    await route.fetch();
    await route.continue();
  };
  // The lock is stored though its reply is lost, so the button has to change to "Unlock" for the
  // next line to find it.
  await page.route('**/feature-locks', loseReply, { times: 2 });
  await page.getByRole('button', { name: 'Lock Add Student', exact: true }).click();
  await page.getByRole('button', { name: 'Unlock Add Student' }).click();
  await toast(page, 'Feature unlocked');

  await open(page, 'Users');
  const count = Number(await page.textContent('#stat-students'));
  await page.route('**/delete-student', repeat, { times: 1 });
  await page.getByTitle('Delete Student').last().click();
  await toast(page, 'Student deleted');
  // One student fewer, although the request to delete arrived twice.
  await page.getByText(`of ${count - 1} found`).waitFor();

  await page.locator('#loader').waitFor({ state: 'hidden' });
  // An error inside a reply with status 200 must count as a failed read. The deletion before it
  // did succeed, so the toast has to tell both.
  await school.planFault({ path: '/api/admin/students', status: 200, json: { error: 'Busy' } });
  await page.getByTitle('Delete Student').last().click();
  await toast(page, 'Student deleted — The lists could not be refreshed: Busy');

  await page.locator('#loader').waitFor({ state: 'hidden' });
  await open(page, 'Problem Reports');
  // A locator looks its elements up at each use, so the later `count()` sees the list as it is
  // then.
  const reports = page.locator('#bug-reports-table select');
  const before = await reports.count();
  // The first write is held for a second while the next status is already chosen. The later choice
  // has to win, so after the list is read again the report must show "closed", not "resolved".
  await school.planFault({ method: 'POST', path: '/api/admin/bug-reports', delay: 1000 });
  for (const status of ['resolved', 'closed']) await reports.first().selectOption(status);
  await page.waitForResponse(response => response.request().postData() === '{"status":"closed"}');
  await page.route('**/bug-reports/*', repeat, { times: 1 });
  await page.getByTitle('Delete Report').last().click();
  await toast(page, 'Report deleted');
  await expect.poll(() => reports.count()).toBe(before - 1);
  // The list has been read again.
  expect(await reports.first().inputValue()).toBe('closed');

  await school.api('POST', 'teachers', { email: 'gone@school.ph' });
  await open(page, 'Danger');
  // With the reply lost, the console can't know whether the purge has finished, and must say so
  // rather than report success or failure.
  await page.route('**/purge-users', loseReply, { times: 1 });
  await page.getByRole('button', { name: 'Purge All Users' }).click();
  await toast(page, 'It may still be under way');
  await page.locator('#loader').waitFor({ state: 'hidden' });
  // The second of the two requests finds nobody left to remove, which still has to count as a
  // complete purge.
  await page.route('**/purge-users', repeat, { times: 1 });
  await page.getByRole('button', { name: 'Purge All Users' }).click();
  await toast(page, 'Purge complete: no other users are left.');
});

test('a lock that another administrator has set meanwhile is neither replaced nor lifted unasked', async () => {
  const [first, second] = [await openConsole(), await openConsole()];
  const asked: string[] = [];
  const answer = (page: Page, ...answers: (string | false)[]) =>
    page.on('dialog', dialog => {
      // Both pages write to the one list, so `asked.at(-1)` is the latest question in either. Each
      // dialog uses up one answer, and `false` dismisses it.
      asked.push(dialog.message());
      const reply = answers.shift()!;
      return reply === false ? dialog.dismiss() : dialog.accept(reply);
    });
  // The first administrator is asked for a note at each of the two locks, but nothing when lifting
  // their own. A question there would use up "Until Monday", and the second lock would lack that
  // note.
  answer(first, 'Exam week', 'Until Monday');
  // The second types a note, then refuses to replace the other's lock, and later refuses to lift
  // it.
  answer(second, 'Maintenance', false, false);
  const row = (page: Page) => page.locator('#feature-locks-table tr', { hasText: 'MAPEH Laboratory' });
  for (const page of [first, second]) await open(page, 'Settings');

  // The delay keeps the button at work long enough for the spinner to be seen.
  await school.planFault({ path: '/api/admin/feature-locks', delay: 1000 });
  await row(first).getByRole('button').click();
  // Whoever doesn't see that it is at work presses again, and undoes it.
  await row(first).locator('[aria-disabled="true"] .spinner').waitFor();
  await toast(first, 'Feature locked');
  // This page was opened before the lock was set and still offers to lock. The conflict comes to
  // light only on pressing, and after the refusal the row must show the other's note.
  await row(second).getByRole('button').click();
  await row(second).getByText('Exam week').waitFor();
  expect(asked.at(-1)).toMatch(/locked by admin@example.com, with this note:\s+Exam week\s+Put your note in/);

  await row(first).getByRole('button', { name: 'Unlock' }).click();
  await toast(first, 'Feature unlocked');
  await row(first).getByRole('button', { name: 'Lock MAPEH' }).click();
  await toast(first, 'Feature locked');
  // The row still shows "Exam week", but that lock has been lifted and set anew meanwhile. The
  // question has to name the present note, not the one on show.
  await row(second).getByRole('button', { name: 'Unlock' }).click();
  await row(second).getByText('Until Monday').waitFor();
  expect(asked.at(-1)).toMatch(/Until Monday\s+Unlock it all the same/);
});

test('a report that was sent again after a lost reply is read, and deleted, once', async () => {
  const home = await school.open('');
  agree(home);
  await home.getByRole('button', { name: 'Report Bug' }).click();
  await home.getByLabel('Problem Description').fill('The film stays black');
  await home.route('**/bug-reports', loseReply, { times: 1 });
  const submit = home.getByRole('button', { name: 'Submit Problem Report' });
  await submit.click();
  // The first click stored the report but looked like a failure, so the visitor sends the same
  // form again. The platform must then hold one report, not two.
  await submit.click();
  await home.getByText('submitted successfully').waitFor();

  const page = await openConsole();
  agree(page);
  await open(page, 'Problem Reports');
  const reports = page.locator('.description', { hasText: 'The film stays black' });
  expect(await reports.count()).toBe(1);
  await page.getByTitle('Delete Report').first().click();
  await toast(page, 'Report deleted');
  // Reads the list from the platform again, since a row could also be gone from the page alone.
  await page.getByTitle('Refresh').click();
  await page.locator('#loader').waitFor({ state: 'hidden' });
  expect(await reports.count()).toBe(0);
});

test('two locked generators send the visitor to the dashboard, and no way leads into them', async () => {
  const { url, signIns } = school.platform;
  const locks = { 'ppt-generator': { locked: true }, 'sivra-lesson-plan': { locked: true } };
  await school.planFault({ path: '/api/settings', status: 200, json: { locks }, times: 50 });
  const page = await (await school.newDevice('computer')).newPage();
  // The visitor seems to come from the other locked generator. Sending them back there would pass
  // them to and fro between the two, so the dashboard is the only way out. Waiting just for the
  // commit leaves the page free to redirect while it loads.
  await page.goto(`${url}/sivra-lesson-plan`, { referer: `${url}/ppt-generator`, waitUntil: 'commit' });
  await page.waitForURL(/teacher-dashboard/);

  await signIn(page, signIns!.teacher.email, signIns!.teacher.password!);
  await choose(page, 'Tools');
  await page.locator('[data-page="sivra-lesson-plan"][data-locked]').click();
  await page.getByRole('button', { name: 'Got it' }).click();
  // Calls the way into the generator directly, past the locked link, so the lock has to hold there
  // as well.
  await page.evaluate('pptLoadLessonPlanForPPT({ text: "Plan" })');
  await page.getByRole('dialog', { name: 'Feature Locked' }).waitFor();
  expect(await page.isVisible('#ppt-generator-app')).toBe(false);

  // Like one opened from the home screen, this window has no page to go back to.
  const [fresh] = await Promise.all([
    page.context().waitForEvent('page'),
    page.evaluate('void open("./sivra-lesson-plan", "", "noopener,noreferrer")'),
  ]);
  // A plain step back would do nothing in a window without history, so the button has to open the
  // dashboard itself.
  await fresh.getByRole('button', { name: 'Go Back' }).click();
  await fresh.waitForURL(/teacher-dashboard/);
});

test('a computer whose clock is hours ahead shows the time left until the reset', async () => {
  const page = await (await school.newDevice('computer')).newPage();
  // At 20:00 UTC this page believes it is 05:00. Counting by its own clock it would show 19 hours
  // left instead of 4.
  await page.clock.install({ time: Date.now() + 9 * 3_600_000 });
  await page.goto(`${school.platform.url}/admin`);
  await signInAsAdmin(page, school.platform);
  await open(page, 'AI & Billing');
  const minutesLeft = async () => {
    const [hours, minutes] = (await page.innerText('#reset-time-str')).split(':').map(Number);
    return hours * 60 + minutes;
  };
  // Minutes until the next midnight in UTC, by the clock of the test process, which the page's
  // shifted clock doesn't touch. At 18:30 UTC that is 330.
  const really = () => (86_400_000 - (Date.now() % 86_400_000)) / 60_000;
  // The allowance covers the seconds that hours and minutes leave out, and the time between the
  // two readings.
  await expect.poll(async () => Math.abs((await minutesLeft()) - really())).toBeLessThan(2);
});
