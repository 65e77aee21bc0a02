/*
 * Works out what still keeps the edited lesson from being published and leads the teacher to it.
 * Each gap carries its wording together with a function that sets the focus in the right place.
 * nextStep boils the findings down to one text and one action; showMissing draws the text and
 * showNextMissing runs the action. mayLeaveOutLines looks at the same pages when the lesson is
 * saved and asks before anything is left out.
 */
import arrow from 'icon:arrow-right';
import check from 'icon:circle-check';
import { html, render, type TemplateResult } from 'lit-html';
import { isLessonExpired } from '../../../core/platform-time';
import { parseLessonEndDate, parseLessonStartDate } from '../../../domain/basics/dates';
import type { Lesson } from '../../../domain/lessons/lesson';
import { PAGE_TYPE_NAMES } from '../../../domain/question-format/question';
import { field } from '../../../ui/elements';
import { readDate } from '../date-fields';
import { editorForm } from '../editor-form';
import {
  builderPages,
  numberOf,
  otherTypesWritten,
  pageReading,
  questionArea,
} from '../questions/builder-pages';
import { switchPage } from '../questions/page-builder';

/** Something to do before the lesson can be published, and the way there. */
interface Missing {
  what: string;
  show(): void;
}

function unfilledFields(): Missing[] {
  // The elements of a form include its buttons and fieldsets as well. willValidate drops what the
  // browser doesn't check, such as disabled or read-only fields.
  const fields = [...editorForm().elements] as HTMLInputElement[];
  return fields
    .filter(input => input.willValidate && !input.validity.valid)
    .map(input => ({ what: input.labels?.[0]?.textContent?.trim() ?? '', show: () => input.focus() }));
}

export function isBackwards(): boolean {
  const start = parseLessonStartDate(field('lesson-start-date').value);
  const end = parseLessonEndDate(field('lesson-end-date').value);
  // If either date is missing there is nothing to compare and the answer is false. Equal moments
  // count as backwards.
  return Boolean(start && end && start >= end);
}

export function showPage(page: HTMLElement): void {
  // Has to come before the focus, since browsers don't focus a field that isn't displayed.
  switchPage(numberOf(page));
  questionArea(page).focus();
}

function missingQuestions(): Missing[] {
  const pages = builderPages();
  const writtenPages = pages.filter(page => questionArea(page).value.trim());
  if (!writtenPages.length) {
    // Leads to the first page, or to the button that adds one if there are no pages.
    const show = () => (pages[0] ? showPage(pages[0]) : field('add-page-button').focus());
    return [{ what: 'Assessment Questions', show }];
  }
  // Blank pages are passed over once another page has text. A page with a single understood
  // question is not missing, whatever its other lines; those come up through pagesToLookAt.
  return writtenPages
    .filter(page => !pageReading(page).questions.length)
    .map(page => ({ what: `Questions of Page ${numberOf(page)}`, show: () => showPage(page) }));
}

function whatIsMissing(): Missing[] {
  const dates = { what: 'An end date after the start', show: () => field('lesson-end-date').focus() };
  // The order counts: nextStep names all of these but leads to the first, so fields come before
  // dates and questions.
  return [...unfilledFields(), ...(isBackwards() ? [dates] : []), ...missingQuestions()];
}

/** A key that is only strict is pointed out beside its text, which is enough. */
const unclearLines = (page: HTMLElement) => pageReading(page).problems.filter(({ isMinor }) => !isMinor);

const pagesToLookAt = () =>
  builderPages().filter(page => otherTypesWritten(page).length || unclearLines(page).length);

const MOST_LINES = 8;

/** Asks before students get a lesson that lacks questions. A draft keeps its text, but not what is written under another type. */
export function mayLeaveOutLines(status: Lesson['status']): boolean {
  const lines = builderPages().flatMap(page => {
    const unclear = status === 'published' ? unclearLines(page) : [];
    return [
      ...otherTypesWritten(page).map(
        type => `: what is written under ${PAGE_TYPE_NAMES[type]} would be left out`,
      ),
      ...unclear.map(({ line, text }) => `, line ${line}: ${text.slice(0, 80)}`),
    ].map(what => `• Page ${numberOf(page)}${what}`);
  });
  if (!lines.length) return true;
  // With 11 lines the question shows 8 and "and 3 more".
  const more = lines.length > MOST_LINES ? [`• and ${lines.length - MOST_LINES} more`] : [];
  const shown = [...lines.slice(0, MOST_LINES), ...more].join('\n');
  const isFine = confirm(
    `⚠️ Look at this again. A question can be missing, or its answer wrong:\n\n${shown}\n\nSave the lesson all the same?`,
  );
  // There is at least one such page: a listed line comes from another type or from an unclear
  // line, the two things that pagesToLookAt tests for.
  if (!isFine) showPage(pagesToLookAt()[0]);
  return isFine;
}

/** What the line at the foot of the editor says, and where it leads. */
function nextStep(): { text: TemplateResult; show(): void } {
  // The cases below go from what blocks publishing to what only deserves a look: gaps, doubtful
  // pages, an end date that has passed. The first that applies hides the later ones.
  const missing = whatIsMissing();
  const [unclear] = pagesToLookAt();
  if (missing.length) {
    const text = html`<span><strong>Still missing:</strong> ${missing.map(({ what }) => what).join(', ')}</span> ${arrow}`;
    return { text, show: missing[0].show };
  }
  if (unclear) {
    const why = otherTypesWritten(unclear).length ? 'questions under another type' : 'lines to look at again';
    const text = html`<span><strong>Ready.</strong> Page ${numberOf(unclear)} has ${why}.</span> ${arrow}`;
    return { text, show: () => showPage(unclear) };
  }
  if (isLessonExpired({ endDate: readDate('lesson-end-date') })) {
    const text = html`<span><strong>Ready, but its end date has passed.</strong> Students can’t take it.</span> ${arrow}`;
    return { text, show: () => field('lesson-end-date').focus() };
  }
  const text = html`${check} <strong>Ready to publish</strong>`;
  return { text, show: () => field('publish-lesson-button').focus() };
}

export const showMissing = (): unknown => render(nextStep().text, document.getElementById('lesson-missing')!);
/**
 * Works out the step anew, so it follows the editor as it is now, even if the line on the screen
 * was drawn earlier.
 */
export const showNextMissing = (): void => nextStep().show();
