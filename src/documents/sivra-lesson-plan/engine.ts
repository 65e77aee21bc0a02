/*
 * Connects the form to the chosen AI provider and to the teacher's Gemini key. startEngine fills
 * the key field, saves it on each input and follows changes from the key store; toggleProviderUI
 * shows the panels that fit the provider and redraws the picture grid, whose notes depend on it.
 */
import { getGeminiKey, onGeminiKeyChange, setGeminiKey } from '../../core/device/ai-keys';
import { writeKey } from '../../core/device/browser-storage';
import { TEACHER_KEYS } from '../../core/device/teacher-keys';
import { GEMINI_KEY_PAGE_URL } from '../../core/settings';
import { hideDialog, showDialog } from '../../ui/dialogs/dialog';
import { byId, field } from '../../ui/elements';
import { getProvider, onProviderChange } from '../elements';
import { renderImagesGrid } from './attachments';

export function toggleProviderUI(): void {
  const isGemini = getProvider() === 'gemini';
  byId('key-panel').hidden = !isGemini;
  byId('images-box').hidden = !isGemini;
  byId('workers-note').hidden = isGemini;
  renderImagesGrid();
}

export function toggleShowKey(): void {
  const input = field('api-key-input');
  input.type = input.type === 'password' ? 'text' : 'password';
  byId('show-key-btn').setAttribute('aria-pressed', String(input.type === 'text'));
}

export const openApiModal = (): void => showDialog(byId('api-modal'));

export const closeApiModal = (): void => hideDialog(byId('api-modal'));

function storeKey(): void {
  // The store also drops the presentation generator's copy, which would bring an emptied key back.
  setGeminiKey(field('api-key-input').value);
  if (!getGeminiKey()) writeKey('localStorage', TEACHER_KEYS.geminiKey, '');
}

export function startEngine(): void {
  byId<HTMLAnchorElement>('key-page-link').href = GEMINI_KEY_PAGE_URL;
  // Text already in the field wins over the stored key. Setting it by script fires no input event,
  // so storeKey doesn't run here, nor when the listener below writes a changed key back.
  field('api-key-input').value ||= getGeminiKey();
  field('api-key-input').addEventListener('input', storeKey);
  onGeminiKeyChange(key => {
    field('api-key-input').value = key;
  });
  onProviderChange(toggleProviderUI);
  // The first call sets the panels for the provider that is already selected.
  toggleProviderUI();
}
