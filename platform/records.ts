import { randomUUID } from 'node:crypto';
import { mkdirSync } from 'node:fs';
import { join } from 'node:path';
import Database from 'better-sqlite3';

export type Row = Record<string, unknown>;
type Table =
  'teachers' | 'students' | 'lessons' | 'results' | 'users' | 'sessions' | 'mails' | 'mirror' | 'bug_reports';

/** The lists that dashboards ask for again and again. */
type PolledList = 'students' | 'lessons' | 'results';

// AUTOINCREMENT: a late write to a deleted row must never reach another student's.
const tables = `
  CREATE TABLE IF NOT EXISTS settings (name TEXT PRIMARY KEY, value TEXT NOT NULL);
  CREATE TABLE IF NOT EXISTS teachers (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    email TEXT NOT NULL UNIQUE COLLATE NOCASE,
    full_name TEXT, first_name TEXT, middle_initial TEXT, last_name TEXT,
    school_name TEXT, school_type TEXT, supabase_id TEXT, sync_status TEXT, created_at TEXT
  );
  CREATE TABLE IF NOT EXISTS students (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    username TEXT NOT NULL UNIQUE COLLATE NOCASE,
    full_name TEXT, email TEXT, grade_level TEXT, section TEXT,
    teacher_id INTEGER NOT NULL, created_at TEXT
  );
  CREATE INDEX IF NOT EXISTS students_of_teacher ON students (teacher_id);
  CREATE TABLE IF NOT EXISTS lessons (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    classroom_code TEXT NOT NULL UNIQUE,
    teacher_id INTEGER NOT NULL,
    title TEXT, subject TEXT, start_date TEXT, end_date TEXT,
    videos TEXT, documents TEXT, quiz_timer INTEGER, lifeline_credits INTEGER,
    questions TEXT, question_pages TEXT, ai_assessment_enabled INTEGER, status TEXT,
    created_at TEXT, updated_at TEXT
  );
  CREATE INDEX IF NOT EXISTS lessons_of_teacher ON lessons (teacher_id);
  CREATE INDEX IF NOT EXISTS lessons_by_code ON lessons (classroom_code COLLATE NOCASE);
  CREATE TABLE IF NOT EXISTS results (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    lesson_id INTEGER NOT NULL,
    student_lrn TEXT NOT NULL COLLATE NOCASE,
    student_username TEXT COLLATE NOCASE,
    student_name TEXT, teacher_id INTEGER, lesson_title TEXT, classroom_code TEXT,
    status TEXT, score REAL, total_questions INTEGER, answers TEXT,
    assessment_started INTEGER, start_time TEXT, time_taken INTEGER, submitted_at TEXT,
    quiz_timer INTEGER, current_page INTEGER, assigned_set TEXT, submission_mode TEXT,
    locked_answers TEXT, lifeline_credits INTEGER, violation_report TEXT,
    active_device_id TEXT, device_switched INTEGER, device_switch_count INTEGER, device_switch_time TEXT,
    created_at TEXT
  );
  CREATE INDEX IF NOT EXISTS results_of_teacher ON results (teacher_id);
  CREATE INDEX IF NOT EXISTS results_of_student ON results (student_lrn, lesson_id);
  CREATE INDEX IF NOT EXISTS results_of_lesson ON results (lesson_id);
  CREATE TABLE IF NOT EXISTS users (
    id TEXT PRIMARY KEY,
    email TEXT NOT NULL UNIQUE COLLATE NOCASE,
    password TEXT NOT NULL, metadata TEXT NOT NULL,
    confirmed_at TEXT, last_sign_in_at TEXT, created_at TEXT NOT NULL, updated_at TEXT NOT NULL
  );
  CREATE TABLE IF NOT EXISTS sessions (
    id TEXT PRIMARY KEY, user_id TEXT NOT NULL, refresh_token TEXT NOT NULL UNIQUE, created_at TEXT NOT NULL
  );
  CREATE TABLE IF NOT EXISTS mails (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    user_id TEXT NOT NULL, email TEXT NOT NULL, type TEXT NOT NULL, token TEXT NOT NULL UNIQUE,
    sent_at TEXT NOT NULL, used_at TEXT
  );
  CREATE TABLE IF NOT EXISTS mirror (
    student_lrn TEXT NOT NULL, lesson_id INTEGER NOT NULL,
    student_name TEXT, score REAL, total_questions INTEGER, answers TEXT, time_taken INTEGER, status TEXT,
    assessment_started INTEGER, start_time TEXT, quiz_timer INTEGER, current_page INTEGER,
    violation_report TEXT, submitted_at TEXT,
    PRIMARY KEY (student_lrn, lesson_id)
  );
  CREATE TABLE IF NOT EXISTS bug_reports (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    description TEXT NOT NULL, category TEXT, screenshot_data TEXT, user_name TEXT, user_role TEXT,
    user_identifier TEXT, page_url TEXT, device_info TEXT, metadata TEXT, status TEXT, created_at TEXT
  );
  CREATE TABLE IF NOT EXISTS changes (
    list TEXT NOT NULL, teacher_id INTEGER NOT NULL, count INTEGER NOT NULL, PRIMARY KEY (list, teacher_id)
  );
`;

/** Counts every change of a teacher's list, whoever makes it, so that a poll is answered without reading it. */
function countChanges(list: PolledList): string {
  const count = (row: 'old' | 'new') => `
    INSERT INTO changes SELECT '${list}', ${row}.teacher_id, 1 WHERE ${row}.teacher_id IS NOT NULL
    ON CONFLICT DO UPDATE SET count = count + 1;`;
  const trigger = (event: string, counts: string) =>
    `CREATE TRIGGER IF NOT EXISTS ${list}_${event} AFTER ${event} ON ${list} BEGIN ${counts} END;`;
  return (
    trigger('insert', count('new')) +
    trigger('delete', count('old')) +
    trigger('update', count('old') + count('new'))
  );
}

/** The records of the platform: one SQLite file that survives a kill at any moment. */
export class Records {
  readonly db: Database.Database;
  private readonly name: string;

  constructor(folder: string) {
    mkdirSync(folder, { recursive: true, mode: 0o700 });
    this.db = new Database(join(folder, 'ovrana.sqlite'));
    this.db.pragma('journal_mode = WAL');
    this.db.pragma('synchronous = FULL');
    this.db.exec(tables + countChanges('students') + countChanges('lessons') + countChanges('results'));
    this.name = this.setting('name', () => randomUUID().slice(0, 8));
  }

  /** A value made once and kept with the records. */
  setting(name: string, make: () => string): string {
    this.db.prepare('INSERT OR IGNORE INTO settings VALUES (?, ?)').run(name, make());
    return this.db.prepare('SELECT value FROM settings WHERE name = ?').pluck().get(name) as string;
  }

  /** Names the present state of a teacher's list; every change gives it another name. */
  stateOf(list: PolledList, teacherId: number): string {
    const count = this.db.prepare('SELECT count FROM changes WHERE list = ? AND teacher_id = ?').pluck();
    return `${this.name}-${teacherId}-${count.get(list, teacherId) ?? 0}`;
  }

  all(sql: string, ...values: unknown[]): Row[] {
    return this.db.prepare(sql).all(...values) as Row[];
  }

  one(sql: string, ...values: unknown[]): Row | undefined {
    return this.db.prepare(sql).get(...values) as Row | undefined;
  }

  /** Returns how many rows were changed. */
  run(sql: string, ...values: unknown[]): number {
    return this.db.prepare(sql).run(...values).changes;
  }

  /** The names in `row` come from a table of fields, never from a request. */
  insert(table: Table, row: Row): number {
    const names = Object.keys(row);
    const sql = `INSERT INTO ${table} (${names}) VALUES (${names.map(name => `@${name}`)})`;
    return Number(this.db.prepare(sql).run(row).lastInsertRowid);
  }

  update(table: Table, id: unknown, row: Row): boolean {
    const names = Object.keys(row);
    if (!names.length) return Boolean(this.one(`SELECT 1 FROM ${table} WHERE id = ?`, id));
    const sql = `UPDATE ${table} SET ${names.map(name => `${name} = @${name}`)} WHERE id = @id`;
    return this.db.prepare(sql).run({ ...row, id }).changes > 0;
  }
}
