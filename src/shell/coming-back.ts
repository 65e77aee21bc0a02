import { closeRecords, isTeacherGone, teacherOfTab } from '../core/device/owners';
import { KEYS } from '../core/device/storage-keys';
import { teacherSignedOutAt } from '../core/session/signed-out';
import { leaveWithoutAsking } from '../ui/ask-before-leaving';
import { followStoredTheme } from '../ui/theme';

/**
 * A tool's page can outlast its teacher's sign-out, in another tab or in the browser's back/forward cache. Only
 * then is it loaded anew: what was typed and chosen stays otherwise.
 */
export function renewForNextTeacher(): void {
  addEventListener('storage', ({ key, oldValue, newValue }) => {
    const email = teacherOfTab();
    if (key !== KEYS.teacherSignedOutAt || !email) return;
    if (teacherSignedOutAt(email, newValue) <= teacherSignedOutAt(email, oldValue)) return;
    closeRecords();
    leaveWithoutAsking();
    location.reload();
  });
  addEventListener('pageshow', ({ persisted }) => {
    if (!persisted) return;
    if (isTeacherGone()) location.reload();
    else followStoredTheme();
  });
}
