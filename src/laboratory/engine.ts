import { nothing } from 'lit-html';
import { isStorageBlocked } from '../core/device/browser-storage';
import { KEYS } from '../core/device/storage-keys';
import { publish, wrap } from '../core/page';
import { retryImport } from '../core/retry-import';
import { messageOf } from '../domain/basics/errors';
import { findTopic, MAPEH_TOPICS } from '../domain/laboratory/catalogue';
import { ZERIN_STEPS } from '../domain/laboratory/cycle';
import { DOMAINS } from '../domain/laboratory/domains';
import { sameEntrant } from '../domain/laboratory/records';
import type { Topic } from '../domain/laboratory/topic';
import { isOffline } from './api';
import {
  _closeLabAssessment,
  _startLabAssessment,
  _submitLabAssessment,
} from './assessments/student-assessment';
import { _answerQuiz, _answerTF, _checkpoint } from './blocks/choices';
import { _checkFill } from './blocks/fill-blank';
import { _checkMatching } from './blocks/matching';
import { _checkOrdering } from './blocks/ordering';
import { _submitLink } from './blocks/output-link';
import { _calcRubric, _saveCheck } from './blocks/self-checks';
import { closeLabDialogs } from './dialog';
import { addToFacade, DEFAULT_ROOT } from './facade';
import { linksSettled, waitingLink } from './link-sender';
import { importFailureLine, loadingLine } from './loading-line';
import {
  _toggleComplete,
  getTopicProgress,
  markStepComplete,
  onProgressChange,
  syncLabProgress,
} from './progress';
import { drawAnew, getRoot } from './screen';
import { addGateMessage, askWhoIsHere, renderAccessGate, submitAccess } from './screens/gate';
import { renderStep } from './screens/step-page';
import { renderTopicList, selectTopic } from './screens/topic-list';
import { goToStep, renderTopicDetail, showProgress } from './screens/topic-page';
import {
  clearLabAccess,
  isTabOf,
  loadStores,
  setCurrentStep,
  signedInTeacher,
  state,
  studentAccess,
} from './state';
import { cleanupSimulations } from './studios';
import './laboratory.css';

/** The teacher that the root was last drawn for. */
let drawnFor: string | null = null;
let manager: typeof import('./manager') | undefined;

async function showManager(root: HTMLElement): Promise<void> {
  const isShown = drawAnew(loadingLine('Loading laboratory...'), root);
  try {
    manager ??= await retryImport(() => import('./manager'), { silent: true });
  } catch (error) {
    if (isShown())
      drawAnew(
        importFailureLine(error, messageOf(error), () => init(root.id)),
        root,
      );
    return;
  }
  if (isShown()) await manager.renderTeacherLabDashboard();
}

/** Nothing of the last visit may be left for the next person: no preview, dialog or markup in another root. */
function endLastVisit(): void {
  cleanupSimulations();
  closeLabDialogs();
  const formerRoot = getRoot();
  if (formerRoot) drawAnew(nothing, formerRoot);
  if (state.teacherMode) state.currentStep = 0;
  Object.assign(state, {
    teacherMode: false,
    exploreLabCodeId: null,
    currentTopic: null,
    previewProgress: {},
  });
}

export async function init(containerId?: string): Promise<void> {
  endLastVisit();
  state.rootId = containerId || DEFAULT_ROOT;
  loadStores();
  drawnFor = signedInTeacher();
  const root = getRoot();
  if (!root) return;
  if (drawnFor) return showManager(root);
  const access = state.labAccess;
  const topic = findTopic(access?.topic_id);
  if (!access || !topic) return renderAccessGate();
  if (isTabOf(access)) return reopen(topic);
  state.currentStep = 0;
  askWhoIsHere(access.student_name, {
    stay: () => reopen(topic),
    leave: () => mayExit() && endAdmission(),
  });
}

/** Another device may have ticked steps since, and a code that is closed later no longer tells which. */
function reopen(topic: Topic): void {
  setCurrentStep(state.currentStep);
  renderTopicDetail(topic);
  syncLabProgress();
}

const mayExit = () =>
  !isOffline() ||
  confirm('You are offline. To come back into the laboratory, you will need a connection. Exit now?');

function endAdmission(): void {
  clearLabAccess();
  state.currentTopic = null;
  renderAccessGate();
}

const LINK_WAITS =
  'Your link has not reached your teacher yet. Enter the laboratory again once you are online to hand it in.';

function logoutLab(): void {
  const access = studentAccess();
  syncLabProgress();
  endAdmission();
  void linksSettled().then(() => access && waitingLink(access) && addGateMessage(LINK_WAITS));
}

/** For a student, "Exit Laboratory" and "Finish" both end the admission. */
function backToTopics(): void {
  if (studentAccess() && !mayExit()) return;
  cleanupSimulations();
  scrollTo({ top: 0 });
  if (studentAccess()) logoutLab();
  else {
    state.currentTopic = null;
    renderTopicList();
  }
}

const members = {
  selectTopic,
  backToTopics,
  goToStep,
  renderTopicList,
  renderTopicDetail,
  renderStep,
  _state: state,
  _markStepComplete: markStepComplete,
  _getTopicProgress: getTopicProgress,
  _toggleComplete,
  _saveCheck,
  _answerQuiz,
  _answerTF,
  _checkFill,
  _checkMatching,
  _checkOrdering,
  _calcRubric,
  _checkpoint,
  _submitAccess: submitAccess,
  _submitLink,
  _startLabAssessment,
  _closeLabAssessment,
  _submitLabAssessment,
};
type Members = typeof members;
declare module './facade' {
  interface Laboratory extends Members {}
}
addToFacade({ init, ...members });
publish({ MAPEH_LAB_DATA: { ZERIN_STEPS, DOMAINS, MAPEH_TOPICS } });
onProgressChange(showProgress);
document.addEventListener('unsent-changed', showProgress);

/** Memory must follow the device, or this page's next tick would erase another's ticks or go to the next student. */
function followDevice(isAccessChanged: boolean): void {
  const before = state.labAccess;
  if (isAccessChanged) state.labAccess = null;
  loadStores();
  const after = state.labAccess;
  const isSameStudent = before && after ? sameEntrant(before, after) : before === after;
  if (isSameStudent || signedInTeacher()) showProgress();
  else void init(state.rootId);
}

addEventListener('storage', ({ key }) => {
  if (key === KEYS.labAccess || key === KEYS.labProgress) followDevice(key === KEYS.labAccess);
});

// A page that the browser has kept for its Back button hears of nothing meanwhile.
addEventListener('pageshow', ({ persisted }) => {
  if (persisted && !isStorageBlocked()) followDevice(true);
});

// The next student would find the laboratory open, with all that this one has made there.
wrap('studentLogout', (next, ...args) => {
  cleanupSimulations();
  if (state.labAccess) logoutLab();
  return next(...args);
});

// A sign-out redraws neither root, and the next person would find the manager there.
wrap('showPage', (next, ...args) => {
  if (drawnFor && drawnFor !== signedInTeacher()) {
    drawnFor = null;
    // The dashboard calls `init` itself whenever its section is opened.
    if (state.rootId === DEFAULT_ROOT) endLastVisit();
    else void init(state.rootId);
  }
  return next(...args);
});
