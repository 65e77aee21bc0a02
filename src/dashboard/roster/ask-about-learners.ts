import { groupBy } from '../../domain/basics/group-by';
import type { ListedStudent } from '../../domain/people/class-list/list-types';
import { readClass, type SchoolClass } from '../../domain/people/class-list/school-class';

const SHOWN = 5;

export function firstOf(names: string[]): string {
  const more = names.length > SHOWN ? ` and ${names.length - SHOWN} more` : '';
  return names.slice(0, SHOWN).join('; ') + more;
}

/** Asks until the answer names a section, and a grade where the title has none, or none is given. */
function askForClass(learners: ListedStudent[]): SchoolClass | undefined {
  const { title, gradeLevel, name } = learners[0];
  const { row, text, section } = title!;
  const names = [...new Set([name, learners.at(-1)!.name])].join(' to ');
  const question = [
    `Which class is this? ${row ? `Row ${row} says` : "The sheet's name is"} "${text}".`,
    `Below it: ${learners.length} student(s), ${names}.`,
    'Write the grade level and the section, such as Grade 7 - Rizal. Cancel leaves these students out.',
  ].join('\n\n');
  let answer: string | null = [gradeLevel, section].filter(Boolean).join(' - ');
  while (true) {
    answer = prompt(question, answer);
    if (answer === null) return;
    const schoolClass = readClass(answer);
    schoolClass.gradeLevel ||= gradeLevel;
    if (schoolClass.gradeLevel && schoolClass.section) return schoolClass;
    alert(
      'Write the grade level and the section in one line, such as Grade 7 - Rizal, or Grade 7 - A if the class has no name.',
    );
  }
}

/** Asks what only the teacher knows: the classes that the list doesn't name, and whether she wants those who have left. */
export function askAboutLearners(listed: ListedStudent[]): { students: ListedStudent[]; remarks: string[] } {
  const remarks: string[] = [];
  // Two classes side by side have their titles in one row.
  const byTitle = groupBy(listed, ({ title }) => title && `${title.row} ${title.text}`);
  const withClass = [...byTitle].flatMap(([title, learners]) => {
    if (!title) return learners;
    const answer = askForClass(learners);
    if (!answer) {
      const names = firstOf(learners.map(({ name }) => name));
      remarks.push(`Left out, because their class has no name: ${names}`);
      return [];
    }
    // Each of a multigrade class has her own grade, unless the answer corrects it.
    const isCorrected = answer.gradeLevel !== learners[0].gradeLevel;
    return learners.map(learner => ({
      ...learner,
      gradeLevel: isCorrected ? answer.gradeLevel : learner.gradeLevel,
      section: learner.section || answer.section,
    }));
  });
  const leavers = withClass.filter(({ hasLeft }) => hasLeft);
  const names = firstOf(leavers.map(({ name }) => name));
  const question = `Marked as transferred out or dropped: ${names}.\n\nDo you want to add them too? Cancel leaves them out.`;
  if (!leavers.length || confirm(question)) return { students: withClass, remarks };
  remarks.push(`Left out, because they are marked as transferred out or dropped: ${names}`);
  return { students: withClass.filter(({ hasLeft }) => !hasLeft), remarks };
}
