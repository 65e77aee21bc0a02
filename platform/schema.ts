/**
 * The columns of each table. AUTOINCREMENT: a late write to a deleted row must never reach another student's.
 * Those that a school's file lacks are added at the start, which takes none that is UNIQUE, or NOT NULL without a DEFAULT.
 */
export const TABLES = {
  settings: 'name TEXT PRIMARY KEY, value TEXT NOT NULL',
  teachers: `
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    email TEXT NOT NULL UNIQUE COLLATE NOCASE,
    full_name TEXT, first_name TEXT, middle_initial TEXT, last_name TEXT,
    school_name TEXT, school_type TEXT, supabase_id TEXT, sync_status TEXT, created_at TEXT`,
  students: `
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    username TEXT NOT NULL UNIQUE COLLATE NOCASE,
    full_name TEXT, email TEXT, grade_level TEXT, section TEXT,
    teacher_id INTEGER NOT NULL, created_at TEXT`,
  lessons: `
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    classroom_code TEXT NOT NULL UNIQUE,
    teacher_id INTEGER NOT NULL,
    title TEXT, subject TEXT, start_date TEXT, end_date TEXT,
    videos JSON, documents JSON, quiz_timer INTEGER, lifeline_credits INTEGER,
    questions JSON, question_pages JSON, ai_assessment_enabled BOOLEAN, status TEXT,
    created_at TEXT, updated_at TEXT`,
  results: `
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    lesson_id INTEGER NOT NULL,
    student_lrn TEXT NOT NULL COLLATE NOCASE,
    student_username TEXT COLLATE NOCASE,
    student_name TEXT, teacher_id INTEGER, lesson_title TEXT, classroom_code TEXT,
    status TEXT, score REAL, total_questions INTEGER, answers TEXT,
    assessment_started BOOLEAN, start_time TEXT, time_taken INTEGER, submitted_at TEXT,
    quiz_timer INTEGER, current_page INTEGER, assigned_set TEXT, submission_mode TEXT,
    locked_answers TEXT, lifeline_credits INTEGER, violation_report TEXT,
    active_device_id TEXT, device_switched BOOLEAN, device_switch_count INTEGER, device_switch_time TEXT,
    created_at TEXT`,
  users: `
    id TEXT PRIMARY KEY,
    email TEXT NOT NULL UNIQUE COLLATE NOCASE,
    password TEXT NOT NULL, metadata TEXT NOT NULL,
    confirmed_at TEXT, created_at TEXT NOT NULL, updated_at TEXT NOT NULL`,
  sessions:
    'id TEXT PRIMARY KEY, user_id TEXT NOT NULL, refresh_token TEXT NOT NULL UNIQUE, created_at TEXT NOT NULL',
  mails: `
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    user_id TEXT NOT NULL, email TEXT NOT NULL, type TEXT NOT NULL, token TEXT NOT NULL UNIQUE,
    sent_at TEXT NOT NULL, used_at TEXT`,
  mirror: `
    student_lrn TEXT NOT NULL, lesson_id INTEGER NOT NULL,
    student_name TEXT, score REAL, total_questions INTEGER, answers TEXT, time_taken INTEGER, status TEXT,
    assessment_started BOOLEAN, start_time TEXT, quiz_timer INTEGER, current_page INTEGER,
    violation_report TEXT, submitted_at TEXT,
    PRIMARY KEY (student_lrn, lesson_id)`,
  // The pictures stand last: SQLite reads through them to what is behind them.
  bug_reports: `
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    description TEXT NOT NULL, category TEXT, screenshot_mark TEXT, user_name TEXT, user_role TEXT, user_identifier TEXT,
    page_url TEXT, device_info TEXT, metadata TEXT, status TEXT, created_at TEXT, screenshot_data TEXT`,
  feature_locks:
    'feature_key TEXT PRIMARY KEY, lock_note TEXT NOT NULL, locked_by TEXT NOT NULL, locked_at TEXT NOT NULL',
  lab_codes: `
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    teacher_id INTEGER NOT NULL, topic_id TEXT NOT NULL, code TEXT NOT NULL UNIQUE, active INTEGER NOT NULL,
    UNIQUE (teacher_id, topic_id)`,
  lab_access: `
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    lab_code_id INTEGER NOT NULL REFERENCES lab_codes ON DELETE CASCADE,
    student_lrn TEXT NOT NULL COLLATE NOCASE, student_name TEXT, section TEXT,
    step_progress TEXT NOT NULL DEFAULT '{}', status TEXT NOT NULL DEFAULT 'in_progress',
    UNIQUE (lab_code_id, student_lrn)`,
  lab_submissions: `
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    lab_code_id INTEGER NOT NULL REFERENCES lab_codes ON DELETE CASCADE,
    topic_id TEXT, student_lrn TEXT NOT NULL, student_name TEXT, section TEXT, output_link TEXT NOT NULL,
    score INTEGER, teacher_notes TEXT, status TEXT DEFAULT 'submitted',
    UNIQUE (lab_code_id, student_lrn)`,
  lab_assessments: `
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    lab_code_id INTEGER NOT NULL UNIQUE REFERENCES lab_codes ON DELETE CASCADE,
    title TEXT NOT NULL, passing_score INTEGER, questions TEXT NOT NULL`,
  lab_assessment_results: `
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    lab_assessment_id INTEGER NOT NULL REFERENCES lab_assessments ON DELETE CASCADE,
    lab_code_id INTEGER NOT NULL, student_lrn TEXT NOT NULL, student_name TEXT,
    answers TEXT, score INTEGER NOT NULL, total INTEGER NOT NULL`,
  ai_usage: `
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    created_at TEXT NOT NULL, tool TEXT NOT NULL, provider TEXT, model TEXT,
    input_tokens INTEGER NOT NULL, output_tokens INTEGER NOT NULL, neurons REAL NOT NULL, error TEXT`,
  changes:
    'list TEXT NOT NULL, teacher_id INTEGER NOT NULL, count INTEGER NOT NULL, PRIMARY KEY (list, teacher_id)',
};
/**
 * The names of the tables, taken from the keys above, so a table added there is accepted by
 * columnsOf at once. That function reads the definitions as text, which sets their form: a
 * column's name in small letters, one space, then its type in capitals. From "name TEXT PRIMARY
 * KEY, value TEXT NOT NULL" it gets "name TEXT PRIMARY KEY", "name", "TEXT" and the same three for
 * value. A definition ends at the next comma, so a default value with a comma in it would be cut
 * short.
 */
export type Table = keyof typeof TABLES;

/** The definition, name and type of each column. Keys over several columns stand in capitals and parentheses. */
export const columnsOf = (table: Table): string[][] => [
  ...TABLES[table].matchAll(/\b([a-z]\w*) ([A-Z]+)[^,]*/g),
];

/** `results_counted` has all that the administrator's figures need, so that they are counted without reading the answers. */
export const INDEXES = `
  CREATE INDEX IF NOT EXISTS students_of_teacher ON students (teacher_id);
  CREATE INDEX IF NOT EXISTS lessons_of_teacher ON lessons (teacher_id);
  CREATE INDEX IF NOT EXISTS lessons_by_code ON lessons (classroom_code COLLATE NOCASE);
  CREATE INDEX IF NOT EXISTS results_of_teacher ON results (teacher_id);
  CREATE INDEX IF NOT EXISTS results_of_student ON results (student_lrn, lesson_id);
  CREATE INDEX IF NOT EXISTS results_of_lesson ON results (lesson_id);
  CREATE INDEX IF NOT EXISTS results_counted ON results (status, score, total_questions, created_at);
  CREATE INDEX IF NOT EXISTS results_of_lab_assessment ON lab_assessment_results (lab_assessment_id);
`;
