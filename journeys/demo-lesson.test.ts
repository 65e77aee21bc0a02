/*
 * Takes the demo lesson as a visitor would, including a reload in the middle, and checks its
 * score. The first journey records writing requests from before the demo until after a real
 * student has signed in: the list must be empty at first and then contain the real attempt. The
 * second cuts off a script of the demo and expects the score all the same.
 */
import { expect, test } from 'vitest';
import { agree, openSchool } from './school';
import { answerQuestions, enterLesson, startAssessment } from './student';

const school = openSchool();

/** The last one is wrong. */
const ANSWERS = {
  lines: 'Five',
  softly: 'Piano',
  treble: 'G',
  waltz: '3/4',
  speed: 'tempo',
  together: 'scale',
};

/**
 * Takes the first entry whose key occurs in the question. A question with none of the keys throws
 * here, so a changed demo fails at once instead of scoring lower.
 */
const answerTo = (question: string) => Object.entries(ANSWERS).find(([word]) => question.includes(word))![1];

test('a visitor takes the demo lesson, nothing is sent, and a real student signs in afterwards', async () => {
  const { code, username } = school.platform.signIns!.student;
  const page = await school.open(`student-portal?code=${code}`, 'phone');
  agree(page);
  const writes: string[] = [];
  // Listens before the demo starts, so that a write at its very beginning is caught too.
  page.on('request', request => {
    const isWrite = request.method() !== 'GET' && request.url().startsWith(school.platform.url);
    if (isWrite) writes.push(`${request.method()} ${request.url()}`);
  });

  await page.getByRole('button', { name: 'Try Demo Lesson' }).click();
  await page.getByText('Q2 MUSIC LESSON DEMO').waitFor();
  await page.reload();
  await startAssessment(page);
  await answerQuestions(page, answerTo);
  await page.getByRole('button', { name: 'Submit Assessment' }).click();
  await page.getByRole('heading', { name: 'Demo Assessment Complete!' }).waitFor();
  await page.getByText('5/6').waitFor();
  // The wait for 'load' is set up before the click; started afterwards, it could miss a quick
  // load.
  await Promise.all([page.waitForEvent('load'), page.getByRole('button', { name: 'Exit Demo' }).click()]);
  expect(writes).toEqual([]);

  await expect.poll(() => page.getByLabel('Lesson code').inputValue()).toBe(code);
  await enterLesson(page, code, username);
  await startAssessment(page);
  // The same listener is still at work. Seeing this POST proves that the empty list above was not
  // due to a deaf listener.
  await expect.poll(() => writes).toContain(`POST ${school.platform.url}/api/results`);
});

test('the score shows also when the demo’s result page never arrives after a reload', async () => {
  const page = await school.open('student-portal', 'phone');
  agree(page);
  await page.getByRole('button', { name: 'Try Demo Lesson' }).click();
  await startAssessment(page);
  // Set before the reload, since the scripts loaded so far are already in the page. After it, the
  // demo's file fails whenever it is asked for.
  await page.route('**/assets/demo-*.js', route => route.abort());
  await page.reload();
  await answerQuestions(page, answerTo);
  await page.getByRole('button', { name: 'Submit Assessment' }).click();
  await page.getByText('5 out of 6 correct').waitFor({ timeout: 40_000 });
});
