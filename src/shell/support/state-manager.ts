/*
 * Keeps a tree of values that is read and written by dotted paths such as
 * `currentSession.student`. `set` writes the value, tells the subscribers and then saves; `update`
 * goes through `set`. Only the teacher and the session are written to localStorage, and `init`
 * reads them back. The state is one shared object, so a write made directly to it is neither
 * announced nor saved.
 */
import { readKey, removeKey, writeKeyOrThrow } from '../../core/device/browser-storage';
import { KEYS } from '../../core/device/storage-keys';
import { Logger } from './logger';

// biome-ignore lint/suspicious/noExplicitAny: a tree that holds whatever is put into it
type Tree = Record<string, any>;
type Subscriber = (newValue: unknown, oldValue: unknown, path: string) => void;

/**
 * Built anew on each call, since `set` writes into the nested objects; a shared default would keep
 * the values of an earlier session.
 */
const defaultSession = (): Tree => ({
  student: null,
  lesson: null,
  assessmentStarted: false,
  showingResults: false,
  completedResult: null,
  currentAnswers: {},
  currentQuizPage: 1,
  totalQuizPages: 1,
  quizStartTime: null,
  timerInterval: null,
  autoSaveInterval: null,
  youtubePlayer: null,
  videoCheckInterval: null,
  videoCompleted: false,
  isRewatching: false,
});

const emptyRecords = (): Tree => ({
  currentTeacher: null,
  currentStudent: null,
  currentSession: defaultSession(),
  students: [],
  lessons: [],
  results: [],
});

/** A tree of values under dotted paths, with subscribers. The teacher and the session outlive a reload. */
export const StateManager = {
  state: {
    ...emptyRecords(),
    activeModal: null,
    activeDashboardSection: 'overview',
    isLoading: false,
    antiCheat: { isActive: false, violations: 0, violationLog: [] },
    deviceSync: { isActive: false },
    dashboardSync: { isActive: false },
  } as Tree,
  subscribers: [] as { path: string; callback: Subscriber }[],

  init(): void {
    StateManager.loadFromStorage();
    Logger.info('StateManager initialized');
  },

  // A missing or null step ends in undefined instead of an error.
  get: (path: string): unknown =>
    path.split('.').reduce<Tree | undefined>((value, key) => value?.[key], StateManager.state),

  set(path: string, value: unknown): void {
    const keys = path.split('.');
    const last = keys.pop()!;
    let parent = StateManager.state;
    // Missing steps are created on the way: `a.b.c` set to 1 on an empty tree gives `{ a: { b: {
    // c: 1 } } }`. A step that holds null is replaced by an object too.
    for (const key of keys) parent = parent[key] ||= {};
    const oldValue = parent[last];
    parent[last] = value;
    StateManager.notify(path, value, oldValue);
    StateManager.saveToStorage();
  },

  update(path: string, updater: (value: unknown) => unknown): void {
    StateManager.set(path, updater(StateManager.get(path)));
  },

  subscribe(path: string, callback: Subscriber): () => void {
    StateManager.subscribers.push({ path, callback });
    // Removes each entry with this path and callback, so a callback subscribed twice leaves
    // altogether. The filter makes a new array, and a `notify` under way goes on over the old one.
    return () => {
      StateManager.subscribers = StateManager.subscribers.filter(
        subscriber => subscriber.path !== path || subscriber.callback !== callback,
      );
    };
  },

  notify(path: string, newValue: unknown, oldValue: unknown): void {
    for (const subscriber of StateManager.subscribers) {
      // Paths must be equal: a change of `currentSession.student` isn't told to subscribers of
      // `currentSession`.
      if (subscriber.path !== path && subscriber.path !== '*') continue;
      try {
        subscriber.callback(newValue, oldValue, path);
      } catch (error) {
        // The error stops here, so the other subscribers still hear of the change and `set` goes
        // on to save.
        Logger.error('Error in state subscriber:', error);
      }
    }
  },

  saveToStorage(): void {
    const { currentTeacher, currentSession } = StateManager.state;
    try {
      writeKeyOrThrow('localStorage', KEYS.state, JSON.stringify({ currentTeacher, currentSession }));
    } catch (error) {
      Logger.error('Failed to save state to storage:', error);
    }
  },

  loadFromStorage(): void {
    try {
      const text = readKey('localStorage', KEYS.state);
      if (!text) return;
      const { currentTeacher, currentSession } = JSON.parse(text);
      Object.assign(StateManager.state, { currentTeacher, currentSession });
    } catch (error) {
      Logger.error('Failed to load state from storage:', error);
    }
  },

  clear(): void {
    // Only the records go back to empty; parts that `emptyRecords` doesn't name, such as
    // `activeModal`, keep their values.
    Object.assign(StateManager.state, emptyRecords());
    removeKey('localStorage', KEYS.state);
    StateManager.notify('*', StateManager.state, null);
  },

  reset(path: string): void {
    const keys = path.split('.');
    const last = keys.pop()!;
    // A path of one key has no parent path to look up, so its parent is the tree itself.
    const parent = keys.length ? (StateManager.get(keys.join('.')) as Tree | undefined) : StateManager.state;
    if (!parent) return;
    // The session gets its default shape back, because other code reads fields inside it; any
    // other key is removed, and `get` then answers undefined.
    if (path === 'currentSession') parent[last] = defaultSession();
    else delete parent[last];
    StateManager.notify(path, parent[last], null);
  },
};
