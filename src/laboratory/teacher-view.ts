import type { Id } from '../domain/laboratory/records';

interface TeacherView {
  /** the id of the teacher's lab code for a topic */
  codeIdOf(topicId: string): Id | null;
  loadAssessmentEditor(): Promise<void>;
  close(): void;
}

/** What the topic pages need in a preview. The manager fills it on arrival, so that students fetch none of it. */
export const teacherView = {} as TeacherView;
