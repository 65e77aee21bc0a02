import { teacherClass } from '../../core/class-data/teacher-class';

/** On a weak connection a reading takes seconds, so the lists count as current for this long. */
const OLD_MS = 15_000;

function connectionText(): string {
  if (teacherClass.readAt && (!teacherClass.isCutOff || Date.now() - teacherClass.readAt < OLD_MS)) return '';
  if (!teacherClass.readAt) {
    return 'Your classes can’t be reached right now. They will appear here once the connection is back.';
  }
  const readAt = new Date(teacherClass.readAt);
  // After a weekend, a time without its date would seem to be of today.
  const isToday = readAt.toDateString() === new Date().toDateString();
  const time = readAt.toLocaleString([], { dateStyle: isToday ? undefined : 'medium', timeStyle: 'short' });
  return `Your classes can’t be reached right now. You see them as of ${time}, until the connection is back.`;
}

/** Tells a teacher who watches a class that nothing new arrives. Until the first load ends, the markup says "Loading". */
export function showConnection(): void {
  const note = document.getElementById('connection-note');
  if (!note) return;
  const text = connectionText();
  if (note.textContent !== text) note.textContent = text;
  note.classList.replace('info', 'warn');
  // Lists that were never read are not empty.
  note.parentElement?.toggleAttribute('data-unread', !teacherClass.readAt);
}
