/*
 * Draws the teacher's table of lab entrants, grouped by lab code, and saves the score and note
 * typed for each. readResults fetches the lists and answers with a view; running that view puts
 * them into the shared teacher cache, sets `unread` and draws. Drawing, saving and export all work
 * from that cache. What is typed but not saved sits in the cache's drafts under the access id, so
 * it outlasts a redraw. A save reads the submissions afresh before it writes, and a refresh
 * follows when the grade went through or the link turned out to be another.
 */
import check from 'icon:check';
import fileCsv from 'icon:file-csv';
import { html, nothing, type TemplateResult } from 'lit-html';
import { live } from 'lit-html/directives/live.js';
import { repeat } from 'lit-html/directives/repeat.js';
import { shownUsername } from '../../core/class-data/shown-username';
import { namesInRoster } from '../../core/class-data/store-lists';
import { TEACHER_KEYS } from '../../core/device/teacher-keys';
import { downloadCsv, fileDate } from '../../core/files/download';
import { groupBy } from '../../domain/basics/group-by';
import { isFound, searchText } from '../../domain/basics/text';
import {
  type Id,
  isGrade,
  isNewerThanGrade,
  type LabAccessRow,
  type LabAssessmentResult,
  type LabSubmission,
  sameEntrant,
  wholeNumber,
} from '../../domain/laboratory/records';
import {
  bySectionAndName,
  earlierScores,
  isPassed,
  joinResults,
  NEWER_LINK,
  type ResultRow,
  resultsCsv,
  summarizeResults,
} from '../../domain/laboratory/results';
import { askBeforeLeaving } from '../../ui/ask-before-leaving';
import { findById } from '../../ui/elements';
import { api, withQuery } from '../api';
import { fetchAssessment } from '../assessments/requests';
import { keepDraftsWhileHidden } from '../kept-drafts';
import { loadFailure } from '../loading-line';
import { fieldText } from '../screen';
import { codeLabel, fetchList, teacherLabCache } from './cache';
import { beginLoad, beginRefresh, figures, noticeWithoutCodes, UNKNOWN } from './panel';
import { submittedLink } from './submitted-link';
import { resolveConflict, write } from './write';

/** The lists that the last load could not read; their cells must not say "none". */
let unread = { access: false, submissions: false, results: false };
/**
 * One unread list is enough: the failure line shows and the export is off, since a file made from
 * partial lists would pass gaps off as real data.
 */
const isIncomplete = () => Object.values(unread).includes(true);

askBeforeLeaving(() => teacherLabCache().drafts.size > 0);
/**
 * Each draft is kept with its lab code's id, because it is asked for again by the codes at hand.
 * Drafts are found through the access rows, so one without a row in the cache is left out.
 */
const takeKeptGrades = keepDraftsWhileHidden(TEACHER_KEYS.labGrades, () => {
  const { access, drafts } = teacherLabCache();
  return access.flatMap(({ id, lab_code_id }) => {
    const draft = drafts.get(String(id));
    return draft ? [{ labCodeId: lab_code_id, id, draft }] : [];
  });
});

const NOT_LOADED = html`<span class="badge danger">Not loaded</span>`;

const outputLink = (submission?: LabSubmission) => html`
  ${submittedLink(submission?.output_link)}
  ${submission && isNewerThanGrade(submission) ? html`<span class="mlab-newer-link">${NEWER_LINK}</span>` : nothing}
`;

/**
 * The number of tries is told from the second on: a passing 8 of 10 after 3 tries reads "8/10
 * Passed, best of 3". Earlier scores do not depend on a present result and can stand below "Not
 * taken" too.
 */
function assessmentScore({ result, tries, earlier }: ResultRow) {
  if (unread.results) return NOT_LOADED;
  const verdict = result && isPassed(result) ? 'Passed' : 'Below passing';
  return html`
    ${
      result
        ? html`<span class="badge ${isPassed(result) ? 'ok' : 'warn'}">${result.score}/${result.total}</span>
          <span class="mlab-cell-note">${verdict}${tries > 1 ? `, best\u00a0of\u00a0${tries}` : ''}</span>`
        : html`<span class="soft">Not taken</span>`
    }
    ${earlier.length ? html`<div class="mlab-cell-note">${earlierScores(earlier)}</div>` : nothing}
  `;
}

/**
 * Both fields are text because they are compared with input values. A score of 0 becomes "0",
 * while a missing score or submission becomes "", the same as an empty field.
 */
const storedIn = (submission?: LabSubmission) => ({
  score: String(submission?.score ?? ''),
  notes: submission?.teacher_notes ?? '',
});

const draftOf = ({ id }: LabAccessRow) => teacherLabCache().drafts.get(String(id));

/** What is typed as it is stored is no draft; while the row is being saved, that is not known. */
function dropStored(entrant: LabAccessRow): void {
  const { drafts, submissions } = teacherLabCache();
  const draft = draftOf(entrant);
  // The button is also disabled in a row drawn without its submissions, where there is nothing
  // sound to compare with either.
  if (!draft || findById<HTMLButtonElement>(`save-score-${entrant.id}`)?.disabled) return;
  const stored = storedIn(submissions.find(each => sameEntrant(each, entrant)));
  // The fields are judged singly: with 85 and "ok" stored, a draft of 85 and "good" keeps only its
  // note.
  for (const field of ['score', 'notes'] as const) if (draft[field] === stored[field]) delete draft[field];
  // The link that a draft carries is not something typed, so it does not keep the draft alive.
  if (draft.score === undefined && draft.notes === undefined) drafts.delete(String(entrant.id));
}

/**
 * One entry gives both the heading and the cell, and the heading serves again as the cell's
 * data-label. The ids `score-`, `notes-` and `save-score-` with the access id are how keepDraft,
 * dropStored and _saveLabScore find the fields and the button, so they must change together.
 * live() compares with what the input holds at the moment, so a redraw sets the draft or stored
 * value even after typing that lit knows nothing of.
 */
const COLUMNS: [heading: string, cell: (row: ResultRow) => unknown][] = [
  [
    'Student',
    ({ access }) => html`${access.student_name} <span class="mlab-cell-note">${access.section}</span>`,
  ],
  ['Username', ({ access }) => shownUsername(access.student_lrn)],
  [
    'Progress',
    ({ percent }) => html`
      <span class="mlab-row-progress">
        <span class="progress"><span .style=${`width: ${percent}%`}></span></span>${percent}%
      </span>
    `,
  ],
  [
    'Completed',
    ({ isCompleted }) =>
      isCompleted
        ? html`<span class="badge ok">${check} Yes</span>`
        : html`<span class="badge warn">In Progress</span>`,
  ],
  ['Submitted Link', ({ submission }) => (unread.submissions ? NOT_LOADED : outputLink(submission))],
  [
    'Output Score',
    ({ access, submission }) => html`
      <input
        id="score-${access.id}"
        class="input"
        type="text"
        inputmode="numeric"
        autocomplete="off"
        placeholder="0-100"
        aria-label="Output score of ${access.student_name}"
        value=${storedIn(submission).score}
        .value=${live(draftOf(access)?.score ?? storedIn(submission).score)}
        ?disabled=${unread.submissions}
      />
    `,
  ],
  ['Assessment Score', assessmentScore],
  [
    'Notes',
    ({ access, submission }) => html`
      <input
        id="notes-${access.id}"
        class="input"
        type="text"
        placeholder="Notes..."
        aria-label="Notes for ${access.student_name}"
        value=${storedIn(submission).notes}
        .value=${live(draftOf(access)?.notes ?? storedIn(submission).notes)}
        ?disabled=${unread.submissions}
      />
    `,
  ],
  [
    'Actions',
    ({ access: { id, lab_code_id, student_lrn } }) => html`
      <button
        id="save-score-${id}"
        class="btn"
        type="button"
        ?disabled=${unread.submissions}
        @click=${() => _saveLabScore(lab_code_id, student_lrn, id)}
      >
        Save
      </button>
      <span class="mlab-cell-note mlab-unsaved-note">Not saved</span>
    `,
  ],
];

function resultRow(row: ResultRow) {
  const { access, submission } = row;
  const { id, student_name: name } = access;
  const { drafts } = teacherLabCache();
  // One listener on the row serves both inputs, as input events bubble: `target` is the field,
  // `currentTarget` the row.
  const keepDraft = (event: Event) => {
    const { id: fieldId, value } = event.target as HTMLInputElement;
    // The order of the spreads matters. An earlier draft overrides `link`, so the link stays the
    // one shown at the first keystroke even if the list has been refreshed since; the field typed
    // just now comes last and wins. _saveLabScore relies on that link to notice a replaced one.
    drafts.set(String(id), {
      link: submission?.output_link,
      ...drafts.get(String(id)),
      [fieldId.startsWith('score') ? 'score' : 'notes']: value,
    });
    // Typing the stored value back removes the draft, so this has to come before the row is marked
    // by whether a draft is left.
    dropStored(access);
    (event.currentTarget as Element).classList.toggle('mlab-unsaved', drafts.has(String(id)));
  };
  // The name and section go through the same searchText as the search term, so a section finds its
  // students too. The class is bound with live() because keepDraft toggles it outside of lit.
  return html`
    <tr class=${live(draftOf(access) ? 'mlab-unsaved' : '')} data-name=${searchText([name, access.section].join(' '))} @input=${keepDraft}>
      ${COLUMNS.map(([heading, cell]) => html`<td data-label=${heading}>${cell(row)}</td>`)}
    </tr>
  `;
}

/**
 * The heading comes from the first row, so the rows must be of one code and not empty. Rows
 * without a code get an empty data-code-id and are hidden as soon as a code is chosen in the
 * filter.
 */
function group(rows: ResultRow[]) {
  const [{ code, title }] = rows;
  return html`
    <div class="mlab-result-group stack" data-code-id=${code?.id ?? ''}>
      <h3 class="row">
        ${code && html`<span class="badge info" translate="no">${code.code}</span>`} ${title}
        <span class="hint">${rows.length} student(s)</span>
      </h3>
      <div class="table-box">
        <table class="table mlab-results">
          <thead><tr>${COLUMNS.map(([heading]) => html`<th>${heading}</th>`)}</tr></thead>
          <tbody>${repeat(rows, ({ access }) => access.id, resultRow)}</tbody>
        </table>
      </div>
    </div>
  `;
}

/**
 * Rows without a code share the key "" and so form one group.
 */
const resultGroups = (rows: ResultRow[]) => html`
  <div id="mlab-results-groups" class="stack">
    ${repeat(
      groupBy(rows, row => row.code?.code ?? ''),
      ([code]) => code,
      ([, inGroup]) => group(inGroup),
    )}
  </div>
  <p class="mlab-no-match empty-state">No student matches this lab code and name.</p>
`;

const NO_STUDENTS = html`<p class="empty-state">No students have entered a lab code yet.</p>`;

const toolBar = () => html`
  <div class="mlab-toolbar">
    <div class="field">
      <label for="mlab-results-filter" class="small">Filter by lab code</label>
      <select
        id="mlab-results-filter"
        class="input"
        @change=${() => _filterLabResults(fieldText('mlab-results-filter'))}
      >
        <option value="">All Lab Codes</option>
        ${teacherLabCache().codes.map(code => html`<option value=${code.id}>${codeLabel(code)}</option>`)}
      </select>
    </div>
    <input
      id="mlab-results-search"
      class="input"
      type="search"
      placeholder="Search student name..."
      autocorrect="off"
      aria-label="Search student name"
      @input=${() => _searchLabResults(fieldText('mlab-results-search'))}
    />
    <button class="btn" type="button" ?disabled=${isIncomplete()} @click=${_exportLabResultsCSV}>
      ${fileCsv} Export CSV
    </button>
  </div>
`;

const failureLine = () => loadFailure('Failed to load results.', loadTeacherLabResults);

/**
 * Makes no request: it draws from the cache and `unread` as they are at the call. refreshResults
 * passes true to show the failure line above lists that are still the older ones. An empty table
 * says that nobody has entered only if the access lists were read.
 */
function renderTeacherLabResults(hasFailed = isIncomplete()) {
  const rows = joinResults(teacherLabCache());
  const { entered, completed, progress, assessment, output } = summarizeResults(rows);
  // With entrants missing, every figure would be counted over too few rows, so all become UNKNOWN.
  // Unread results or submissions spoil only their own average.
  const known = (value: string | number, isUnread = false) => (unread.access || isUnread ? UNKNOWN : value);
  return html`
    ${hasFailed ? failureLine() : nothing}
    ${figures({
      'Students Entered': known(entered),
      'Completed Labs': known(completed),
      'Avg Progress': known(`${progress}%`),
      'Avg Assessment': known(`${assessment}%`, unread.results),
      'Avg Output Score': known(output, unread.submissions),
    })}
    ${toolBar()}
    ${rows.length ? resultGroups(rows) : unread.access ? nothing : NO_STUDENTS}
  `;
}

/** Reads the lists. The view takes over those that came; without any there is none. */
async function readResults(): Promise<{ isWhole: boolean; view: () => TemplateResult } | null> {
  const cache = teacherLabCache();
  // Has to be awaited first, since the requests below go through cache.codes. A notice counts as a
  // whole reading, so a refresh shows it as well.
  const notice = await noticeWithoutCodes(loadTeacherLabResults);
  if (notice) return { isWhole: true, view: () => notice };
  // The requests run side by side. A list that comes back as null costs only its own part, but a
  // single rejection makes the whole reading null.
  const lists = await Promise.all([
    fetchList<LabSubmission>('/lab-submissions', 'submissions'),
    fetchList<LabAssessmentResult>('/lab-assessment-results', 'results'),
    Promise.all(
      cache.codes.map(({ id }) => fetchList<LabAccessRow>('/lab-access', 'access', { lab_code_id: id })),
    ),
    Promise.all(cache.codes.map(({ id }) => fetchAssessment(id))),
  ]).catch(() => null);
  if (!lists) return null;
  const [submissions, results, entrants, assessments] = lists;
  // One code without its entrants marks access as unread, though the entrants of the other codes
  // are still shown. For an assessment only undefined counts as unread; null is passed over
  // without being a failure.
  const missing = {
    access: entrants.includes(null),
    submissions: !submissions,
    results: !results || assessments.includes(undefined),
  };
  // The lists and `unread` are replaced together, just before drawing, so the cells and what is
  // said of missing lists come from the same reading.
  const view = () => {
    cache.submissions = submissions ?? [];
    cache.assessmentResults = results ?? [];
    const nameOf = namesInRoster();
    const inClassList = (entrant: LabAccessRow) => ({
      ...entrant,
      student_name: nameOf({ studentLrn: entrant.student_lrn, studentName: entrant.student_name }),
    });
    // Sorting happens within each code, so the codes keep their order. The names are settled
    // before the sort, which therefore follows the names that the table shows.
    cache.access = entrants.flatMap(rows => (rows ?? []).map(inClassList).sort(bySectionAndName));
    cache.assessments = assessments.flatMap(assessment => assessment ?? []);
    unread = missing;
    for (const { id, draft } of takeKeptGrades(cache.codes.map(({ id }) => id)))
      cache.drafts.set(String(id), draft);
    // Without submissions the cache holds an empty list, against which a field cleared on purpose
    // would look like the stored one and its draft would be lost.
    if (submissions) cache.access.forEach(dropStored);
    return renderTeacherLabResults();
  };
  return { isWhole: !Object.values(missing).includes(true), view };
}

/**
 * Unlike a refresh, this shows a partial reading too, and the failure line alone when nothing
 * came.
 */
export async function loadTeacherLabResults(): Promise<void> {
  const show = beginLoad('results', 'Loading results...');
  show((await readResults())?.view ?? failureLine);
}

/** Shows what is known by now, and keeps it where not all lists can be read. */
async function refreshResults(): Promise<void> {
  const show = beginRefresh('results');
  show(renderTeacherLabResults);
  const read = await readResults();
  // The view of a partial reading is not run, because it would put an empty list in place of one
  // that the cache still has.
  show(read?.isWhole ? read.view : () => renderTeacherLabResults(true));
}

/**
 * Hides whole groups, while the search hides single rows, so the two combine without knowing of
 * each other. An empty id shows every group; ids are compared as text because a data attribute
 * holds text.
 */
function _filterLabResults(codeId: string): void {
  for (const group of document.querySelectorAll<HTMLElement>('.mlab-result-group')) {
    group.hidden = Boolean(codeId) && group.dataset.codeId !== String(codeId);
  }
}

function _searchLabResults(term: string): void {
  for (const row of document.querySelectorAll<HTMLElement>('.mlab-results [data-name]')) {
    row.hidden = !isFound(row.dataset.name!, searchText(term.trim()));
  }
}

/** The grade would pass for one of a link that the teacher has not seen. */
const LINK_REPLACED =
  'This student has handed in a new link meanwhile, so the grade was not saved. Look at the new link, then press Save again.';

/**
 * The grade is written to the id of a submission, so without one there is nothing to save it to.
 */
const NO_LINK = 'Student has not submitted a Google Drive link yet.';

/**
 * The steps are a check of the typed score, a fresh reading, the comparison of links, the settling
 * of conflicts and the PUT. As write answers only with a boolean, send leaves what it found in
 * `submissions` and `isReplaced`.
 */
async function _saveLabScore(labCodeId: Id, studentLrn: string, accessId: Id): Promise<void> {
  const entrant = { lab_code_id: labCodeId, student_lrn: studentLrn };
  const cache = teacherLabCache();
  const submission = cache.submissions.find(each => sameEntrant(each, entrant));
  const [score, notes] = [fieldText(`score-${accessId}`), fieldText(`notes-${accessId}`)];
  // An empty score passes, so a note can be saved alone. Where no submission is known the check is
  // skipped, and the teacher hears about the link first.
  if (submission && score && !isGrade(score)) {
    alert(`"${score}" was not saved. The score is a whole number from 0 to 100.`);
    return findById(`score-${accessId}`)?.focus();
  }
  const { drafts } = cache;
  // Kept for the comparison after the request: keepDraft makes a new object at each keystroke, so
  // the same object means that nothing was typed meanwhile.
  const draft = drafts.get(String(accessId));
  let isReplaced = false;
  let submissions: LabSubmission[] | null = null;
  const isSaved = await write({
    button: `save-score-${accessId}`,
    busy: 'Saving...',
    async send() {
      submissions = await fetchList<LabSubmission>('/lab-submissions', 'submissions');
      // write turns a throw into its "Network error." message.
      if (!submissions) throw new Error('The grades could not be read');
      const stored = submissions.find(each => sameEntrant(each, entrant));
      // A grade may have been typed for an older link than the one that the row shows by now.
      isReplaced = stored?.output_link !== (draft?.link ?? submission?.output_link);
      // The draft now belongs to the link just read, so pressing Save again gets past the
      // comparison above.
      if (draft) draft.link = stored?.output_link;
      // Nothing is sent in this case; write shows the error as it would one from the platform.
      if (!stored || isReplaced)
        return { ok: false, status: 409, data: { error: stored ? LINK_REPLACED : NO_LINK } };
      // `shown` is the cached value and `stored` the one just read. With 80 shown and 90 typed, a
      // stored 80 is replaced without a question and a stored 85 only after one. An untouched 80
      // leaves the 85 in place.
      const textToSave = (what: string, typed: string, field: 'score' | 'teacher_notes') =>
        resolveConflict(what, {
          typed,
          shown: String(submission?.[field] ?? ''),
          stored: String(stored[field] ?? ''),
        });
      const graded = {
        score: wholeNumber(textToSave('The score', score, 'score')),
        teacher_notes: textToSave('The note', notes, 'teacher_notes') || null,
        status: 'graded',
      };
      const reply = await api(withQuery('/lab-submissions', { id: stored.id }), 'PUT', graded);
      // This changes only the fresh list, which reaches the cache below once write has reported
      // success.
      Object.assign(stored, graded);
      return reply;
    },
    refused: 'Failed to save score.',
  });
  // The row shows the new link, or the new grade, before the other lists have come.
  if (submissions && (isSaved || isReplaced)) cache.submissions = submissions;
  if (isReplaced) await refreshResults();
  if (!isSaved) return;
  // What was typed into this row while the request ran has not been saved.
  if (drafts.get(String(accessId)) === draft) drafts.delete(String(accessId));
  alert('Score and notes saved.');
  await refreshResults();
}

/**
 * Exports all joined rows, including those that the filter or the search hides. The check repeats
 * the button's disabled state, which is only as recent as the last drawing.
 */
function _exportLabResultsCSV(): void {
  if (isIncomplete()) return;
  const { size } = teacherLabCache().drafts;
  const question = `Scores or notes of ${size} student(s) are not saved yet, so the file won't have them.\n\nExport it all the same?`;
  if (size && !confirm(question)) return;
  downloadCsv(
    resultsCsv(joinResults(teacherLabCache()), shownUsername),
    `mapeh-lab-results-${fileDate()}.csv`,
  );
}

export const handlers = { _filterLabResults, _searchLabResults, _exportLabResultsCSV, _saveLabScore };
