import { isWorkersEngine } from '../../domain/ai';

// The sibling classroom tool shares our origin and loads this store; some of these controls are on its page.
const KEY_FIELDS = ['apiKey', 'gemini-api-key', 'dovel-kit-api-key', 'modal-gemini-key-input'];
const ENGINE_SELECTS = ['ai-provider-select', 'ovrana-ai-mode-select', 'provider-select'];
const ENGINE_RADIOS = 'input[type="radio"]:is([name="ai-provider"], [name="provider"])';

const fire = (control: Element, type: string) => control.dispatchEvent(new Event(type, { bubbles: true }));

function fillControls(ids: string[], value: string, events: string[]): void {
  for (const id of ids) {
    const control = document.getElementById(id) as HTMLInputElement | HTMLSelectElement | null;
    if (!control) continue;
    control.value = value;
    for (const type of events) fire(control, type);
  }
}

/** Puts a key into the page's key fields as if it had been typed, so that their own handlers run. */
export function syncKeyToPage(key: string): void {
  fillControls(KEY_FIELDS, key, ['input', 'change']);
  const { persistDovelKitApiKey } = window as { persistDovelKitApiKey?: unknown };
  if (typeof persistDovelKitApiKey === 'function') persistDovelKitApiKey();
}

/** Selects an engine in the page's engine controls. */
export function syncProviderToPage(provider: string): void {
  for (const radio of document.querySelectorAll<HTMLInputElement>(ENGINE_RADIOS)) {
    if (radio.value !== provider && !(provider === 'workers' && isWorkersEngine(radio.value))) continue;
    radio.checked = true;
    fire(radio, 'change');
  }
  fillControls(ENGINE_SELECTS, provider, ['change']);
}
