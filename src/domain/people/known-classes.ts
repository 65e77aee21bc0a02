/*
 * Gives the students of a list the class names already in use. Each class is looked up by a
 * normalized key, then by a looser one without its program, and is added if neither finds it. The
 * roster goes through the same lookup first, so its spellings win.
 */
import { searchText } from '../basics/text';
import { PROGRAMS } from './class-list/title-words';
import type { Student } from './student';

type SchoolClass = Pick<Student, 'gradeLevel' | 'section'>;

/** "7 - St. José" and "SAINT JOSE" are the same section of Grade 7. */
export function classKey({ gradeLevel = '', section = '' }: SchoolClass): string {
  const [grade, sectionText] = [gradeLevel, section].map(searchText);
  // Only the student's own grade is cut off: in Grade 7, "7-1" becomes "1", but "8-Rizal" keeps
  // its number.
  const withoutGrade = sectionText.replace(/^\s*(?:grade|gr\.?|g)?\s*(\d+)[^\p{L}\d]+/u, (start, number) =>
    number === /\d+/.exec(grade)?.[0] ? '' : start,
  );
  return [grade.replace('kindergarten', 'kinder'), withoutGrade]
    .map(text => text.replace(/\b(?:saint|santo|santa|st[oa]?)\b/g, 'st').replace(/[^\p{L}\d]/gu, ''))
    .join();
}

/** "EINSTEIN" in "STEM EINSTEIN"; "STEM A" is another class than "ABM A". */
function withoutProgram(student: SchoolClass): string {
  const section = (student.section ?? '').replace(PROGRAMS, '');
  // Without three letters in a row, too little is left to tell sections apart, so the program
  // stays in the key.
  return classKey(/\p{L}{3}/u.test(section) ? { ...student, section } : student);
}

/** Lists write one class as "Rizal", "RIZAL", "7-Rizal" and "STE Rizal". It keeps its first name. */
export function inKnownClasses<Item extends SchoolClass>(students: Item[], roster: SchoolClass[]): Item[] {
  const classes = new Map<string, SchoolClass & { program: string }>();
  const findAlike = (student: SchoolClass, program: string) => {
    // Several keys can lead to one class object; the Set counts it once, or it would seem
    // ambiguous below.
    const alikeClasses = [...new Set(classes.values())].filter(
      each =>
        withoutProgram(each) === withoutProgram(student) &&
        (!program || ['', program].includes(each.program)),
    );
    return alikeClasses.length === 1 ? alikeClasses[0] : undefined;
  };
  const underFirstName = (student: SchoolClass): SchoolClass => {
    const { gradeLevel, section } = student;
    const key = classKey(student);
    const program = section?.match(PROGRAMS)?.join().toLowerCase() ?? '';
    const schoolClass = classes.get(key) ?? findAlike(student, program) ?? { gradeLevel, section, program };
    // A class without a program takes the first one that joins it. After "STE Rizal" has joined
    // "Rizal", another program's Rizal becomes a class of its own.
    schoolClass.program ||= program;
    classes.set(key, schoolClass);
    return { gradeLevel: schoolClass.gradeLevel, section: schoolClass.section };
  };
  roster.forEach(underFirstName);
  return students.map(student => ({ ...student, ...underFirstName(student) }));
}
