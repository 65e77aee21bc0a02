import type { Page } from 'playwright-core';

type Point = [x: number, y: number];

/** Moves fingers together over a screen with touch, each from its first point to its second. */
export async function moveFingers(page: Page, ...fingers: [from: Point, to: Point][]): Promise<void> {
  const devtools = await page.context().newCDPSession(page);
  for (let move = 0; move <= 10; move++) {
    const touchPoints = fingers.map(([from, to], id) => ({
      id,
      x: from[0] + ((to[0] - from[0]) * move) / 10,
      y: from[1] + ((to[1] - from[1]) * move) / 10,
    }));
    await devtools.send('Input.dispatchTouchEvent', { type: move ? 'touchMove' : 'touchStart', touchPoints });
  }
  await devtools.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
}
