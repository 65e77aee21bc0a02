import { html, render } from 'lit-html';
import './notifications.css';

export function showInAppNotification(title: string, message: string): void {
  const notice = document.createElement('div');
  notice.className = 'deadline-notification';
  notice.setAttribute('role', 'status');
  render(
    html`<strong>${title}</strong>
      <p>${message}</p>
      <button class="notification-close" aria-label="Close" @click=${() => notice.remove()}>×</button>`,
    notice,
  );
  document.body.append(notice);
  setTimeout(() => notice.remove(), 10_000);
}

/** A notice of the system where the person allows it, and one in the page in any case. */
export function showNotification(title: string, message: string): void {
  if ('Notification' in window) {
    if (Notification.permission === 'default') void Notification.requestPermission();
    if (Notification.permission === 'granted') {
      try {
        new Notification(title, { body: message, icon: '/favicon.ico' });
      } catch {
        // Phones offer the type but allow notices from a service worker only.
      }
    }
  }
  showInAppNotification(title, message);
}
