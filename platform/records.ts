import { randomUUID } from 'node:crypto';
import { mkdirSync } from 'node:fs';
import { join } from 'node:path';
import Database from 'better-sqlite3';
import { columnsOf, INDEXES, TABLES, type Table } from './schema';

export type Row = Record<string, unknown>;
/** The lists that dashboards ask for again and again. */
type PolledList = 'students' | 'lessons' | 'results';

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
  /** Part of every state's name, and new at each start: a restored copy of the file repeats yesterday's change counts. */
  private readonly name = randomUUID().slice(0, 8);

  constructor(folder: string) {
    mkdirSync(folder, { recursive: true, mode: 0o700 });
    this.db = new Database(join(folder, 'ovrana.sqlite'));
    this.db.pragma('journal_mode = WAL');
    this.db.pragma('synchronous = FULL');
    // SQLite's own NOCASE knows A to Z only, and names have an Ñ.
    this.db.function('folded', { deterministic: true }, text => String(text).normalize().toLowerCase());
    for (const [table, columns] of Object.entries(TABLES)) {
      this.db.exec(`CREATE TABLE IF NOT EXISTS ${table} (${columns})`);
      const present = this.db.prepare('SELECT name FROM pragma_table_info(?)').pluck().all(table);
      for (const [column, name] of columnsOf(table as Table))
        if (!present.includes(name)) this.db.exec(`ALTER TABLE ${table} ADD ${column}`);
    }
    this.db.exec(INDEXES + countChanges('students') + countChanges('lessons') + countChanges('results'));
  }

  /** A value made once and kept with the records. */
  setting(name: string, make: () => string): string {
    this.db.prepare('INSERT OR IGNORE INTO settings VALUES (?, ?)').run(name, make());
    return this.readSetting(name)!;
  }

  readSetting(name: string): string | undefined {
    return this.db.prepare('SELECT value FROM settings WHERE name = ?').pluck().get(name) as
      | string
      | undefined;
  }

  writeSetting(name: string, value: string): void {
    this.run('INSERT OR REPLACE INTO settings VALUES (?, ?)', name, value);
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
