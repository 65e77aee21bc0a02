/*
 * Drives the laboratory from both sides: a teacher's computer hands out a code and grades, a
 * student's phone enters the code and goes through nine steps. The tests share one school, so what
 * one test saves is there for the next. The first walks the whole path, with ACTIVITIES supplying
 * the work for a step and the CSV export showing that all of it reached the teacher. The other two
 * cut the path short, by a lost connection and by a page reload, and check that unsent or unsaved
 * work comes back.
 */
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { students } from '../platform/sample-class/people';
import { moveFingers } from './fingers';
import { screenProblems } from './problems';
import { agree, downloadBy, openSchool } from './school';
import { choose, signIn } from './teacher';

const school = openSchool();

/**
 * Without exact, Playwright matches part of a name and ignores case, so a short name such as
 * "Next" or "True" could find several buttons.
 */
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });

/** From the top: a control that has scrolled half under the page's bar would count as too small a target. */
async function expectTidy(page: Page): Promise<void> {
  await page.evaluate(() => scrollTo({ top: 0 }));
  expect(await screenProblems(page)).toEqual([]);
}

async function enter(page: Page, code: string): Promise<void> {
  await page.getByRole('tab', { name: 'Laboratory' }).click();
  await page.getByLabel('Lab Code').fill(code);
  // The username goes to whatever has the focus, so this also checks that Tab leads from the code
  // straight to the username field.
  await page.keyboard.press('Tab');
  await page.keyboard.type(school.platform.signIns!.student.username);
  await page.keyboard.press('Enter');
  await button(page, 'Continue').click();
}

async function openManager(): Promise<Page> {
  const { email, password } = school.platform.signIns!.teacher;
  const page = await (await school.newDevice('computer')).newPage();
  agree(page);
  await page.goto(`${school.platform.url}/teacher-dashboard`);
  await signIn(page, email, password!);
  await choose(page, 'Laboratory');
  await page.locator('#mlab-codes-list').waitFor();
  return page;
}

/**
 * elementFromPoint gives the topmost element at the middle of the focused control, or null outside
 * the window. A control scrolled away and one covered by a bar therefore both yield false, while
 * an icon inside the control still counts as the control.
 */
const isFocusInView = (page: Page) =>
  page.locator(':focus').evaluate(control => {
    const { left, top, width, height } = control.getBoundingClientRect();
    return control.contains(document.elementFromPoint(left + width / 2, top + height / 2));
  });

/**
 * Reads data-idx in the present order of the page. The number stays with its item, so the list
 * shows how items have moved.
 */
const order = (page: Page) =>
  page.locator('.mlab-order-item').evaluateAll(items => items.map(item => item.dataset.idx));

/** Drags the first item of the ordering block to the third place, as the browser's own input would. */
async function expectDrag(page: Page, by: 'finger' | 'mouse'): Promise<void> {
  const grips = page.locator('.mlab-order-grip');
  // Centring the second grip brings its neighbours into view as well. This must precede the
  // measuring, since the boxes are relative to the window and scrolling would make them stale.
  await grips.nth(1).evaluate(grip => grip.scrollIntoView({ block: 'center' }));
  const [first, second, third, ...others] = await order(page);
  const [from, to] = [(await grips.nth(0).boundingBox())!, (await grips.nth(2).boundingBox())!];
  // Starts 20 px inside the first grip and ends 4 px above the lower edge of the third. With grips
  // at y 100 and y 220, the latter 44 high, the pointer goes from 120 to 260.
  const [x, start, end] = [from.x + 20, from.y + 20, to.y + to.height - 4];
  if (by === 'mouse') {
    await page.mouse.move(x, start);
    await page.mouse.down();
    // Ten moves on the way let the page see the pointer pass over the items between, as with a
    // real hand.
    await page.mouse.move(x, end, { steps: 10 });
    await page.mouse.up();
  } else {
    await moveFingers(page, [
      [x, start],
      [x, end],
    ]);
  }
  // Items a, b, c, d must become b, c, a, d. The order is read afresh at the start of a drag, so a
  // second drag can follow without resetting the list.
  await expect.poll(() => order(page)).toEqual([second, third, first, ...others]);
  await expect.poll(() => page.locator('.dragging').count()).toBe(0);
}

/** What a student does on each step that has something to do. */
const ACTIVITIES: Record<number, (page: Page) => Promise<unknown>> = {
  async 0(page) {
    await page.locator('.mlab-step-anim .step-svg', { hasText: 'Transition' }).waitFor();
    await button(page, 'On the timeline').tap();
    await page.getByText('Correct! On the timeline').waitFor();
    // naturalWidth is 0 until an image has loaded and stays 0 if it is broken, so this proves that
    // the picture itself arrived, not just its element.
    await expect
      .poll(() => page.locator('.mlab-figure img').evaluate((image: HTMLImageElement) => image.naturalWidth))
      .toBe(480);
  },
  1: page => page.getByText('This step has no video.').waitFor(),
  async 2(page) {
    await button(page, 'No — I need help').nth(3).tap();
    await page.getByText('tap the "+" button').waitFor();
  },
  async 3(page) {
    await button(page, 'True').first().press('Space');
    await page.getByText('Incorrect. Editing changes only your project.').waitFor();
    // One of five menus is set, and set correctly. The others stay untouched and count as wrong,
    // which gives 1 out of 5.
    await page.getByLabel('Trim', { exact: true }).selectOption('Shorten a clip at one end');
    await button(page, 'Check Answers').tap();
    await page.getByText('You got 1 out of 5 correct.').waitFor();
    await expectDrag(page, 'finger');
    await expectDrag(page, 'mouse');
    // Sends item 6 to the top, then 5, and so on down to 0, so the list ends as 0 1 2 3 4 5 6
    // whatever the drags left behind. Six presses are enough to lift the lowest of seven items,
    // and surplus presses at the top must do no harm.
    for (let position = 6; position >= 0; position--) {
      await page.locator(`[data-idx="${position}"] button`).first().focus();
      for (let move = 0; move < 6; move++) await page.keyboard.press('Enter');
      // Enter goes to the focused button, so the focus has to travel with the item as it moves and
      // must stay visible to a keyboard user.
      expect(await isFocusInView(page)).toBe(true);
    }
    await button(page, 'Check Order').tap();
    await page.getByText('Perfect order!').waitFor();
    await page.getByLabel('The long strip').fill('Timeline');
    await page.keyboard.press('Enter');
    await page.getByText('Correct!', { exact: true }).waitFor();
    await page.locator('.mlab-flashcard').first().tap();
    await page.getByText('One piece of video').waitFor();
  },
  async 6(page) {
    await page.getByLabel('Link to your finished').fill('https://example.com/my-video');
    await button(page, 'Save Link').tap();
    await page.getByText('Link saved and submitted to your teacher.').waitFor();
  },
  async 7(page) {
    await button(page, 'Start Assessment').tap();
    // "Split" is the option the teacher marked as correct, but "export" is not the expected
    // "playhead", hence 1/2 and 50%. The same 1 and 2 come back in the CSV.
    await page.getByRole('radio', { name: 'Split' }).tap();
    await page.getByLabel('Q2.').last().fill('export');
    await expectTidy(page);
    await button(page, 'Submit Assessment').tap();
    await page.getByText('Your score: 1/2 (50%)').waitFor();
  },
};

it('a teacher hands out a laboratory, a student works through it, and the teacher grades and exports', async () => {
  const teacher = await openManager();
  const card = teacher.getByRole('form', { name: 'Video Editing using CapCut' });
  // The card starts with a code. Deleting it first ensures that the code read below is the one
  // just created.
  await card.getByRole('button', { name: 'Delete' }).click();
  await card.getByRole('button', { name: 'Create Code' }).click();
  const code = await card.locator('[id^="code-val"]').innerText();
  await expectTidy(teacher);
  await card.getByRole('button', { name: 'Open' }).click();
  await teacher.getByRole('button', { name: 'ASSESS' }).click();
  await button(teacher, 'Create Assessment').click();
  await teacher.getByLabel('Assessment Title').fill('Cuts');
  // The builder takes plain text: a line with Q:, then lettered options, with [correct] after the
  // right one. The second question is added later through the form of the Assessments tab, so both
  // ways of editing work on one assessment.
  await teacher.getByLabel('Questions (use').fill('Q: Which makes two clips?\nA) Trim\nB) Split [correct]');
  await expectTidy(teacher);
  await button(teacher, 'Save Assessment').click();
  await teacher.getByText('1 question(s) set').waitFor();
  await button(teacher, 'Back to Manager').click();
  await teacher.getByRole('tab', { name: 'Assessments' }).click();
  await button(teacher, 'Edit Cuts').click();
  await button(teacher, 'Add Question').click();
  const added = teacher.getByRole('group', { name: 'Question 2' });
  await added.getByLabel('Type').selectOption('Identification');
  await added.getByLabel('Question', { exact: true }).fill('What marks the moment shown?');
  await added.getByLabel('Correct Answer').fill('playhead');
  await expectTidy(teacher);
  await button(teacher, 'Update Assessment').click();
  await teacher.getByText('2 Q').waitFor();

  const student = await school.open('student-portal', 'phone', { hasTouch: true });
  await button(student, 'Essential Only').tap();
  // Lower case on purpose: students need not copy the capitals of a code.
  await enter(student, code.toLowerCase());
  for (let step = 0; step < 9; step++) {
    await student.getByText(`Step ${step + 1} of 9`).waitFor();
    // Moving on must put the focus on the new step's heading, so that a screen reader starts
    // there. The first step is exempt because no Next led to it.
    if (step)
      expect(await student.evaluate(() => document.activeElement?.matches('.mlab-step h2'))).toBe(true);
    await ACTIVITIES[step]?.(student);
    await student.getByLabel('Mark this step as complete').check();
    await expectTidy(student);
    await button(student, step < 8 ? 'Next' : 'Finish').tap();
  }
  await button(student, 'Enter Laboratory').waitFor();

  const { name, username } = school.platform.signIns!.student;
  const { section } = students.find(student => student.username === username)!;
  const row = teacher.getByRole('row', { name });
  // Clicks the tab again on each try, since the student's last step may reach the teacher's list a
  // little later.
  await expect
    .poll(async () => {
      await teacher.getByRole('tab', { name: 'Results' }).click();
      return row.innerText();
    })
    .toContain('100%');
  await row.getByLabel('Output score').fill('92');
  await row.getByLabel('Notes').fill('Magaling!');
  await row.getByRole('button', { name: 'Save' }).click();
  await teacher.locator('.mlab-manager .figures').getByText('92').waitFor();
  await expectTidy(teacher);
  const { bytes } = await downloadBy(teacher, 'Export CSV');
  // Index 1 is the first row below the header. The score of 92, the 1 out of 2 and the notes were
  // entered on different devices and must meet in this one row.
  expect(bytes.toString().split('\n')[1]).toBe(
    `"${code}","Video Editing using CapCut","${name}","${username}","${section}","100%","Yes","https://example.com/my-video","92","1","2","Magaling!",""`,
  );
}, 240_000);

it('a step ticked without a connection arrives from another page, after the student has left', async () => {
  const { url } = school.platform;
  const { codes } = await school.api('GET', 'lab-codes?teacher_id=1');
  const { id, code } = codes.find((each: { topic_id: string }) => each.topic_id === 'av-capcut');
  const student_lrn = school.platform.signIns!.student.username;
  // Wipes the student's progress under this code. The final check wants exactly one ticked step,
  // so ticks from an earlier test would spoil it.
  await school.api('PUT', 'lab-progress', { lab_code_id: id, student_lrn, step_progress: {} });

  const device = await school.newDevice('phone');
  const page = await device.newPage();
  const said = agree(page);
  await page.goto(`${url}/student-portal`);
  await enter(page, code);
  await page.getByText('Step 1 of 9').waitFor();
  await device.setOffline(true);
  await page.getByRole('button', { name: 'FOLLOW' }).click();
  await page.getByLabel('Mark this step as complete').check();
  await button(page, 'Exit Laboratory').click();
  await button(page, 'Enter Laboratory').waitFor();
  expect(said).toEqual([expect.stringContaining('You are offline.')]);
  // The page that took the tick is closed before the line returns, so it cannot send the tick
  // itself. Pages of one device share their storage, and the page opened next, at the site's root
  // and not in the laboratory, has to deliver it.
  await page.close();

  await device.setOffline(false);
  await (await device.newPage()).goto(url);
  // Entering the laboratory returns the stored progress, which makes it the way to read what the
  // platform has. Key 2 is the step opened with FOLLOW.
  await expect
    .poll(async () => (await school.api('POST', 'lab-access', { code, student_lrn })).step_progress)
    .toEqual({ 2: true });
});

it('an assessment and a grade that are not saved are there again after the phone has dropped the page', async () => {
  const page = await openManager();
  await page.getByRole('tab', { name: 'Results' }).click();
  // A locator looks its element up anew at each use, so this one and "added" below still work
  // after the reload.
  const notes = page.getByLabel(/^Notes for /).first();
  await notes.fill('Ang galing, Niño!');
  await page.getByRole('tab', { name: 'Assessments' }).click();
  await page
    .getByRole('button', { name: /^Edit / })
    .first()
    .click();
  const title = await page.getByLabel('Assessment Title').inputValue();
  await button(page, 'Add Question').click();
  const added = page.getByRole('group', { name: /^Question \d/ }).last();
  await added.getByLabel('Type').selectOption('Identification');
  await added.getByLabel('Correct Answer').fill('Niño');
  // An emptied title tells a restored draft from a missing one: if blank were taken as "nothing
  // kept", the saved title would show up instead.
  await page.getByLabel('Assessment Title').fill('');
  await page.reload();
  await choose(page, 'Laboratory');
  await page.getByRole('tab', { name: 'Assessments' }).click();
  // This button appears with a restored draft, so waiting for it keeps the checks below from
  // reading the form too early.
  await button(page, 'Discard Changes').waitFor();
  // The hidden Options field shows that the question's type came back too, not just its text.
  expect([
    await page.getByLabel('Assessment Title').inputValue(),
    await added.getByLabel('Correct Answer').inputValue(),
    await added.getByLabel('Options').isVisible(),
  ]).toEqual(['', 'Niño', false]);
  await page.getByRole('tab', { name: 'Results' }).click();
  await notes.waitFor();
  expect(await notes.inputValue()).toBe('Ang galing, Niño!');
  await page.getByRole('tab', { name: 'Assessments' }).click();
  await button(page, 'Discard Changes').click();
  expect(await page.getByLabel('Assessment Title').inputValue()).toBe(title);

  await page.getByRole('tab', { name: 'Lab Codes' }).click();
  const openBuilder = async () => {
    const card = page.getByRole('form', { name: 'Video Editing using CapCut' });
    await card.getByRole('button', { name: 'Open' }).click();
    await page.getByRole('button', { name: 'ASSESS' }).click();
    await button(page, 'Edit Assessment').click();
  };
  await openBuilder();
  await page.getByLabel('Assessment Title').fill('Cuts 2');
  await button(page, 'Add Question Page').click();
  // Half a question, without options, cannot be read as a question yet. It has to be kept as the
  // text that was typed.
  await page.getByLabel('Questions (use').last().fill('Q: Half a');
  await page.reload();
  await choose(page, 'Laboratory');
  await openBuilder();
  expect(await page.getByLabel('Assessment Title').inputValue()).toBe('Cuts 2');
  expect(await page.getByLabel('Questions (use').last().inputValue()).toBe('Q: Half a');
  // Closing the dialog gives the draft up, unlike a reload: opened again, the builder shows the
  // saved title.
  await page.getByRole('dialog').getByRole('button', { name: 'Close' }).click();
  await button(page, 'Edit Assessment').click();
  expect(await page.getByLabel('Assessment Title').inputValue()).toBe(title);
});
