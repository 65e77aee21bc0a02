/*
 * Draws the first two tables of the document, the curriculum part and the learning resources.
 * Values from the model pass through the display helpers, and most are wrapped in editable cells
 * whose path names the field that an edit writes to. The block for the lesson's content is the
 * exception and is drawn without such cells.
 */
import { html, type TemplateResult } from 'lit-html';
import { type LessonExemplar, OBJECTIVES_PATH } from '../../../domain/documents/exemplar';
import type { Fields } from '../../../domain/documents/values';
import { safeAddress } from '../../../domain/links';
import { each, editable, formatList, formatText, lines, notes, plain, splitOnce, when } from './display';

type Curriculum = LessonExemplar['section1_curriculum'];

/**
 * Sets the part before the first colon in bold. "Values: respect: self" gives the label "Values"
 * and leaves " respect: self" whole. A text without a colon becomes all label, and an empty value
 * draws nothing.
 */
function labelled(value: unknown): unknown {
  const [label, rest] = splitOnce(value, ':');
  return when(value, html`<div><strong>${label}:</strong>${rest}</div>`);
}

/**
 * Fields that are not named here gather in `others` and are printed at the end, so extra content
 * from the model still shows. Without a theme, the heading is built from the topic.
 */
const contentBlock = ({ theme, topic, subTopics, domainBehaviors, processes, ...others }: Fields) => html`
  <div><strong>${plain(theme, `Theme: “${plain(topic)}”`)}</strong></div>
  <div>${plain(topic)}</div>
  ${lines(subTopics, '• ')} ${labelled(domainBehaviors)} ${labelled(processes)} ${notes(others)}`;

const row = (label: string, value: TemplateResult) =>
  html`<tr><th class="ex-label" scope="row">${label}</th><td colspan="2">${value}</td></tr>`;

export function curriculumTable(curriculum: Curriculum): TemplateResult {
  // The one name serves both the path and the lookup, so the text shown and the field edited
  // cannot drift apart.
  const cell = (name: keyof Curriculum, label: string) =>
    editable(`section1_curriculum.${name}`, label, formatText(curriculum[name]));
  // Three equal columns, of which the values take two.
  return html`
    <table class="ex-table">
      <tbody>
        <tr><th class="ex-banner" colspan="3" scope="col">I. CURRICULUM CONTENT, STANDARDS, AND LESSON COMPETENCIES</th></tr>
        ${row('A. Content Standards', cell('contentStandards', 'Content Standards'))}
        ${row('B. Performance Standards', cell('performanceStandards', 'Performance Standards'))}
        ${row(
          'C. Learning Competencies and Objectives',
          html`
            <h4>Learning Competencies</h4>
            ${cell('learningCompetency', 'Learning Competencies')}
            <h4>Learning Objectives</h4>
            <p class="ex-aside">In particular, the students should be able to:</p>
            ${editable(OBJECTIVES_PATH, 'Learning Objectives', formatList(curriculum.learningObjectives))}`,
        )}
        ${row('C. Content', contentBlock(curriculum.content))}
        ${row('D. Integration', cell('integration', 'Integration'))}
      </tbody>
    </table>`;
}

/**
 * Only what `safeAddress` accepts becomes a link; other text is shown as it came, without being
 * clickable.
 */
function address(url: unknown): unknown {
  const link = safeAddress(url);
  return link ? html`<a href=${link} target="_blank" rel="noopener noreferrer">${link}</a>` : plain(url);
}

/**
 * Readers count from 1 and the list from 0: the third resource is labelled "Reference 3" but edits
 * `section2_resources.2`. A resource without an address gets no address cell at all.
 */
function resource({ citation, url }: Fields, position: number): TemplateResult {
  const path = `section2_resources.${position - 1}`;
  return html`<div class="ex-resource">
    ${editable(`${path}.citation`, `Reference ${position}`, notes(citation))}
    ${when(url, editable(`${path}.url`, `Address of reference ${position}`, address(url)))}
  </div>`;
}

export const resourcesTable = (resources: unknown[]): TemplateResult => html`
  <table class="ex-table">
    <tbody>
      <tr><th class="ex-banner" scope="col">II. LEARNING RESOURCES</th></tr>
      <tr><td>${each(resources, resource)}</td></tr>
    </tbody>
  </table>`;
