import { createRequire } from 'node:module';
import type { BrowserContext, Page } from 'playwright-core';

/** Collects Content-Security-Policy violations and uncaught errors of every page, frame and window of a device. */
export function watchForProblems(device: BrowserContext, problems: string[]): void {
  device.on('weberror', failure => problems.push(`Uncaught: ${failure.error().stack ?? failure.error()}`));
  device.on('console', message => {
    if (/Content.Security.Policy/i.test(message.text())) problems.push(message.text());
  });
}

const { source: axeSource } = createRequire(import.meta.url)('axe-core') as typeof import('axe-core');

/** What `axe` finds on the screen as it stands, and whether the page scrolls sideways. */
export async function screenProblems(page: Page): Promise<string[]> {
  if (!(await page.evaluate("'axe' in window"))) await page.evaluate(axeSource);
  return page.evaluate(async () => {
    const { axe } = window as unknown as { axe: typeof import('axe-core') };
    // Text that is still fading in has too little contrast.
    const ending = document
      .getAnimations()
      .filter(({ effect }) => (effect?.getComputedTiming().endTime as number) < 2000);
    await Promise.allSettled(ending.map(({ finished }) => finished));
    const { violations } = await axe.run({
      preload: false,
      iframes: false,
      rules: { 'target-size': { enabled: true } },
    });
    // A control that an open dialog half covers is out of reach anyway, not too small.
    const dialog = [...document.querySelectorAll('.modal.active')].at(-1);
    const isBehindDialog = (selector: string) => dialog && !dialog.contains(document.querySelector(selector));
    const found = violations.flatMap(({ id, nodes }) =>
      nodes
        .filter(({ target }) => id !== 'target-size' || !isBehindDialog(String(target)))
        .map(({ target }) => `${id}: ${target}`),
    );
    const { scrollWidth, clientWidth } = document.documentElement;
    return scrollWidth > clientWidth ? [...found, `${scrollWidth} px wide in ${clientWidth} px`] : found;
  });
}
