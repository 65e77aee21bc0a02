/*
 * Holds the choice of text engine and image engine, with the keys and the model they need, in the
 * shared state and in localStorage, and makes the settings controls follow. Loading fills the
 * state and then redraws; a later choice sets the state, stores it and redraws from the state. The
 * Gemini key can also change outside these controls, and a listener takes such a change over. The
 * markup has to be in the page before the listeners are attached, since the controls are looked up
 * at that moment.
 */
import eye from 'icon:eye';
import eyeSlash from 'icon:eye-slash';
import { render as draw, html } from 'lit-html';
import {
  getGeminiKey,
  getProvider,
  migrateGeminiKey,
  onGeminiKeyChange,
  setGeminiKey,
} from '../../core/device/ai-keys';
import { readKey, removeKey, writeKey } from '../../core/device/browser-storage';
import { savedMessage } from '../../core/device/stored-list';
import { TEACHER_KEYS } from '../../core/device/teacher-keys';
import { page } from '../../core/page';
import { GEMINI_KEY_PAGE_URL, IMAGE_SERVICE_SIGNUP_URL } from '../../core/settings';
import { isKeyRefusal } from '../../domain/ai-advice';
import { normalizeImageProvider } from '../../domain/presentations/pictures';
import { hideDialog, showDialog } from '../../ui/dialogs/dialog';
import { eventValue, findById, setShown } from '../../ui/elements';
import { safeSetValue } from '../elements';
import { render, showFailure, showNotice, state } from '../state';
import { loadGoogleDefaultRequests, loadWorkersNeurons, updateWorkersUsageUI } from './meters';
import { usesOwnGeminiKey } from './requests';

/**
 * Stored choices that a later load accepts. Another stored value, such as groq, gives way to
 * getProvider('workers').
 */
const OWN_TEXT_PROVIDERS = ['workers', 'google-default', 'google-user', 'google'];
const KEY_FIELD = 'ppt-google-api-key';

const stored = (key: string) => readKey('localStorage', key) ?? '';
const radios = (kind: 'text' | 'image') =>
  document.querySelectorAll<HTMLInputElement>(`[name="ppt-${kind}-provider"]`);

/**
 * One Gemini key serves both text and pictures, so either choice is enough to show its panel.
 */
export const needsGeminiKey = (): boolean =>
  usesOwnGeminiKey(state.aiProvider) || usesOwnGeminiKey(state.imageProvider);

function updateProviderUI(): void {
  // google and google-user both run on the teacher's own key and share one radio button.
  const textProvider = usesOwnGeminiKey(state.aiProvider) ? 'google-user' : state.aiProvider;
  for (const radio of radios('text')) radio.checked = radio.value === textProvider;
  for (const radio of radios('image')) radio.checked = radio.value === state.imageProvider;
  setShown('ppt-google-key-panel', needsGeminiKey());
  // The quota dialog offers it, and no radio button does.
  setShown('ppt-groq-note', state.aiProvider === 'groq');
  safeSetValue(KEY_FIELD, state.geminiApiKey);
  setShown('ppt-pollinations-panel', state.imageProvider === 'pollinations');
  safeSetValue('ppt-pollinations-api-key', state.pollinationsApiKey);
  safeSetValue('ppt-pollinations-model', state.pollinationsModel);
  updateWorkersUsageUI();
  render();
}

export function setTextProvider(id: string): void {
  state.aiProvider = id;
  writeKey('localStorage', TEACHER_KEYS.pptTextProvider, id);
  updateProviderUI();
}

function setImageProvider(name: string): void {
  // The state and the storage both get the normalized name, so the two cannot differ.
  state.imageProvider = normalizeImageProvider(name);
  writeKey('localStorage', TEACHER_KEYS.pptImageProvider, state.imageProvider);
  updateProviderUI();
}

export function loadProviderSettings(): void {
  const own = stored(TEACHER_KEYS.pptTextProvider);
  // Has to run before getGeminiKey below, so that this load already sees its result.
  migrateGeminiKey();
  Object.assign(state, {
    aiProvider: OWN_TEXT_PROVIDERS.includes(own) ? own : getProvider('workers'),
    geminiApiKey: getGeminiKey() || stored(TEACHER_KEYS.pptGeminiKey),
    workersAccountId: stored(TEACHER_KEYS.pptWorkersAccountId),
    workersApiToken: stored(TEACHER_KEYS.pptWorkersApiToken),
    pollinationsApiKey: stored(TEACHER_KEYS.pptPollinationsKey),
    pollinationsModel: stored(TEACHER_KEYS.pptPollinationsModel) || 'flux',
  });
  loadWorkersNeurons();
  loadGoogleDefaultRequests();
  // Comes last because it redraws the controls, which read the state filled above.
  setImageProvider(stored(TEACHER_KEYS.pptImageProvider));
}

/**
 * An empty key stands for a removal. The failure text holds because callers put the key into the
 * state whether or not the storage took it.
 */
function reportKey(key: string, isStored: boolean): void {
  if (isStored) showNotice(key ? savedMessage('Key saved.') : 'Key removed.');
  else showFailure('This browser did not keep the key. It works until you close this page.');
}

function saveGoogleApiKey(key: string): void {
  state.geminiApiKey = key.trim();
  reportKey(state.geminiApiKey, setGeminiKey(key));
  updateProviderUI();
}

/** Opens the field for a key that its service has refused. */
export function correctRefusedKey(provider: string, failure: unknown): void {
  // Other failures, and engines that do not use the teacher's Gemini key, open nothing.
  if (usesOwnGeminiKey(provider) && isKeyRefusal(failure))
    page.SharedApiKey?.openGuideModal(saveGoogleApiKey, true);
}

function setPollinationsModel(model: string): void {
  state.pollinationsModel = model;
  writeKey('localStorage', TEACHER_KEYS.pptPollinationsModel, model);
}

function savePollinationsApiKey(): void {
  const key = findById<HTMLInputElement>('ppt-pollinations-api-key')!.value.trim();
  state.pollinationsApiKey = key;
  if (!key) removeKey('localStorage', TEACHER_KEYS.pptPollinationsKey);
  // With an empty field nothing is written, and the removal is reported as done.
  reportKey(key, !key || writeKey('localStorage', TEACHER_KEYS.pptPollinationsKey, key));
  setPollinationsModel(state.pollinationsModel);
}

function showKeyText(isVisible: boolean): void {
  const [field, button] = [findById<HTMLInputElement>(KEY_FIELD), findById('ppt-toggle-google-key')];
  if (!field || !button) return;
  field.type = isVisible ? 'text' : 'password';
  draw(isVisible ? html`${eyeSlash} Hide` : html`${eye} Show`, button);
}

export function openGeminiHelpModal(): void {
  const fallback = findById('ppt-gemini-help-modal');
  if (page.SharedApiKey) page.SharedApiKey.openGuideModal(saveGoogleApiKey);
  else if (fallback) showDialog(fallback);
}

export const closeGeminiHelpModal = (): void => hideDialog(findById('ppt-gemini-help-modal'));

export function listenToEngineControls(): void {
  const field = findById<HTMLInputElement>(KEY_FIELD);
  for (const radio of radios('text')) radio.addEventListener('change', () => setTextProvider(radio.value));
  for (const radio of radios('image')) radio.addEventListener('change', () => setImageProvider(radio.value));
  // Typing is kept without a press on Save. The state gets the text untrimmed, so that it equals
  // the field and a redraw does not rewrite it under the caret.
  field?.addEventListener('input', () => {
    state.geminiApiKey = field.value;
    setGeminiKey(field.value);
  });
  onGeminiKeyChange(key => {
    // Compared without outer blanks, so that a key which differs only by a typed space does not
    // replace the text in the field.
    if (key === state.geminiApiKey.trim()) return;
    state.geminiApiKey = key;
    updateProviderUI();
  });
  findById('ppt-save-google-key')?.addEventListener('click', () => saveGoogleApiKey(field?.value ?? ''));
  // A field of type password is hidden now, so the press shows it.
  findById('ppt-toggle-google-key')?.addEventListener('click', () => showKeyText(field?.type === 'password'));
  findById('ppt-save-pollinations-key')?.addEventListener('click', savePollinationsApiKey);
  findById('ppt-pollinations-model')?.addEventListener('change', event =>
    setPollinationsModel(eventValue(event)),
  );
  showKeyText(false);

  for (const link of document.querySelectorAll<HTMLAnchorElement>('.ppt-app [data-link]')) {
    const address = link.dataset.link === 'gemini' ? GEMINI_KEY_PAGE_URL : IMAGE_SERVICE_SIGNUP_URL;
    // Without an address the link keeps the one in its markup.
    if (address) link.href = address;
  }
}
