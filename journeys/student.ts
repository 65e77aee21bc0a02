import type { Locator, Page } from 'playwright-core';

export async function enterLesson(page: Page, code: string, username: string): Promise<void> {
  await page.getByLabel('Lesson code').fill(code);
  await page.getByLabel('Student username').fill(username);
  await page.getByRole('button', { name: 'Enter lesson' }).click();
}

/** From the lesson to the first question. */
export async function startAssessment(page: Page): Promise<void> {
  await page.getByRole('button', { name: 'Take Assessment' }).first().click();
  await page.getByLabel('I have read and understood all rules').check();
  await page.getByRole('button', { name: 'Start Assessment' }).click();
  await page.locator('.question-card').first().waitFor();
}

/** Until the platform has all that was answered. A region for screen readers may say the same words. */
export const waitUntilSaved = (page: Page): Promise<void> =>
  page.locator('#save-state', { hasText: 'All answers saved' }).waitFor();

/** Answers a question, and leaves the answer open. */
export async function give(answer: string, card: Locator): Promise<void> {
  const field = card.getByRole('textbox');
  if (!(await field.count())) {
    await card.getByText(answer, { exact: true }).click();
  } else if ((await field.getAttribute('maxlength')) === '1') {
    // The letters stand above the first question of the set.
    const choice = card.page().locator('.matching-columns li', { hasText: `. ${answer}` });
    await field.fill((await choice.innerText())[0]);
  } else {
    await field.fill(answer);
  }
}

/** Reads, answers and sets so many of the open questions, or all that are left. */
export async function answerQuestions(
  page: Page,
  answerTo: (question: string) => string,
  count = Number.POSITIVE_INFINITY,
): Promise<void> {
  const cards = page.locator('.question-card');
  const setAnswer = page.getByRole('button', { name: 'Set Answer' });
  const next = page.getByRole('button', { name: 'Next' });
  for (let n = 0; n < count; n++) {
    await cards.first().waitFor();
    // A device that took the attempt over may open it on any page.
    while (!(await setAnswer.count())) {
      if (!(await next.isVisible())) return;
      await next.click();
    }
    const card = cards.filter({ has: setAnswer }).first();
    const heading = await card.getByRole('heading').innerText();
    await give(answerTo(heading.replace(/^Q?\d+: (ESSAY: )?/, '')), card);
    await card.getByRole('button', { name: 'Set Answer' }).click();
  }
}
