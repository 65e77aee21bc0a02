import { groupBy } from '../basics/group-by';
import { isSameLearner } from './learner-names';
import type { Student } from './student';
import { isLrn, tidyUsername } from './username';

/** Behind a username that another teacher's student has, an import puts four letters, and teachers put "-A" or "-2". */
const SUFFIX = /-[0-9A-Z]{1,4}$/i;
/** Only an import's. Numbers such as "2026-0001" and "2026-123A" have no end that could be left out. */
const IMPORTED_SUFFIX = /-(?!\d{3})[0-9A-Z]{3}[A-Z]$/i;

/** The number that an import has changed to this username. A name such as "cruz-juan" has no end that could be left out. */
export const numberBehind = (username: string): string =>
  /\d-[^-]+$/.test(username) ? username.replace(IMPORTED_SUFFIX, '') : username;

/** An LRN is one learner's everywhere, whatever a colleague's import has put behind it. */
export const withoutEnding = (username: string): string =>
  isLrn(numberBehind(username)) ? numberBehind(username) : username;

const usernameOf = ({ lrn }: Pick<Student, 'lrn'>): string => tidyUsername(String(lrn)).toLowerCase();

/**
 * Finds the learners of a class list who are in the roster, also under a username that had to be changed here or in the
 * list: another teacher of the same class would get all of them again. Failing that, the student who has the username.
 */
export function inRosterOf(roster: readonly Student[]) {
  const byUsername = groupBy([...roster], usernameOf);
  const byUnchangedUsername = groupBy(
    roster.filter(({ lrn }) => SUFFIX.test(lrn)),
    ({ lrn }) => usernameOf({ lrn: lrn.replace(SUFFIX, '') }),
  );
  return (learner: Pick<Student, 'lrn' | 'name'>): Student | undefined => {
    const username = usernameOf(learner);
    const students = [username, username.replace(IMPORTED_SUFFIX, '')].flatMap(name => [
      ...(byUsername.get(name) ?? []),
      ...(byUnchangedUsername.get(name) ?? []),
    ]);
    return students.find(({ name }) => isSameLearner(name, learner.name)) ?? byUsername.get(username)?.[0];
  };
}
