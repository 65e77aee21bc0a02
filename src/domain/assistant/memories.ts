import { rowsIn } from '../basics/wire';

export interface TeacherMemory {
  type: 'teacher_name' | 'school' | 'subject' | 'grade_level';
  value: string;
  timestamp: number;
}

const MOST_MEMORIES = 20;

/** Before more of the same name: "Ma. Theresa", "Sto. Niño", "Juan P. Cruz". Any other point ends the sentence. */
const POINT_IN_NAME =
  /(^|[^\p{L}\p{M}])([Mm]a|MA|[Ss]t[ao]?|ST[AO]?|[DM]r|Mrs?|Ms|Gen|Gov|Pres|Brgy|\p{Lu})\.(?=\s*\p{L})/gu;
const HELD_POINT = '\u2024';

/** Letters and blanks up to about `length`, and then to the end of the word. */
const words = (opening: string, length: number) =>
  new RegExp(
    `(?:${opening})\\s+([\\p{L}\\p{M}\\s${HELD_POINT}'-]{2,${length}}[\\p{L}\\p{M}${HELD_POINT}'-]*)`,
    'iu',
  );

/** What a teacher says about themselves in one message. */
export function findMemories(message: string, timestamp: number): TeacherMemory[] {
  const text = message.replaceAll('’', "'").replace(POINT_IN_NAME, `$1$2${HELD_POINT}`);
  const lowerCase = text.toLowerCase();
  const says = (...phrases: string[]) => phrases.some(phrase => lowerCase.includes(phrase));
  const capture = (pattern: RegExp) => pattern.exec(text)?.[1].replaceAll(HELD_POINT, '.').trim();
  const grade = says('i teach', 'my class') && capture(/grade\s+(\d{1,2})/i);
  const found: [TeacherMemory['type'], string | false | undefined][] = [
    ['teacher_name', capture(words("my name is|i'm|i am", 30))],
    ['school', capture(words('my school is|i teach at', 50))],
    ['subject', !says('i teach at') && capture(words('i teach', 30))],
    ['grade_level', grade && `Grade ${grade}`],
  ];
  return found.flatMap(([type, value]) => (value ? [{ type, value, timestamp }] : []));
}

/** A new fact replaces the older ones of its type. */
export function withMemories(memories: TeacherMemory[], newMemories: TeacherMemory[]): TeacherMemory[] {
  const others = memories.filter(({ type }) => !newMemories.some(memory => memory.type === type));
  return [...others, ...newMemories].slice(-MOST_MEMORIES);
}

/** The sound entries of a stored or received list. */
export const memoriesOf = (stored: unknown): TeacherMemory[] =>
  rowsIn(stored).filter(
    ({ type, value }) => typeof type === 'string' && typeof value === 'string',
  ) as TeacherMemory[];

export const memoryLabel = (type: string): string =>
  type.replace('_', ' ').replace(/\b\w/g, letter => letter.toUpperCase());
