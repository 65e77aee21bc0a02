/*
 * Plays a whole school day on an empty platform: a teacher registers, publishes a lesson and adds
 * students, who then take the assessment at the same time on their own phones. One has a good
 * line, one loses the connection and hands in late, one changes phones halfway. The teacher's page
 * stays open throughout and is used to follow their progress, grade an essay and compare the final
 * results.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { agree, openSchool } from '../school';
import { answerQuestions, enterLesson, startAssessment, waitUntilSaved } from '../student';
import { choose, openLastMail, register, signIn } from '../teacher';
import { ANSWERS, CODE, ESSAY, VIDEO } from './lesson';
import { addStudent, importStudents, publishLesson } from './preparation';
import { juan, lina, rosa, type Student } from './students';
import { offerVideos } from './video-service';

const school = openSchool({ empty: true });

const ana = {
  email: 'ana.cruz@school.ph',
  firstName: 'Ana',
  lastName: 'Cruz',
  school: 'Rizal High School',
  password: 'sampaguita',
};

const students = [lina, juan, rosa];

async function enter({ username }: Student): Promise<Page> {
  const page = await (await school.newDevice('phone')).newPage();
  agree(page);
  // Has to precede goto, so that the videos are on offer when the lesson loads. The other phones
  // go without, which is how the notice about an unreachable video gets tested.
  if (username === lina.username) await offerVideos(page);
  await page.goto(`${school.platform.url}/student-portal`);
  await enterLesson(page, CODE, username);
  return page;
}

/** Loses the connection, reloads the page in vain, and goes on once the line is back. */
async function answerOnWeakLine(page: Page, { answerTo }: Student): Promise<void> {
  await answerQuestions(page, answerTo, 6);
  await page.context().setOffline(true);
  await page.getByRole('heading', { name: 'Connection Lost' }).waitFor();
  // The reload is meant to fail: it shows that the line is really down. The later call to
  // answerQuestions has no limit and takes up the remaining questions.
  await expect(page.reload()).rejects.toThrow('ERR_INTERNET_DISCONNECTED');
  await page.context().setOffline(false);
  await page.reload();
  await answerQuestions(page, answerTo);
}

/** Returns the second phone. The first one must give way. */
async function answerOnTwoPhones(page: Page, student: Student): Promise<Page> {
  await answerQuestions(page, student.answerTo, 6);
  // The second phone can take over just what the platform has, so the first six answers must be
  // saved before it opens.
  await waitUntilSaved(page);
  const other = await enter(student);
  // Starts to watch the first phone before the second one answers, so the notice is caught
  // whenever it appears during that time.
  const told = page.getByText('Only one device is allowed at a time').waitFor();
  await Promise.all([told, answerQuestions(other, student.answerTo)]);
  return other;
}

const handIn = (page: Page) => page.getByRole('button', { name: 'Submit Assessment' }).click();

/** Hands in on a network that leads nowhere, and finds a better one later. */
async function handInLate(page: Page): Promise<void> {
  const phone = page.context();
  await phone.route('**/api/**', route => route.abort());
  await handIn(page);
  await page.getByText('Not sent yet', { exact: true }).waitFor();
  await phone.unroute('**/api/**');
  // Removing the blockade gives the page no sign. Going offline and back makes the browser fire
  // its online event, which tells the page to try again.
  await phone.setOffline(true);
  await phone.setOffline(false);
}

async function scoreEssay(page: Page, { name }: Student, points: string): Promise<void> {
  const view = page.getByRole('button', { name: `View the details of ${name}` });
  const details = page.getByRole('dialog', { name: 'Assessment Details' });
  await view.click();
  await details.getByText(ESSAY).waitFor();
  // The points are chosen but not saved when the page reloads. Afterwards they are not chosen
  // again, so Save Essay Scores has to work with the restored choice.
  await details.getByLabel('Score:').selectOption(points);
  // Phones drop hidden pages, also that of a teacher who looks something up.
  await page.reload();
  await choose(page, 'Results');
  await view.click();
  await details.getByRole('button', { name: 'Save Essay Scores' }).click();
  await details.getByText('✅ Graded').waitFor();
  await details.getByRole('button', { name: 'Close' }).click();
}

test('a teacher prepares a lesson, three students take it, and three right results come of it', async () => {
  const { url } = school.platform;
  const teacher = await (await school.newDevice('computer')).newPage();
  const said = agree(teacher);
  const rowOf = ({ name }: Student) => teacher.getByRole('row', { name });

  await register(teacher, url, ana);
  await openLastMail(teacher, url);
  await signIn(teacher, ana.email, ana.password);
  await publishLesson(teacher);
  await addStudent(teacher, lina);
  await importStudents(teacher, [juan, rosa]);
  await choose(teacher, 'In Progress');

  // The phones come back in the order of the students list, so the names here must follow it:
  // Lina, Juan, Rosa.
  const [linasPhone, juansPhone, rosasPhone] = await Promise.all(students.map(enter));
  await linasPhone.getByText(`Playing ${VIDEO}`).waitFor();
  await juansPhone.getByText("This video can't be reached right now. You can go on without it.").waitFor();
  await Promise.all([linasPhone, juansPhone, rosasPhone].map(startAssessment));
  for (const student of students) await rowOf(student).getByText('Page 1 / 10').waitFor();

  const [rosasNewPhone] = await Promise.all([
    answerOnTwoPhones(rosasPhone, rosa),
    answerOnWeakLine(juansPhone, juan),
    answerQuestions(linasPhone, lina.answerTo),
  ]);
  // Comparing sorted lists catches both a question left out and one asked twice, for instance
  // after Juan's reload or on Rosa's second phone.
  for (const { met } of students) expect(met.toSorted()).toEqual(Object.keys(ANSWERS).toSorted());
  for (const student of students) await rowOf(student).getByText('Page 10 / 10').waitFor();
  await rowOf(rosa).getByText('Device Changed (1x)').waitFor();

  await Promise.all([handIn(linasPhone), handInLate(juansPhone), handIn(rosasNewPhone)]);
  await linasPhone.getByText('13 out of 14 correct').waitFor();
  await juansPhone.getByText('Your teacher can now view your results.').waitFor();
  await rosasNewPhone.getByText('11 out of 14 correct').waitFor();

  await choose(teacher, 'Results');
  await scoreEssay(teacher, lina, '7');
  await teacher.reload();
  await choose(teacher, 'Results');
  const results = teacher.locator('#results-table-body tr[data-lrn]');
  // Three cells a row, read from top to bottom. Lina had 13 right and her 7 essay points add 0.7,
  // so 13.7 of 14 is 97.9, shown as 98%. Juan's 10 of 14 round to 71%, Rosa's 11 to 79%, both with
  // the essay still open.
  await expect
    .poll(() => results.locator('.name, .set, .score').allInnerTexts())
    .toEqual([
      ...['Juan dela Cruz', 'SET 11', '71% (10/14) Essay Pending'],
      ...['Lina Peña', 'SET 16', '98% (13.7/14)'],
      ...['Rosa Ramos Switched Device (1x)', 'SET 12', '79% (11/14) Essay Pending'],
    ]);
  // Covers the messages collected from the teacher's page since the start: none may carry an error
  // or warning sign.
  expect(said.filter(text => /[❌⚠]/u.test(text))).toEqual([]);
}, 240_000);
