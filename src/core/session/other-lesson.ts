import type { Lesson } from '../../domain/lessons/lesson';

/** Whether this visit began with the link of another lesson. A reload only goes on with what was there. */
export function isOtherLessonAsked({ code }: Pick<Lesson, 'code'>): boolean {
  const codeInLink = new URLSearchParams(location.search).get('code');
  const [visit] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[];
  return codeInLink !== null && codeInLink.toUpperCase() !== code.toUpperCase() && visit?.type === 'navigate';
}
