import { html, render } from 'lit-html';
import { teacherLife } from '../../core/store';
import { whenSeenFor } from '../../ui/when-seen';
import './notifications.css';

/** It goes by itself, or `stays` until its teacher closes it or signs out. Answers how to close it. */
export function showInAppNotification(title: string, message: string, stays = false): () => void {
  const notice = document.createElement('div');
  const close = () => notice.remove();
  notice.className = 'deadline-notification';
  notice.setAttribute('role', 'status');
  render(
    html`<strong>${title}</strong>
      <p>${message}</p>
      <button class="notification-close" aria-label="Close" @click=${close}>×</button>`,
    notice,
  );
  document.body.append(notice);
  if (stays) teacherLife.signal.addEventListener('abort', close);
  else whenSeenFor(10_000, close);
  return close;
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
