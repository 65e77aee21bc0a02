/*
 * Keeps at most one assessment for a lab code, and the results that students send in.
 * `labAssessments` serves the assessment itself, while `labAssessmentResults` takes a result from
 * an admitted student and lists them all for a teacher. Both look up the assessment by its lab
 * code through `assessmentOf`. Questions and answers are JSON text in the tables and are parsed on
 * the way out.
 */
import { Hono } from 'hono';
import { id, pick, readBody, refuse, text } from '../../body';
import type { Records, Row } from '../../records';
import { requireTeacherId } from '../teachers';
import { requireEntrant } from './access';
import { requireLabCode } from './codes';

const GONE = 'This assessment no longer exists.';

const assessmentOf = (records: Records, codeId: unknown) =>
  records.one('SELECT * FROM lab_assessments WHERE lab_code_id = ?', codeId);

/**
 * Creating and editing share these checks and fields. The lab code isn't among the fields, so an
 * edit can't move an assessment to another laboratory.
 */
function assessmentRow(body: Row): Row {
  if (!text(body.title)) refuse(400, 'Please enter an assessment title.');
  if (!Array.isArray(body.questions)) refuse(400, 'Add at least one question.');
  return pick(body, { title: 'text', passing_score: 'number', questions: 'list' });
}

export function labAssessments(records: Records): Hono {
  const app = new Hono();

  app.get('/', c => {
    const row = assessmentOf(
      records,
      id(c.req.query('lab_code_id')) ?? refuse(400, 'Lab code ID is required'),
    );
    // A laboratory without an assessment is a normal state, so it gets null and not a 404.
    return c.json({ assessment: row ? { ...row, questions: JSON.parse(String(row.questions)) } : null });
  });

  app.post('/', async c => {
    const body = await readBody(c);
    const code = requireLabCode(records, body.lab_code_id);
    if (assessmentOf(records, code.id))
      refuse(409, 'This lab code already has an assessment. Open it again to edit it.');
    // The lab code comes from the row that was found, not from the body.
    const created = records.insert('lab_assessments', { ...assessmentRow(body), lab_code_id: code.id });
    return c.json({ success: true, id: created }, 201);
  });

  app.put('/', async c => {
    const row = assessmentRow(await readBody(c));
    // An id that can't be read becomes 0 and ends in the same 404 as one that is gone.
    if (!records.update('lab_assessments', id(c.req.query('id')) ?? 0, row)) refuse(404, GONE);
    return c.json({ success: true });
  });

  // The foreign key takes its results along.
  app.delete('/', c => {
    if (!records.run('DELETE FROM lab_assessments WHERE id = ?', id(c.req.query('id')) ?? 0))
      refuse(404, GONE);
    return c.json({ success: true });
  });

  return app;
}

export function labAssessmentResults(records: Records): Hono {
  const app = new Hono();

  app.post('/', async c => {
    const body = await readBody(c);
    // The student's name comes from the admission, so a result can't carry a different one from
    // the body.
    const { lab_code_id, student_lrn, student_name } = requireEntrant(records, body);
    const assessment = assessmentOf(records, lab_code_id);
    // A teacher may have deleted the assessment and made a new one while a student was answering.
    // The ids then differ, and answers to the old questions are not counted for the new ones.
    if (!assessment || assessment.id !== id(body.lab_assessment_id))
      refuse(404, `${GONE} Please ask your teacher.`);
    // The picked fields come first, so the values set here win. Missing answers are stored as
    // `{}`, which the list can parse.
    const created = records.insert('lab_assessment_results', {
      ...pick(body, { score: 'number', total: 'number' }),
      lab_assessment_id: assessment.id,
      lab_code_id,
      student_lrn,
      student_name,
      answers: JSON.stringify(body.answers ?? {}),
    });
    return c.json({ success: true, id: created }, 201);
  });

  // Newest first: the results tab shows a student's first match.
  app.get('/', c => {
    // The passing score is that of the assessment as it stands now, so editing it also changes how
    // earlier results are judged.
    const results = records.all(
      `SELECT result.*, passing_score FROM lab_assessment_results AS result
      JOIN lab_assessments ON lab_assessments.id = lab_assessment_id
      JOIN lab_codes ON lab_codes.id = result.lab_code_id
      WHERE teacher_id = ? ORDER BY result.id DESC`,
      requireTeacherId(c.req.query('teacher_id')),
    );
    return c.json({ results: results.map(row => ({ ...row, answers: JSON.parse(String(row.answers)) })) });
  });

  return app;
}
