/*
 * Lets a student into the laboratory by code and username. `submitAccess` sends both to the
 * server, then asks whether the named student is the one at the device, and only a yes reaches
 * `admit`, which saves the access, settles the progress and opens the topic. Refusals and failures
 * lead back to the form with a message. Every full redraw replaces the elements, which is how a
 * late reply can tell that its form has gone.
 */
import flask from 'icon:flask';
import { html } from 'lit-html';
import { bareCode } from '../../domain/basics/invisible';
import { findTopic } from '../../domain/laboratory/catalogue';
import { applyChanges } from '../../domain/laboratory/progress';
import { type LabAccess, readAccess } from '../../domain/laboratory/records';
import { tidyUsername } from '../../domain/people/username';
import { findById } from '../../ui/elements';
import { focusHeading } from '../../ui/focus-heading';
import { selectUnchanged } from '../../ui/select-unchanged';
import { busyButton } from '../../ui/waiting/submit-button';
import { api, type LabReply } from '../api';
import { syncLabProgress } from '../progress';
import { moveUnsentToCode, unsentChanges } from '../progress-sender';
import { drawRoot, fieldCode, fieldText, getRoot, onSubmit, redrawInPlace } from '../screen';
import { saveLabAccess, saveProgress, state } from '../state';
import { openTopic } from './topic-page';

const REFUSED = 'Invalid lab code or username. Please try again.';
const NO_ANSWER = 'Network error. Please check your connection and try again.';

/** A failing server or a Wi-Fi sign-in page says nothing about the code. */
const isRefusal = ({ status, data }: LabReply) => data.success === false || (status >= 400 && status < 500);

/**
 * An empty message draws no notice. The notice has a tabindex so that `renderAccessGate` can move
 * the focus to it.
 */
const gate = (message: string) => html`
  <form class="mlab-gate card stack" novalidate @submit=${onSubmit(submitAccess)}>
    <div class="mlab-gate-words stack centred">
      <span class="symbol mlab-emblem">${flask}</span>
      <h2>Laboratory</h2>
      <p class="soft">Enter your lab code and username to access the laboratory.</p>
    </div>
    ${message && html`<p class="notice danger" role="alert" tabindex="-1">${message}</p>`}
    <div class="field">
      <label for="mlab-access-code">Lab Code</label>
      <input
        id="mlab-access-code"
        class="input"
        type="text"
        placeholder="Enter lab code"
        autocomplete="off"
        autocapitalize="characters"
        autocorrect="off"
        spellcheck="false"
      />
    </div>
    <div class="field">
      <label for="mlab-access-lrn">Username</label>
      <input
        id="mlab-access-lrn"
        class="input"
        type="text"
        placeholder="Enter your username"
        autocomplete="username"
        autocapitalize="none"
        autocorrect="off"
        spellcheck="false"
        enterkeyhint="go"
      />
    </div>
    <input id="mlab-access-name" type="hidden" />
    <input id="mlab-access-section" type="hidden" />
    <button id="mlab-access-submit" class="btn btn-primary btn-wide" type="submit">Enter Laboratory</button>
  </form>
`;

export function renderAccessGate(message = ''): void {
  // With a message the focus goes to the alert, so that it is met before the emptied fields;
  // otherwise typing can start at the code.
  const focused = message ? '[role="alert"]' : '#mlab-access-code';
  drawRoot(gate(message))?.querySelector<HTMLElement>(focused)?.focus();
}

/** For news that come later: the next student may be typing by then. */
export function addGateMessage(message: string): void {
  const root = getRoot();
  // The code field shows that the form is on screen. The question and the topic pages are left
  // alone, and the same template drawn in place keeps what has been typed.
  if (root?.querySelector('#mlab-access-code')) redrawInPlace(gate(message), root);
}

/** The device knows who was here last, not who holds it now. */
export function askWhoIsHere(name: string, answers: { stay(): void; leave(): void }): void {
  const question = html`
    <div class="mlab-gate card stack">
      <div class="mlab-gate-words stack centred">
        <span class="symbol mlab-emblem">${flask}</span>
        <h2>Continue as ${name}?</h2>
      </div>
      <button class="btn btn-primary btn-wide" type="button" @click=${answers.stay}>Continue</button>
      <button class="btn btn-wide" type="button" @click=${answers.leave}>Not you?</button>
    </div>
  `;
  focusHeading(drawRoot(question));
}

function admit(access: LabAccess): void {
  saveLabAccess(access);
  const topic = findTopic(access.topic_id);
  if (!topic) {
    renderAccessGate('Laboratory topic not found. Please contact your teacher.');
    return;
  }
  // Runs before `unsentChanges` is read, so the merge below works on the state that this call
  // leaves.
  moveUnsentToCode(access);
  // The device's ticks may be another student's. This one's are the platform's, and those still on their way.
  const unsent = unsentChanges(access);
  // Replaces the device's entry for this topic instead of merging with it. Without unsent changes
  // the server's progress is taken as it is, and nothing needs to be sent.
  state.progress[topic.id] = applyChanges(access.step_progress, unsent ?? {});
  saveProgress();
  if (unsent) syncLabProgress();
  openTopic(topic);
}

/**
 * The button doubles as the lock: when it is absent or disabled, nothing is sent.
 */
export async function submitAccess(): Promise<void> {
  const button = findById<HTMLButtonElement>('mlab-access-submit');
  if (!button || button.disabled) return;
  const code = fieldCode('mlab-access-code').toUpperCase();
  const username = tidyUsername(fieldText('mlab-access-lrn'));
  if (!code || !username) return renderAccessGate('Please enter both lab code and username.');

  busyButton(button, 'Verifying...');
  // The form's hidden fields start empty, so the name falls back to the username unless something
  // has filled them in.
  const record = {
    student_lrn: username,
    student_name: fieldText('mlab-access-name') || username,
    section: fieldText('mlab-access-section'),
  };
  // A failed request becomes null, which keeps "no answer" apart from an answer that refuses.
  const ask = (code: string) => api('/lab-access', 'POST', { code, ...record }).catch(() => null);
  let reply = await ask(code);
  const bare = bareCode(code);
  // The code as typed goes first, and its bare form is tried only after a refusal and only if it
  // differs. A 503 or a lost connection brings no second request, since neither says the code is
  // wrong. The second reply replaces the first, even when it is null.
  if (reply && isRefusal(reply) && bare !== code) reply = await ask(bare);
  // The page may have been redrawn during the wait; the old button is then detached, and this
  // reply must not draw over what came after.
  if (!button.isConnected) return;
  if (!reply) return renderAccessGate(NO_ANSWER);
  const access = reply.ok && reply.data.success === true && readAccess(reply.data);
  // The server's own words win. Without them a 404 reads as a refusal, while a 503 or a reply that
  // `readAccess` cannot use reads as a network error.
  if (!access) return renderAccessGate(reply.data.error || (isRefusal(reply) ? REFUSED : NO_ANSWER));
  // One wrong digit in the username is a classmate's.
  const leave = () => {
    renderAccessGate();
    const codeField = findById<HTMLInputElement>('mlab-access-code')!;
    // The redraw has emptied the form, so the code is put back and just the username has to be
    // typed again.
    codeField.defaultValue = code;
    selectUnchanged(codeField);
    findById('mlab-access-lrn')?.focus();
  };
  // Nothing has been stored up to here; `admit` does that once the student chooses to continue.
  askWhoIsHere(access.student_name, { stay: () => admit(access), leave });
}
