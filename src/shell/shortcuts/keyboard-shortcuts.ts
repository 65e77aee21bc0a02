import { page } from '../../core/page';
import { retryImport } from '../../core/retry-import';
import { isAttemptOnScreen } from '../attempt';

const SECTIONS = [
  'overview',
  'students',
  'lessons',
  'in-progress',
  'results',
  'not-taken',
  'item-analysis',
  'tools',
  'mapeh-lab',
];

type Action = (argument: string, event?: KeyboardEvent) => unknown;

const DASHBOARD_ACTIONS: Record<string, Action | undefined> = {
  showDashboardSection: section => page.showDashboardSection(section),
  showAddStudentModal: () => page.showAddStudentModal(),
  showAddLessonModal: () => page.showAddLessonModal(),
  exportResults: () => page.exportResults(),
  importResults: () => document.getElementById('import-results-input')?.click(),
  teacherLogout: () => page.teacherLogout(),
};

/**
 * Who types answers in capitals and means to save must not hand in a half-done attempt. Submit is the primary button
 * once every answer is set.
 */
const isDone = () => Boolean(document.querySelector('#submit-quiz-btn.btn-primary:not([hidden])'));

const ACTIONS: Record<string, Action | undefined> = {
  ...DASHBOARD_ACTIONS,
  closeModal: () => page.closeModal(),
  showQuickSearch: () => KeyboardShortcuts.showQuickSearch(),
  showHelp: () => KeyboardShortcuts.showHelp(),
  submitQuiz: (_, event) => page.isAssessmentInProgress() && isDone() && page.submitQuiz(event),
  resetForm(_, event) {
    const form = (event?.target as Element | undefined)?.closest('form');
    // Whoever writes a lesson in capitals, and means to reload, would lose it.
    if (!form?.closest('.modal')) form?.reset();
  },
};

/** Behind an open dialog, Ctrl+L would empty the lesson that is being written in it. */
const isOnDashboard = () =>
  Boolean(document.querySelector('#teacher-dashboard-page.active')) &&
  !document.querySelector('.modal.active, .loading-overlay.active');

const loadBoxes = () => retryImport(() => import('./boxes'));

export const KeyboardShortcuts = {
  /** Keys are compared as the browser reports them, so the letters need Caps Lock. */
  shortcuts: {
    Escape: 'closeModal',
    'Ctrl+K': 'showQuickSearch',
    'Ctrl+/': 'showHelp',
    ...Object.fromEntries(SECTIONS.map((key, index) => [`Ctrl+${index + 1}`, `showDashboardSection:${key}`])),
    'Ctrl+N': 'showAddStudentModal',
    'Ctrl+L': 'showAddLessonModal',
    'Ctrl+E': 'exportResults',
    'Ctrl+I': 'importResults',
    'Ctrl+T': 'teacherLogout',
    'Ctrl+S': 'submitQuiz',
    'Ctrl+R': 'resetForm',
  } as Record<string, string>,

  init(): void {
    document.addEventListener('keydown', KeyboardShortcuts.handleKeyDown);
    page.Logger?.info('Keyboard shortcuts initialized');
  },

  handleKeyDown(event: KeyboardEvent): void {
    const { target } = event;
    if (target instanceof HTMLElement && (target.matches('input, textarea') || target.isContentEditable))
      return;
    const combination = KeyboardShortcuts.getKeyCombo(event);
    const action = KeyboardShortcuts.shortcuts[combination];
    // `listenForDialogKeys` carries Escape out, and spares the dialogs that hold unsaved work.
    if (!action || combination === 'Escape') return;
    if (isAttemptOnScreen() && action !== 'submitQuiz') {
      // The browser's own use of the key would cost a violation.
      event.preventDefault();
      return;
    }
    if (action.split(':')[0] in DASHBOARD_ACTIONS && !isOnDashboard()) return;
    event.preventDefault();
    void KeyboardShortcuts.executeAction(action, event);
  },

  getKeyCombo: ({ ctrlKey, altKey, shiftKey, metaKey, key }: KeyboardEvent): string =>
    [ctrlKey && 'Ctrl', altKey && 'Alt', shiftKey && 'Shift', metaKey && 'Meta', key]
      .filter(Boolean)
      .join('+'),

  async executeAction(action: string, event?: KeyboardEvent): Promise<void> {
    const [name, argument] = action.split(':');
    try {
      if (ACTIONS[name]) await ACTIONS[name](argument, event);
      else page.Logger?.warn('Unknown keyboard action:', name);
    } catch (error) {
      page.Logger?.error('Error executing keyboard shortcut:', error);
    }
  },

  showQuickSearch: async (): Promise<void> => (await loadBoxes()).showQuickSearch(),

  showHelp: async (): Promise<void> => (await loadBoxes()).showHelp(KeyboardShortcuts.shortcuts),

  addShortcut(combination: string, action: string): void {
    KeyboardShortcuts.shortcuts[combination] = action;
    page.Logger?.info('Added keyboard shortcut:', combination, action);
  },

  removeShortcut(combination: string): void {
    delete KeyboardShortcuts.shortcuts[combination];
    page.Logger?.info('Removed keyboard shortcut:', combination);
  },
};
