/*
 * Ties the choice of AI engine and the Gemini key field to the page. startEngine fills the field
 * and then connects both directions: typing stores the key, and a key changed elsewhere is written
 * back to the field. The provider decides which panels show.
 */
import { getGeminiKey, onGeminiKeyChange, setGeminiKey } from '../../core/device/ai-keys';
import { writeKey } from '../../core/device/browser-storage';
import { KEYS } from '../../core/device/storage-keys';
import { GEMINI_KEY_PAGE_URL } from '../../core/settings';
import { hideDialog, showDialog } from '../../ui/dialog';
import { element, field, getProvider, onProviderChange } from '../elements';
import { renderImagesGrid } from './attachments';

export function toggleProviderUI(): void {
  const isGemini = getProvider() === 'gemini';
  element('key-panel').hidden = !isGemini;
  element('images-box').hidden = !isGemini;
  element('workers-note').hidden = isGemini;
  renderImagesGrid();
}

export function toggleShowKey(): void {
  const input = field('api-key-input');
  input.type = input.type === 'password' ? 'text' : 'password';
  element('show-key-btn').setAttribute('aria-pressed', String(input.type === 'text'));
}

export const openApiModal = (): void => showDialog(element('api-modal'));

export const closeApiModal = (): void => hideDialog(element('api-modal'));

function storeKey(): void {
  // The store also drops the presentation generator's copy, which would bring an emptied key back.
  setGeminiKey(field('api-key-input').value);
  // With no key left after the store's update, the entry in localStorage is written as an empty
  // text.
  if (!getGeminiKey()) writeKey(localStorage, KEYS.geminiKey, '');
}

export function startEngine(): void {
  element<HTMLAnchorElement>('key-page-link').href = GEMINI_KEY_PAGE_URL;
  // Text that is already in the field wins over the stored key. Setting the value from code fires
  // no input event, so this line stores nothing.
  field('api-key-input').value ||= getGeminiKey();
  field('api-key-input').addEventListener('input', storeKey);
  onGeminiKeyChange(key => {
    field('api-key-input').value = key;
  });
  onProviderChange(toggleProviderUI);
  // Sets the panels for the provider that is chosen at the start, before anybody changes it.
  toggleProviderUI();
}
