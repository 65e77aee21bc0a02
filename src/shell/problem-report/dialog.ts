import paperPlane from 'icon:paper-plane';
import xmark from 'icon:xmark';
import { html } from 'lit-html';
import { page } from '../../core/page';
import { currentSession } from '../../core/session/session';
import { storage } from '../../core/store';
import { hideDialog, showDialog } from '../../ui/dialogs/dialog';
import { dialogHeader } from '../../ui/dialogs/dialog-header';
import { drawDialog } from '../../ui/dialogs/draw-dialog';
import { field, fieldValue, findById } from '../../ui/elements';
import { screenshot } from './screenshot';

const content = html`
  ${dialogHeader('bug-report-modal', 'Report a Problem', closeBugReportModal)}
  <form id="bug-report-form" data-action="submitBugReport">
    <div class="modal-body stack">
      <div class="field">
        <label for="bug-user-name">Your Name <span class="soft">(Optional)</span></label>
        <input
          id="bug-user-name"
          class="input"
          autocomplete="name"
          placeholder="Enter your name or leave blank for Anonymous"
        />
      </div>
      <div class="field">
        <label for="bug-description">Problem Description <span class="required">*</span></label>
        <textarea
          id="bug-description"
          class="input"
          rows="4"
          required
          autofocus
          placeholder="Please describe the problem you encountered in detail..."
        ></textarea>
      </div>
      <div class="field">
        <span class="label">Attach Screenshot <span class="soft">(Optional)</span></span>
        <label id="screenshot-upload-area" class="drop-zone soft">
          <input id="bug-screenshot-input" type="file" accept="image/*" />
          Click to select image or Paste (Ctrl+V) here
        </label>
        <div id="screenshot-preview-container" class="row nowrap" hidden>
          <img id="screenshot-preview" class="screenshot" alt="The attached screenshot" />
          <button
            class="btn btn-icon"
            type="button"
            data-action="clearBugScreenshot"
            aria-label="Remove the screenshot"
          >
            ${xmark}
          </button>
        </div>
      </div>
    </div>
    <div class="modal-footer">
      <button class="btn" type="button" data-action="closeBugReportModal">Cancel</button>
      <button id="submit-bug-btn" class="btn btn-primary" type="submit">${paperPlane} Submit Problem Report</button>
    </div>
  </form>
`;

/** Drawn once: while a report is on its way, its button holds what no second drawing could replace. */
export function ensureBugReportModal(): HTMLElement {
  return findById('bug-report-modal') ?? drawDialog('bug-report-modal', content, 'close');
}

function knownName(): string {
  const { student } = currentSession;
  return storage.currentTeacher?.name || student?.fullName || student?.name || '';
}

/**
 * Closed while it was on its way, a report comes back as it was typed: it may have been refused since. The next
 * pupil at the same phone gets an empty one.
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
