/*
 * Checks the focus helpers where `isShown` has to fall back on `getClientRects`.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import { showScreen } from '../testing/screen';
import { controlsIn } from './dialogs/dialog';
import { restoreLostFocus } from './keep-focus';

const { checkVisibility } = Element.prototype;

// As in Safari before 17.4.
beforeEach(() => Reflect.deleteProperty(Element.prototype, 'checkVisibility'));
// The prototype is shared by whatever runs later in this page, so the saved method goes back.
afterEach(() => Object.assign(Element.prototype, { checkVisibility }));

it('knows what is shown in browsers that can’t tell, after a wait and at Tab', () => {
  showScreen('<input /><p style="display: none"><button>Hidden</button></p><button>Next</button>');
  const [field, next] = ['input', 'p + button'].map(it => document.querySelector<HTMLElement>(it)!);
  field.focus();
  restoreLostFocus(next);
  expect(document.activeElement).toBe(field);
  // The field stays connected and has no `hidden` attribute, so `isGone` misses it and only the
  // missing boxes tell.
  field.style.display = 'none';
  restoreLostFocus(next);
  expect(document.activeElement).toBe(next);
  expect(controlsIn(document.body)).toEqual([next]);
});
