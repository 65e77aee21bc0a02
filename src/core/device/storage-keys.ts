/**
 * The keys that pages write into the browser's storage, and what clears them. Nobody else spells one. What one person
 * made has its keys in `teacher-keys.ts` and `studio-keys.ts`.
 */
export const KEYS = {
  session: 'ovrana_session',
  teacherSession: 'ovrana_teacher_session',
  backup: 'ovrana_assessment_backup',
  endedCopies: 'ovrana_ended_copies',
  legacyData: 'ovrana_data',
  loggedOut: 'ovrana_logged_out',
  signedOutAt: 'ovrana_teacher_signed_out_at',
  deviceId: 'ovrana_device_id',
  appVersion: 'app_version',
  cachedData: 'ovrana_cached_data',
  release: 'ovrana_version',
  state: 'ovrana_state',
  recordsOwner: 'ovrana_records_owner',
  firstTeacher: 'ovrana_first_teacher',
  firstPupil: 'ovrana_first_pupil',
  // Not among the session's: who looks at the sign-in or the sample lesson meanwhile is still the same person.
  guest: 'signed_out_guest',
  tab: 'tab_name',
  guestHeir: 'ovrana_guest_heir',
  guestSeen: 'ovrana_guest_seen',
  signInNotice: 'sign_in_notice',
  theme: 'theme',
  shellTheme: 'ovrana-theme',
  currentTeacher: 'ovrana_current_teacher',
  teacherProfile: 'ovrana_teacher',
  hostedSession: 'ovrana_hosted_session',
  passwordReset: 'ovrana_password_reset',
  lessonDraft: 'ovrana_lesson_draft_autosave',
  demo: 'isDemo',
  demoStudent: 'demoStudent',

  // Laboratory
  labProgress: 'mapeh-lab-progress',
  labAccess: 'mapeh-lab-access',
  labStep: 'mapeh-lab-step',

  // Administration
  adminToken: 'ovrana_admin_token',

  // App shell
  soundEffects: 'ovr_sound_fx',
  installBannerDismissed: 'ovr_ios_pwa_dismissed',
  cookieConsent: 'ovrana-cookie-consent',
  lastLessonCode: 'ovrana_last_lesson_code',
} as const;

export const PROGRESS_PREFIX = 'ovrana_assessment_progress_';
export const UNSENT_PREFIX = 'ovrana_unsent_';
/** What a tab's store keeps of a teacher's unsaved work, and a phone's storage too. */
export const UNSAVED_PREFIX = 'unsaved_';
const LEGACY_VIOLATIONS_PREFIX = 'ovrana_violations_';
const ATTEMPT_PREFIXES = ['assessment_progress_', 'violations_', 'device_sync_'];

/** One student's attempt at one lesson, as the keys name it. */
export interface AttemptKey {
  lrn: string;
  lessonId: string | number;
  lessonCode?: string;
}

export const progressKey = (lrn: string, lessonCodeOrId: string | number): string =>
  `${PROGRESS_PREFIX}${lrn}_${lessonCodeOrId}`;

/** Where older releases kept an attempt's progress; its question set still counts. */
export const oldProgressKey = (lrn: string, lessonCodeOrId: string | number): string =>
  `assessment_progress_${lrn}_${lessonCodeOrId}`;

/** The draft of one open lesson editor; without an id, what the keys of all drafts begin with. */
export const lessonDraftKey = (id = ''): string => `${KEYS.lessonDraft}_${id}`;

/** A report that a teacher's page may not have heard. */
export const syncBugKey = (lrn: string): string => `sync_bug_${Date.now()}_${lrn}`;

/** The anti-cheat monitor's record of an attempt in this tab. */
export const violationsKey = (lrn: string, lessonId: string | number): string =>
  `violations_${lrn.trim().toLowerCase()}_${String(lessonId).trim()}`;

export const reloadKey = (violations: string): string => `${violations}_reload_detection`;

/** Keys to remove: by name, by how they begin, or all. */
type Keys = { names?: string[]; prefixes?: string[]; containing?: string } | 'all';
type Memory = 'session' | 'results' | 'lessons' | 'students' | 'teacher';

export interface Profile {
  device?: Keys;
  tab?: Keys;
  memory?: Memory[];
  /** removes the progress copies of the session's student; what others have not sent yet stays for them */
  ownProgress?: boolean;
  /** the mark that a person logged out here on purpose */
  loggedOut?: 'set' | 'removed';
}

const sessionCopies: string[] = [KEYS.session, KEYS.backup, KEYS.legacyData];
const loggedOutStudent = {
  device: { names: sessionCopies, prefixes: [LEGACY_VIOLATIONS_PREFIX] },
  ownProgress: true,
  tab: 'all',
  loggedOut: 'set',
} satisfies Profile;
const sessionInTab = {
  names: [KEYS.demo, KEYS.demoStudent] as string[],
  prefixes: ['ovrana_', 'sync_', ...ATTEMPT_PREFIXES],
  containing: 'reload_detection',
} satisfies Profile['tab'];

/**
 * The ways out of a session, and what each of them leaves behind. None touches unsent records, the device
 * id, drafts or preferences.
 */
export const PROFILES = {
  landing: { tab: { names: [KEYS.session], prefixes: ATTEMPT_PREFIXES }, memory: ['session'] },
  staleStart: {
    device: { names: [KEYS.backup, KEYS.legacyData] },
    tab: sessionInTab,
    memory: ['results', 'lessons', 'teacher'],
  },
  studentSignIn: {
    device: { names: [KEYS.legacyData] },
    tab: {
      ...sessionInTab,
      names: [...sessionInTab.names, KEYS.guest],
      prefixes: [...sessionInTab.prefixes, UNSAVED_PREFIX],
    },
    memory: ['session', 'results', 'lessons', 'teacher'],
  },
  clearSession: {
    device: { names: sessionCopies },
    tab: { prefixes: ['ovrana_', ...ATTEMPT_PREFIXES] },
    memory: ['session', 'results'],
    loggedOut: 'set',
  },
  studentLogout: {
    ...loggedOutStudent,
    device: { ...loggedOutStudent.device, names: [...sessionCopies, KEYS.labAccess] },
    memory: ['session', 'results', 'lessons', 'teacher'],
  },
  submitted: {
    device: { names: [...sessionCopies, KEYS.teacherSession] },
    tab: { prefixes: ['ovrana_', 'sync_', ...ATTEMPT_PREFIXES] },
    loggedOut: 'removed',
  },
  leaseLost: { device: { names: sessionCopies }, tab: 'all', memory: ['session'], loggedOut: 'set' },
  teacherReset: { ...loggedOutStudent, memory: ['session'] },
  otherTab: { tab: 'all', memory: ['session'] },
  teacherSignOut: {
    device: { names: [KEYS.session, KEYS.teacherSession] },
    // Whoever runs the site often has both accounts, and only this one's "Logout" in view.
    tab: { names: [KEYS.session, KEYS.adminToken] },
    memory: ['teacher', 'students', 'lessons', 'results'],
    loggedOut: 'set',
  },
} satisfies Record<string, Profile>;

/** The traces of one attempt, once its result is safe on the platform. */
export function resultSaved({ lrn, lessonId, lessonCode }: AttemptKey): Profile {
  const violations = violationsKey(lrn, lessonId);
  return {
    device: {
      names: [
        KEYS.backup,
        progressKey(lrn, lessonId),
        ...(lessonCode ? [progressKey(lrn, lessonCode)] : []),
        `${LEGACY_VIOLATIONS_PREFIX}${lrn}_${lessonId}`,
      ],
    },
    tab: {
      names: [violations, reloadKey(violations), oldProgressKey(lrn, lessonId), `sync_${lrn}_${lessonId}`],
    },
  };
}

/** The traces of an attempt whose result the teacher deleted. The backup may hold another one: see the caller. */
export function resultDeleted({ lrn, lessonId, lessonCode }: AttemptKey): Profile {
  return {
    device: {
      names: [
        oldProgressKey(lrn, lessonId),
        `assessment_result_${lrn}_${lessonId}`,
        progressKey(lrn, lessonId),
        ...(lessonCode ? [progressKey(lrn, lessonCode)] : []),
      ],
    },
    tab: { names: [`assessment_session_${lrn}_${lessonId}`] },
  };
}
