/*
 * Stores lessons and hands them out, to students by code and to teachers as a list. Lists inside a
 * lesson are kept as JSON text: lessonRow turns a request into columns, and sentLesson turns a row
 * back into what the pages read. Codes are unique in their exact spelling, and may differ in
 * letter case alone just within one teacher's lessons.
 */
import { Hono } from 'hono';
import { fieldsOf, id, pick, readBody, refuse, text } from '../body';
import type { Records, Row } from '../records';
import { notModified } from '../reply';
import { requireTeacher, requireTeacherId } from './teachers';

/**
 * Taken out of `fields` so that lessonRow never sets them: an update can't move a lesson to
 * another code or teacher, and documents arrive under another name.
 */
const { classroom_code, teacher_id, documents, ...fields } = fieldsOf('lessons');

/** What a teacher's page sends: it names the documents "materials". */
export function lessonRow(body: Row): Row {
  const row = pick(body, fields);
  // Documents are touched just when materials were sent, so an update with a title alone keeps
  // them.
  if (body.materials !== undefined) row.documents = pick(body, { materials: 'list' }).materials;
  return row;
}

export function sentLesson({ videos, documents, questions, question_pages, ...row }: Row): Row {
  // An empty column becomes an empty list, so pages can loop over it without a check.
  const list = (json: unknown) => (json ? JSON.parse(json as string) : []);
  return {
    ...row,
    materials: { videos: list(videos), documents: list(documents) },
    questions: list(questions),
    question_pages: list(question_pages),
  };
}

/** A code typed by a student: the very code first, else the same one in other letter case. */
export function findLesson(records: Records, code: string): Row | undefined {
  // The comparison gives 1 for the very code and 0 for the others, so DESC puts it first. NOCASE
  // in SQLite folds A to Z alone: "peña" finds "PEÑA" through the second query.
  return (
    records.one(
      'SELECT * FROM lessons WHERE classroom_code = @code COLLATE NOCASE ORDER BY classroom_code = @code DESC, id',
      { code },
    ) ?? records.one('SELECT * FROM lessons WHERE folded(classroom_code) = folded(?) ORDER BY id', code)
  );
}

/** Imported results keep the number of their lesson on another platform. A new one here must not take them over. */
function newLessonId(records: Records): number {
  // The sequence holds the highest id given so far, or has no row before the first lesson. After 5
  // the search starts at 6, and goes on to 7 if results already name lesson 6.
  let lessonId = Number(records.one("SELECT seq FROM sqlite_sequence WHERE name = 'lessons'")?.seq ?? 0) + 1;
  while (records.one('SELECT 1 FROM results WHERE lesson_id = ?', lessonId)) lessonId += 1;
  return lessonId;
}

export function lessons(records: Records): Hono {
  const app = new Hono();

  app.get('/', c => {
    const code = text(c.req.query('code'));
    if (code) {
      const lesson = findLesson(records, code) ?? refuse(404, `There is no lesson with the code "${code}"`);
      return c.json(sentLesson(lesson));
    }
    const teacherId =
      id(c.req.query('teacher_id')) ?? refuse(400, 'A lesson code or a teacher ID is required');
    // A teacher's page that already has this state is answered without reading the lessons.
    return (
      notModified(c, records.stateOf('lessons', teacherId)) ??
      c.json({
        lessons: records
          .all('SELECT * FROM lessons WHERE teacher_id = ? ORDER BY id', teacherId)
          .map(sentLesson),
      })
    );
  });

  app.post('/', async c => {
    const body = await readBody(c);
    const teacherId = requireTeacher(records, body.teacher_id);
    const code = text(body.classroom_code);
    if (!code || !text(body.title)) refuse(400, 'Title and lesson code are required');
    // The very code is refused for anyone, a code in other letter case if it is another teacher's.
    const sameCode = records.one(
      `SELECT classroom_code FROM lessons
      WHERE classroom_code = ? OR (classroom_code = ? COLLATE NOCASE AND teacher_id <> ?)`,
      code,
      code,
      teacherId,
    );
    if (sameCode) refuse(409, `A lesson with the code "${sameCode.classroom_code}" already exists`);
    const created = { status: 'published', created_at: new Date().toISOString() };
    // The order counts: a status that was sent replaces "published", while the checked code and
    // teacher come last.
    const row = { ...created, ...lessonRow(body), classroom_code: code, teacher_id: teacherId };
    const lessonId = records.insert('lessons', { id: newLessonId(records), ...row });
    return c.json(
      { success: true, ...sentLesson(records.one('SELECT * FROM lessons WHERE id = ?', lessonId)!) },
      201,
    );
  });

  app.put('/', async c => {
    const body = await readBody(c);
    const lesson = records.one(
      'SELECT id FROM lessons WHERE classroom_code = ? AND teacher_id = ?',
      text(c.req.query('code')),
      requireTeacherId(body.teacher_id),
    );
    if (!lesson) refuse(404, 'Lesson not found');
    records.update('lessons', lesson.id, lessonRow(body));
    return c.json({ success: true, id: lesson.id });
  });

  app.delete('/', c => {
    const lessonId = id(c.req.query('id'));
    // Both deletes stand or fall together. A refusal inside throws, which rolls the transaction
    // back, and the number of deleted results is what comes out.
    const resultsDeleted = records.db.transaction(() => {
      // An unreadable id becomes null, which equals no id in SQL, so it ends in the 404.
      if (!records.run('DELETE FROM lessons WHERE id = ?', lessonId ?? null)) refuse(404, 'Lesson not found');
      return records.run('DELETE FROM results WHERE lesson_id = ?', lessonId);
    })();
    return c.json({ success: true, resultsDeleted });
  });

  return app;
}
