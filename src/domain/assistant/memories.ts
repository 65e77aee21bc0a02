import { isMap } from '../basics/wire';

export interface TeacherMemory {
  type: 'teacher_name' | 'school' | 'subject' | 'grade_level';
  value: string;
  timestamp: number;
}

const MOST_MEMORIES = 20;

/** What a teacher says about themselves in one message. */
export function findMemories(message: string, timestamp: number): TeacherMemory[] {
  const lowerCase = message.toLowerCase();
  const says = (...phrases: string[]) => phrases.some(phrase => lowerCase.includes(phrase));
  const capture = (pattern: RegExp) => pattern.exec(message)?.[1].trim();
  const grade = says('i teach', 'my class') && capture(/grade\s+(\d{1,2})/i);
  const found: [TeacherMemory['type'], string | false | undefined][] = [
    [
      'teacher_name',
      says('my name is', "i'm ", 'i am ') && capture(/(?:my name is|i'm|i am)\s+([a-z\s]{2,30})/i),
    ],
    ['school', capture(/(?:my school is|i teach at)\s+([a-z\s]{2,50})/i)],
    ['subject', !says('i teach at') && capture(/i teach\s+([a-z\s]{2,30})/i)],
    ['grade_level', grade && `Grade ${grade}`],
  ];
  return found.flatMap(([type, value]) => (value ? [{ type, value, timestamp }] : []));
}

/** A new fact replaces the older ones of its type. */
export function withMemories(kept: TeacherMemory[], found: TeacherMemory[]): TeacherMemory[] {
  const others = kept.filter(({ type }) => !found.some(memory => memory.type === type));
  return [...others, ...found].slice(-MOST_MEMORIES);
}

/** The sound entries of a stored or received list. */
export function memoriesOf(stored: unknown): TeacherMemory[] {
  if (!Array.isArray(stored)) return [];
  return stored.filter(
    entry => isMap(entry) && typeof entry.type === 'string' && typeof entry.value === 'string',
  );
}

export const memoryLabel = (type: string): string =>
  type.replace('_', ' ').replace(/\b\w/g, letter => letter.toUpperCase());
