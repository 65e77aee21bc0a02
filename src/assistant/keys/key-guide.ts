/*
 * Shows the steps to a Gemini key and saves the key that is pasted in. `showKeyGuide` builds the
 * dialog at the first opening and reuses it afterwards; each status change redraws the same
 * template through `draw`. `save` stores the key, reads it back and only then tells the page and
 * the latest caller. `onSaved` and `refusedKey` live at module level, so they last from one
 * opening to the next, and a change of the stored key ends a refusal.
 */
import external from 'icon:arrow-up-right-from-square';
import check from 'icon:circle-check';
import keyIcon from 'icon:key';
import lock from 'icon:lock';
import cross from 'icon:xmark';
import { html } from 'lit-html';
import { getGeminiKey, onGeminiKeyChange, setGeminiKey } from '../../core/device/ai-keys';
import { GEMINI_KEY_PAGE_URL } from '../../core/settings';
import { showDialog } from '../../ui/dialogs/dialog';
import { drawDialog } from '../../ui/dialogs/draw-dialog';
import { byId } from '../../ui/elements';
import { closeGuideModal, KEY_GUIDE } from './dialogs';
import { keyForm } from './key-form';
import { syncKeyToPage } from './sync-to-page';

const FIELD = 'modal-gemini-key-input';
const CLOSE_AFTER_MS = 1200;

type Status = 'unsaved' | 'saved' | 'not kept' | 'refused';

let onSaved: ((key: string) => unknown) | undefined;

function save(key: string): void {
  setGeminiKey(key);
  // Full or blocked storage can leave the old key in place, so the key is read back. One that was
  // not kept reaches neither the page nor the caller, and the dialog stays open for another try.
  const isKept = getGeminiKey() === key;
  const dialog = draw(isKept ? 'saved' : 'not kept');
  // The notice stands below the last step, where a small screen may not show it.
  dialog.scrollTop = dialog.scrollHeight;
  if (!isKept) return;
  syncKeyToPage(key);
  onSaved?.(key);
  // Leaves the success notice readable for 1.2 seconds.
  setTimeout(closeGuideModal, CLOSE_AFTER_MS);
}

/**
 * `status` picks at most one notice; 'unsaved' shows none. The form gets no value here, so a
 * redraw leaves alone what has been typed or set from outside.
 */
const view = (status: Status) => html`
  <div class="modal-header key-dialog-header">
    <span class="symbol info key-dialog-icon">${keyIcon}</span>
    <div>
      <h2 id="${KEY_GUIDE}-title">Get Your Free Gemini API Key</h2>
      <p class="hint">Step-by-step guide for teachers (100% Free)</p>
    </div>
    <button class="btn btn-quiet btn-icon" type="button" aria-label="Close" data-close @click=${closeGuideModal}>${cross}</button>
  </div>
  <div class="modal-body stack">
    <div class="notice info plain">
      <h3>Why do I need a key?</h3>
      <p class="small">Google gives every user a free personal quota to generate lesson plans and presentations with high-speed response times.</p>
    </div>
    <ol class="key-guide-steps stack">
      <li>
        <h3>Open Google AI Studio</h3>
        <p class="hint">Click the button below to open the official Google AI Studio API key portal and sign in with your Google account.</p>
        <a class="btn" href=${GEMINI_KEY_PAGE_URL} target="_blank" rel="noopener noreferrer">Open Google AI Studio ${external}</a>
      </li>
      <li>
        <h3>Click "Create API Key"</h3>
        <p class="hint">On Google AI Studio, click the blue <strong>"+ Create API key"</strong> button. Select <em>"Create API key in new project"</em> (or choose your existing project).</p>
      </li>
      <li>
        <h3>Copy Your API Key</h3>
        <p class="hint">Click the Copy icon to copy your secret key string.</p>
      </li>
      <li>
        <h3>Paste Key Below & Save</h3>
        <p class="hint">Paste your copied key here. It will be securely saved in your browser and automatically shared across all Ovrana Online tools.</p>
        ${keyForm({
          service: 'Gemini',
          fieldId: FIELD,
          buttonId: 'modal-gemini-key-save-btn',
          label: 'Save',
          isPrimary: true,
          onSave: save,
        })}
        <div role="status">
          <p id="modal-key-status-msg" class="notice ok small" ?hidden=${status !== 'saved'}>${check} Key saved and active for all tools!</p>
          <p class="notice danger small" ?hidden=${status !== 'refused'}>The key was refused. Correct it here, or paste a new one: keys that begin with "AIza" no longer work.</p>
          <p class="notice danger small" ?hidden=${status !== 'not kept'}>This browser did not keep the key. Its storage may be full or blocked: free some space or leave the private window, then save again.</p>
        </div>
      </li>
    </ol>
  </div>
  <div class="modal-footer row apart">
    <span class="hint">${lock} Stored only on your device</span>
    <button class="btn" type="button" @click=${closeGuideModal}>Close</button>
  </div>
`;

const draw = (status: Status) => drawDialog(KEY_GUIDE, view(status), 'close');

const keyField = () => byId<HTMLInputElement>(FIELD);

/** The stored key that a service has refused. */
let refusedKey = '';

// Later openings show the guide as it was left, and its Save would put the refused key over one from another tool.
onGeminiKeyChange(storedKey => {
  if (!refusedKey) return;
  // A correction already begun in the field differs from the refused key and is kept.
  if (keyField().value === refusedKey) keyField().value = storedKey;
  refusedKey = '';
  draw('unsaved');
});

/** Built once; later openings show the guide as it was left, unless its key was refused. */
export function showKeyGuide(callback?: (key: string) => unknown, isRefused = false): void {
  // An opening without a callback also drops the one from before.
  onSaved = typeof callback === 'function' ? callback : undefined;
  let dialog = document.getElementById(KEY_GUIDE);
  if (!dialog) {
    dialog = draw('unsaved');
    // The field has to be drawn before it can be filled.
    keyField().value = getGeminiKey();
  }
  showDialog(dialog);
  // A service also refuses a request that came without a key.
  if (!isRefused || !getGeminiKey()) return;
  draw('refused');
  // Lets the listener above tell the refused key from a corrected one.
  refusedKey = getGeminiKey();
  keyField().value = refusedKey;
  // The dialog is shown by now; a hidden field would take no focus. With the whole key selected, a
  // paste replaces it.
  keyField().focus();
  keyField().select();
}
