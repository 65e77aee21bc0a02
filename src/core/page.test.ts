/*
 * Checks that guards and late loading fit together whatever the order of registration, by way of
 * the real page, which is the window. The names are cast because the test's operations are not
 * among the page's types.
 */
import { expect, it, vi } from 'vitest';
import { page, publish, publishLater, wrap } from './page';

const on = page as unknown as Record<string, (...args: unknown[]) => unknown>;
const name = (text: string) => text as never;

it('a guard stands in front of an operation, whichever came first', () => {
  const seen: string[] = [];
  const guard = (label: string) => (next: (...args: unknown[]) => unknown, value: unknown) => {
    seen.push(label);
    return next(value);
  };
  wrap(name('double'), guard('first'));
  publish({ double: (value: number) => value * 2 });
  wrap(name('double'), guard('second'));
  // The guard registered last stands outermost: second, then first, then 4 * 2 = 8.
  expect(on.double(4)).toBe(8);
  expect(seen).toEqual(['second', 'first']);
});

it('an operation offered for later fetches its folder, once it is called, and is guarded once', async () => {
  const guard = vi.fn((next: (...args: unknown[]) => unknown, ...args: unknown[]) => next(...args));
  const load = vi.fn(async () => publish({ greet: (who: string) => `Hello ${who}` }));
  wrap(name('greet'), guard);
  publishLater(load, [name('greet')]);
  expect(load).not.toHaveBeenCalled();
  expect(await on.greet('Ana')).toBe('Hello Ana');
  // The load has replaced the placeholder with the guarded operation, so this call fetches
  // nothing.
  expect(await on.greet('Ben')).toBe('Hello Ben');
  expect(load).toHaveBeenCalledOnce();
  expect(guard).toHaveBeenCalledTimes(2);
});
