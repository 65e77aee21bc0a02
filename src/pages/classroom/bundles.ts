import { retryImport } from '../../core/retry-import';

/** Only the dashboard's own page is sent with the teacher's screens; visitors of the others seldom need them. */
async function addTeacherScreens(silent: boolean): Promise<void> {
  const isThere = () => document.getElementById('teacher-login-page');
  if (isThere()) return;
  const { default: markup } = await retryImport(
    () =>
      document.documentElement.dataset.page === 'index'
        ? import('./teacher-screens.html?markup&page=index')
        : import('./teacher-screens.html?markup'),
    { silent },
  );
  if (!isThere()) document.body.append(document.createRange().createContextualFragment(markup));
}

export const loadStudentBundle = ({ silent = false } = {}): Promise<unknown> =>
  retryImport(() => import('./student-bundle'), { silent });

export async function loadTeacherBundle({ silent = false } = {}): Promise<unknown> {
  await addTeacherScreens(silent);
  return retryImport(() => import('./teacher-bundle'), { silent });
}

/** Nobody waits for the support staff's tools, and the page works without them. */
export const loadSupportTools = (): Promise<unknown> =>
  retryImport(() => import('../../shell/support'), { silent: true }).catch(() => {});
