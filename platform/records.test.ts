/*
 * Checks that opening an older SQLite file adds the columns it lacks, with their defaults, and
 * keeps its rows.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, it } from 'vitest';
import { Records } from './records';

it("gives a school's file the columns that came with a later release", () => {
  const folder = mkdtempSync(join(tmpdir(), 'ovrana-'));
  const old = new Records(folder);
  old.insert('results', { lesson_id: 1, student_lrn: 'ana' });
  old.db.exec('ALTER TABLE results DROP student_username; ALTER TABLE lab_access DROP step_progress');
  old.db.close();

  const records = new Records(folder);
  records.update('results', 1, { student_username: 'Ana' });
  // Saved as 'Ana' and looked up as 'ANA': the column added later must compare without regard to
  // case too.
  expect(records.one("SELECT student_lrn FROM results WHERE student_username = 'ANA'")).toEqual({
    student_lrn: 'ana',
  });
  // SQLite reports a default as SQL text, hence the quotes inside the string.
  expect(
    records.all("SELECT dflt_value FROM pragma_table_info('lab_access') WHERE name = 'step_progress'"),
  ).toEqual([{ dflt_value: "'{}'" }]);
  records.db.close();
  rmSync(folder, { recursive: true });
});
