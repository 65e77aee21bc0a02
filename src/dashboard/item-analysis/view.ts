/*
 * Draws an item analysis into three places of the page: summary cards, item table and remedial
 * section. The display functions take the finished analysis, build lit-html templates from the
 * small helpers and pass them to draw, which replaces what the place held. No state is kept
 * between calls, so they can run in any order and again with new data. Bound values arrive as
 * text, so markup in a question shows as characters.
 */
import { html, nothing, render, type TemplateResult } from 'lit-html';
import type { ItemAnalysisData, ItemStatistic } from '../../domain/reports/item-analysis';

/**
 * Each call renders into an empty fragment and moves the nodes over, so markup that the element
 * already had goes too, and lit-html has no earlier drawing to compare with. An id that is not on
 * the page is passed over silently.
 */
function draw(id: string, content: unknown): void {
  const fresh = new DocumentFragment();
  render(content, fresh);
  document.getElementById(id)?.replaceChildren(fresh);
}

/**
 * All three places are written, so that no cards or remedial list of an earlier analysis stay
 * beside the reason.
 */
export function showNoAnalysis(reason: string): void {
  draw('ia-summary-cards', nothing);
  draw('ia-content', html`<p class="empty-state">${reason}</p>`);
  draw('ia-remedial', nothing);
}

/** Results of older files may hold a score without any answers. */
export const noItems = ({ studentDetails }: ItemAnalysisData): string =>
  studentDetails.length
    ? 'Essays are not analyzed, and these results have no other answers.'
    : 'These results have no answers to analyze.';

const card = (caption: string, value: number | string): TemplateResult =>
  html`<div class="card"><dt>${caption}</dt><dd>${value}</dd></div>`;

/**
 * The average is a fraction here: 0.625 becomes 62.5 and shows as 63%. An item's successRate is a
 * percentage already.
 */
export function displaySummaryCards(analysis: ItemAnalysisData): void {
  draw(
    'ia-summary-cards',
    html`<dl class="figures">
      ${card('Total Students', analysis.totalStudents)} ${card('Total Items', analysis.totalItems)}
      ${card('Avg. Difficulty', `${Math.round(analysis.averageDifficulty * 100)}%`)}
      ${card('Items Needing Remediation', analysis.remedialItems.length)}
    </dl>`,
  );
}

/**
 * Both badges of a row take their look from here. The keys are also the only levels that
 * levelBadge accepts, so a new level needs its entry first.
 */
const LOOKS = {
  'Very Easy': 'ok',
  Average: 'info',
  Difficult: 'danger',
  Excellent: 'ok',
  Good: 'info',
  Fair: 'warn',
  Poor: 'danger',
};

export const levelBadge = (level: keyof typeof LOOKS, text: string = level): TemplateResult =>
  html`<span class="badge ${LOOKS[level]}">${text}</span>`;

const correct = ({ correctCount, totalResponses }: ItemStatistic) => `${correctCount}/${totalResponses}`;

/**
 * The limit of 60 also stands in reasonOf and in the remedial notices; 60 itself counts as high.
 */
const rate = ({ successRate }: ItemStatistic): TemplateResult =>
  html`<td class="rate ${successRate < 60 ? 'low' : 'high'}" data-label="Success Rate">${successRate}%</td>`;

const itemRow = (item: ItemStatistic): TemplateResult => html`
  <tr class=${item.needsRemedial ? 'remedial' : ''}>
    <td class="item-number">${item.itemNumber}</td>
    <td class="question">${item.question}</td>
    <td data-label="Key">${item.correctLetter.toUpperCase() || item.correctAnswer || '-'}</td>
    <td data-label="Correct">${correct(item)}</td>
    ${rate(item)}
    <td data-label="Difficulty">${levelBadge(item.difficultyLevel)}</td>
    <td data-label="Discrimination">${levelBadge(item.discriminationLevel)}</td>
    <td class="verdict">${item.needsRemedial ? '🔧 Remedial' : '✅ Good'}</td>
  </tr>
`;

const table = (label: string, headings: string[], rows: TemplateResult[]): TemplateResult => html`
  <div class="table-box" role="region" aria-label=${label} tabindex="0">
    <table class="table items">
      <thead>
        <tr>${headings.map(heading => html`<th scope="col">${heading}</th>`)}</tr>
      </thead>
      <tbody>${rows}</tbody>
    </table>
  </div>
`;

/**
 * Same order as the eight cells of itemRow; a column has to change in both places.
 */
const ITEM_HEADINGS = [
  ...['Item #', 'Question', 'Key', 'Correct', 'Success Rate'],
  ...['Difficulty', 'Discrimination', 'Action'],
];

export function displayItemAnalysisTable({ items }: ItemAnalysisData): void {
  draw(
    'ia-content',
    html`<h3>📊 Item-by-Item Analysis (Diagnostic Standard)</h3>${table('Items', ITEM_HEADINGS, items.map(itemRow))}`,
  );
}

/** Why an item is to be taught again; the report names the limits too. */
export function reasonOf(item: ItemStatistic, limits = { mastery: '', discrimination: '' }): string {
  // The texts of the limits are appended as they are, so a caller brings its own leading space. A
  // rate of exactly 60 or an index of exactly 0.2 gives no reason.
  const reasons = [
    item.successRate < 60 && `Low mastery${limits.mastery}`,
    item.discriminationIndex < 0.2 && `Poor discrimination${limits.discrimination}`,
  ];
  // A limit that is met leaves false, which the filter drops: rate 45 with index 0.1 gives "Low
  // mastery + Poor discrimination", 45 with 0.3 only the first, 80 with 0.3 an empty text.
  return reasons.filter(Boolean).join(' + ');
}

/**
 * A text of 100 characters stays whole; one of 101 becomes its first 100 and three dots.
 */
const shortened = (text: string) => (text.length > 100 ? `${text.slice(0, 100)}...` : text);

const remedialRow = (item: ItemStatistic): TemplateResult => html`
  <tr>
    <td class="item-number">${item.itemNumber}</td>
    <td class="question">${shortened(item.question)}</td>
    <td data-label="Correct">${correct(item)}</td>
    ${rate(item)}
    <td>${reasonOf(item)}</td>
  </tr>
`;

const REMEDIAL_HEADINGS = ['Item #', 'Topic / Question', 'Correct', 'Success Rate', 'Reason'];

const recommendations = html`
  <div class="card advice">
    <h3>💡 Remedial Teaching Recommendations:</h3>
    <ul>
      <li><strong>Re-teach the topics</strong> covered in the items listed above.</li>
      <li><strong>Provide additional practice exercises</strong> for items with success rates below 40%.</li>
      <li><strong>Review question quality</strong> for items with poor discrimination.</li>
      <li><strong>Conduct focused group activities</strong> targeting the specific competencies tested.</li>
      <li><strong>Re-assess after remediation</strong> to verify improvement in student mastery.</li>
    </ul>
  </div>
`;

export function displayRemedialRecommendations({ remedialItems }: ItemAnalysisData): void {
  if (!remedialItems.length) {
    draw(
      'ia-remedial',
      html`<div class="notice ok plain">
        <h3>No Remedial Teaching Needed</h3>
        <p>All items have acceptable success rates (≥60%) and discrimination indices (≥0.20).</p>
      </div>`,
    );
    // Without this return, a table with no rows would replace the notice at once.
    return;
  }
  draw(
    'ia-remedial',
    html`<div class="notice warn plain">
        <h3>Topics / Items Needing Remedial Teaching (${remedialItems.length})</h3>
        <p>
          The following items have low success rates (&lt;60%) or poor discrimination (&lt;0.20). These topics
          require remedial instruction:
        </p>
      </div>
      ${table('Items for remedial teaching', REMEDIAL_HEADINGS, remedialItems.map(remedialRow))} ${recommendations}`,
  );
}
