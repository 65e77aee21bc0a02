import { page } from '../../core/page';
import { currentSession } from '../../core/session/session';
import { storage } from '../../core/store';
import { hideDialog, showDialog } from '../../ui/dialogs/dialog';
import { field, fieldValue, findById } from '../../ui/elements';
import { elementOf } from '../markup';
import markup from './dialog.html?markup';
import { screenshot } from './screenshot';

export const ensureBugReportModal = (): HTMLElement =>
  findById('bug-report-modal') ?? document.body.appendChild(elementOf(markup));

function knownName(): string {
  const { student } = currentSession;
  return storage.currentTeacher?.name || student?.name || '';
}

/**
 * Where the dialog was closed before the reply came, it opens with the same text again, as the report may have been
 * refused. `writer` is whose text it is: the next pupil at the same phone gets an empty form.
 */
export const report = { isSending: false, isUnsent: false, writer: '', id: '' };

export function openBugReportModal(): void {
  const dialog = ensureBugReportModal();
  const { user_identifier: writer } = reporter();
  if (!report.isUnsent || report.writer !== writer) {
    Object.assign(report, { isUnsent: false, writer, id: Math.random().toString(36).slice(2) });
    field('bug-user-name').value = knownName();
    field('bug-description').value = '';
    page.clearBugScreenshot();
  }
  field('bug-user-name').placeholder = knownName()
    ? `If left blank: ${knownName()}`
    : 'Enter your name or leave blank for Anonymous';
  showDialog(dialog);
}

export function closeBugReportModal(): void {
  report.isUnsent = report.isSending;
  hideDialog(findById('bug-report-modal'));
}

/** Who is signed in, as the administrator needs to know. */
function reporter(): { user_name: string; user_role: string; user_identifier: string } {
  const { currentTeacher: teacher } = storage;
  const { student } = currentSession;
  return {
    user_name: fieldValue('bug-user-name').trim() || knownName() || 'Anonymous',
    user_role: teacher ? 'Teacher' : student ? 'Student' : 'Guest',
    user_identifier: teacher?.email || student?.lrn || '',
  };
}

/** The report as the platform's administrators read it. */
export function composeReport(description: string) {
  const user = reporter();
  const { userAgent } = navigator;
  return {
    description,
    category: 'General Problem',
    screenshot_data: screenshot(),
    screenshot: screenshot(),
    ...user,
    page_url: location.href,
    device_info: userAgent,
    // Sent again after a lost reply, a report arrives twice. By its id the console shows it once.
    metadata: {
      url: location.href,
      userAgent,
      sessionUser: user.user_identifier || user.user_name,
      reportId: report.id,
    },
  };
}
