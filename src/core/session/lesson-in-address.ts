import type { Lesson } from '../../domain/lessons/lesson';

type Coded = Pick<Lesson, 'code'>;

/** Whether the link that opened this page is of another lesson. */
export function isOtherLessonAsked({ code }: Coded): boolean {
  const codeInLink = new URLSearchParams(location.search).get('code');
  return codeInLink !== null && codeInLink.toUpperCase() !== code.toUpperCase();
}

/** A link's code stays in the address. A reload goes on with the lesson that the student has entered since. */
export function nameLessonInAddress(lesson: Coded): void {
  if (!isOtherLessonAsked(lesson)) return;
  const address = new URL(location.href);
  address.searchParams.set('code', lesson.code);
  history.replaceState(history.state, '', address);
}
