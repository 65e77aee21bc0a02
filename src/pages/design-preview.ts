import { publish } from '../core/page';
import { startPage } from './kit/start';

/** Not stored: a look at the style guide leaves the theme of the other pages as it is. */
function toggleTheme(): void {
  const { dataset } = document.documentElement;
  dataset.theme = dataset.theme === 'dark' ? 'light' : 'dark';
  document.getElementById('theme-toggle-btn')!.textContent =
    dataset.theme === 'dark' ? '☀️ Light Mode' : '🌙 Dark Mode';
}

void startPage(() => publish({ toggleTheme }));
