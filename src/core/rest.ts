/*
 * Turns calls for students, lessons, results, grading and sign-in into requests to the platform,
 * and refusals and breakdowns into errors. The public methods build an endpoint and a record;
 * `send` adds the JSON body, and `list` remembers the last answer of a polled list. Both paths end
 * in `exchange`, which fetches, keeps the time limits, parses and throws. The teacher's id is read
 * from `storage.currentTeacher` at the moment of each call, so the teacher has to be stored before
 * the lists are asked for. Replies also set the clock that `serverNow` reads.
 */
import { API_BASE_URL } from './settings';
import { storage } from './store';

/**
 * Runs until the headers are in; then `BODY_LIMIT_MS` starts anew for the text. A call can thus
 * take up to 75 s before it is given up.
 */
const HEAD_LIMIT_MS = 15_000;
const BODY_LIMIT_MS = 60_000;
const TIMED_OUT = 'Request timed out. Please check your internet connection and try again.';

// biome-ignore lint/suspicious/noExplicitAny: replies are read field by field, with the platform's own names
export type Reply = any;

export interface RequestOptions extends Omit<RequestInit, 'headers' | 'body'> {
  body?: string;
  headers?: Record<string, string>;
}

/** A reply that refuses. `status` and `responseData` are absent when no reply came at all. */
export interface RestError extends Error {
  status?: number;
  responseData?: Reply;
}

/** An AI endpoint that answers 429, or a quota's own words, opens the dialog for keys. */
const isAiEndpoint = (endpoint: string) =>
  /^(ai-|ppt-|lesson-plan|lesson-exemplar|unpack-|sivra-)/.test(endpoint);

interface KeyStore {
  isQuotaError?(message: string): boolean;
  handleQuotaExceeded?(tool: string): void;
}

/**
 * Only opens the dialog: `exchange` throws the refusal afterwards all the same. Without a
 * `SharedApiKey` on the window nothing happens.
 */
function reportQuota(endpoint: string, status: number, message: string): void {
  const keys = (window as { SharedApiKey?: KeyStore }).SharedApiKey;
  if (!keys || !isAiEndpoint(endpoint)) return;
  if (status === 429 || keys.isQuotaError?.(message)) keys.handleQuotaExceeded?.('Ovrana Online AI Service');
}

function refusal(status: number, method: string, url: string, data: Reply): RestError {
  const { error, message, hint, receivedKeys, received, details, errorCode, bodyKeys } = data ?? {};
  // An empty string or array doesn't count as a detail. `errorCode` and `bodyKeys` are printed
  // along with the others, but don't bring about the suffix by themselves.
  const present = [details, hint, receivedKeys, received].some(value => value && value.length !== 0);
  const facts = { hint, receivedKeys, received, details, errorCode, bodyKeys, url: data?.url };
  const suffix = present ? ` | serverDetails: ${JSON.stringify(facts).slice(0, 500)}` : '';
  // A 409 on `POST` with `{ error: 'Taken' }` reads "Taken (HTTP 409 on POST …)". The whole reply
  // stays within reach of callers as `responseData`.
  const text = error || message || `Request failed with status ${status}`;
  return Object.assign(new Error(`${text} (HTTP ${status} on ${method} ${url})${suffix}`), {
    status,
    responseData: data,
  });
}

/**
 * Runs before the status is looked at, so an error page in HTML ends here, whatever its status,
 * and its error carries no `status` field. An empty text isn't JSON and throws, too.
 */
function parse(text: string, status: number): Reply {
  const start = text.trimStart();
  if (start.startsWith('<!DOCTYPE') || start.startsWith('<html')) {
    throw new Error(`Server returned HTML error page (Status: ${status}). Please check server logs.`);
  }
  try {
    return JSON.parse(text);
  } catch {
    throw new Error(`Invalid JSON response: ${text.slice(0, 100)}`);
  }
}

/**
 * `JSON.stringify` throws on circular references and on BigInts; `kind` tells the person which
 * record it was.
 */
function toBody(record: unknown, kind: string): string {
  try {
    return JSON.stringify(record);
  } catch {
    throw new Error(`Invalid ${kind} data format`);
  }
}

const encode = encodeURIComponent;

/** The id that the teacher's lists are asked for. */
function teacherId(): number {
  const teacher = storage.currentTeacher;
  if (!teacher?.id) throw new Error('No valid teacher session - please login again');
  // An id of 0 has already failed above as missing. This refuses negative numbers, fractions and
  // ids kept as strings, such as '5', before anything is sent.
  if (!Number.isInteger(teacher.id) || teacher.id < 1) {
    throw new Error('Invalid teacher session - please login again');
  }
  if (teacher.isTemporary) console.warn('⚠️ Asking with a temporary teacher id');
  return teacher.id;
}

/**
 * Unlike `teacherId`, this doesn't throw: without a teacher the endpoint just goes without the
 * parameter.
 */
const andTeacher = () => (storage.currentTeacher?.id ? `&teacher_id=${storage.currentTeacher.id}` : '');

/**
 * Takes the student's name from the first field that isn't empty and writes it under both names in
 * a copy: `{ lesson_id: 7, lrn: '12' }` gains `student_username` and `student_lrn`, both '12'. The
 * caller's record stays as it was.
 */
function withStudent(data: Reply): Reply {
  const lessonId = data.lesson_id ?? data.lessonId;
  const username =
    data.student_username ||
    data.studentUsername ||
    data.username ||
    data.student_lrn ||
    data.studentLrn ||
    data.lrn;
  if (!lessonId || !username) {
    const got = JSON.stringify({ lesson_id: lessonId, student_username: username || undefined });
    throw new Error(`lesson_id and student_username are required (400). Got: ${got}`);
  }
  return { ...data, student_username: username, student_lrn: username };
}

/**
 * Milliseconds to add to the device's clock; 0 until a reply has had a readable date.
 */
let clockOffset = 0;

/** The time by the platform's clock, as its last reply told it: phones are often minutes off. */
export const serverNow = (): number => Date.now() + clockOffset;

function setClock(response: Response): void {
  const time = Date.parse(response.headers.get('Date') ?? '');
  // A missing header parses to NaN, which leaves the last offset in place. If the header says
  // 12:03:00 while the device says 12:00:00, the offset becomes 180,000.
  if (time) clockOffset = time - Date.now();
}

interface LastList {
  etag: string | null;
  /**
   * Empty when there is an `etag`, which then does the comparing.
   */
  text: string;
  reply: Reply;
}

/** The platform's REST API. Every failure is an error whose message a person can be shown. */
export class APIClient {
  baseUrl = API_BASE_URL;
  private lists = new Map<string, LastList>();

  async request(endpoint: string, options: RequestOptions = {}): Promise<Reply> {
    return (await this.exchange(endpoint, options)).reply;
  }

  /**
   * A list that is polled. The same answer as last time is the very same object, so that callers know at a
   * glance that nothing has changed; with an `ETag` its text isn't even read.
   */
  private async list(endpoint: string): Promise<Reply> {
    const key = endpoint.split('?')[0];
    const last = this.lists.get(endpoint);
    const answer = await this.exchange(endpoint, {}, last);
    // `exchange` hands back `last` itself when nothing has changed, so comparing the objects is
    // enough. On a new answer the older ones of the same path go, whatever their query: after a
    // change of teacher, the former teacher's `students?…` list isn't kept in memory.
    if (answer !== last) {
      for (const known of this.lists.keys()) if (known.startsWith(`${key}?`)) this.lists.delete(known);
      this.lists.set(endpoint, answer);
    }
    return answer.reply;
  }

  private async exchange(endpoint: string, options: RequestOptions, last?: LastList): Promise<LastList> {
    const url = `${this.baseUrl}/${endpoint}`;
    const method = (options.method ?? 'GET').toUpperCase();
    // A copy, so that the header added below doesn't end up in the caller's object.
    const headers = { ...options.headers };
    if (options.body !== undefined && !headers['Content-Type'] && !headers['content-type']) {
      headers['Content-Type'] = 'application/json';
    }
    const controller = new AbortController();
    // `timer` holds whichever limit is running, so that the `finally` below clears the right one.
    let timer = setTimeout(() => controller.abort(), HEAD_LIMIT_MS);
    const started = performance.now();
    const name = `${method} ${endpoint.split('?')[0]}`;
    try {
      // `signal` comes after the spread and replaces one given in `options`: only the two time
      // limits abort a request.
      const response = await fetch(url, { ...options, headers, signal: controller.signal });
      clearTimeout(timer);
      timer = setTimeout(() => controller.abort(), BODY_LIMIT_MS);
      setClock(response);

      const etag = response.headers.get('ETag');
      // Needs `response.ok`: a refusal has to be read and thrown even if its stamp were the same.
      // The body is cancelled because nobody will read it.
      if (last && response.ok && etag && etag === last.etag) {
        await response.body?.cancel();
        return last;
      }
      const text = await response.text();
      // For replies without a stamp. Returning `last` saves the parsing and keeps the object the
      // same.
      if (last && response.ok && text === last.text) return last;
      const reply = parse(text, response.status);
      if (!response.ok) {
        reportQuota(endpoint, response.status, reply?.error || reply?.message || '');
        throw refusal(response.status, method, url, reply);
      }
      // With a stamp to compare, the text of a long list isn't worth its memory.
      return { etag, text: etag ? '' : text, reply };
    } catch (error) {
      // Only a refusal has a status. Lost connections, timeouts and unreadable replies are logged
      // as 'failed'.
      const { status } = error as RestError;
      const took = Math.round(performance.now() - started);
      console.warn(`❌ ${name} ${status ?? 'failed'} after ${took} ms`);
      // An abort rejects with the browser's own words, so the signal is asked instead of the
      // error.
      throw controller.signal.aborted ? new Error(TIMED_OUT) : error;
    } finally {
      clearTimeout(timer);
    }
  }

  /**
   * `toBody` may throw before there is a promise; the callers are `async`, which turns that into a
   * rejection.
   */
  private send(method: string, endpoint: string, record: unknown, kind: string): Promise<Reply> {
    return this.request(endpoint, { method, body: toBody(record, kind) });
  }

  async getStudents(): Promise<Reply> {
    return this.list(`students?teacher_id=${teacherId()}`);
  }

  /**
   * The same value is sent as `username` and as `lrn`, as in `addStudent` and `deleteStudent`.
   */
  async checkStudentExists(username: string): Promise<Reply> {
    return this.request(`students?username=${encode(username)}&lrn=${encode(username)}${andTeacher()}`);
  }

  async addStudent(
    username: string,
    fullName: string,
    email = '',
    gradeLevel = '',
    section = '',
  ): Promise<Reply> {
    const teacher_id = storage.currentTeacher?.id;
    if (!teacher_id) throw new Error('Teacher ID is required for adding students');
    const record = { username, lrn: username, fullName, email, gradeLevel, section, teacher_id };
    return this.send('POST', 'students', record, 'student');
  }

  async deleteStudent(username: string): Promise<Reply> {
    const endpoint = `students?username=${encode(username)}&lrn=${encode(username)}${andTeacher()}`;
    return this.request(endpoint, { method: 'DELETE' });
  }

  async getLessons(): Promise<Reply> {
    return this.list(`lessons?teacher_id=${teacherId()}`);
  }

  async getLessonByCode(code: string): Promise<Reply> {
    return this.request(`lessons?code=${encode(code)}`);
  }

  async createLesson(lessonData: unknown): Promise<Reply> {
    return this.send('POST', 'lessons', lessonData, 'lesson');
  }

  async updateLesson(code: string, lessonData: unknown): Promise<Reply> {
    return this.send('PUT', `lessons?code=${encode(code)}`, lessonData, 'lesson');
  }

  async deleteLesson(id: number | string): Promise<Reply> {
    return this.request(`lessons?id=${id}`, { method: 'DELETE' });
  }

  async validateStudentAccess(classroomCode: string, studentUsername: string): Promise<Reply> {
    const record = {
      classroom_code: classroomCode,
      student_username: studentUsername,
      student_lrn: studentUsername,
      username: studentUsername,
    };
    return this.send('POST', 'student-validation', record, 'student');
  }

  /**
   * Only the teacher's whole list is remembered between polls. With a student or a lesson given it
   * is a plain request, whose reply is a new object each time.
   */
  async getResults(studentUsername?: string, lessonId?: number | string): Promise<Reply> {
    const all = `results?teacher_id=${teacherId()}`;
    if (!studentUsername && !lessonId) return this.list(all);
    const name = studentUsername && encode(studentUsername);
    const student = name ? `&student_username=${name}&student_lrn=${name}` : '';
    return this.request(`${all}${student}${lessonId ? `&lesson_id=${encode(lessonId)}` : ''}`);
  }

  /**
   * A result without a lesson or a student rejects here and never reaches the network.
   */
  async submitResult(resultData: Reply): Promise<Reply> {
    return this.send('POST', 'results', withStudent(resultData), 'result');
  }

  async createResult(resultData: Reply): Promise<Reply> {
    return this.submitResult(resultData);
  }

  async updateResult(id: number | string, resultData: Reply): Promise<Reply> {
    // The words 'undefined' and 'null' are what a missing id becomes once it has been put into a
    // string; they would pass as ids otherwise.
    if (!id || id === 'undefined' || id === 'null') {
      throw new Error(`Invalid result ID - cannot update (400). ID was: ${id}`);
    }
    if (!resultData || Object.keys(resultData).length === 0) {
      throw new Error('No fields to update (400) - resultData empty');
    }
    return this.send('PUT', `results?id=${id}`, resultData, 'result');
  }

  async deleteResult(id: number | string): Promise<Reply> {
    return this.request(`results?id=${id}`, { method: 'DELETE' });
  }

  async gradeWithAi(questions: unknown): Promise<Reply> {
    return this.send('POST', 'ai-grade', { questions }, 'AI grading');
  }

  async login(username: string, password: string): Promise<Reply> {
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
  ): Promise<Reply> {
    const record = { email, password, firstName, middleInitial, lastName, school, schoolType };
    return this.send('POST', 'auth/register', record, 'registration');
  }
}

export const apiClient = new APIClient();

/**
 * Reads the client's own field first, so a `baseUrl` that was changed at run time counts here as
 * it does in `exchange`.
 */
export const getApiBaseUrl = (): string => apiClient.baseUrl || API_BASE_URL || '/api';
