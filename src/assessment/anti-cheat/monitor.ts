import { readJson, readKey, removeKey, writeKey } from '../../core/device/browser-storage';
import { reloadKey, violationsKey } from '../../core/device/storage-keys';
import { isStoredPage } from '../../core/device/stored-page';
import { page } from '../../core/page';
import { serverNow } from '../../core/platform-time';
import { canAnswer, currentSession } from '../../core/session/session';
import { MAX_VIOLATIONS } from '../../domain/attempts/max-violations';
import {
  readReport,
  type ViolationLogEntry,
  type ViolationReport,
} from '../../domain/attempts/violation-report';
import { listFromJson } from '../../domain/basics/wire';
import { findById } from '../../ui/elements';
import { positionStickyTimer } from '../attempt/countdown';
import { ownRow } from '../attempt/own-row';
import { areQuestionsOnDisplay } from '../screen';
import { addTabChangeDetection } from './absences';
import { addCopyPasteDisabling } from './copy-protection';
import { createViolationCounter, hideViolationCounter, updateViolationList } from './counter';
import { showActivationNotice, showLimitReached, showViolationWarning } from './notices';
import { keepFocusOnPage } from './page-focus';
import { addScreenshotDetection } from './screenshots';
import { VIOLATION_TYPES } from './violation-types';
import { addResizeDetection } from './window-size';

/** One key or gesture reaches several listeners. */
const SAME_MS = 1200;
const STAYING_MS = 1000;

type Violation = Pick<ViolationLogEntry, 'type' | 'details'>;

interface ViolationSnapshot {
  violations: number;
  violationLog: ViolationLogEntry[];
  uncounted?: Violation[];
  timestamp: number;
}

/** Watches a running attempt while its questions are on display. */
class AntiCheat {
  isActive = false;
  /** the page is being left or reloaded: what hides now is no violation */
  isReloading = false;
  readonly maxViolations = MAX_VIOLATIONS;
  readonly violationTypes = VIOLATION_TYPES;
  violations = 0;
  violationLog: ViolationLogEntry[] = [];
  /** what has happened since a page load brought the attempt back; it counts with the next answer */
  private uncounted: Violation[] = [];
  private lastViolation = { type: '', time: 0 };
  private listeners = new AbortController();

  getViolationKey(): string | null {
    const { student, lesson } = currentSession;
    return student && lesson ? violationsKey(student.lrn, lesson.id) : null;
  }

  saveViolations(): void {
    const key = this.getViolationKey();
    if (!key) return;
    const { violations, violationLog, uncounted } = this;
    const snapshot: ViolationSnapshot = { violations, violationLog, uncounted, timestamp: Date.now() };
    writeKey('sessionStorage', key, JSON.stringify(snapshot));
  }

  /** Takes count and log of a record, each where it tells more: neither ever goes back. */
  private merge(report: ViolationReport | null | undefined): void {
    if (!report) return;
    const { totalViolations, violationLog } = report;
    this.violations = Math.max(this.violations, totalViolations);
    if (violationLog.length > this.violationLog.length) this.violationLog = [...violationLog];
  }

  loadViolations(): void {
    const key = this.getViolationKey();
    const snapshot = key ? readJson<ViolationSnapshot>('sessionStorage', key) : null;
    this.merge(readReport(snapshot));
    if (!this.uncounted.length) this.uncounted = listFromJson(snapshot?.uncounted);
    this.takeReport(ownRow()?.violationReport);
  }

  /** What the attempt's row or this device's copy of it knows: violations counted on another device or before a reload. */
  takeReport(report: ViolationReport | null | undefined): void {
    this.merge(report);
    if (this.violations) this.saveViolations();
    this.updateViolationCounter();
  }

  clearViolations(): void {
    const key = this.getViolationKey();
    if (key) removeKey('sessionStorage', key);
    this.violations = 0;
    this.violationLog = [];
    this.uncounted = [];
    this.lastViolation = { type: '', time: 0 };
  }

  clearViolationsOnCompletion(): void {
    this.clearViolations();
  }

  activate(): void {
    if (this.isActive) {
      this.loadViolations();
      return;
    }
    if (!areQuestionsOnDisplay()) return;
    this.isActive = true;
    this.isReloading = false;
    positionStickyTimer();
    createViolationCounter();
    this.loadViolations();
    // A violation that is found at once stands before this notice.
    showActivationNotice();

    this.listeners = new AbortController();
    this.checkForReload();
    const { signal } = this.listeners;
    const watch = {
      signal,
      record: (type: keyof typeof VIOLATION_TYPES, details: string) =>
        this.recordViolation(VIOLATION_TYPES[type], details),
      isReloading: () => this.isReloading,
    };
    addTabChangeDetection(watch);
    addScreenshotDetection(watch);
    addResizeDetection(watch);
    addCopyPasteDisabling(signal);
    keepFocusOnPage(watch);
    window.addEventListener('beforeunload', () => this.handleBeforeUnload(), { signal });
    // Whoever leaves for another site and presses Back may get this very page again, from the browser's memory.
    window.addEventListener('pageshow', ({ persisted }) => persisted && this.checkForReload(), {
      signal,
    });
    document.addEventListener('visibilitychange', () => this.markPage(), { signal });
    // Not at each key: at the limit, the first one would hand in half a word.
    findById('assessment-section')?.addEventListener('change', () => this.countUncounted(), { signal });
  }

  /** Who chooses to stay is watched again: the outer timer runs once the browser's question is closed. */
  private handleBeforeUnload(): void {
    this.isReloading = true;
    setTimeout(() =>
      setTimeout(() => {
        this.isReloading = false;
      }, STAYING_MS),
    );
  }

  /**
   * The mark stands while the monitor is on. A page that goes away leaves it, and the next one in this tab finds it. Phones
   * drop pages that are out of sight: an absence that has cost a violation already costs none for that.
   */
  private markPage(state: 'true' | 'counted' = 'true'): void {
    const key = this.getViolationKey();
    if (key && (!document.hidden || state === 'counted')) writeKey('sessionStorage', reloadKey(key), state);
  }

  private checkForReload(): void {
    const key = this.getViolationKey();
    if (!key) return;
    // A phone with a signal that carries nothing still calls itself online.
    const isReload =
      readKey('sessionStorage', reloadKey(key)) === 'true' && navigator.onLine && !isStoredPage();
    this.markPage();
    if (!isReload) return;
    this.recordViolation(
      VIOLATION_TYPES.PAGE_RELOAD,
      'Student reloaded/refreshed the page during assessment',
    );
  }

  deactivate(): void {
    if (!this.isActive) return;
    this.isActive = false;
    const key = this.getViolationKey();
    if (key) removeKey('sessionStorage', reloadKey(key));
    this.listeners.abort();
    hideViolationCounter();
    document.getElementById('sticky-timer')?.toggleAttribute('hidden', true);
  }

  /** Told to the teacher; costs nothing by itself. */
  note(type: string, details: string, devices = {}): ViolationLogEntry {
    const timestamp = new Date(serverNow()).toISOString();
    const entry = { type, details, timestamp, count: this.violations, ...devices };
    this.violationLog.push(entry);
    this.saveViolations();
    return entry;
  }

  /** One reload and the first absence: a child who thinks for long lets the screen go dark more than once. */
  private keepUncounted(violation: Violation): void {
    const isReload = ({ type }: Violation) => type === VIOLATION_TYPES.PAGE_RELOAD;
    if (this.uncounted.some(kept => isReload(kept) === isReload(violation))) return;
    this.uncounted.push(violation);
    this.saveViolations();
  }

  /** After "Not you?": it was another student who has opened the page. */
  dropUncounted(): void {
    this.uncounted = [];
    this.saveViolations();
  }

  private countUncounted(): void {
    currentSession.isBroughtBack = false;
    for (const { type, details } of this.uncounted.splice(0)) this.recordViolation(type, details);
  }

  recordViolation(type: string, details = ''): void {
    if (!this.isActive || !areQuestionsOnDisplay()) return;
    if (currentSession.isBroughtBack) {
      if (document.hidden) this.markPage('counted');
      this.keepUncounted({ type, details });
      return;
    }
    const now = Date.now();
    if (type === this.lastViolation.type && Math.abs(now - this.lastViolation.time) < SAME_MS) return;
    this.lastViolation = { type, time: now };
    this.violations += 1;
    this.note(type, details);
    if (document.hidden) this.markPage('counted');
    void page.saveAssessmentProgress();
    this.updateViolationCounter();
    showViolationWarning(type, Math.max(0, MAX_VIOLATIONS - this.violations));
    if (this.violations >= MAX_VIOLATIONS) this.triggerAutoSubmit();
  }

  /** A change of device is told to the teacher and costs nothing. */
  recordDeviceSwitch(oldDeviceId?: string | null, newDeviceId?: string | null, switchCount = 1): void {
    currentSession.deviceSwitchCount = switchCount;
    this.note('device_switch', `Transferred to new device (Switch #${switchCount})`, {
      oldDeviceId: oldDeviceId?.slice(0, 12) || 'Device A',
      newDeviceId: newDeviceId?.slice(0, 12) || 'Device B',
    });
  }

  getViolationReport(): ViolationReport {
    const { deviceSwitchCount = 0 } = currentSession;
    return {
      totalViolations: this.violations,
      violationLog: this.violationLog,
      maxViolationsReached: this.violations >= MAX_VIOLATIONS,
      deviceSwitched: deviceSwitchCount > 0,
      deviceSwitchCount,
    };
  }

  updateViolationCounter(): void {
    updateViolationList(this.violations, this.violationLog);
  }

  triggerAutoSubmit(): void {
    if (!canAnswer()) return;
    showLimitReached();
    void this.executeAutoSubmit();
  }

  async executeAutoSubmit(): Promise<void> {
    await page.submitQuiz({
      preventDefault() {},
      target: {
        dataset: {
          autoSubmit: 'violation',
          autoSubmitReason: `Maximum violations reached (${MAX_VIOLATIONS}/${MAX_VIOLATIONS})`,
        },
      },
    });
  }

  /** For the support staff's console. Only the reason "violation" does anything. */
  async forceSubmitAssessment(reason: string): Promise<void> {
    if (reason === 'violation') await this.executeAutoSubmit();
  }
}

export const antiCheat = new AntiCheat();
