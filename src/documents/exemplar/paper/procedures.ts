/*
 * Builds the table of teaching procedures as lit-html rows grouped under day bars. proceduresTable
 * hands each row builder its part of the section, and each builder gives procedureRow a heading,
 * the main content and the notes for teachers. Smaller templates draw the repeated items inside a
 * row. No state is kept here. Editable texts are tied to the exemplar by dotted field paths, so a
 * path must follow the shape of the data exactly.
 */
import { html, type TemplateResult } from 'lit-html';
import type { LessonExemplar } from '../../../domain/documents/exemplar';
import { type Fields, itemsOf, recordOf } from '../../../domain/documents/values';
import {
  bullets,
  each,
  editable,
  editableText,
  lines,
  notes,
  plain,
  procedureRow,
  procedureTable,
  splitOnce,
  unlessEmpty,
  when,
} from './display';

type Procedures = LessonExemplar['section3_procedures'];

const dayBar = (title: string) => html`<tr class="ex-day"><td class="ex-bar" colspan="2">${title}</td></tr>`;

/**
 * `part` is a key of section3_procedures, not a title: it becomes a piece of the path. The path
 * ends at the list itself, so the whole list is one cell and an edit is written back as a single
 * text, not question by question.
 */
const processingQuestions = (part: string, questions: unknown) =>
  html`<h4>PROCESSING QUESTIONS</h4>
    ${editable(`section3_procedures.${part}.processingQuestions`, 'Processing questions', bullets(questions))}`;

const titledNote = (title: string, value: unknown) =>
  html`<p><strong>${title}</strong><br />${notes(value)}</p>`;

/**
 * Draws one statement with its verdict. The printed number prefers the item's own and falls back
 * on the position, but the path depends on the position alone, so odd or repeated numbers in the
 * data cannot send an edit to another item.
 */
function reviewItem({ number, prompt, label, answer }: Fields, position: number): TemplateResult {
  // Positions count from one and paths from zero: the third item is written to reviewItems.2.
  const path = `section3_procedures.activatingPriorKnowledge.reviewItems.${position - 1}`;
  // Case does not matter for the colour: "Fact" and "FACT" both get ex-fact. Every other verdict
  // that is shown gets ex-bluff. The class is worked out when the template is drawn, so an edited
  // answer needs a redraw to change colour.
  const verdict = plain(answer);
  return html`
    <div class="ex-box ex-review">
      <div>
        <strong>${plain(number || position)}.</strong> ${editableText(`${path}.prompt`, `Review item ${position}`, prompt)}
        ${when(label, html`<div class="ex-caption">Domain: ${plain(label)}</div>`)}
      </div>
      ${when(verdict, html`<span class="ex-chip ${verdict.toUpperCase() === 'FACT' ? 'ex-fact' : 'ex-bluff'}">${editableText(`${path}.answer`, `Answer to review item ${position}`, verdict)}</span>`)}
    </div>`;
}

const priorKnowledgeRow = (part: Procedures['activatingPriorKnowledge']) =>
  procedureRow(
    'A. Activating Prior Knowledge',
    html`
      <p class="ex-caption">${plain(part.dayHeader)}</p>
      <h4>${plain(part.shortReviewTitle, '1. Short Review: FACT OR BLUFF')}</h4>
      <p>${notes(part.directions)}</p>
      ${each(part.reviewItems, reviewItem)}
      ${processingQuestions('activatingPriorKnowledge', part.processingQuestions)}`,
    notes(part.notesToTeachers),
  );

const clueBox = ({ boxName, items }: Fields) =>
  html`<div class="ex-box"><strong class="ex-green">${plain(boxName, 'BOX')}</strong>${lines(items, '• ')}</div>`;

/**
 * Only the definition is editable, and the first term's goes to vocabularyTerms.0.definition. The
 * term itself is also printed as a chip by purposeRow, from the same list.
 */
const vocabularyTerm = ({ term, definition, sentenceExample }: Fields, position: number) => html`
  <div class="ex-term">
    <strong>${position}. ${plain(term)}:</strong>
    ${editableText(
      `section3_procedures.establishingLessonPurpose.vocabularyTerms.${position - 1}.definition`,
      `Definition ${position}`,
      definition,
    )}
    ${when(sentenceExample, html`<div class="ex-aside">Context: "${plain(sentenceExample)}"</div>`)}
  </div>`;

/**
 * Sets the leading word in bold: "Explain why budgets matter" becomes a bold "Explain" and the
 * rest. The template puts back the space at which the prompt was split.
 */
function inquiryPrompt(prompt: unknown): TemplateResult {
  const [word, rest] = splitOnce(prompt, ' ');
  return html`<div><strong>${word}</strong> ${rest}</div>`;
}

/**
 * Joins two parts of the data in one row: the lesson purpose, and the explicitation that is stored
 * under developingUnderstanding. That is why the notes column has two titled entries. The
 * vocabulary list is walked twice, first for the chips and then for the definitions, so both
 * follow the same order.
 */
const purposeRow = (part: Procedures['establishingLessonPurpose'], explicitation: Fields) =>
  procedureRow(
    'B. Establishing Lesson Purpose',
    html`
      <h4>${plain(part.lessonPurposeTitle, '1. Lesson Purpose: DISCOVERY BOXES / INTERACTIVE EXPLORER')}</h4>
      <p>${notes(part.mechanics)}</p>
      ${unlessEmpty(part.activityCluesOrBoxes, html`<div class="ex-clues">${each(part.activityCluesOrBoxes, clueBox)}</div>`)}
      ${processingQuestions('establishingLessonPurpose', part.processingQuestions)}
      <h4>${plain(part.unlockingVocabularyTitle, '2. Unlocking Content Vocabulary: WORD EXPLORER')}</h4>
      <p>${notes(part.unlockingMechanics)}</p>
      ${unlessEmpty(
        part.vocabularyTerms,
        html`<p class="ex-tiles">${each(part.vocabularyTerms, ({ term }) => html`<span class="ex-chip ex-fact">${plain(term)}</span> `)}</p>`,
      )}
      ${each(part.vocabularyTerms, vocabularyTerm)}
      <h4>3. Subtopic 1 Explicitation &amp; Initial Discussion:</h4>
      ${itemsOf(explicitation.inquiryPrompts).map(inquiryPrompt)}
      <p class="ex-aside">${notes(explicitation.summaryRoadmap)}</p>`,
    [
      titledNote('Purpose Activity Notes:', part.notesToTeachers),
      titledNote('Explicitation Notes:', explicitation.notesToTeachers),
    ],
  );

/**
 * The duties or principles form one editable cell, written back as one text: item 2 goes to
 * breakdownItems.1.dutiesOrPrinciples. Number and title stay outside the cell.
 */
const breakdownItem = ({ number, title, dutiesOrPrinciples }: Fields, position: number) => html`
  <div class="ex-box">
    <strong>${plain(number || position)}. ${plain(title)}</strong>
    ${editable(
      `section3_procedures.developingUnderstanding.workedExample.breakdownItems.${position - 1}.dutiesOrPrinciples`,
      `Worked example, item ${position}`,
      notes(dutiesOrPrinciples),
    )}
  </div>`;

const organizer = ({ title, description, rows }: Fields) => html`
  <div class="ex-frame">
    <h4 class="ex-capitals">${plain(title, 'SAMPLE SWOT ANALYSIS / STRATEGIC MATRIX')}</h4>
    <p class="ex-aside">${plain(description)}</p>
    <table class="ex-grid">
      <tbody>
        ${each(rows, row => html`<tr><td class="ex-label"><strong>${plain(row.category)}</strong></td><td>${plain(row.content)}</td></tr>`)}
      </tbody>
    </table>
  </div>`;

/**
 * organizer runs even when there is no sampleOrganizer, because arguments are evaluated before
 * when is called. It destructures its argument, which would throw on undefined, so the recordOf
 * around it must stay. workedExample and lessonActivity are read without a check: the row relies
 * on drawDocument normalizing the exemplar before the templates run.
 */
const developingRow = ({
  subTopicTitle,
  workedExample,
  lessonActivity,
}: Procedures['developingUnderstanding']) =>
  procedureRow(
    'C. Developing Understanding: Sub-Topic 1',
    html`
      <p class="ex-band">${plain(subTopicTitle, 'SUB-TOPIC 1: CORE CONCEPTS & PRACTICAL SAFEGUARDS')}</p>
      <h4>${plain(workedExample.title, '1. Worked Example: In-Depth Conceptual & Practical Breakdown')}</h4>
      <p>${notes(workedExample.overview)}</p>
      ${each(workedExample.breakdownItems, breakdownItem)}
      ${when(workedExample.sampleOrganizer, organizer(recordOf(workedExample.sampleOrganizer)))}
      <h4>${plain(lessonActivity.title, '2. Lesson Activity 1: Guided Application Task')}</h4>
      <p>${notes(lessonActivity.instructions)}</p>`,
    [
      titledNote('Worked Example Notes:', workedExample.notesToTeachers),
      titledNote('Activity 1 Notes:', lessonActivity.notesToTeachers),
    ],
  );

/**
 * Draws day2Progression, which is nested in developingUnderstanding, so its path has one level
 * more than those of the shared processingQuestions helper. Unlike that helper, the heading stands
 * inside unlessEmpty together with the cell, so the two appear or vanish together.
 */
const deepeningRow = (part: Fields) =>
  procedureRow(
    'C. Deepening Understanding: Sub-Topic 2',
    html`
      <p class="ex-band">${plain(part.subTopicTitle, 'SUB-TOPIC 2: PRACTICAL IMPLEMENTATION & ROADMAP')}</p>
      <h4>1. Explicitation &amp; Review:</h4>
      <p>${notes(
        part.explicitationGuide,
        'Aligning personal, family, and community goals with real-world requirements and performance standards.',
      )}</p>
      <div class="ex-frame"><h4>2. Worked Example Model (Action Roadmap):</h4>${notes(part.workedExampleModel)}</div>
      ${unlessEmpty(
        part.processingQuestions,
        html`<h4>Processing Questions:</h4>
        ${editable('section3_procedures.developingUnderstanding.day2Progression.processingQuestions', 'Processing questions', lines(part.processingQuestions, '• '))}`,
      )}
      <h4>3. Lesson Activity 2 (Culminating Application Task):</h4>
      <p>${notes(part.day2Activity)}</p>`,
    notes(
      part.notesToTeachers,
      'Print or copy organizer sheets for students. Encourage students to consult authentic community and curriculum references.',
    ),
  );

/**
 * The reflection statements are drawn without a field path, so unlike the processing questions
 * they cannot be edited in the document.
 */
const generalizationsRow = (part: Procedures['makingGeneralizations']) =>
  procedureRow(
    'D. Making Generalizations',
    html`
      <p class="ex-caption">${plain(part.dayHeader)}</p>
      <h4>1. Learners’ Takeaways</h4>
      <p>${notes(part.learnersTakeaways)}</p>
      <h4>2. Reflection on Learning</h4>
      <p class="ex-aside">Let the learners complete the following statements:</p>
      ${bullets(part.reflectionOnLearning)}`,
    notes(part.notesToTeachers, 'To be submitted to the teacher before leaving the class.'),
  );

/**
 * The array order is the order in print, and each bar must come directly before the rows of its
 * day. The bars do not follow the data's keys: explicitation belongs to developingUnderstanding
 * but is drawn under day 1, and day2Progression is drawn under day 3.
 */
export const proceduresTable = (procedures: Procedures): TemplateResult =>
  procedureTable('III. TEACHING AND LEARNING PROCEDURE (DAY 1 TO LAST DAY)', [
    dayBar('📅 DAY 1: ACTIVATING PRIOR KNOWLEDGE & ESTABLISHING LESSON PURPOSE'),
    priorKnowledgeRow(procedures.activatingPriorKnowledge),
    purposeRow(procedures.establishingLessonPurpose, procedures.developingUnderstanding.explicitation),
    dayBar('📅 DAY 2: DEVELOPING UNDERSTANDING (WORKED EXAMPLE & STRUCTURED MATRIX)'),
    developingRow(procedures.developingUnderstanding),
    dayBar('📅 DAY 3: DEEPENING UNDERSTANDING (PRACTICAL ROADMAP & APPLICATION ACTIVITY)'),
    deepeningRow(procedures.developingUnderstanding.day2Progression),
    dayBar('📅 DAY 4 / LAST DAY: MAKING GENERALIZATIONS & REFLECTION'),
    generalizationsRow(procedures.makingGeneralizations),
  ]);
