/*
 * Draws one card for each laboratory topic, with or without a code, and creates, changes, copies
 * and deletes the teacher's lab codes. The inputs' default values carry what is stored, and
 * whatever differs from them is kept as a draft in the cache's `fields` map, by field id. Saving
 * and deleting both read the codes first where another device may have changed them, send the
 * request through the shared write helpers, and then load the codes anew. That redraw leaves
 * drafts on other cards in place and checks them against the new defaults.
 */
import check from 'icon:check';
import copy from 'icon:copy';
import { html, nothing } from 'lit-html';
import { keyed } from 'lit-html/directives/keyed.js';
import { live } from 'lit-html/directives/live.js';
import { teacherId } from '../../core/api/client';
import { copyToClipboard } from '../../core/files/clipboard';
import { bareCode } from '../../domain/basics/invisible';
import { findTopic, MAPEH_TOPICS } from '../../domain/laboratory/catalogue';
import { type Id, type LabCode, sameId } from '../../domain/laboratory/records';
import type { Topic } from '../../domain/laboratory/topic';
import { askBeforeLeaving } from '../../ui/ask-before-leaving';
import { findById } from '../../ui/elements';
import { showToastNotification } from '../../ui/messages';
import { busyButton } from '../../ui/waiting/submit-button';
import { whileBusy } from '../../ui/waiting/while-busy';
import { api, withQuery } from '../api';
import { loadFailure } from '../loading-line';
import { fieldCode, fieldText, onSubmit } from '../screen';
import { openTopic } from '../screens/topic-page';
import { state } from '../state';
import { codeOfTopic, fetchCodes, teacherLabCache } from './cache';
import { beginLoad, beginRefresh, figures, topicEmblem } from './panel';
import { remove, resolveConflict, write } from './write';

/**
 * `_copyCode` reads the code back from the element with the id `code-val-…`, so that id must stay
 * on the bare code.
 */
const codeLine = ({ id, code, access_count, submission_count }: LabCode) => html`
  <div>
    <p class="mlab-code-line row nowrap">
      <span class="hint">CODE</span>
      <strong translate="no" id="code-val-${id}">${code}</strong>
      <button
        class="btn btn-quiet btn-icon"
        type="button"
        aria-label="Copy code ${code}"
        @click=${() => _copyCode(id)}
      >
        ${copy}
      </button>
    </p>
    <p class="mlab-facts row soft small">
      <span>${access_count ?? 0} entered</span><span>${submission_count ?? 0} submissions</span>
    </p>
  </div>
`;

/**
 * The order counts: `codeCard` takes the first as the text field and the second as the checkbox.
 * The ids are also the keys of the drafts.
 */
const fieldIds = (topicId: string) => [`code-inp-${topicId}`, `code-act-${topicId}`];

function codeCard(topic: Topic) {
  const code = codeOfTopic(topic.id);
  const codeId = code?.id ?? null;
  const { fields } = teacherLabCache();
  const [codeField, activeBox] = fieldIds(topic.id);
  const isUnsaved = fields.has(codeField) || fields.has(activeBox);
  // Lower case, because `_filterLabCodes` lowers the search term before it compares.
  const searchText = [topic.title, topic.domain, topic.level, code?.code ?? ''].join(' ').toLowerCase();
  // `value` and `?checked` set the defaults, which stand for what is stored; `.value` and
  // `.checked` set what is seen, a draft first. `live` compares with the page itself, since typing
  // and `keepTyped` change it without lit-html knowing. `keyed` puts in a new submit button when a
  // code comes into being or goes, instead of changing the old one.
  return html`
    <form
      class=${live(`mlab-code-card card${isUnsaved ? ' mlab-unsaved' : ''}`)}
      aria-labelledby="code-title-${topic.id}"
      data-search=${searchText}
      @submit=${onSubmit(() => _saveLabCode(topic.id, codeId))}
      @input=${keepTyped}
    >
      <div class="mlab-card-head row">
        ${topicEmblem(topic)}
        <h4 id="code-title-${topic.id}">${topic.title}</h4>
        <span class="badge ${code?.active ? 'ok' : 'warn'}">
          ${code ? (code.active ? 'Active' : 'Inactive') : 'No Code'}
        </span>
      </div>
      <p class="hint">${topic.domain} · ${topic.level} · ${topic.tool}</p>
      ${code && codeLine(code)}
      <div class="field">
        <label for=${codeField} class="small">Access Code (auto-generate if blank)</label>
        <input
          id=${codeField}
          class="input"
          type="text"
          value=${code?.code ?? ''}
          .value=${live(fields.get(codeField)?.value ?? code?.code ?? '')}
          placeholder="Leave blank to auto-generate"
          autocomplete="off"
          autocapitalize="characters"
          autocorrect="off"
          spellcheck="false"
        />
        <label class="check">
          <input
            id=${activeBox}
            type="checkbox"
            ?checked=${code?.active ?? true}
            .checked=${live(fields.get(activeBox)?.checked ?? Boolean(code?.active ?? true))}
          />
          Active
        </label>
      </div>
      <div class="row">
        ${keyed(
          Boolean(code),
          html`
            <button id="code-save-${topic.id}" class="btn btn-primary" type="submit">
              ${code ? 'Update' : 'Create Code'}
            </button>
          `,
        )}
        <button class="btn" type="button" @click=${() => _exploreLab(topic.id, codeId)}>Open</button>
        ${
          code
            ? html`
              <button
                id="code-delete-${code.id}"
                class="btn btn-danger"
                type="button"
                @click=${() => _deleteLabCode(code.id)}
              >
                Delete
              </button>
            `
            : nothing
        }
        <span class="mlab-unsaved-note small">Not saved</span>
      </div>
    </form>
  `;
}

function renderTeacherLabCodes(codes: LabCode[]) {
  // `Number` keeps the sum a sum even if a count comes as text, and a missing count adds 0.
  const sumOf = (field: 'access_count' | 'submission_count') =>
    codes.reduce((sum, code) => sum + Number(code[field] ?? 0), 0);
  return html`
    ${figures({
      'Total Laboratories': MAPEH_TOPICS.length,
      'Codes Created': codes.length,
      'Active Codes': codes.filter(code => code.active).length,
      'Students Entered': sumOf('access_count'),
      Submissions: sumOf('submission_count'),
    })}
    <input
      id="mlab-codes-search"
      class="input"
      type="search"
      placeholder="Search laboratories..."
      aria-label="Search laboratories"
      @input=${() => _filterLabCodes(fieldText('mlab-codes-search'))}
    />
    <h3>Lab Codes (one per laboratory)</h3>
    <div id="mlab-codes-list" class="columns">${MAPEH_TOPICS.map(codeCard)}</div>
    <p class="mlab-no-match empty-state">No laboratory matches your search.</p>
  `;
}

// Passed as a function, so that the drafts are counted at the moment of the question and for the
// teacher signed in by then.
askBeforeLeaving(() => teacherLabCache().fields.size > 0);

/** A laboratory whose box "Active" is empty looks closed, and is open until "Update". */
function keepTyped({ target }: Event): void {
  const { fields } = teacherLabCache();
  // The listener sits on the form and `target` is the field typed in. With POD6 stored, typing
  // POD67 sets a draft, and taking the 7 away removes it again.
  const { id, type, value, defaultValue, checked, defaultChecked, form } = target as HTMLInputElement;
  // A box without a value has "on", which is not its default.
  if (type === 'checkbox' ? checked === defaultChecked : value === defaultValue) fields.delete(id);
  else fields.set(id, { value, checked });
  // Looks at the whole card: when the text is back to its default, the card stays unsaved as long
  // as its checkbox differs.
  const isUnsaved = [...form!.elements].some(field => fields.has(field.id));
  form!.classList.toggle('mlab-unsaved', isUnsaved);
}

/** `changed` is the topic whose code was saved or deleted. The teacher may be typing on the next card by now. */
export async function loadTeacherLabCodes(changed?: string): Promise<void> {
  // After a save or deletion the cards stay on the screen during the request; a first load puts up
  // the loading line.
  const show = changed ? beginRefresh('codes') : beginLoad('codes', 'Loading lab codes...');
  const release = busyButton(findById(`code-save-${changed}`), 'Loading...');
  const isRead = await fetchCodes();
  release();
  // `loadFailure` calls its retry without arguments, so the click event cannot end up in
  // `changed`.
  if (!isRead) return show(() => loadFailure('Failed to load lab codes.', loadTeacherLabCodes));
  show(() => renderTeacherLabCodes(teacherLabCache().codes));
  // What is typed as it is stored by now is no draft.
  for (const id of [...teacherLabCache().fields.keys()])
    findById(id)?.dispatchEvent(new Event('input', { bubbles: true }));
  // Focus falls to the body when the focused button leaves the page, and is then put on the card's
  // save button. A teacher who is typing elsewhere keeps the focus.
  if (changed && document.activeElement === document.body) findById(`code-save-${changed}`)?.focus();
}

function _filterLabCodes(term: string): void {
  for (const card of document.querySelectorAll<HTMLElement>('#mlab-codes-list > [data-search]')) {
    // An empty term is contained in every text, so clearing the search shows all cards again.
    card.hidden = !card.dataset.search?.includes(term.trim().toLowerCase());
  }
}

function _toast(message: string, isDone: boolean): void {
  const content = isDone ? html`${check} ${message}` : message;
  showToastNotification(content, isDone ? 'success' : 'warning', 'mlab-toast', 2500);
}

async function _copyCode(codeId: Id): Promise<void> {
  const code = findById(`code-val-${codeId}`)?.textContent;
  if (!code) return;
  // Browsers leave out `navigator.clipboard` on insecure pages. The message then carries the code,
  // to be copied by hand.
  const isCopied = navigator.clipboard && (await copyToClipboard(code));
  _toast(isCopied ? `Code copied: ${code}` : `Copy not supported. Code: ${code}`, isCopied);
}

/** Heard or read from a board, "POD 6" is the same code as "POD6", and phones put a full stop behind. */
const typedCode = (topicId: string) => bareCode(fieldCode(`code-inp-${topicId}`)).toUpperCase();

async function _saveLabCode(topicId: string, codeId: Id | null): Promise<void> {
  // What is typed, shown and ticked is read before the first wait, so typing during the request
  // does not change what is sent.
  const code = typedCode(topicId);
  const shown = findById<HTMLInputElement>(`code-inp-${topicId}`)?.defaultValue.toUpperCase() ?? '';
  const box = findById<HTMLInputElement>(`code-act-${topicId}`);
  const active = box?.checked ?? true;
  const { fields } = teacherLabCache();
  // The drafts as they are at the press, to be compared with those present when the request has
  // ended.
  const typed = fieldIds(topicId).map(id => [id, fields.get(id)] as const);
  let isGone = false;
  const isSaved = await write({
    button: `code-save-${topicId}`,
    busy: 'Saving...',
    async send() {
      const body = { topic_id: topicId, teacher_id: await teacherId(), code, active };
      // Changes only what the teacher changed here. A checkbox that still has its default was not
      // touched, so the stored state is sent: if it was drawn ticked and another device has
      // switched the code off, it stays off.
      const update = (stored: LabCode) =>
        api(withQuery('/lab-codes', { id: stored.id }), 'PUT', {
          ...body,
          code: resolveConflict('This lab code', { typed: code, shown, stored: stored.code }),
          active: active === box?.defaultChecked ? stored.active : active,
        });
      if (codeId) {
        // Without the codes as they are now, a change from elsewhere could be overwritten
        // unnoticed, so nothing is sent.
        if (!(await fetchCodes())) throw new Error('The codes could not be read');
        const stored = teacherLabCache().codes.find(({ id }) => sameId(id, codeId));
        isGone = !stored;
        // For a code that is gone the request is sent all the same: its refusal gives the teacher
        // the message, and `isGone` lets the cards be loaded anew.
        return stored ? update(stored) : api(withQuery('/lab-codes', { id: codeId }), 'PUT', body);
      }
      const reply = await api('/lab-codes', 'POST', body);
      if (reply.ok || !(await fetchCodes())) return reply;
      // An earlier press may have made the code, and its reply been lost.
      const made = codeOfTopic(topicId);
      // Goes on as an update if the teacher left the field blank or typed the very code that
      // exists. With another code typed, the refusal stands and is shown.
      return made && (!code || code === made.code) ? update(made) : reply;
    },
    needsSuccess: true,
    refused: 'Failed to save lab code.',
    unreachable: 'Network error while saving lab code.',
  });
  // After any other failure the card stays as it is, with its drafts.
  if (!isSaved && !isGone) return;
  // A correction that was typed while the request ran has not been saved.
  for (const [id, sent] of typed) {
    // Compared by content. If POD62 was sent and the field now has POD623, the draft stays; if
    // nothing was typed since, it goes.
    const field = fields.get(id);
    if (field?.value === sent?.value && field?.checked === sent?.checked) fields.delete(id);
  }
  await loadTeacherLabCodes(topicId);
}

const DELETE_CODE = `Delete this lab code and all linked submissions/progress?

Its assessment goes too, with the questions and all scores.`;

/**
 * Also serves as the comparison in `_deleteLabCode`: equal text means that the teacher has been
 * told the current numbers.
 */
const workIn = ({ access_count, submission_count }: LabCode) =>
  `${access_count ?? 0} entered, ${submission_count ?? 0} submissions`;

async function _deleteLabCode(codeId: Id, news = ''): Promise<void> {
  // The card still has the numbers from before the news.
  if (!confirm(news + DELETE_CODE)) return news ? loadTeacherLabCodes() : undefined;
  // A function, because `fetchCodes` replaces the list and the code has to be looked up again in
  // the new one.
  const codeHere = () => teacherLabCache().codes.find(({ id }) => id === codeId);
  const shown = codeHere();
  // Its card may have stood there since yesterday.
  if (!(await whileBusy('Looking for students...', fetchCodes()))) return alert('Network error.');
  const code = codeHere();
  // Asks again with the new numbers, and repeats this until the numbers agreed to are those just
  // read. If "0 entered" was shown and a student has come in, the second question says "1
  // entered". A code that is no longer in the list goes straight to the request.
  if (shown && code && workIn(code) !== workIn(shown))
    return _deleteLabCode(codeId, `Students have gone on meanwhile: ${workIn(code)}.\n\n`);
  const path = withQuery('/lab-codes', { id: codeId });
  if (!(await remove(`code-delete-${codeId}`, path, 'Failed to delete lab code.'))) return;
  // Drafts of the deleted code would otherwise show up in the empty card of the same topic.
  for (const id of fieldIds(shown?.topic_id ?? '')) teacherLabCache().fields.delete(id);
  await loadTeacherLabCodes(shown?.topic_id);
}

function _exploreLab(topicId: string, labCodeId: Id | null = null): void {
  const topic = findTopic(topicId);
  if (!topic) return;
  // Both fields stay set for the whole preview, until `_closeExploreLab` resets them. The id is
  // null for a topic without a code.
  state.teacherMode = true;
  state.exploreLabCodeId = labCodeId;
  openTopic(topic);
}

export const handlers = { _saveLabCode, _deleteLabCode, _filterLabCodes, _copyCode, _exploreLab };
