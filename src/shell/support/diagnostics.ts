/*
 * Prints what the page knows of itself to the console: who is signed in, which attempts run, whose
 * records the store holds and how the dashboard polls. The reports read the shared `storage` and
 * `currentSession` at the moment of the call, and several also return their verdict, so a script
 * or a test can use it. The health check gathers the most: it runs the isolation check, looks at
 * the browser's own notes on network and storage, then joins the answers into one status. Two
 * functions act rather than report: one asks the dashboard to refresh, one writes to the student
 * records.
 */
import { isStorageBlocked, keysOf } from '../../core/device/browser-storage';
import { UNSENT_PREFIX } from '../../core/device/storage-keys';
import { page } from '../../core/page';
import { currentSession } from '../../core/session/session';
import { API_BASE_URL } from '../../core/settings';
import { storage } from '../../core/store';
import { isRunning } from '../../domain/results/result-row';

/** Reports for the support staff, printed to the browser's console. */
const print = (...lines: string[]): void => {
  // One console call for each line, so a line can be filtered, or matched in a test, by itself.
  for (const line of lines) console.log(line);
};

/**
 * A function and not a constant, since the lists in the store change while the page is open.
 */
const counts = () =>
  `Students: ${storage.students.length}, lessons: ${storage.lessons.length}, results: ${storage.results.length}`;

/** Who is signed in: a teacher goes before a student. */
function printSession(): 'teacher' | 'student' | 'ready' {
  // The teacher is read from the store and the student from the session, so both can be set at
  // once; the order of the two tests below then decides the answer.
  const { currentTeacher: teacher } = storage;
  const { student } = currentSession;
  if (teacher) {
    print(`👩‍🏫 Teacher ${teacher.id}: ${teacher.name}`, counts());
    return 'teacher';
  }
  if (student) {
    print(`🎓 Student ${student.lrn}: ${student.name}`, `Teacher ID: ${student.teacherId}`);
    return 'student';
  }
  print('ℹ️ No active session - system ready for any teacher/student login');
  return 'ready';
}

export function verifyStudentTeacherConnection(studentLrn: string, teacherId?: number): boolean {
  // The match is on the username and on the attempt still running; a completed result of the same
  // student doesn't count. `teacherId` takes no part in it and is only printed.
  const found = storage.results.filter(result => isRunning(result) && result.studentLrn === studentLrn);
  print(
    '🔍 MANUAL STUDENT-TEACHER CONNECTION VERIFICATION:',
    `Username: ${studentLrn}`,
    `Teacher ID: ${teacherId}`,
    `Attempts under way: ${found.length}`,
  );
  for (const { id, studentName, lessonTitle, lessonCode, status, startTime } of found) {
    print(
      `${id}: ${studentLrn} ${studentName}, ${lessonTitle} (${lessonCode}), ${status} since ${startTime}`,
    );
  }
  // An empty list skips the loop above and leads to the hints below, with `false` as the answer.
  if (found.length) print('✅ CONNECTION VERIFIED - Student is connected to dashboard');
  else {
    print(
      '❌ NO CONNECTION FOUND - Student assessment not in dashboard',
      '💡 Student may need to restart assessment or check teacher_id',
    );
  }
  return found.length > 0;
}

export function testGlobalAccountSystem(): ReturnType<typeof printSession> {
  print('🌍 TESTING GLOBAL ACCOUNT SYSTEM:');
  return printSession();
}

const mark = (isRight: boolean) => (isRight ? '✅' : '❌');

/** Whether every record in the store that names a teacher names the one who is signed in, if anybody is. */
export function verifyDataIsolation(): boolean {
  print('🔒 VERIFYING DATA ISOLATION:');
  // Without a teacher the id is undefined, the filter below then counts nothing, and the answer is
  // `true`.
  const id = storage.currentTeacher?.id;
  // Students carry their teacher under `teacher_id`, lessons and results under `teacherId`; here
  // they become plain lists of ids that one loop can check.
  const owners = {
    Students: storage.students.map(student => student.teacher_id),
    Lessons: storage.lessons.map(lesson => lesson.teacherId),
    Results: storage.results.map(result => result.teacherId),
  };
  let isIsolated = true;
  for (const [name, ids] of Object.entries(owners)) {
    // Records that name no teacher are passed over. Both sides are compared as strings, so 2 and
    // '2' are the same teacher. With teacher 2 signed in, the owners 2, '2', undefined and 3 give
    // one other.
    const others = ids.filter(owner => id && owner && String(owner) !== String(id)).length;
    print(`${mark(!others)} ${name}: ${ids.length}, of other teachers: ${others}`);
    // Once false it stays false, yet the loop goes on, so that each list gets its printed line.
    isIsolated &&= !others;
  }
  return isIsolated;
}

/** Whether the platform has left this page's last request without an answer. The browser notes status 0 for that. */
function isPlatformSilent(): boolean {
  // Resolved against the page's address, so a relative base works too. The closing slash keeps a
  // longer sibling path from matching: a base of `/api` doesn't take in `/api2/x`.
  const platform = new URL(`${API_BASE_URL}/`, location.href).href;
  const loads = performance.getEntriesByType('resource') as PerformanceResourceTiming[];
  // The browser lists resources by start time, so the last match is the latest request. With no
  // match the status is undefined, which isn't 0, and the platform doesn't count as silent.
  return loads.findLast(({ name }) => name.startsWith(platform))?.responseStatus === 0;
}

/** What this page can tell by itself; it sends no request. */
export function globalSystemHealthCheck() {
  print('🏥 GLOBAL SYSTEM HEALTH CHECK:');
  const unsent = keysOf('localStorage').filter(key => key.startsWith(UNSENT_PREFIX)).length;
  // An entry added here counts towards the overall status and is returned to the caller without
  // further change. The isolation check prints its own lines while this object is built, so they
  // come before those below.
  const checks = {
    apiConnectivity: navigator.onLine && !isPlatformSilent(),
    multiAccountSupport: verifyDataIsolation(),
    assessmentSystem: !unsent,
    cacheManagement: !isStorageBlocked(),
  };
  print(
    `${mark(checks.apiConnectivity)} The device is online, and the last request to the platform, if any, was answered`,
    `${mark(checks.assessmentSystem)} Records that wait on this device to be sent: ${unsent}`,
    `${mark(checks.cacheManagement)} The browser keeps this site's data`,
  );
  // This local name hides the imported session inside this function; `printSession` still reads
  // the import. The kind of session is reported but has no part in the status.
  const currentSession = printSession();
  const isRight = Object.values(checks).every(Boolean);
  print(isRight ? '🎉 GLOBAL SYSTEM STATUS: ALL OPERATIONAL' : '⚠️ GLOBAL SYSTEM STATUS: SEE ❌ ABOVE');
  return { ...checks, currentSession, globalStatus: isRight ? 'OPERATIONAL' : 'IMPAIRED' };
}

/** Absent on pages that no teacher has opened the dashboard on. */
const poller = () => page.dashboardSync as typeof page.dashboardSync | undefined;

export function refreshAllDashboardTabs(): void {
  print('🔄 MANUAL REFRESH: Updating ALL dashboard tabs...');
  poller()?.forceRefreshAllTabs();
  print('✅ ALL DASHBOARD TABS REFRESHED');
}

/** Tells how an attempt ends, and where to look further. It checks nothing. */
export function verifyAssessmentCompletionLogic(): void {
  print(
    '🧪 VERIFYING ASSESSMENT COMPLETION LOGIC:',
    'An attempt completes when the student submits it, when the timer reaches zero, or at the violation limit.',
    'Each time: 1. saving stops, 2. the monitor stops, 3. answers are graded, 4. the result is written,',
    '5. it is read back, 6. dashboards hear of it, 7. the device forgets the attempt, 8. the student sees the score.',
    'For more: checkDashboardStatus(), refreshAllDashboardTabs(),',
    "storage.results.filter(result => result.status === 'in_progress')",
  );
}

const SECTIONS = [
  'updateDashboardStats',
  'loadStudentsTable',
  'loadLessonsGrid',
  'loadInProgressTable',
  'loadResultsTable',
] as const;

export function checkDashboardStatus(): void {
  // Undefined on a page without the dashboard. The fallbacks below then apply: 3000 ms prints as 3
  // s, polling as false, the section as overview.
  const dashboard = poller();
  const running = storage.results.filter(isRunning).length;
  print(
    '📊 DASHBOARD STATUS CHECK:',
    `Poll period: ${(dashboard?.syncFrequency ?? 3000) / 1000} s, polling: ${dashboard?.isActive ?? false}`,
    counts(),
    `In progress: ${running}, completed: ${storage.results.length - running}`,
    `Active section: ${dashboard?.getCurrentActiveSection() ?? 'overview'}`,
    ...SECTIONS.map(name => `${mark(typeof page[name] === 'function')} ${name}`),
  );
}

/** Gives every student the second name under which scripts may look for the username. */
export function normalizeStorageUsernames(): void {
  // Only the records in the list at the time of the call get the name; those added later need
  // another call.
  for (const student of storage.students) Object.assign(student, { username: student.lrn });
}
