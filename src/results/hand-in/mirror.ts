import { delay } from '../../core/delay';
import { retryImport } from '../../core/retry-import';
import { SUPABASE_ANON_KEY, SUPABASE_URL } from '../../core/settings';

const COLUMNS = [
  'lesson_id',
  'student_lrn',
  'student_name',
  'score',
  'total_questions',
  'answers',
  'time_taken',
  'status',
  'assessment_started',
  'start_time',
  'quiz_timer',
  'current_page',
  'violation_report',
  'submitted_at',
];
const AS_TEXT = ['answers', 'violation_report'];

const LIMIT_MS = 15_000;
const FIRST_ANSWER_MS = 5000;

/** The database part of the hosted client alone: the whole weighs ten times as much on a student's phone. */
async function connect() {
  const { PostgrestClient } = await retryImport(() => import('@supabase/postgrest-js'), { silent: true });
  return new PostgrestClient(`${SUPABASE_URL}/rest/v1`, {
    headers: { apikey: SUPABASE_ANON_KEY, Authorization: `Bearer ${SUPABASE_ANON_KEY}` },
    timeout: LIMIT_MS,
  });
}

let database: ReturnType<typeof connect> | undefined;

const flags = window as { _supabaseResultsSyncDisabled?: boolean };

async function write(body: Record<string, unknown>): Promise<void> {
  if (flags._supabaseResultsSyncDisabled) return;
  const columns = COLUMNS.filter(name => body[name] !== undefined);
  const row = Object.fromEntries(columns.map(name => [name, body[name]]));
  for (const name of AS_TEXT) {
    if (row[name] && typeof row[name] !== 'string') row[name] = JSON.stringify(row[name]);
  }
  // The first copy is delayed, so that fetching the client doesn't compete with the first question.
  if (!database && body.status !== 'completed') await delay(FIRST_ANSWER_MS);
  database ??= connect();
  const { error } = await (await database)
    .from('results')
    .upsert(row, { onConflict: 'student_lrn,lesson_id' });
  if (!error) return;
  flags._supabaseResultsSyncDisabled = true;
  console.warn('⚠️ The hosted copy of results is off', error.message);
}

let lastWrite: Promise<void> = Promise.resolve();

/**
 * Copies what was written of an attempt to the hosted database, in the order in which it was written. The
 * first failure is the last try.
 */
export function saveResultToSupabase(body: Record<string, unknown>): Promise<void> {
  if (body.student_lrn && body.lesson_id) {
    lastWrite = lastWrite
      .then(() => write(body))
      .catch(() => {
        // Its client could not be fetched. The next write tries again.
        database = undefined;
      });
  }
  return lastWrite;
}
