/*
 * Runs the rubric screen: settings lead to a built rubric, which is edited in a grid and can be
 * exported, copied or replaced. The actions change `rubricData` in place and then render the whole
 * grid from it. `isEdited` decides whether leaving or starting anew asks first and whether the
 * work is kept, while `writtenRows` does the same for removing a single row. `startRubrics` must
 * run first, since it chooses the template and restores kept work.
 */
import { render } from 'lit-html';
import { keepWhileHidden } from '../../core/device/keep-while-hidden';
import { TEACHER_KEYS } from '../../core/device/teacher-keys';
import { copyToClipboard } from '../../core/files/clipboard';
import { downloadCsv } from '../../core/files/download';
import {
  addLevel,
  buildRubric,
  type Criterion,
  MAX_LEVELS,
  newCriterion,
  type Rubric,
  type RubricTemplate,
  rubricCsv,
  rubricText,
} from '../../domain/tools/rubric';
import { askBeforeLeaving } from '../../ui/ask-before-leaving';
import { byId, fieldValue } from '../../ui/elements';
import { keepFocus } from '../../ui/keep-focus';
import { namePrints } from '../../ui/print/print-title';
import { keepFocusedInView, markChosen, reveal } from '../controls';
import { gridView } from './grid';

let currentTemplate: RubricTemplate;
/** Set by the first build; the controls that use it are hidden until then. */
let rubricData: Rubric;
let isEdited = false;
/**
 * Remembers criteria by object, so the marks stay right when rows move up, and a removed criterion
 * can be freed.
 */
const writtenRows = new WeakSet<Criterion>();

function renderEditor(): void {
  render(gridView(rubricData, { rmUpdateCell, rmUpdateScore, rmRemoveCriterion }), byId('rm-grid'));
}

/**
 * Counts body rows only, so row 0 is the first criterion. It finds the first match in the row: for
 * "input" that is the name field.
 */
const inRow = <Tag extends 'input' | 'button'>(row: number, tag: Tag) =>
  byId('rm-grid').querySelectorAll('tbody tr')[row].querySelector(tag)!;

function showCard(id: 'rm-settings' | 'rm-editor'): void {
  for (const card of ['rm-settings', 'rm-editor']) byId(card).hidden = card !== id;
  reveal(byId(id));
}

export function rmSelectTemplate(template: RubricTemplate): void {
  currentTemplate = template;
  markChosen('rmSelectTemplate', template);
}

function openRubric(rubric: Rubric): void {
  rubricData = rubric;
  byId('rm-print-title').textContent = rubricData.title;
  byId('rm-print-subject').textContent = `${rubricData.subject || 'Assessment'} Rubric`;
  renderEditor();
  showCard('rm-editor');
}

export function rmGenerate(): void {
  // A new build starts without edits, so it can be replaced without a question until something is
  // typed.
  isEdited = false;
  openRubric(
    buildRubric(currentTemplate, {
      title: fieldValue('rm-title'),
      subject: fieldValue('rm-subject'),
      levels: Number(fieldValue('rm-levels')),
      pointsPerLevel: Number(fieldValue('rm-points')),
    }),
  );
}

/**
 * Call this after the text is stored, because the rendering here copies it to the plain
 * paragraphs.
 */
function noteEdit(row: number): void {
  writtenRows.add(rubricData.criteria[row]);
  isEdited = true;
  renderEditor();
}

export function rmUpdateCell(row: number, field: 'name' | 'desc', text: string): void {
  rubricData.criteria[row][field] = text;
  noteEdit(row);
}

export function rmUpdateScore(row: number, level: number, text: string): void {
  rubricData.criteria[row].scores[level] = text;
  noteEdit(row);
}

export function rmAddCriterion(): void {
  // The new row is not marked as written, so it can be removed unasked until someone types in it.
  rubricData.criteria.push(newCriterion('New Criterion', '', rubricData.levels));
  renderEditor();
  // The row exists only after rendering. Selecting the name lets the first key typed replace "New
  // Criterion".
  const name = inRow(rubricData.criteria.length - 1, 'input');
  name.focus();
  name.select();
}

export function rmRemoveCriterion(row: number): void {
  const criterion = rubricData.criteria[row];
  const { name, desc, scores } = criterion;
  // A row counts as written only if it was edited and still holds some text. Untouched template
  // names do not cause a question.
  const isWritten = writtenRows.has(criterion) && [name, desc, ...scores].some(text => text.trim());
  if (rubricData.criteria.length === 1) alert('Need at least one criterion.');
  // The button stands beside the fields, and there is no step back.
  else if (!isWritten || confirm(`Remove "${name}"? What you wrote in this row will be lost.`))
    rubricData.criteria.splice(row, 1);
  // The focus target is the Remove button now at this position, or the last one: after removing
  // row 4 of five it is min(4, 3) = 3.
  keepFocus(renderEditor, () => inRow(Math.min(row, rubricData.criteria.length - 1), 'button').focus());
}

export function rmAddLevel(): void {
  if (rubricData.levels === MAX_LEVELS) alert(`Maximum ${MAX_LEVELS} levels allowed.`);
  else addLevel(rubricData);
  renderEditor();
}

export function rmExportCSV(): void {
  downloadCsv(rubricCsv(rubricData), `${rubricData.title}.csv`);
}

export async function rmCopyAsText(): Promise<void> {
  alert((await copyToClipboard(rubricText(rubricData))) ? 'Rubric copied as text!' : 'Copy failed.');
}

export function rmReset(): void {
  // No control leads back to the written texts.
  if (isEdited && !confirm('Start a new rubric? What you wrote in this one will be lost.')) return;
  // Clearing the mark ends both the warning before leaving and the keeping of this rubric.
  isEdited = false;
  showCard('rm-settings');
}

export function startRubrics(): void {
  rmSelectTemplate('analytic');
  keepFocusedInView(byId('rm-grid'));
  // Gives undefined before the first build, and leaves out an empty subject together with its
  // dash.
  namePrints(() => rubricData && [rubricData.title, rubricData.subject].filter(Boolean).join(' - '));
  askBeforeLeaving(() => isEdited);
  // Only an edited rubric is kept, which is why a restored one is marked as edited below.
  const kept = keepWhileHidden(TEACHER_KEYS.rubric, () => isEdited && rubricData);
  if (!kept) return;
  isEdited = true;
  // Which rows were written is not part of the kept rubric, so all of them are marked. Removing
  // any restored row that holds text will therefore ask first.
  for (const criterion of kept.criteria) writtenRows.add(criterion);
  openRubric(kept);
}
