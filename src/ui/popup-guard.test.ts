/*
 * Sends three addresses through the replaced `window.open`, then adds two iframes to the body.
 */
import { expect, it, vi } from 'vitest';
import { until } from '../testing/screen';
import { guardAgainstAdRedirects } from './popup-guard';

it('opens and frames everything but an address that names a blocked host', async () => {
  // Has to come before the guard, which binds the `open` it finds. The spy so counts only calls
  // let through: here the empty address.
  const open = vi.spyOn(window, 'open').mockReturnValue(window);
  guardAgainstAdRedirects('ads.example, other.example/path');
  const opened = ['https://ads.example/', '/go?to=other.example/path', ''].map(address =>
    window.open(address),
  );
  expect([opened.map(Boolean), open.mock.calls.length]).toEqual([[false, false, true], 1]);

  const frames = ['about:blank#ads.example', 'about:blank'].map(src =>
    Object.assign(document.createElement('iframe'), { src }),
  );
  document.body.append(...frames);
  // Mutation observers report after the current script, hence the wait. Both frames were added
  // together, so the second has been judged by then too.
  await until(() => !frames[0].isConnected);
  expect(frames[1].isConnected).toBe(true);
});
