/*
 * Offers ways on after an AI request failed on its quota or on a refused Groq key: switch to
 * Workers AI, or save a Groq or Gemini key. `showQuotaDialog` draws the dialog around the caller's
 * handlers, which the buttons carry along. Each choice runs in a fixed order: store it, bring the
 * page's controls into line, tell the caller, close, retry. The engine that ran out decides the
 * title and which options appear.
 */
import external from 'icon:arrow-up-right-from-square';
import bolt from 'icon:bolt';
import warning from 'icon:triangle-exclamation';
import cross from 'icon:xmark';
import { html, nothing, type TemplateResult } from 'lit-html';
import { keyed } from 'lit-html/directives/keyed.js';
import { getGeminiKey, setGeminiKey, setGroqKey, setProvider } from '../../core/device/ai-keys';
import { GEMINI_KEY_PAGE_URL, GROQ_KEY_PAGE_URL } from '../../core/settings';
import { isWorkersEngine, type QuotaHandlers } from '../../domain/ai';
import { isKeyRefusal } from '../../domain/ai-advice';
import { messageOf } from '../../domain/basics/errors';
import { showDialog } from '../../ui/dialogs/dialog';
import { drawDialog } from '../../ui/dialogs/draw-dialog';
import { closeQuotaModal, QUOTA_DIALOG } from './dialogs';
import { keyForm } from './key-form';
import { syncKeyToPage, syncProviderToPage } from './sync-to-page';

const RETRY_AFTER_MS = 200;

/**
 * The last step of each choice. The retry waits 200 ms, so it starts after the dialog was told to
 * close and after the caller has taken over the new engine or key. A caller without `onRetry` just
 * sees the dialog close.
 */
function closeAndRetry(handlers: QuotaHandlers): void {
  closeQuotaModal();
  setTimeout(() => handlers.onRetry?.(), RETRY_AFTER_MS);
}

function useWorkers(handlers: QuotaHandlers): void {
  setProvider('workers');
  syncProviderToPage('workers');
  handlers.onUseWorkers?.();
  closeAndRetry(handlers);
}

function useGroq(handlers: QuotaHandlers, key: string): void {
  // The key is stored before the caller hears of it. The chat's `chooseOwnKey` compares the key
  // with the shared entry to learn whether storage kept it; told first, it would take a good key
  // for an unstored one.
  setGroqKey(key);
  setProvider('groq');
  syncProviderToPage('groq');
  handlers.onUseGroq?.(key);
  closeAndRetry(handlers);
}

function useGemini(handlers: QuotaHandlers, key: string): void {
  setGeminiKey(key);
  setProvider('google-user');
  // Of the three choices, only this one fills the page's key field.
  syncKeyToPage(key);
  handlers.onKeyUpdated?.(key);
  closeAndRetry(handlers);
}

const keySource = (address: string, link: string, note: string) =>
  html`<p class="row apart small">
    <a href=${address} target="_blank" rel="noopener noreferrer">${link} ${external}</a>
    <span class="soft">${note}</span>
  </p>`;

type AiEngine = 'Google Gemini' | 'Workers AI' | 'Groq';

/** The engine behind a quota failure. Our server goes on with Workers AI where a Gemini key is used up. */
function usedUpEngine({ provider, failure }: QuotaHandlers): AiEngine {
  // Tested first, because the message can overrule the provider: 'gemini' with a text about
  // neurons gives 'Workers AI'.
  if (isWorkersEngine(provider) || /daily free allocation|neurons/i.test(messageOf(failure)))
    return 'Workers AI';
  // Whatever is left besides 'groq' counts as Gemini, 'google-default' for one.
  return provider === 'groq' ? 'Groq' : 'Google Gemini';
}

/**
 * Typed by engine, so a new `AiEngine` does not compile without its reason. A refused key gets
 * another sentence instead.
 */
const REASONS: Record<AiEngine, string> = {
  'Google Gemini':
    'Google Gemini free-tier rate limits (20 requests/minute or daily limits) have been temporarily reached.',
  'Workers AI': 'The free requests of Workers AI are used up for today.',
  Groq: 'The free requests of your Groq key are used up for now.',
};

/**
 * Left out when Workers AI itself is used up, so its number can be fixed at 1.
 */
const workersWay = (handlers: QuotaHandlers) => html`
  <section class="quota-option quota-option-workers stack">
    <div class="row apart">
      <h3>Option 1: Switch to Cloudflare Workers AI</h3>
      <span class="badge">Recommended</span>
    </div>
    <p class="small">Switch instantly to Cloudflare Workers AI (Meta Llama 3.3 70B & DeepSeek). Works immediately with <strong>zero API keys required</strong> and 100% free uptime.</p>
    <button id="quota-btn-use-workers" class="btn btn-primary" type="button" @click=${() => useWorkers(handlers)}>${bolt} Switch to Workers AI & Retry Now</button>
  </section>`;

// No control has `data-close`: a stray Escape would throw away a key that was half pasted.
function view(handlers: QuotaHandlers): TemplateResult {
  // Also decides how the Gemini field starts. After a failure with Workers AI or Groq as the
  // provider it offers the stored Gemini key, such as 'AIzaMine'. With other providers it starts
  // empty, since the stored key may be the one that ran out.
  const { provider } = handlers;
  const engine = usedUpEngine(handlers);
  // Numbers of the Groq and Gemini options. With the Workers option shown as 1 they are 2 and 3;
  // without it they move up to 1 and 2.
  const others = engine === 'Workers AI' ? [1, 2] : [2, 3];
  // A refused Groq key is corrected in this dialog: the key guide has a field for Gemini's only.
  const isRefused = isKeyRefusal(handlers.failure);
  return html`
    <div class="modal-header key-dialog-header">
      <span class="symbol warn key-dialog-icon">${warning}</span>
      <div>
        <h2 id="${QUOTA_DIALOG}-title">${engine} ${isRefused ? 'Key Refused' : 'Quota Limit Reached'}</h2>
        <p class="hint">Your ${engine.replace('Google ', '')} ${isRefused ? 'key was refused' : 'request limit has been reached'} on ${handlers.toolName || 'this tool'}</p>
      </div>
      <button class="btn btn-quiet btn-icon" type="button" aria-label="Close" @click=${closeQuotaModal}>${cross}</button>
    </div>
    <div class="modal-body stack">
      <p class="small">${isRefused ? 'Perhaps a part of it is missing.' : REASONS[engine]} Choose how you would like to continue:</p>
      ${engine === 'Workers AI' ? nothing : workersWay(handlers)}
      <section class="quota-option quota-option-groq stack">
        <h3>Option ${others[0]}: ${engine === 'Groq' ? 'Input Another Groq API Key' : 'Switch to Groq AI (Fast Llama)'}</h3>
        <p class="small">Switch to Groq AI — extremely fast Llama 3.3 70B with a generous free tier. Works instantly with a free Groq API key.</p>
        ${keyForm({
          service: 'Groq',
          fieldId: 'quota-new-groq-key',
          buttonId: 'quota-btn-save-groq',
          label: 'Save & Retry',
          onSave: key => useGroq(handlers, key),
        })}
        ${keySource(GROQ_KEY_PAGE_URL, 'Get a free key on Groq Console', 'Stored locally in browser')}
      </section>
      <section class="quota-option stack">
        <h3>Option ${others[1]}: ${engine === 'Google Gemini' ? 'Input Another Google Gemini API Key' : 'Switch to Google Gemini'}</h3>
        <p class="small">${
          engine === 'Google Gemini'
            ? 'If you have another personal Google Gemini API key from Google AI Studio, paste it here to continue using Gemini.'
            : 'It works with a personal Google Gemini API key from Google AI Studio.'
        }</p>
        ${keyForm({
          service: 'Gemini',
          fieldId: 'quota-new-gemini-key',
          buttonId: 'quota-btn-save-key',
          label: 'Save & Retry',
          value: isWorkersEngine(provider) || provider === 'groq' ? getGeminiKey() : '',
          onSave: key => useGemini(handlers, key),
        })}
        ${keySource(GEMINI_KEY_PAGE_URL, 'Get a free key on Google AI Studio', 'Shared across all tools')}
      </section>
    </div>
    <div class="modal-footer">
      <button class="btn" type="button" @click=${closeQuotaModal}>Cancel</button>
    </div>
  `;
}

/**
 * The handlers may be an empty object. The text then says "this tool", and a choice is still
 * stored and closes the dialog, though no callback runs.
 */
export function showQuotaDialog(handlers: QuotaHandlers): void {
  // `keyed` draws the form anew at each call, so that its fields start empty.
  showDialog(drawDialog(QUOTA_DIALOG, html`${keyed({}, view(handlers))}`, 'static'));
}
