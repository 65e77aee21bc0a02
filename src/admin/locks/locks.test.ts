/*
 * Tests the locks in a real browser against planned replies of /api/settings. The page's actions
 * are mocks published before AppSettings starts, so a call that reaches a mock has passed the
 * guard, while a refused one leaves the lock dialog on the page. The helper serve plans a reply
 * and has AppSettings read it at once. The last test blocks ads and needs no settings.
 */
import { beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { page, publish } from '../../core/page';
import { planFault } from '../../testing/platform';
import { showScreen, until } from '../../testing/screen';
import { listenForDialogKeys, showDialog } from '../../ui/dialogs/dialog';
import { AppSettings } from '.';
import { blockAds } from './block-ads';
import { showLockModal } from './lock-views';

const actions = {
  showDashboardSection: vi.fn(),
  startAssessment: vi.fn(),
  hasBegunAttempt: async () => false,
};
const modal = () => document.getElementById('feature-lock-modal');

async function serve(locks: object): Promise<void> {
  await planFault({ path: '/api/settings', status: 200, json: { locks } });
  await AppSettings.refresh();
}

beforeAll(async () => {
  publish(actions);
  listenForDialogKeys();
  // Two starts overlap here, and the counts below must still hold: one badge on a card, one call
  // of a permitted action.
  await Promise.all([AppSettings.init(), AppSettings.init()]);
});

beforeEach(() => {
  vi.clearAllMocks();
  showScreen('<a class="ppt-tool-card" data-page="ppt-generator" href="#opened">Slides</a>');
});

it('guards only what is locked, keeps locks over a failed read, and frees the action again', async () => {
  await serve({ 'mapeh-lab': { locked: true, note: '' } });
  // A reply with status 200 that holds HTML instead of JSON is a failed read as well, so the lock
  // read before it must stay.
  await planFault({ path: '/api/settings', as: 'html', status: 200 });
  await AppSettings.refresh();
  page.showDashboardSection('students');
  page.showDashboardSection('mapeh-lab');
  // The second refusal replaces the dialog of the first, which is why one is found below and not
  // two.
  page.showDashboardSection('mapeh-lab');
  expect(actions.showDashboardSection.mock.calls).toEqual([['students']]);
  expect(document.querySelectorAll('dialog')).toHaveLength(1);
  expect(modal()?.textContent).toContain('This feature is temporarily locked by the administrator.');

  await serve({});
  page.showDashboardSection('mapeh-lab');
  expect(actions.showDashboardSection).toHaveBeenLastCalledWith('mapeh-lab');
});

it('shows a note as text above an open dialog, and Escape closes only the lock', async () => {
  showScreen('<div class="modal"><button data-close>Close</button></div>');
  const below = document.querySelector<HTMLElement>('.modal')!;
  below.querySelector('button')!.onclick = () => below.remove();
  showDialog(below);
  // The lock is the number 1 here, not true, and has to count all the same.
  await serve({ assessment: { locked: 1, note: '<img src=x> back at 2' } });
  await planFault({ path: '/api/settings', status: 503 });
  await page.startAssessment();
  expect(modal()?.querySelector('p')?.textContent).toBe('<img src=x> back at 2');
  await userEvent.keyboard('{Escape}');
  await until(() => !modal());
  expect([below.isConnected, actions.startAssessment.mock.calls]).toEqual([true, []]);

  // Unlocked since the last reading, which may be a minute old.
  await page.startAssessment();
  expect(actions.startAssessment).toHaveBeenCalledOnce();
});

it('Escape does not leave a locked page blank', async () => {
  showLockModal('Repairs', { label: 'Go Back', run() {} });
  // The first Escape may be held back by the page, the second may not; onclose then opens the
  // dialog again.
  await userEvent.keyboard('{Escape}{Escape}');
  await until(() => modal()?.checkVisibility());
});

it('a locked card refuses Enter', async () => {
  await serve({ 'ppt-generator': { locked: true, note: 'Repairs' } });
  AppSettings.applyFeatureLocks();
  expect(document.querySelectorAll('.feature-lock-badge')).toHaveLength(1);
  document.querySelector('a')!.focus();
  await userEvent.keyboard('{Enter}');
  // Had the link been followed, the address would now end in #opened.
  expect([modal()?.querySelector('p')?.textContent, location.hash]).toEqual(['Repairs', '']);
});

it('blocks the ads that are there and those that come', async () => {
  showScreen('<ins class="madeupslot"></ins><div id="popover-ad">Ad</div>');
  blockAds({
    scripts: ['made-up-ads'],
    classes: ['wide-ad'],
    slot: 'madeupslot',
    interstitial: 'popover-ad',
  });
  const banner = Object.assign(document.createElement('div'), { className: 'wide-ad' });
  // As text/plain the script is neither fetched nor run; its src alone must give it away.
  const script = Object.assign(document.createElement('script'), {
    type: 'text/plain',
    src: '/made-up-ads.js',
  });
  document.body.append(banner, script);
  await until(() => !script.isConnected);
  // Ads may stay in the document if they cannot be seen, whereas the script had to leave it.
  expect([...document.body.children].map(node => node.checkVisibility())).toEqual([false, false]);
  // Reflect.set answers false where a plain assignment in a module would throw.
  expect(Reflect.set(window, 'madeupslot', [])).toBe(false);
});
