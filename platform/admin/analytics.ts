/*
 * Counts the rows of the platform's tables for the administrator, in total and day by day. Days
 * are those of Manila on both sides: `lastDays` makes the labels and `perDay` groups the rows with
 * the same shift, so that each figure finds its label.
 */
import { Hono } from 'hono';
import { DAY_MS, MANILA_MS } from '../../src/domain/basics/dates';
import type { Records } from '../records';
import type { Table } from '../schema';

const DAYS = 30;

function lastDays(): string[] {
  // `toISOString` writes UTC, so the clock is moved ahead first: 20:00 UTC on 1 June becomes 04:00
  // on 2 June, the date in Manila. Index 0 is 29 days ago and the last index is today.
  const now = Date.now() + MANILA_MS;
  return Array.from({ length: DAYS }, (_, index) =>
    new Date(now - (DAYS - 1 - index) * DAY_MS).toISOString().slice(0, 10),
  );
}

export function analytics(records: Records): Hono {
  const count = (table: Table) => records.one(`SELECT count(*) AS count FROM ${table}`)!.count;

  function perDay(days: string[], table: Table, figure = 'count(*)'): unknown[] {
    const rows = records.all(
      `SELECT date(created_at, '+${MANILA_MS / 1000} seconds') AS day, ${figure} AS figure FROM ${table} GROUP BY day`,
    );
    // The query brings every day on record; the lookup keeps the days asked for and puts 0 where a
    // day has no rows or its sum is null.
    const figures = new Map(rows.map(({ day, figure }) => [day, figure]));
    return days.map(day => figures.get(day) ?? 0);
  }

  /** By the stored scores: reading the answers of a school's year would keep all other requests waiting. */
  const averageScore = () =>
    records.one(`
      SELECT round(avg(CASE WHEN total_questions > 0 THEN score * 100.0 / total_questions ELSE 0 END), 1) AS average
      FROM results WHERE coalesce(status, 'completed') = 'completed'`)!.average;

  return new Hono()
    .get('/stats', c =>
      c.json({
        teachers: count('teachers'),
        students: count('students'),
        lessons: count('lessons'),
        results: count('results'),
      }),
    )
    .get('/analytics', c => {
      // Taken once, so that the series stay in step with the labels even if midnight passes.
      const labels = lastDays();
      // The average weighs each result alike: 8 of 10 and 1 of 2 give 65, not 75. A lesson with
      // several pages of one type counts once for that type.
      return c.json({
        totalLessons: count('lessons'),
        totalResults: count('results'),
        averageScore: averageScore(),
        statusBreakdown: records.all(
          'SELECT status, count(*) AS c FROM results GROUP BY status ORDER BY c DESC',
        ),
        assessmentTypes: records.all(`
          SELECT page.value ->> 'type' AS assessment_type, count(DISTINCT lessons.id) AS c
          FROM lessons, json_each(lessons.question_pages) AS page WHERE page.type = 'object'
          GROUP BY assessment_type ORDER BY c DESC`),
        labels,
        teachers: perDay(labels, 'teachers'),
        students: perDay(labels, 'students'),
        lessons: perDay(labels, 'lessons'),
        results: perDay(labels, 'results'),
        aiUsage: perDay(labels, 'ai_usage', 'round(sum(neurons), 1)'),
      });
    });
}
