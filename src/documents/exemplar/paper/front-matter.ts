/*
 * Builds the opening pages of the printed exemplar as lit-html templates: a cover, and a notice
 * page with terms of use, team, school details and contact line. Both exported templates read the
 * same meta record and keep no state. The quarter and lesson number appear on both pages. The
 * notice page draws them through editableText, and the cover marks its copies with data-copy so
 * that typing can be mirrored there.
 */
import { html, type TemplateResult } from 'lit-html';
import { EXEMPLAR_CONTACT_EMAIL, EXEMPLAR_CONTACT_PHONES } from '../../../core/settings';
import type { LessonExemplar } from '../../../domain/documents/exemplar';
import { textOf } from '../../../domain/documents/values';
import { editableText, lines, notes, plain, when } from './display';

type Meta = LessonExemplar['meta'];

/**
 * A badge of more than two characters gets the word style: "10" does not, "Kinder" does. The
 * data-copy values must equal the field paths noticePage passes to editableText, because editing
 * looks the copies up by that path.
 */
export const cover = ({ gradeLevelBadge, subject, quarter, lessonNumber }: Meta): TemplateResult => html`
  <div class="ex-cover">
    <div class="ex-cover-marks">
      <div class="ex-grade ${gradeLevelBadge.length > 2 ? 'ex-grade-word' : ''}">${gradeLevelBadge}</div>
      <img src="/images/deped-logo.svg" alt="Department of Education Official Seal" width="160" height="160" />
    </div>
    <div class="ex-title-bar">
      <h2>Lesson Exemplar for ${plain(subject)}</h2>
      <div class="ex-lesson-tag"><div data-copy="meta.quarter">${plain(quarter)}</div><strong data-copy="meta.lessonNumber">${plain(lessonNumber)}</strong></div>
    </div>
  </div>`;

/**
 * Commas in the phone setting become "and": "111, 222" reads "111 and 222". An empty setting
 * yields an empty string, which the filter drops, so no dangling "or" remains. With neither phones
 * nor e-mail, only the sentence about care is returned.
 */
function contactLine(): string {
  const phones = EXEMPLAR_CONTACT_PHONES.split(/\s*,\s*/).join(' and ');
  const ways = [
    phones && `by telephone at ${phones}`,
    EXEMPLAR_CONTACT_EMAIL && `by e-mail at ${EXEMPLAR_CONTACT_EMAIL}`,
  ]
    .filter(Boolean)
    .join(' or ');
  const care = 'Every care has been taken to ensure the accuracy of the information in this material.';
  return ways
    ? `${care} For inquiries or feedback, please contact the Office of the Director of the Bureau of Learning Resources ${ways}.`
    : care;
}

/**
 * The template is built before when is called, so plain(value) also runs for a missing value.
 */
const detail = (label: string, value: unknown) =>
  when(value, html`<div><strong>${label}</strong> ${plain(value)}</div>`);

const box = (heading: string, content: unknown) =>
  html`<div class="ex-frame"><h3>${heading}</h3>${content}</div>`;

/**
 * The order of the keys is the order in print. One filled field is enough for the box to count as
 * filled.
 */
function schoolBox(meta: Meta): unknown {
  const details = Object.entries({
    '• School:': meta.school,
    '• Teacher:': meta.teacher,
    '• Section:': meta.section,
    '• Teaching Dates:': meta.teachingDates,
    '• Time Allotment:': meta.timeAllotment,
  });
  const content = details.map(([label, value]) => detail(label, value));
  return when(
    details.some(([, value]) => value),
    box('School & Teacher Information', content),
  );
}

/** Models write the school year with or without its words. */
const yearsOf = (schoolYear: unknown): string =>
  plain(schoolYear).replace(/^\s*(?:S\.?\s*Y\b\.?|School Year)\s*/i, '');

/**
 * The sentence on the pilot already says "School Year", hence yearsOf: "SY 2026-2027" adds only
 * "2026-2027" there, while the heading prints the field with its words. The management team is
 * split at commas and line breaks, so "A, B" gives two lines.
 */
export const noticePage = (meta: Meta): TemplateResult => html`
  <div class="ex-notice exemplar-break-before">
    <p>
      <strong>Lesson Exemplar for ${plain(meta.subject)} Grade ${meta.gradeLevelBadge}</strong><br />
      ${editableText('meta.quarter', 'Quarter', meta.quarter)}: ${editableText('meta.lessonNumber', 'Lesson', meta.lessonNumber)}
      (${editableText('meta.weeks', 'Week', meta.weeks)}) | ${plain(meta.schoolYear)}
    </p>
    <p class="ex-justified">
      This material is for the exclusive use of teachers taking part in the pilot implementation of the MATATAG K to 10
      Curriculum during the School Year ${yearsOf(meta.schoolYear)}. It helps them deliver the curriculum content, standards,
      and lesson competencies. Any reproduction, distribution, modification, or use beyond that scope is prohibited and may
      lead to legal and disciplinary measures.
    </p>
    <p class="ex-justified">
      Borrowed content in this material belongs to its respective owners, and permission to use it has been sought. The
      publisher and the development team claim no ownership of it.
    </p>
    ${box(
      'Development Team',
      html`${detail('• Writer:', meta.writer)} ${detail('• Validator:', meta.validator)}
        <h4>Management Team</h4>
        ${lines(textOf(meta.managementTeam).split(/[,\n]\s*/))}`,
    )}
    ${schoolBox(meta)}
    <p class="ex-aside">${contactLine()}</p>
    ${when(meta.additionalNotes, box('Teacher Context & Custom Instructions:', notes(meta.additionalNotes)))}
  </div>`;
