import { getGroqKey } from '../../../core/device/ai-keys';
import type { AiProviderId } from '../../../domain/ai';
import { byId } from '../../../ui/elements';
import { getProvider, onProviderChange } from '../../elements';
import { getApiKey } from './api-key';

const radios = () => [...document.querySelectorAll<HTMLInputElement>('[name="ai-provider"]')];

/** Groq has no radio button. Only the quota dialog chooses it, and it holds until a button is chosen. */
const isGroq = () => !radios().some(({ checked }) => checked);

/** A key from the quota dialog that the storage refused. It serves until the page is left. */
let unstoredGroqKey = '';

function showEngine(): void {
  byId('api-key-container').hidden = isGroq() || getProvider() !== 'gemini';
  byId('groq-note').hidden = !isGroq();
}

export function chooseEngine(id: AiProviderId): void {
  for (const radio of radios()) radio.checked = radio.value === id;
  showEngine();
}

export function chooseGroq(key: string): void {
  unstoredGroqKey = key === getGroqKey() ? '' : key;
  chooseEngine('groq');
}

/** The Gemini key stays out of a Groq request, where a server could take it for that engine's key. */
export const engineFields = () =>
  isGroq()
    ? { provider: 'groq', apiKey: '', groqApiKey: unstoredGroqKey || getGroqKey() }
    : { provider: getProvider(), apiKey: getApiKey() };

export function startEngine(): void {
  onProviderChange(showEngine);
  showEngine();
}
