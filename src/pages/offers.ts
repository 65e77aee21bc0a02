import { publishLater } from '../core/page';

export const studentSide = () => import('./student-side');
export const teacherSide = () => import('./teacher-side');

/** Every page knows every operation; a folder is fetched when the first of them is called. */
export function offerBothSides(): void {
  publishLater(studentSide, [
    'enterLesson',
    'loadLessonPage',
    'clearStudentSession',
    'showStudentLoginError',
    'studentLogin',
    'studentLogout',
    'restoreAssessment',
    'showResults',
  ]);
  publishLater(teacherSide, [
    'openEmailLink',
    'settleTeacher',
    'showForgotPassword',
    'showResendVerification',
    'showTeacherDashboard',
    'showTeacherLogin',
    'showTeacherRegister',
    'teacherLogin',
    'teacherLogout',
  ]);
}
