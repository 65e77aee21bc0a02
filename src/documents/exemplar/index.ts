/*
 * Wires up the exemplar page once its elements exist: buttons, form, engine, editing and the list
 * of saved exemplars. The parts share `state` and meet through callbacks handed over here, so that
 * an edit in the document reaches the form and a stored exemplar redraws the list. At the end,
 * text typed before the page was hidden is put back into its fields.
 */
import { keepWhileHidden } from '../../core/device/keep-while-hidden';
import { placeOf } from '../../core/device/places';
import { TEACHER_KEYS } from '../../core/device/teacher-keys';
import { askBeforeLeaving } from '../../ui/ask-before-leaving';
import { byId, field, fieldValue } from '../../ui/elements';
import { namePrints } from '../../ui/print/print-title';
import { startApiKey } from './form/api-key';
import { startEngine } from './form/engine';
import { startForm } from './form/form';
import { startIntake } from './form/intake';
import { clearAutofilled, handleUnpackPreview } from './form/unpack';
import { handleGenerate, regenerateSection } from './generate';
import { copyExemplar, drawCopyButton } from './preview/copy';
import { startEditing } from './preview/editing';
import { drawEditButton, exemplarTitle, printExemplar, toggleEditMode } from './preview/preview';
import { onExemplarsStored } from './saved-exemplars';
import { renderSavedList } from './saved-list';
import { state } from './state';
import { followCorrection, isTyped, listenForTeacherDetails } from './sync-form';
import { exportToWord } from './word/export';

/**
 * The regenerate actions are wrapped because a listener is called with the click event, which
 * would otherwise arrive as the section's name.
 */
const BUTTONS: Record<string, () => unknown> = {
  'generate-btn': handleGenerate,
  'unpack-btn': handleUnpackPreview,
  'edit-btn': toggleEditMode,
  'copy-btn': copyExemplar,
  'regen-s3-btn': () => regenerateSection('section3_procedures'),
  'regen-s4-btn': () => regenerateSection('section4_evaluation'),
  'export-word-btn': exportToWord,
  'print-btn': printExemplar,
};

/** The page publishes nothing: no other folder calls it. */
export function startExemplar(): void {
  for (const [id, action] of Object.entries(BUTTONS)) byId(id).addEventListener('click', action);
  startForm();
  listenForTeacherDetails();
  // Change events bubble, so one listener on the panel serves the fields inside it.
  byId('exemplar-form-panel').addEventListener('change', clearAutofilled);
  startApiKey();
  startEngine();
  startIntake();
  startEditing(followCorrection);
  drawEditButton();
  drawCopyButton();
  renderSavedList();
  onExemplarsStored(renderSavedList);
  // Other tabs and pages change the history too; this page may come back as it was left.
  addEventListener('pageshow', renderSavedList);
  // The browser sends this event to the other open pages of the site, not to the one that wrote.
  // Changes under other keys are ignored.
  addEventListener('storage', ({ key }) => {
    if (key === placeOf(TEACHER_KEYS.exemplars)) renderSavedList();
  });
  namePrints(exemplarTitle);
  // The condition is a function, so it can be judged at the moment of leaving rather than at the
  // start.
  askBeforeLeaving(() => state.isGenerating || state.isUnsaved || isTyped());
  const typed = ['topic', 'melc', 'additional-notes'];
  // The texts are kept as a bare list in the order of `typed`, and go back by index: the second
  // one belongs to `melc`. Changing that order would put kept texts into the wrong fields.
  const kept = keepWhileHidden(TEACHER_KEYS.exemplarForm, () => isTyped() && typed.map(fieldValue));
  kept?.forEach((text, index) => {
    field(typed[index]).value = text;
  });
}
