import type { Row } from '../basics/wire';

/** One line of the roster. The username is the LRN. */
export interface Student {
  /** known only of a student who was imported since the last load */
  id?: number;
  lrn: string;
  name: string;
  gradeLevel?: string;
  section?: string;
  email?: string;
  addedAt?: string;
  teacher_id?: number;
}

export const readStudent = (row: Row): Student => ({
  lrn: row.lrn,
  name: row.full_name || row.name,
  gradeLevel: row.grade_level || row.gradeLevel,
  section: row.section,
  email: row.email,
  addedAt: row.created_at || row.addedAt,
});

/** Pasted lists bring their numbers: "12. Dela Cruz, Juan", "3.) Peña, Ana". */
export const withoutListNumber = (name: string): string =>
  name.replace(/^\s*\d{1,3}(?:\s*[.)]+\s*|\s*\t\s*|\s{2,})(?=\p{L})/u, '');

/** "Grade 7 - A". Each list has its own words for what is missing; an empty one leaves the grade out. */
export function classLabel(
  student: Pick<Student, 'gradeLevel' | 'section'> | undefined,
  noGrade = 'No Grade',
  noSection = 'No Section',
): string {
  const grade = student?.gradeLevel || noGrade;
  const section = student?.section || noSection;
  return grade ? `${grade} - ${section}` : section;
}

/** Where grades and sections are grouped by themselves, blanks around their names don't count. */
export const gradeOf = (student: Student, noGrade = 'No Grade Level'): string =>
  (student.gradeLevel || noGrade).trim();

export const sectionOf = (student: Student, noSection = 'No Section'): string =>
  (student.section || noSection).trim();

/** Finds students by their username in any letter case, without walking the roster for every result. */
export function rosterIndex(students: readonly Student[]): (lrn: string) => Student | undefined {
  const byName = new Map<string, Student>();
  for (const student of students) {
    const key = String(student.lrn ?? '')
      .trim()
      .toLowerCase();
    if (key && !byName.has(key)) byName.set(key, student);
  }
  return lrn => byName.get(lrn.trim().toLowerCase());
}
