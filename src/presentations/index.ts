import type { LessonPlanHandoff } from '../domain/presentations/deck';

declare module '../core/page' {
  interface PageOperations {
    initPresentationTools(): void;
    pptOpenGenerator(): void;
    pptLoadLessonPlanForPPT(handoff: LessonPlanHandoff): void;
  }
}
