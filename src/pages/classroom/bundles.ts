import { patiently } from '../../core/retry-import';

/** Only the dashboard's own page is sent with the teacher's screens; visitors of the others seldom need them. */
async function addTeacherScreens(): Promise<void> {
  const isThere = () => document.getElementById('teacher-login-page');
  if (isThere()) return;
  const { default: markup } =
    document.documentElement.dataset.page === 'index'
      ? await import('./teacher-screens.html?markup&page=index')
      : await import('./teacher-screens.html?markup');
  if (!isThere()) document.body.append(document.createRange().createContextualFragment(markup));
}

export const loadStudentBundle = patiently(() => import('./student-bundle'));
export const loadTeacherBundle = patiently(async () => {
  await addTeacherScreens();
  await import('./teacher-bundle');
});
export const problemReport = patiently(() => import('../../shell/problem-report'));
export const support = patiently(() => import('../../shell/support'));
