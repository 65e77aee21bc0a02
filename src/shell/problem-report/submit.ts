/*
 * Sends the described problem to the server as JSON and tells the sender how it went. An empty
 * description ends at an alert; otherwise `report.isSending` is true until the reply, so that a
 * dialog closed meanwhile keeps its text. Refusals and network failures meet in one `catch`, which
 * leaves the dialog as it is.
 */
import { apiClient } from '../../core/api/client';
import { messageOf } from '../../domain/basics/errors';
import { showToastNotification } from '../../ui/messages';
import { busyButton } from '../../ui/waiting/submit-button';
import { closeBugReportModal, composeReport, report } from './dialog';

const typedDescription = () =>
  (document.getElementById('bug-description') as HTMLTextAreaElement | null)?.value.trim();

export async function submitBugReport(event?: Event): Promise<void> {
  event?.preventDefault();
  const description = typedDescription();
  if (!description) return alert('Please enter a description of the problem.');
  const releaseButton = busyButton(document.querySelector('#submit-bug-btn'), 'Submitting...');
  report.isSending = true;
  try {
    const response = await fetch(`${apiClient.baseUrl}/bug-reports`, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify(composeReport(description)),
    });
    // A school network's sign-in page answers 200 too.
    if (!response.ok || response.headers.get('Content-Type')?.includes('html')) {
      // A reply that is no JSON, such as a web page, counts as an empty one and gets the general
      // message.
      const reply = await response.json().catch(() => ({}));
      throw new Error(reply.error || 'Failed to submit problem report');
    }
    // Must come before the closing, which copies `isSending` into `isUnsent`: still true, it would
    // bring the sent text back at the next opening.
    report.isSending = false;
    showToastNotification('✅ Problem report submitted successfully! Thank you.', 'success');
    // On a slow line the sender may have opened the dialog again and written another report.
    if (typedDescription() === description) closeBugReportModal();
  } catch (error) {
    console.error('❌ The problem report was not sent', error);
    alert(messageOf(error) || 'Failed to submit problem report. Please try again.');
  } finally {
    report.isSending = false;
    releaseButton();
  }
}
