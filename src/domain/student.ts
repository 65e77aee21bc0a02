/** One line of the roster. The username is the LRN. */
export interface Student {
  lrn: string;
  username?: string;
  name: string;
  gradeLevel?: string;
  section?: string;
  email?: string;
  addedAt?: string;
  teacher_id?: number;
}
