/*
 * Lets the teacher choose lessons by title and writes their completed results to a workbook. The
 * results are reloaded, grouped by title and handed to the dialog, whose export button passes the
 * same groups on. The ticks are mirrored in a shared set, and the writing step reads that set
 * rather than the checkboxes. Closing the dialog empties the set, so the titles have to be taken
 * from it before that.
 */
import { messageOf } from '../../domain/basics/errors';
import './export-selection.css';
import { html } from 'lit-html';
import { page } from '../../core/page';
import { storage } from '../../core/store';
import { groupBy } from '../../domain/basics/group-by';
import { byCharacters } from '../../domain/basics/order';
import type { Result } from '../../domain/results/result-types';
import { hideDialog, showDialog } from '../../ui/dialogs/dialog';
import { dialogHeader } from '../../ui/dialogs/dialog-header';
import { drawDialog } from '../../ui/dialogs/draw-dialog';
import { completedResults, lessonTitles } from './loaded-results';
import { reloadBeforeExport } from './reload-results';
import { type LessonGroups, writeResults } from './results-workbook';
import { unscoredEssays } from './summaries';

/**
 * Drawing the dialog, finding its checkboxes and removing it all rely on this one id.
 */
const DIALOG = 'exportSelectionModal';

/** The titles of the lessons ticked in the dialog. */
export const selectedLessonsForExport = new Set<string>();

/** Asks which lessons the workbook shall hold. */
export async function exportResultsToExcelMultiTab(): Promise<void> {
  await reloadBeforeExport();
  // The reload stays outside, because it reports its own failure and lets the export go on with
  // the results at hand.
  try {
    const completed = completedResults();
    if (!storage.results.length) alert('⚠️ No results to export');
    else if (!completed.length) alert('⚠️ No completed results to export');
    else {
      // Lessons that share a title fall into one group and get one checkbox: 12 results of one
      // "Quiz 1" and 3 of another show as "(15 results)".
      const groups = groupBy(completed, lessonTitles());
      page.showExportSelectionModal(Object.fromEntries(groups), completed);
    }
  } catch (error) {
    alert(`❌ Failed to prepare export:\n${messageOf(error)}`);
  }
}

/**
 * Looked up at each call, because every opening draws a new dialog. Without a dialog the list is
 * empty.
 */
const boxes = () => document.querySelectorAll<HTMLInputElement>(`#${DIALOG} input[type="checkbox"]`);

function readBoxes(): void {
  // The set is rebuilt from nothing, so a lesson that was unticked drops out.
  selectedLessonsForExport.clear();
  for (const box of boxes()) if (box.checked) selectedLessonsForExport.add(box.value);
}

export function showExportSelectionModal(lessonGroups: LessonGroups, completedResults: Result[]): void {
  // Removes a dialog left from before and empties the set, so that it matches the new, unticked
  // boxes.
  closeExportModal();
  // Object.keys puts titles that look like whole numbers, such as "7", ahead of the rest, so the
  // order is set here.
  const titles = Object.keys(lessonGroups).sort(byCharacters);
  const count = (title: string) => {
    const { length } = lessonGroups[title];
    return `(${length} ${length === 1 ? 'result' : 'results'})`;
  };
  const content = html`
    ${dialogHeader(DIALOG, '📊 Select Lessons to Export', closeExportModal)}
    <div class="modal-body stack">
      <p class="soft">Total Results: ${completedResults.length} | Available Lessons: ${titles.length}</p>
      <div class="row">
        <button class="btn" type="button" data-action="selectAllLessons">✓ Select All</button>
        <button class="btn" type="button" data-action="deselectAllLessons">✕ Deselect All</button>
      </div>
      <fieldset class="lesson-choice" @change=${readBoxes}>
        <legend class="label">Lessons:</legend>
        ${titles.map(
          title => html`
            <label class="check">
              <input type="checkbox" .value=${title} />
              <span><strong>${title}</strong> <span class="soft">${count(title)}</span></span>
            </label>
          `,
        )}
      </fieldset>
    </div>
    <div class="modal-footer">
      <button class="btn" type="button" data-action="closeExportModal">Cancel</button>
      <button class="btn btn-primary" type="button" @click=${() => page.proceedWithExport(lessonGroups)}>📥 Export Selected</button>
    </div>
  `;
  showDialog(drawDialog(DIALOG, content, 'static'));
}

function tickAll(isTicked: boolean): void {
  for (const box of boxes()) box.checked = isTicked;
  // Setting `checked` from code fires no change event, so the set has to be refreshed by hand.
  readBoxes();
}

export const selectAllLessons = (): void => tickAll(true);
export const deselectAllLessons = (): void => tickAll(false);

export function closeExportModal(): void {
  const dialog = document.getElementById(DIALOG);
  if (dialog) hideDialog(dialog);
  dialog?.remove();
  selectedLessonsForExport.clear();
}

/** Writes the ticked lessons. The support staff's console may hand the groups over as JSON text. */
export async function proceedWithExport(lessonGroups: LessonGroups | string): Promise<void> {
  if (!selectedLessonsForExport.size) {
    alert('⚠️ Please select at least one lesson to export');
    return;
  }
  try {
    // Parsed inside the try, so malformed text ends in the alert below.
    const groups: LessonGroups = typeof lessonGroups === 'string' ? JSON.parse(lessonGroups) : lessonGroups;
    // A ticked title without a group is dropped, as the groups may come from another caller. With
    // "B", "A" and "X" ticked and groups for A and B only, this gives A, B.
    const titles = [...selectedLessonsForExport].filter(title => groups[title]).sort(byCharacters);
    const fileName = await writeResults(titles, groups);
    const essays = unscoredEssays(titles.flatMap(title => groups[title]));
    alert(`✅ Successfully exported results to Excel!

📊 Details:
• Lessons Exported: ${titles.length}
• Organized by: Lesson → Section

📁 File: ${fileName}

💡 Each tab represents a lesson with sections grouped for easy score recording.${essays}`);
    // Reached only after the workbook is written. On a failure the dialog and its ticks stay, so
    // the teacher can try again.
    closeExportModal();
  } catch (error) {
    alert(`❌ Failed to export results to Excel:\n${messageOf(error)}`);
  }
}
