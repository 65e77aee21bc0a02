import { getGeminiKey, onGeminiKeyChange, setGeminiKey } from '../../../core/device/ai-keys';
import { savedMessage } from '../../../core/device/stored-list';
import { STORAGE_FULL } from '../../../domain/documents/values';
import { byId, field } from '../../../ui/elements';

const keyField = () => field('api-key-input');

/** A key from the quota dialog that the storage refused. It serves until the page is left. */
let unstoredKey = '';

/** The stored key wins over one that was typed and not saved. */
export const getApiKey = (): string => unstoredKey || getGeminiKey() || keyField().value.trim();

export function useApiKey(key: string): void {
  keyField().value = key;
  unstoredKey = key === getGeminiKey() ? '' : key;
}

function saveApiKey(): void {
  const key = keyField().value.trim();
  if (!key) alert('Please enter a valid API key.');
  else alert(setGeminiKey(key) ? savedMessage('API key saved successfully.') : STORAGE_FULL);
}

function clearApiKey(): void {
  setGeminiKey('');
  useApiKey('');
  alert('API key cleared.');
}

export function startApiKey(): void {
  keyField().value = getGeminiKey() || keyField().value;
  byId('save-key-btn').addEventListener('click', saveApiKey);
  byId('clear-key-btn').addEventListener('click', clearApiKey);
  onGeminiKeyChange(useApiKey);
}
