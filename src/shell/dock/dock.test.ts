import { expect, it } from 'vitest';
import './dock.css';
import { showScreen, until } from '../../testing/screen';
import { addToDock } from './dock';

it('room for the dock may bring a scroll bar, which narrows the dock, without an error', async () => {
  showScreen('');
  const errors: string[] = [];
  addEventListener('error', ({ message }) => errors.push(message));
  const banner = document.createElement('div');
  banner.style.height = '100px';
  addToDock(banner);
  // Stands in for the scroll bar, which the test browser hides.
  const dock = banner.parentElement!;
  dock.style.right = 'min(15px, var(--dock-height, 0px))';
  await until(() => dock.offsetWidth === innerWidth - 15);
  await new Promise(requestAnimationFrame);
  expect(errors).toEqual([]);
});
