import { html, type TemplateResult } from 'lit-html';
import type { Topic } from '../../domain/laboratory/topic';
import { findById } from '../../ui/elements';
import { loadFailure, loadingLine } from '../loading-line';
import { drawAnew, redrawInPlace } from '../screen';
import { catalogueIcon } from '../screens/catalogue-icons';
import { signedInTeacher } from '../state';
import { fetchCodes, teacherLabCache } from './cache';

export type TabName = 'codes' | 'assessments' | 'results';

export const panelOf = (tab: TabName): HTMLElement | null => findById(`mlab-teacher-${tab}`);

export const figures = (values: Record<string, string | number>): TemplateResult => html`
  <dl class="figures">
    ${Object.entries(values).map(([label, value]) => html`<div class="card"><dt>${label}</dt><dd>${value}</dd></div>`)}
  </dl>
`;

export const topicEmblem = (topic?: Topic): TemplateResult =>
  html`
    <span class="symbol mlab-emblem" .style=${`--emblem: ${topic?.domainColor || '#4f46e5'}`}>
      ${catalogueIcon(topic?.domainIcon)}
    </span>
  `;

/** Stands in for a figure whose list could not be read. */
export const UNKNOWN = '–';

/** The fields that narrow a tab's list. */
const filtersOf = (panel: HTMLElement) => [
  ...panel.querySelectorAll<HTMLInputElement>('[type="search"], #mlab-results-filter'),
];
const chosenIn = (panel: HTMLElement) => filtersOf(panel).map(({ value }) => value);

/** Draws a view. After a newer load, or for another teacher, it doesn't even call the view. */
export type Show = (view: () => TemplateResult) => void;

const loads = new WeakMap<HTMLElement, object>();

function showLater(panel: HTMLElement, chosen: () => string[]): Show {
  const teacher = signedInTeacher();
  const load = {};
  loads.set(panel, load);
  return view => {
    if (!panel.isConnected || loads.get(panel) !== load || teacher !== signedInTeacher()) return;
    const values = chosen();
    redrawInPlace(view(), panel);
    // A teacher grades one laboratory after the other, and new rows are to follow her filters too.
    filtersOf(panel).forEach((filter, index) => {
      if (!values[index]) return;
      filter.value = values[index];
      filter.dispatchEvent(new Event(filter.type === 'search' ? 'input' : 'change'));
    });
  };
}

/** Shows a tab's loading line until there is a view. */
export function beginLoad(tab: TabName, loadingText: string): Show {
  const panel = panelOf(tab);
  if (!panel || !signedInTeacher()) return () => {};
  const chosen = chosenIn(panel);
  drawAnew(loadingLine(loadingText), panel);
  return showLater(panel, () => chosen);
}

/** Keeps a tab's rows and fields for good: the teacher goes on typing while the last grade is being saved. */
export function beginRefresh(tab: TabName): Show {
  const panel = panelOf(tab);
  return panel && signedInTeacher() ? showLater(panel, () => chosenIn(panel)) : () => {};
}

/** What a tab shows in place of itself when there are no codes to work from; null when there are. */
export async function noticeWithoutCodes(retry: () => unknown): Promise<TemplateResult | null> {
  if (!teacherLabCache().hasCodes && !(await fetchCodes()))
    return loadFailure('Failed to load lab codes.', retry);
  if (teacherLabCache().codes.length) return null;
  return html`<p class="empty-state">No lab codes yet. Create a code in the Lab Codes tab first.</p>`;
}
