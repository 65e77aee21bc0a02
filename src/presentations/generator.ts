import { DEFAULTS, type LessonPlanHandoff } from '../domain/presentations/deck';
import { askToStay } from '../ui/ask-before-leaving';
import { findById } from '../ui/elements';
import { showToolsView } from '../ui/tools-view';
import { listenToEngineControls, loadProviderSettings } from './engines/providers';
import { hasNewPlan } from './intake/generate';
import { listenToInputPanel } from './intake/input-panel';
import { keepInput } from './intake/kept-input';
import { restoreTemplate } from './intake/template-picker';
import { migrateToIndexedDB } from './saved/deck-store';
import {
  askBeforeLosing,
  flushAutoSave,
  leaveRecordToOtherTab,
  mayReplaceDeck,
  replaceDeck,
  whenSaved,
} from './saved/save-deck';
import { renderSavedPresentations } from './saved/saved-list';
import { listenToSlideshow } from './slideshow/navigation';
import { clearMessage, drawWith, EMPTY_INPUT, render, state } from './state';
import { renderGenerator } from './views';

let initialized = false;

function setupEventListeners(): void {
  listenToInputPanel();
  listenToEngineControls();
  listenToSlideshow();
  findById('ppt-error-close')?.addEventListener('click', () => clearMessage());
  // A phone may end a hidden page without any further event.
  document.addEventListener('visibilitychange', () => {
    keepInput();
    flushAutoSave();
  });
  addEventListener('pagehide', () => {
    keepInput();
    flushAutoSave(true);
  });
  addEventListener('beforeunload', event => {
    if (!keepInput()) askToStay(event);
    askBeforeLosing(event);
  });
  addEventListener('storage', leaveRecordToOtherTab);
}

/** Starts the generator once; afterwards it only redraws. */
export function init(): void {
  if (!initialized && findById('ppt-input-panel')) {
    initialized = true;
    restoreTemplate();
    setupEventListeners();
    whenSaved(renderSavedPresentations);
    loadProviderSettings();
    drawWith(renderGenerator);
    migrateToIndexedDB().then(renderSavedPresentations, error =>
      console.error('❌ Failed to move saved decks:', error),
    );
    console.log('✅ Presentation generator initialized');
  }
  render();
}

export function openGenerator(): void {
  state.activeTab = 'generate';
  init();
  showToolsView('ppt-generator-app');
}

/** The deck and any running work carry on, and show again at the next opening. */
export function resetToolsView(): void {
  showToolsView('ppt-tools-menu');
}

export function loadLessonPlanForPPT({ text, session, subject }: LessonPlanHandoff): void {
  if (!mayReplaceDeck()) return;
  replaceDeck(null);
  Object.assign(state, {
    extractedText: '',
    manualText: text ?? '',
    useManual: true,
    selectedSession: session || DEFAULTS.session,
    subjectDetected: subject || DEFAULTS.subject,
  });
  openGenerator();
  // The plan was handed over from somewhere down a long page.
  scrollTo(0, 0);
}

export function switchTab(tab: 'generate' | 'saved'): void {
  state.activeTab = tab;
  if (tab === 'saved') state.isSlideShowActive = false;
  render();
  void renderSavedPresentations();
}

export function setViewMode(mode: string): void {
  state.isEditing = mode === 'edit';
  render();
}

/** Keeps the template, the engines, the deck's saved record and a plan that was typed for the next deck. */
export function reset(): void {
  if (!mayReplaceDeck()) return;
  replaceDeck(null);
  Object.assign(state, hasNewPlan() ? { errorMsg: '' } : EMPTY_INPUT);
  render();
}
