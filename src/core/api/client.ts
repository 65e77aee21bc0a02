/*
 * Sends the app's questions and writes to the REST platform and turns refusals into errors. Writes
 * go through `send`, which puts the real teacher id into the record, and then through `request`,
 * which notes the platform's date, finds refusals hidden in a status 200 and reports used-up AI
 * quotas. Whole lists take another way, through `list` and a reader that is fetched on first use.
 * Both ways rest on the teacher in `storage`, whose made-up id may be replaced while a call is
 * waiting.
 */
import { isQuotaError } from '../../domain/ai';
import type { Row } from '../../domain/basics/wire';
import type { Teacher } from '../../domain/people/teacher';
import { studentIn } from '../../domain/results/result-row';
import { page } from '../page';
import { noteReplyDate } from '../platform-time';
import { retryImport } from '../retry-import';
import { API_BASE_URL } from '../settings';
import { storage, teacherLife } from '../store';
import { type RequestOptions, type RestError, refusal, request } from './http';
import type { List } from './polled-lists';
import { unlessGone } from './unless-gone';

export type { RequestOptions, RestError } from './http';

/** An AI endpoint that answers 429, or a quota's own words, opens the dialog for keys. */
const isAiEndpoint = (endpoint: string) =>
  /^(ai-|ppt-|lesson-plan|lesson-exemplar|unpack-|sivra-)/.test(endpoint);

/**
 * Adds the dialog to a failure without replacing it: `request` throws the same error afterwards.
 * Errors without a status are passed over, since no server has spoken of a quota there. On a page
 * without `SharedApiKey` nothing opens.
 */
function reportQuota(endpoint: string, { status, responseData }: RestError): void {
  if (!status || !isAiEndpoint(endpoint)) return;
  const failure = responseData?.error || responseData?.message;
  if (status === 429 || isQuotaError(failure)) {
    page.SharedApiKey?.handleQuotaExceeded({ toolName: 'Ovrana Online AI Service', failure });
  }
}

/** The answer to a student's code and username. The message tells why somebody is refused. */
export interface Access {
  success?: boolean;
  message?: string;
  data?: { student?: Row; teacher?: { id: number; full_name: string } };
}

/** The answer to a write. With `student_lrn` it is the whole row of a new result. */
export interface Written {
  success?: boolean;
  id?: number;
  student_lrn?: string;
  resultsDeleted?: number;
}

/** These POSTs ask a question, and `success` false is their answer. */
const QUESTIONS = ['student-validation', 'auth/login'];

/** The platform can refuse a write with status 200. A create that names its new row has happened. */
const isRefusedWrite = (method: string, endpoint: string, reply?: Row) =>
  method !== 'GET' &&
  reply?.success === false &&
  !QUESTIONS.includes(endpoint) &&
  !(method === 'POST' && reply.id);

function toBody(record: unknown, kind: string): string {
  try {
    // A circular record or a BigInt makes this throw; the caller then gets words that name the
    // kind of record.
    return JSON.stringify(record);
  } catch {
    throw new Error(`Invalid ${kind} data format`);
  }
}

/**
 * Keeps a typed name inside its own parameter: "a&b" becomes "a%26b" and can't start a second one.
 */
const encode = encodeURIComponent;

/**
 * Until a resolver is registered this does nothing, and a made-up id stays as it is.
 */
let resolveTemporaryTeacher = async (): Promise<void> => {};

/** Runs before each request of a teacher whose id is made up, to replace it by the real one. */
export function onTemporaryTeacher(resolve: typeof resolveTemporaryTeacher): void {
  resolveTemporaryTeacher = resolve;
}

/** The signed-in teacher. A made-up id gives way to the real one before anything is asked or saved under it. */
async function currentTeacher(): Promise<Teacher | null> {
  if (storage.currentTeacher?.isTemporary) await resolveTemporaryTeacher();
  // Read from the store after the wait, because the resolver returns nothing and can hand over the
  // real teacher only by changing the store.
  return storage.currentTeacher;
}

/** The id that the teacher's lists are asked for. */
export async function teacherId(): Promise<number> {
  const teacher = await currentTeacher();
  // No teacher, no id and the id 0 end here. The next check refuses what is there but can't be a
  // row's id, such as 1.5, -3 or the string "12".
  if (!teacher?.id) throw new Error('No valid teacher session - please login again');
  if (!Number.isInteger(teacher.id) || teacher.id < 1) {
    throw new Error('Invalid teacher session - please login again');
  }
  return teacher.id;
}

/**
 * For requests that also work without a teacher: where `teacherId` throws, this gives an empty
 * string. The text starts with "&", so it has to follow another parameter.
 */
async function andTeacher(): Promise<string> {
  const teacher = await currentTeacher();
  return teacher?.id ? `&teacher_id=${teacher.id}` : '';
}

function withStudent(data: Row): Row {
  const lessonId = data.lesson_id || data.lessonId;
  // The name found here is written to both student fields below, over whatever the record had in
  // them.
  const username = studentIn(data);
  if (!lessonId || !username) {
    const got = JSON.stringify({ lesson_id: lessonId, student_username: username || undefined });
    throw new Error(`lesson_id and student_username are required (400). Got: ${got}`);
  }
  return { ...data, student_username: username, student_lrn: username };
}

/** The platform's REST API. Every failure is an error whose message a person can be shown. */
export class APIClient {
  /**
   * Read anew for each request, so a change takes effect from the next call on.
   */
  baseUrl = API_BASE_URL;

  async request(endpoint: string, options: RequestOptions = {}): Promise<Row> {
    const url = `${this.baseUrl}/${endpoint}`;
    const method = (options.method ?? 'GET').toUpperCase();
    try {
      const { reply, date } = await request(url, options);
      // Comes before the check for a refusal, so that the date of a refused write counts too.
      await noteReplyDate(date);
      // Thrown inside the `try`, so a refusal with status 200 passes through `reportQuota` like
      // any other failure.
      if (isRefusedWrite(method, endpoint, reply)) throw refusal(200, method, url, reply);
      return reply!;
    } catch (error) {
      reportQuota(endpoint, error as RestError);
      throw error;
    }
  }

  /** For a poll that takes a list of the same length for the same, `isLengthEnough` saves sending it. */
  private async list(name: string, isLengthEnough: boolean, part = ''): Promise<List> {
    // `part` is further query text starting with "&". The page's address turns a relative base
    // such as "/api" into the full URL that the reader is given.
    const url = new URL(`${this.baseUrl}/${name}?teacher_id=${await teacherId()}${part}`, location.href);
    // Students read no whole lists, and their phones need not fetch what does.
    const { readPolledList } = await retryImport(() => import('./polled-lists'));
    const reading = readPolledList(url.href, name, part !== '', isLengthEnough);
    // Lists don't pass through `request`, which is why the date is noted here once more.
    const { reply, date } = await teacherLife.during(reading);
    await noteReplyDate(date);
    return reply;
  }

  private async send(method: string, endpoint: string, record: Row, kind: string): Promise<Row> {
    // The id is taken before any waiting, while it is still the one the caller may have put into
    // the record. Say the store holds a made-up 900 and the resolver brings 12: a record with
    // `teacher_id` 900 is sent with 12, and one with 30 goes out unchanged. The caller's own
    // object is not altered.
    const { id, isTemporary } = storage.currentTeacher ?? {};
    const isMadeUp = isTemporary && record.teacher_id === id;
    const real = isMadeUp ? { ...record, teacher_id: (await currentTeacher())?.id } : record;
    return this.request(endpoint, { method, body: toBody(real, kind) });
  }

  async getStudents(isLengthEnough = false): Promise<List> {
    return this.list('students', isLengthEnough);
  }

  async checkStudentExists(username: string): Promise<Row> {
    return this.request(`students?username=${encode(username)}&lrn=${encode(username)}${await andTeacher()}`);
  }

  async addStudent(
    username: string,
    fullName: string,
    email = '',
    gradeLevel = '',
    section = '',
  ): Promise<Written> {
    // Waits for the real id first, so the record is not built with a made-up one that could be
    // replaced.
    const teacher_id = (await currentTeacher())?.id;
    if (!teacher_id) throw new Error('Teacher ID is required for adding students');
    const record = { username, lrn: username, fullName, email, gradeLevel, section, teacher_id };
    return this.send('POST', 'students', record, 'student');
  }

  /**
   * A failure reaches the caller as it is, whereas those of `deleteLesson` and `deleteResult` go
   * through `unlessGone` first.
   */
  async deleteStudent(username: string): Promise<Written> {
    const endpoint = `students?username=${encode(username)}&lrn=${encode(username)}${await andTeacher()}`;
    return this.request(endpoint, { method: 'DELETE' });
  }

  async getLessons(isLengthEnough = false): Promise<List> {
    return this.list('lessons', isLengthEnough);
  }

  async getLessonByCode(code: string): Promise<Row> {
    return this.request(`lessons?code=${encode(code)}`);
  }

  async createLesson(lessonData: Row): Promise<Written> {
    return this.send('POST', 'lessons', lessonData, 'lesson');
  }

  async updateLesson(code: string, lessonData: Row): Promise<Written> {
    return this.send('PUT', `lessons?code=${encode(code)}`, lessonData, 'lesson');
  }

  async deleteLesson(id: number | string): Promise<Written> {
    return this.request(`lessons?id=${id}`, { method: 'DELETE' }).catch(unlessGone);
  }

  /**
   * A student who is refused is an answer here, not an error: the promise resolves with `success`
   * false, so callers must look at it. Failures of the request itself still reject.
   */
  async validateStudentAccess(classroomCode: string, studentUsername: string): Promise<Access> {
    const record = {
      classroom_code: classroomCode,
      student_username: studentUsername,
      student_lrn: studentUsername,
      username: studentUsername,
    };
    return this.send('POST', 'student-validation', record, 'student');
  }

  /**
   * Without a student this is a polled list, narrowed by "&lesson_id=5" when the lesson is 5. With
   * a student it is a plain request, and `isLengthEnough` has no effect.
   */
  async getResults(
    studentUsername?: string,
    lessonId?: number | string,
    isLengthEnough = false,
  ): Promise<List> {
    const lesson = lessonId ? `&lesson_id=${encode(lessonId)}` : '';
    if (!studentUsername) return this.list('results', isLengthEnough, lesson);
    const name = encode(studentUsername);
    const student = `&student_username=${name}&student_lrn=${name}`;
    return this.request(`results?teacher_id=${await teacherId()}${student}${lesson}`);
  }

  async submitResult(resultData: Row): Promise<Written> {
    // `withStudent` throws before anything is sent when the lesson or the student is missing.
    return this.send('POST', 'results', withStudent(resultData), 'result');
  }

  async createResult(resultData: Row): Promise<Written> {
    return this.submitResult(resultData);
  }

  async updateResult(id: number | string, resultData: Row): Promise<Written> {
    // An id that was missing when it was put into a string arrives as the word "undefined" or
    // "null", which would otherwise pass as a real one.
    if (!id || id === 'undefined' || id === 'null') {
      throw new Error(`Invalid result ID - cannot update (400). ID was: ${id}`);
    }
    if (!resultData || Object.keys(resultData).length === 0) {
      throw new Error('No fields to update (400) - resultData empty');
    }
    return this.send('PUT', `results?id=${id}`, resultData, 'result');
  }

  async deleteResult(id: number | string): Promise<Written> {
    return this.request(`results?id=${id}`, { method: 'DELETE' }).catch(unlessGone);
  }

  async gradeWithAi(questions: unknown): Promise<Row> {
    // The endpoint begins with "ai-", so a 429 from it also opens the dialog for keys.
    return this.send('POST', 'ai-grade', { questions }, 'AI grading');
  }

  /**
   * A wrong password can come back as `success` false without an error, as this endpoint is one of
   * the `QUESTIONS`. `register` is not: there the same reply throws unless it names an id.
   */
  async login(username: string, password: string): Promise<{ success?: boolean; teacher?: Row }> {
    return this.send('POST', 'auth/login', { username, password }, 'login');
  }

  async register(
    email: string,
    password: string,
    firstName: string,
    middleInitial: string,
    lastName: string,
    school: string,
    schoolType: string,
  ): Promise<Row> {
    const record = { email, password, firstName, middleInitial, lastName, school, schoolType };
    return this.send('POST', 'auth/register', record, 'registration');
  }
}

/**
 * Shared by its importers, so setting `baseUrl` on it redirects the requests of them all.
 */
export const apiClient = new APIClient();

export const getApiBaseUrl = (): string => apiClient.baseUrl || API_BASE_URL || '/api';
