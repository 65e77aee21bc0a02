/*
 * Runs the problem report from the opened dialog to the reply, with its fields in the document and
 * `fetch` watched or replaced. The tests cover what is sent, what a refusal leaves in the form,
 * and whose text is shown when the dialog opens again. Several start `submitBugReport` without
 * awaiting it, close or reopen the dialog meanwhile, and then await the reply.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { transferOf } from '../../testing/device';
import { field } from '../../ui/elements';
import '../../core';
import '../../ui';
import '.';
import { listenForActions } from '../../core/actions';
import { page } from '../../core/page';
import { emptySession, replaceSession } from '../../core/session/session';
import { storage } from '../../core/store';
import { showScreen, until } from '../../testing/screen';
import { initializeModalOverlayHandler } from '../../ui/dialogs/dialog';

listenForActions();

// The state in `report` and the attached screenshot live in modules and are not reset here, so
// each test that sends a report types its own description first.
beforeEach(() => {
  vi.restoreAllMocks();
  showScreen('<div id="modal-overlay" class="modal-overlay"></div>');
  replaceSession(emptySession());
  storage.currentTeacher = null;
});

function paste(file: File): void {
  const clipboardData = transferOf(file);
  document.dispatchEvent(new ClipboardEvent('paste', { clipboardData }));
}

it('sends what happened, with a pasted screenshot and who is signed in', async () => {
  replaceSession({ ...emptySession(), student: { lrn: '123', name: 'Juan Dela Cruz' } });
  // Watched, not replaced: the call goes through, and its answer is checked for 201 below.
  const send = vi.spyOn(window, 'fetch');
  page.openBugReportModal();
  expect(field('bug-user-name').value).toBe('Juan Dela Cruz');
  paste(new File(['picture'], 'screen.png', { type: 'image/png' }));
  // The file is read asynchronously; a report sent before the preview shows would lack the
  // picture.
  await until(() => !document.getElementById('screenshot-preview-container')!.hidden);
  field('bug-user-name').value = 'Nanay ni Juan';
  field('bug-description').value = ' The video stays black ';
  await page.submitBugReport();

  const report = JSON.parse(send.mock.calls[0][1]!.body as string);
  // The typed name wins over the pupil's, while role and identifier still come from the session.
  expect(report).toMatchObject({
    description: 'The video stays black',
    screenshot: `data:image/png;base64,${btoa('picture')}`,
    user_name: 'Nanay ni Juan',
    user_role: 'Student',
    user_identifier: '123',
    metadata: { sessionUser: '123' },
  });
  expect((await send.mock.results[0].value).status).toBe(201);
  expect(document.querySelector('.modal.active')).toBeNull();
});

it('keeps the dialog open with everything typed when the report was refused', async () => {
  const told = vi.spyOn(window, 'alert').mockReturnValue();
  page.openBugReportModal();
  // Blanks are trimmed to nothing, so this ends at the alert, before a request or a busy button.
  field('bug-description').value = '  ';
  await page.submitBugReport();
  expect(told).toHaveBeenLastCalledWith('Please enter a description of the problem.');

  vi.spyOn(window, 'fetch').mockResolvedValue(new Response('{"error":"Too many reports"}', { status: 429 }));
  field('bug-description').value = 'Again';
  await page.submitBugReport();
  expect(told).toHaveBeenLastCalledWith('Too many reports');
  expect(field('bug-description').value).toBe('Again');
  expect(document.querySelector('#bug-report-modal.active')).not.toBeNull();
  expect(field('submit-bug-btn').disabled).toBe(false);
});

it('leaves another report open that was begun while the first one was on its way', async () => {
  vi.spyOn(window, 'fetch').mockResolvedValue(new Response('{}'));
  page.openBugReportModal();
  field('bug-description').value = 'No sound';
  // Runs as far as the `fetch` before it returns, so `isSending` is already true when the dialog
  // is closed on the next line, and the reopened form keeps its text.
  const sending = page.submitBugReport();
  page.closeBugReportModal();
  page.openBugReportModal();
  // Differs from the text that was sent, which is what keeps the dialog from being closed on
  // success.
  field('bug-description').value = 'No picture';
  await sending;
  expect(document.querySelector('#bug-report-modal.active')).not.toBeNull();
});

// Either way of closing must leave `isUnsent` true while the reply is awaited, or the next opening
// would empty the form.
it.each([
  ['by its button', () => page.closeBugReportModal()],
  ['by a press beside it', () => document.getElementById('modal-overlay')!.click()],
])('brings back a report that was refused after its dialog had been closed %s', async (_, close) => {
  initializeModalOverlayHandler();
  vi.spyOn(window, 'alert').mockReturnValue();
  vi.spyOn(window, 'fetch').mockResolvedValue(new Response('{}', { status: 500 }));
  const described = () => field('bug-description').value;
  page.openBugReportModal();
  field('bug-description').value = 'No sound';
  const sending = page.submitBugReport();
  close();
  await sending;
  page.openBugReportModal();
  expect(described()).toBe('No sound');
  // Nothing is on its way now, so this closing sets `isUnsent` to false and the next opening
  // starts afresh.
  page.closeBugReportModal();
  page.openBugReportModal();
  expect(described()).toBe('');
});

it('does not show a refused report to the next pupil at the same phone', async () => {
  vi.spyOn(window, 'alert').mockReturnValue();
  vi.spyOn(window, 'fetch').mockResolvedValue(new Response('{}', { status: 500 }));
  const signIn = (lrn: string) => replaceSession({ ...emptySession(), student: { lrn, name: lrn } });
  const shown = () => [field('bug-user-name').value, field('bug-description').value];
  const hint = () => field('bug-user-name').placeholder;
  page.openBugReportModal();
  expect(hint()).toContain('leave blank for Anonymous');
  signIn('ana');
  page.openBugReportModal();
  field('bug-description').value = 'Ben copied from me';
  const sending = page.submitBugReport();
  page.closeBugReportModal();
  await sending;
  // The refused text is still marked unsent; it is the change of `writer`, from 'ana' to 'ben',
  // that empties the form.
  signIn('ben');
  page.openBugReportModal();
  expect([...shown(), hint()]).toEqual(['ben', '', 'If left blank: ben']);
});

it('does not take a web page in place of the reply for a sent report', async () => {
  const told = vi.spyOn(window, 'alert').mockReturnValue();
  // The status is 200, so the content type alone gives it away; the body is no JSON, and the
  // general message is shown.
  vi.spyOn(window, 'fetch').mockResolvedValue(
    new Response('<html>', { headers: { 'Content-Type': 'text/html' } }),
  );
  page.openBugReportModal();
  field('bug-description').value = 'No sound';
  await page.submitBugReport();
  expect(told).toHaveBeenLastCalledWith('Failed to submit problem report');
});

it('hands the focus from the file field to the remove button and back', () => {
  page.openBugReportModal();
  field('bug-screenshot-input').focus();
  page.setBugScreenshot('data:,');
  expect(document.activeElement?.ariaLabel).toBe('Remove the screenshot');
  page.clearBugScreenshot();
  expect(document.activeElement?.id).toBe('bug-screenshot-input');
});
