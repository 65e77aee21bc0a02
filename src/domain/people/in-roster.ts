import { groupBy } from '../basics/group-by';
import { isSameLearner } from './learner-names';
import type { Student } from './student';
import { tidyUsername } from './username';

/** Behind a username that another teacher's student has, an import puts four letters, and teachers put "-A" or "-2". */
const SUFFIX = /-[0-9A-Z]{1,4}$/i;

const usernameOf = ({ lrn }: Pick<Student, 'lrn'>): string => tidyUsername(String(lrn)).toLowerCase();

/**
 * Finds the learners of a class list who are in the roster, also under a username that had to be changed: another
 * teacher of the same class would get all of them again. Failing that, the student who has the username.
 */
export function inRosterOf(roster: readonly Student[]) {
  const byUsername = groupBy([...roster], usernameOf);
  const changed = groupBy(
    roster.filter(({ lrn }) => SUFFIX.test(lrn)),
    ({ lrn }) => usernameOf({ lrn: lrn.replace(SUFFIX, '') }),
  );
  return (learner: Pick<Student, 'lrn' | 'name'>): Student | undefined => {
    const username = usernameOf(learner);
    const owners = byUsername.get(username) ?? [];
    const students = [...owners, ...(changed.get(username) ?? [])];
    return students.find(({ name }) => isSameLearner(name, learner.name)) ?? owners[0];
  };
}
