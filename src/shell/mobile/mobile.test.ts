/*
 * Tries the phone aids in a real browser with the real styles, since the results depend on layout:
 * which panel is visible, how tall a text area gets, where the page is scrolled.
 */
import { expect, it } from 'vitest';
import { userEvent } from 'vitest/browser';
import '../../ui/styles/index.css';
import './mobile.css';
import { page } from '../../core/page';
import { showScreen } from '../../testing/screen';
import { initGeneratorMobileTabs } from './generator-tabs';
import { initTouchAids } from './touch';

it('a generator shows its form or its preview on a phone, and gets no tabs without both', async () => {
  showScreen('<div id="exemplar-form-panel">Form</div>');
  initGeneratorMobileTabs();
  // The form stands alone here, so nothing may have been published.
  expect(page.ovranaShowMobilePreview).toBeUndefined();

  showScreen(
    '<header></header><p id="exemplar-form-panel">Form</p><p id="exemplar-preview-panel">Preview</p>',
  );
  const shown = () =>
    [...document.querySelectorAll('p')].filter(p => p.checkVisibility()).map(p => p.textContent);
  initGeneratorMobileTabs();
  expect(shown()).toEqual(['Form']);
  page.ovranaShowMobilePreview!();
  expect(shown()).toEqual(['Preview']);
  await userEvent.click(document.getElementById('tabBtnForm')!);
  expect(shown()).toEqual(['Form']);
});

it('a text area follows its text, and a resize frees only a scroll lock that nothing holds', async () => {
  showScreen('<textarea></textarea><nav id="dashboard-sidebar" class="active">Menu</nav>');
  initTouchAids();
  const area = document.querySelector('textarea')!;
  await userEvent.fill(area, 'line\n'.repeat(12));
  expect(area.clientHeight).toBeGreaterThan(250);
  await userEvent.fill(area, 'line');
  // It shrinks only because the height is reset to `auto` before each measurement.
  expect(area.clientHeight).toBeLessThan(100);

  // A long text that is tapped and corrected in its middle stays where it is.
  area.value = 'line\n'.repeat(300);
  // Setting the value from a script fires no `input` event, so a typed character makes the area
  // grow.
  await userEvent.type(area, '.');
  area.setSelectionRange(750, 750);
  area.blur();
  area.scrollIntoView({ block: 'center' });
  const place = scrollY;
  area.focus({ preventScroll: true });
  // Outlasts the 300 ms after which a focused field would be scrolled to the centre.
  await new Promise(done => setTimeout(done, 500));
  await userEvent.keyboard('x');
  expect(scrollY).toBe(place);
  await userEvent.fill(area, 'line');

  document.body.style.overflow = 'hidden';
  dispatchEvent(new Event('resize'));
  // The sidebar is still active and holds the lock.
  expect(document.body.style.overflow).toBe('hidden');
  document.querySelector('nav')!.classList.remove('active');
  dispatchEvent(new Event('resize'));
  expect(document.body.style.overflow).toBe('');
});
