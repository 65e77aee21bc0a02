/*
 * Runs the frame of the admin console: login, dashboard, navigation between sections, and the
 * loading of all their data. A login keeps the token and opens the dashboard, which runs every
 * loader in LOADERS; a stored token leads there directly. A logout swaps the dashboard for a fresh
 * copy of its first markup, so events from its fields are caught on the document, which outlives
 * the swap.
 */
import { byId, setShown, updateElementText } from '../../ui/elements';
import { api, isSignedIn, keepToken, onLogout, post, toastFailure } from './api';
import { hideLoading, showLoading } from './feedback';
import { loadErrors, loadImports } from './sections/logs';
import { loadAnalytics, loadStats } from './sections/overview';
import { loadBugReports } from './sections/problem-reports';
import { loadFeatureLocks, loadSettings, toggleAds } from './sections/settings';
import { loadUsage, toggleAiAssistantAutoRefresh } from './sections/usage';
import { runCostSimulation } from './sections/usage-views';
import {
  loadStudents,
  loadTeachers,
  onDeletionEnded,
  renderStudents,
  renderTeachers,
} from './sections/users';
import { shrinkTable } from './table';

const LOADERS = [
  loadStats,
  loadUsage,
  loadTeachers,
  loadStudents,
  loadAnalytics,
  loadErrors,
  loadImports,
  loadSettings,
  loadFeatureLocks,
  loadBugReports,
];

/** Only the first failure is reported; the other loaders go on filling their sections. */
async function runLoaders(report: (error: Error) => void): Promise<void> {
  showLoading();
  // Awaited before the loaders start, but its failure doesn't stop them.
  await api('/init-db').catch(() => {});
  // Comes after `/init-db`, because a failure there has already shown the note through `api`. From
  // here on it speaks only for the loaders.
  setShown('unread-note', false);
  // The call above may have met a 401 and ended the session, and then there is nothing to load.
  if (isSignedIn()) await Promise.all(LOADERS.map(load => load())).catch(report);
  hideLoading();
}

export const loadAll = (): Promise<void> => runLoaders(toastFailure);

/** A failed read must not replace what the toast says of the deletion. */
const reloadAfterDeletion = (outcome: string) =>
  runLoaders(error => toastFailure(error, `${outcome} — The lists could not be refreshed: `));

function showDashboard(): Promise<void> {
  byId('login-page').hidden = true;
  byId('dashboard').hidden = false;
  // Focus works only now that the dashboard is no longer hidden.
  byId('admin-title').focus();
  // A phone has scrolled to the password's field.
  scrollTo({ top: 0 });
  return loadAll();
}

export async function adminLogin(): Promise<void> {
  showLoading();
  try {
    const { token } = await post('/login', {
      email: byId<HTMLInputElement>('email').value,
      password: byId<HTMLInputElement>('password').value,
    });
    // Thrown into the `catch` below, so an unusable reply is reported like a refused login and no
    // token is kept.
    if (typeof token !== 'string' || !token) throw new Error('The platform answered without a token');
    keepToken(token);
  } catch (error) {
    toastFailure(error);
    hideLoading();
    return;
  }
  // Keeps the password from staying in the hidden form. The loader is still on, and `runLoaders`
  // turns it off.
  byId<HTMLFormElement>('login-form').reset();
  await showDashboard();
}

/** Shows one of several panes, and marks the control whose `data-arg` names it. */
function select(panes: string, paneId: string, controls: string, name: string): void {
  // `toggle` with a second argument sets or removes the class and returns which it did; that
  // result also becomes `aria-current` on the controls below.
  for (const pane of document.querySelectorAll(panes)) pane.classList.toggle('active', pane.id === paneId);
  for (const control of document.querySelectorAll<HTMLElement>(controls)) {
    control.setAttribute(
      'aria-current',
      String(control.classList.toggle('active', control.dataset.arg === name)),
    );
  }
}

export function switchAdminSection(sectionId: string): void {
  select('.admin-section', sectionId, '.sidebar-link', sectionId);
  // Must follow `select`, which has just moved `active` to the new link.
  document.querySelector('.sidebar-link.active')?.scrollIntoView({ block: 'nearest', inline: 'nearest' });
  scrollTo({ top: 0 });
}

/**
 * The panes' ids have a prefix that the buttons' `data-arg` lacks: "x" shows `ai-tab-x`.
 */
export const switchAITab = (name: string): void =>
  select('.ai-tab-content', `ai-tab-${name}`, '.ai-tab-btn', name);

const drawThemeIcon = () =>
  updateElementText('admin-theme-icon', document.documentElement.dataset.theme === 'light' ? '🌙' : '☀️');

function onInput({ target }: Event): void {
  const field = target as HTMLInputElement;
  if (field.id === 'teacher-search') {
    shrinkTable('teachers-table');
    renderTeachers();
  } else if (field.matches('#student-search, #student-teacher-filter')) {
    shrinkTable('students-table');
    renderStudents();
  } else if (field.matches('.sim-slider')) runCostSimulation();
  else if (field.id === 'ads-toggle') void toggleAds();
  else if (field.id === 'ai-assistant-auto-refresh') toggleAiAssistantAutoRefresh(field.checked);
}

export function startConsole(): void {
  // The surest way to leave nothing behind: a logout puts the dashboard back as the page delivered it.
  const initialMarkup = byId('dashboard').cloneNode(true);
  // Each logout inserts a new clone, so the kept copy is never drawn on and serves the next logout
  // as well.
  onLogout(() => {
    byId('dashboard').replaceWith(initialMarkup.cloneNode(true));
    drawThemeIcon();
    hideLoading();
    byId('login-page').hidden = false;
    byId('email').focus();
  });
  document.addEventListener('input', onInput);
  onDeletionEnded(reloadAfterDeletion);
  // The command palette changes the theme too.
  new MutationObserver(drawThemeIcon).observe(document.documentElement, { attributeFilter: ['data-theme'] });
  drawThemeIcon();
  if (isSignedIn()) void showDashboard();
}
