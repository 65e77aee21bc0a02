import { searchText } from '../basics/text';
import type { Row } from '../basics/wire';

/** One line of the roster. The username is the LRN. */
export interface Student {
  /** known only of a student who was imported since the last load */
  id?: number;
  lrn: string;
  username?: string;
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

type SchoolClass = Pick<Student, 'gradeLevel' | 'section'>;

/** "7 - St. José" and "SAINT JOSE" are the same section of Grade 7. */
export function classKey({ gradeLevel = '', section = '' }: SchoolClass): string {
  const [grade, own] = [gradeLevel, section].map(searchText);
  const withoutGrade = own.replace(/^\s*(?:grade|gr\.?|g)?\s*(\d+)[^\p{L}\d]+/u, (start, number) =>
    number === /\d+/.exec(grade)?.[0] ? '' : start,
  );
  return [grade.replace('kindergarten', 'kinder'), withoutGrade]
    .map(text => text.replace(/\b(?:saint|santo|santa|st[oa]?)\b/g, 'st').replace(/[^\p{L}\d]/gu, ''))
    .join();
}

/** Lists write one class as "Rizal", "RIZAL" and "7-Rizal". It keeps its first name. */
export function inKnownClasses<Item extends SchoolClass>(students: Item[], roster: SchoolClass[]): Item[] {
  const classes = new Map<string, SchoolClass>();
  const named = (student: SchoolClass): SchoolClass => {
    const key = classKey(student);
    const { gradeLevel, section } = classes.get(key) ?? student;
    classes.set(key, { gradeLevel, section });
    return { gradeLevel, section };
  };
  roster.forEach(named);
  return students.map(student => ({ ...student, ...named(student) }));
}

/** Where grades and sections are grouped by themselves, blanks around their names don't count. */
export const gradeOf = (student: Student, noGrade = 'No Grade Level'): string =>
  (student.gradeLevel || noGrade).trim();

export const sectionOf = (student: Student, noSection = 'No Section'): string =>
  (student.section || noSection).trim();

/** Finds students by LRN or username in any letter case, without walking the roster for every result. */
export function rosterIndex(students: readonly Student[]): (lrn: string) => Student | undefined {
  const byName = new Map<string, Student>();
  for (const student of students) {
    for (const name of [student.lrn, student.username]) {
      const key = String(name ?? '')
        .trim()
        .toLowerCase();
      if (key && !byName.has(key)) byName.set(key, student);
    }
  }
  return lrn => byName.get(lrn.trim().toLowerCase());
}
