/*
 * Draws the plan, session and template inputs from state and writes the user's entries back into
 * it. Typing refreshes only the generate button, while a changed session or input mode goes
 * through a full render. listenToInputPanel needs the panel's elements to exist, and restores kept
 * input before it attaches the listeners.
 */
import { listenForDrops, withChosenFile } from '../../core/files/choose-file';
import { eventValue, findById, setShown, updateElementText } from '../../ui/elements';
import { safeSetValue } from '../elements';
import { needsGeminiKey } from '../engines/providers';
import { render, state } from '../state';
import { isManualInput, planText } from './generate';
import { restoreInput } from './kept-input';
import { processFile } from './read-document';
import { renderTemplateGrid } from './template-picker';

/**
 * The order decides which single hint is shown: plan, then session, then key. A blank answer means
 * ready and enables the button.
 */
function whatIsMissing(): string {
  if (!planText().trim()) return 'Upload or paste your lesson plan to begin.';
  if (!state.selectedSession) return 'Choose a lesson session to generate the slides.';
  return needsGeminiKey() && !state.geminiApiKey.trim()
    ? 'Save your Gemini API key to generate the slides.'
    : '';
}

function updateGenerateButton(): void {
  const missing = whatIsMissing();
  setShown('ppt-generate-wrap', state.selectedSession);
  findById('ppt-generate-btn')?.toggleAttribute('disabled', Boolean(missing));
  updateElementText('ppt-generate-hint', missing);
}

export function renderInputPanel(): void {
  setShown('ppt-file-info', !isManualInput());
  updateElementText('ppt-file-name', state.fileName);
  setShown('ppt-manual-panel', isManualInput());
  safeSetValue('ppt-manual-text', state.manualText);
  safeSetValue('ppt-session-select', state.selectedSession);
  renderTemplateGrid();
  updateGenerateButton();
}

export function browseFile(): void {
  findById('ppt-file-input')?.click();
}

export function toggleManual(): void {
  state.useManual = !state.useManual;
  render();
  // Focus follows the render because a hidden field cannot take it. Without a document's text the
  // field stays in use even when useManual has just become false.
  if (isManualInput()) findById('ppt-manual-text')?.focus();
}

export function listenToInputPanel(): void {
  const text = findById<HTMLTextAreaElement>('ppt-manual-text')!;
  const session = findById<HTMLSelectElement>('ppt-session-select')!;
  // On a slow connection the teacher may have begun before this script arrived.
  state.manualText ||= text.value;
  state.selectedSession ||= session.value;
  // Comes after the values found in the fields are taken over, since restoreInput lets text and a
  // session already in state win over kept ones.
  restoreInput();

  listenForDrops(findById('ppt-drop-zone')!, ([file]) => file && processFile(file));
  findById('ppt-file-input')!.addEventListener('change', event => withChosenFile(event, processFile));
  text.addEventListener('input', event => {
    state.manualText = eventValue(event);
    // No full render is needed here, as the field already shows what was typed.
    updateGenerateButton();
  });
  session.addEventListener('change', event => {
    Object.assign(state, { selectedSession: eventValue(event), errorMsg: '' });
    render();
  });
}
