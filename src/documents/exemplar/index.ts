import { byId } from '../../ui/elements';
import { startApiKey } from './api-key';
import { copyExemplar, drawCopyButton } from './copy';
import { startEditing } from './editing';
import { startForm } from './form';
import { handleGenerate, regenerateSection } from './generate';
import { renderSavedList } from './history';
import { startIntake } from './intake';
import { printExemplar } from './preview';
import { handleUnpackPreview } from './unpack';
import { exportToWord } from './word/export';

const BUTTONS: Record<string, () => unknown> = {
  'generate-btn': handleGenerate,
  'unpack-btn': handleUnpackPreview,
  'copy-btn': copyExemplar,
  'regen-s3-btn': () => regenerateSection('section3_procedures'),
  'regen-s4-btn': () => regenerateSection('section4_evaluation'),
  'export-word-btn': exportToWord,
  'print-btn': printExemplar,
};

/** The page publishes nothing: no other folder has business with it. */
export function startExemplar(): void {
  for (const [id, action] of Object.entries(BUTTONS)) byId(id).addEventListener('click', action);
  startForm();
  startApiKey();
  startIntake();
  startEditing();
  drawCopyButton();
  renderSavedList();
}
