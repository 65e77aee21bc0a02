/** Stands above the page for good: whoever reloads must know before what they lose by it. */
export function warnOfBlockedSiteData(): void {
  const notice = document.createElement('p');
  notice.className = 'notice warn small no-print';
  notice.setAttribute('role', 'status');
  const reason = document.createElement('strong');
  reason.textContent = 'This browser blocks site data.';
  notice.append(
    reason,
    ' You can work here until you leave or reload this page. Then you sign in again, and what was neither sent nor downloaded is gone.',
  );
  document.body.prepend(notice);
}
