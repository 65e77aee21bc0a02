/*
 * Draws the frame of the Laboratory Manager, with its tabs and their empty panels, and leaves the
 * content of each panel to the module of that tab. Opening the manager shows and loads the codes;
 * the other two tabs load whenever they are chosen. On import it also fills in `teacherView` and
 * adds the handlers of all its parts to the facade, so it must have been imported before those are
 * used.
 */
import { html } from 'lit-html';
import { findById } from '../../ui/elements';
import { focusHeading } from '../../ui/focus-heading';
import * as builder from '../assessments/builder';
import * as form from '../assessments/form-editor';
import { addToFacade } from '../facade';
import { drawAnew, getRoot } from '../screen';
import { signedInTeacher, state } from '../state';
import { cleanupSimulations } from '../studios';
import { teacherView } from '../teacher-view';
import * as assessments from './assessments-tab';
import { codeOfTopic } from './cache';
import * as codes from './codes-tab';
import { panelOf, type TabName } from './panel';
import * as results from './results-tab';
import { _previewDriveLink } from './submitted-link';
import './manager.css';

/**
 * Sets the order of the tabs. The names also build the ids `tab-…` and `mlab-teacher-…`, which
 * link each button to its panel.
 */
const TABS: [TabName, string][] = [
  ['codes', 'Lab Codes'],
  ['assessments', 'Assessments'],
  ['results', 'Results'],
];

const tabButton = ([name, label]: [TabName, string]) => html`
  <button
    id="tab-${name}"
    class="btn"
    type="button"
    role="tab"
    aria-controls="mlab-teacher-${name}"
    @click=${() => _switchTeacherTab(name)}
  >
    ${label}
  </button>
`;

const manager = () => html`
  <div class="mlab-manager stack">
    <div>
      <h2>Laboratory Manager</h2>
      <p class="hint">
        Create lab codes, track student progress, build assessments, and view submitted output links.
      </p>
    </div>
    <div class="tabs" role="tablist" aria-label="Laboratory Manager">${TABS.map(tabButton)}</div>
    ${TABS.map(
      ([name]) =>
        html`<div id="mlab-teacher-${name}" class="stack" role="tabpanel" aria-labelledby="tab-${name}"></div>`,
    )}
  </div>
`;

async function _switchTeacherTab(chosen: TabName): Promise<void> {
  for (const [name] of TABS) {
    findById(`tab-${name}`)?.classList.toggle('active', name === chosen);
    findById(`tab-${name}`)?.setAttribute('aria-selected', String(name === chosen));
    panelOf(name)?.toggleAttribute('hidden', name !== chosen);
  }
  // The codes are not loaded here: `renderTeacherLabDashboard` does so once, and their drawn cards
  // merely reappear.
  if (chosen === 'assessments') await assessments.loadTeacherLabAssessments();
  if (chosen === 'results') await results.loadTeacherLabResults();
}

export async function renderTeacherLabDashboard(): Promise<void> {
  const root = getRoot();
  if (!root) return;
  if (!signedInTeacher()) return void drawAnew(html`<p class="empty-state">Teacher not logged in.</p>`, root);
  drawAnew(manager(), root);
  // Without a load to wait for, this runs through at once, so the panel is visible before the
  // codes are requested.
  void _switchTeacherTab('codes');
  await codes.loadTeacherLabCodes();
}

function _closeExploreLab(): void {
  // Ends the simulations while the state still names the topic they belong to.
  cleanupSimulations();
  Object.assign(state, { teacherMode: false, exploreLabCodeId: null, currentTopic: null, currentStep: 0 });
  // Not awaited: the frame is drawn before its first wait, so the heading is already there to take
  // the focus.
  void renderTeacherLabDashboard();
  focusHeading(getRoot());
}

// Fills the existing object instead of replacing it, so modules that already hold `teacherView`
// get these functions too.
Object.assign(teacherView, {
  codeIdOf: topicId => codeOfTopic(topicId)?.id ?? null,
  loadAssessmentEditor: builder.loadTeacherAssessmentEditor,
  close: _closeExploreLab,
} satisfies typeof teacherView);

// Of two handlers with the same name the later one would win, so names must differ between the
// parts.
addToFacade({
  _switchTeacherTab,
  _closeExploreLab,
  _previewDriveLink,
  ...codes.handlers,
  ...assessments.handlers,
  ...results.handlers,
  ...form.handlers,
  ...builder.handlers,
});
