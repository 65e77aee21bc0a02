import './locks.css';
import { type PageOperations, page, wrap } from '../../core/page';
import { API_BASE_URL } from '../../core/settings';
import { adsAreOn, type FeatureKey, type SiteSettings } from '../../domain/admin/site-settings';
import { blockAds } from './block-ads';
import { lockCard, showLockModal, turnVisitorAway } from './lock-views';

const REFRESH_MS = 60_000;
const AFTER_SWITCH_MS = 100;

/** These features are pages of the same name. */
const PAGE_FEATURES: FeatureKey[] = ['ppt-generator', 'sivra-lesson-plan'];

let isStarted = false;

/** The lock that closes the page at an address, if there is one. */
function pageLockAt(address: string): FeatureKey | undefined {
  const name = new URL(address).pathname
    .replace(/(\.html|\/)$/, '')
    .split('/')
    .at(-1);
  return PAGE_FEATURES.find(key => key === name && AppSettings.isFeatureLocked(key));
}

function goBack(isPressed: boolean): void {
  // Two locked pages would send the visitor to each other for ever.
  if (document.referrer)
    location.replace(pageLockAt(document.referrer) ? './teacher-dashboard' : document.referrer);
  else if (history.length > 1) history.back();
  // Opened from the home screen there is nothing to go back to, and no address bar either.
  else if (isPressed) location.replace('./teacher-dashboard');
}

/** Carries the administrator's ads switch and feature locks into a page. Nothing is locked before the first reply. */
export const AppSettings = {
  settings: { ads_enabled: 'true' } as SiteSettings,
  /** a feature that is missing is unlocked */
  locks: {} as Record<string, { locked?: unknown; note?: string | null } | undefined>,

  /** A page with the student's and the teacher's bundle calls this twice. */
  async init(): Promise<void> {
    if (isStarted) return;
    isStarted = true;
    AppSettings.lockDashboardActions();
    AppSettings.hookNavigation();
    setInterval(AppSettings.refresh, REFRESH_MS);
    await AppSettings.refresh();
    AppSettings.checkPageLevelLocks();
  },

  /** A failure keeps the last good values. */
  async fetchSettings(): Promise<void> {
    try {
      const response = await fetch(`${API_BASE_URL}/settings`);
      if (!response.ok) return;
      const { settings, locks } = await response.json();
      AppSettings.settings = settings || { ads_enabled: 'true' };
      AppSettings.locks = locks || {};
    } catch (error) {
      console.warn('⚠️ Could not fetch app settings:', error);
    }
  },

  isFeatureLocked: (featureKey: string): boolean => Boolean(AppSettings.locks[featureKey]?.locked),

  getLockNote: (featureKey: string): string =>
    AppSettings.locks[featureKey]?.note || 'This feature is temporarily locked by the administrator.',

  areAdsEnabled: (): boolean => adsAreOn(AppSettings.settings),

  applyAdsSetting(): void {
    if (!AppSettings.areAdsEnabled()) blockAds();
  },

  /** The guards of actions and the assistant read the locks themselves; only the cards need a pass. */
  applyFeatureLocks: (): void => AppSettings.lockToolCards(),

  lockToolCards(): void {
    for (const key of PAGE_FEATURES.filter(AppSettings.isFeatureLocked)) {
      const card = document.querySelector<HTMLElement>(`.ppt-tool-card[data-page="${key}"]`);
      if (card) AppSettings.applyLockToElement(card, key);
    }
  },

  applyLockToElement: (card: HTMLElement, featureKey: string): void =>
    lockCard(card, AppSettings.getLockNote(featureKey)),

  lockDashboardActions(): void {
    AppSettings.interceptFunction('showAddLessonModal', 'add-lesson');
    AppSettings.interceptFunction('showAddStudentModal', 'add-student');
    AppSettings.interceptFunction('showDashboardSection', 'mapeh-lab', 'mapeh-lab');
    // The lesson plan tab's "Convert to PPT" opens the dashboard's own copy of the generator.
    AppSettings.interceptFunction('pptLoadLessonPlanForPPT', 'ppt-generator');
    // Start also takes over an attempt from another device, whose clock is running.
    wrap('startAssessment', async next => {
      // A class may be waiting for the administrator to unlock it.
      if (AppSettings.isFeatureLocked('assessment')) await AppSettings.fetchSettings();
      if (!AppSettings.isFeatureLocked('assessment') || (await page.hasBegunAttempt())) return next();
      AppSettings.showLockModal('assessment', AppSettings.getLockNote('assessment'));
    });
  },

  interceptFunction(name: keyof PageOperations, featureKey: FeatureKey, matchArg?: string): void {
    wrap(name, (next, ...args) => {
      const isMeant = matchArg === undefined || args[0] === matchArg;
      if (!isMeant || !AppSettings.isFeatureLocked(featureKey)) return next(...args);
      AppSettings.showLockModal(featureKey, AppSettings.getLockNote(featureKey));
    });
  },

  showLockModal: (_featureKey: string, note: string): void => showLockModal(note),

  checkPageLevelLocks(): void {
    const key = pageLockAt(location.href);
    if (key) turnVisitorAway(AppSettings.getLockNote(key), goBack);
  },

  /** The teacher's screens, with their cards, may arrive after the settings. */
  hookNavigation(): void {
    for (const name of ['showPage', 'showDashboardSection'] as const) {
      wrap(name, (next, ...args) => {
        setTimeout(AppSettings.applyFeatureLocks, AFTER_SWITCH_MS);
        return next(...args);
      });
    }
  },

  async refresh(): Promise<void> {
    await AppSettings.fetchSettings();
    AppSettings.applyAdsSetting();
    AppSettings.applyFeatureLocks();
  },
};
