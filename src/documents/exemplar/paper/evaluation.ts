/*
 * Draws the fourth part of the document: the formative assessment, the teacher's remarks and her
 * reflection, as three rows of one table with notes beside them. The assessment is filled by the
 * model's questions, while the grids for remarks and reflection come from fixed lists, so their
 * cells appear even when nothing has been written. The keys in those lists are used both to read a
 * value and to build the path for editing it.
 */
import { html, type TemplateResult } from 'lit-html';
import type { LessonExemplar } from '../../../domain/documents/exemplar';
import type { Fields } from '../../../domain/documents/values';
import {
  BLANK,
  bullets,
  each,
  editable,
  editableText,
  formatText,
  lines,
  notes,
  plain,
  procedureRow,
  procedureTable,
  unlessEmpty,
  when,
} from './display';

type Evaluation = LessonExemplar['section4_evaluation'];

/**
 * Each pair holds the key in the exemplar and the wording on the paper. The wording can change
 * freely; a changed key would no longer find texts in exemplars already saved.
 */
const REMARK_AREAS = [
  ['strategiesExplored', 'strategies explored'],
  ['materialsUsed', 'materials used'],
  ['learnerEngagement', 'learner engagement / interaction'],
  ['others', 'Others'],
] as const;

const REMARK_COLUMNS = Object.entries({
  effectivePractices: 'Effective Practices',
  problemsEncountered: 'Problems Encountered',
});

const REFLECTIONS = [
  [
    'principlesBehindTeaching',
    '• principles behind the teaching',
    'What principles and beliefs informed my lesson? Why did I teach the lesson the way I did?',
  ],
  [
    'students',
    '• Students',
    'What roles did my students play in my lesson? What did my students learn? How did they learn?',
  ],
  [
    'waysForward',
    '• ways forward',
    'What could I have done differently? What can I explore in the next lesson?',
  ],
] as const;

/**
 * `position` counts from 1 for the reader, while the path counts from 0: question 2 edits
 * `multipleChoiceQuestions.1`.
 */
function questionBox({ question, options, answer, rationale }: Fields, position: number): TemplateResult {
  const path = `section4_evaluation.formativeAssessment.multipleChoiceQuestions.${position - 1}`;
  const text = (name: string, label: string, value: unknown) =>
    editableText(`${path}.${name}`, `${label} ${position}`, value);
  // The choices form one editable cell, not one for each choice. A missing rationale leaves out
  // its whole line, label included.
  return html`
    <div class="ex-box">
      <strong>${position}. ${text('question', 'Question', question)}</strong>
      <div class="ex-options">${editable(`${path}.options`, `Choices of question ${position}`, lines(options))}</div>
      <strong class="ex-green">Correct Answer: ${text('answer', 'Answer', answer)}</strong>
      ${when(rationale, html`<div class="ex-aside">Rationale: ${text('rationale', 'Rationale', rationale)}</div>`)}
    </div>`;
}

/**
 * The criteria frame and the heading of the questions vanish with their lists, so no heading
 * stands over nothing. The title has a fallback; the instructions may be blank.
 */
const assessmentRow = (part: Evaluation['formativeAssessment']) =>
  procedureRow(
    'A. Evaluating Learning',
    html`
      <h4>${plain(part.title, '1. Formative Assessment: COACH YOUR PEER')}</h4>
      <p>${notes(part.instructions)}</p>
      ${unlessEmpty(part.criteria, html`<div class="ex-frame"><h4>Assessment Criteria:</h4>${bullets(part.criteria)}</div>`)}
      ${unlessEmpty(part.multipleChoiceQuestions, html`<h4 class="ex-capitals">Formative Assessment Questions &amp; Key:</h4>`)}
      ${each(part.multipleChoiceQuestions, questionBox)}`,
    notes(part.notesToTeachers),
  );

/**
 * Four areas by two columns give eight cells. Headings and cells run through the same
 * `REMARK_COLUMNS`, which keeps them in line when a column is added or moved. `BLANK` replaces the
 * usual "None provided", because these cells are for the teacher to fill.
 */
function remarksRow(remarks: Evaluation['teacherRemarks']): TemplateResult {
  const rows = REMARK_AREAS.map(([area, label]) => {
    const cells = REMARK_COLUMNS.map(([column, heading]) => {
      const path = `section4_evaluation.teacherRemarks.${area}.${column}`;
      return html`<td>${editable(path, `${heading}: ${label}`, formatText(remarks[area][column], BLANK))}</td>`;
    });
    return html`<tr><th class="ex-label" scope="row">${label}</th>${cells}</tr>`;
  });
  return procedureRow(
    'B. Teacher’s Remarks',
    html`
      <table class="ex-grid">
        <tbody>
          <tr>
            <th class="ex-banner" scope="col">Note observations on any of the following areas:</th>
            ${REMARK_COLUMNS.map(([, heading]) => html`<th class="ex-banner" scope="col">${heading}</th>`)}
          </tr>
          ${rows}
        </tbody>
      </table>`,
    notes(remarks.notesToTeachers),
  );
}

/**
 * The guiding question is also the cell's label for a screen reader, so it tells what to write
 * there. The standard note stands in where the model gave none.
 */
const reflectionRow = (reflection: Evaluation['teacherReflection']) =>
  procedureRow(
    'C. Teacher’s Reflection',
    html`
      <p class="ex-aside">Reflection guide or prompt can be on:</p>
      ${REFLECTIONS.map(
        ([name, heading, question]) => html`
          <div class="ex-box">
            <strong>${heading}</strong>
            <p class="ex-aside">${question}</p>
            ${editable(`section4_evaluation.teacherReflection.${name}`, question, formatText(reflection[name], BLANK))}
          </div>`,
      )}`,
    notes(
      reflection.notesToTeachers,
      'Teacher reflection in every lesson conducted is essential to improve practice and provide valuable inputs for LAC sessions.',
    ),
  );

/**
 * The letters A to C are part of the row titles, so a change of order here needs new letters
 * there.
 */
export const evaluationTable = (evaluation: Evaluation): TemplateResult =>
  procedureTable('IV. EVALUATING LEARNING: FORMATIVE ASSESSMENT AND TEACHER’S REFLECTION', [
    assessmentRow(evaluation.formativeAssessment),
    remarksRow(evaluation.teacherRemarks),
    reflectionRow(evaluation.teacherReflection),
  ]);
