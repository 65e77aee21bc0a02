import { keepApart } from './owners';

/**
 * What belongs to one teacher: `owners.ts` keeps apart what stands under these names. They have a file of their own
 * because no student needs them.
 *
 * `unsaved_` is what a tab's store holds, and for phones the device's too. A page that starts without a session removes
 * from the tab's whatever begins with `ovrana_`, also while somebody is about to sign in and go on.
 */
export const TEACHER_KEYS = {
  // Dashboard
  essayScores: 'unsaved_essay_scores',
  lastDeadlineNotified: 'ovrana_last_deadline_notified',
  retentionLastCheck: 'ovrana_retention_last_check',
  retentionDismissed: 'ovrana_retention_dismissed_ids',

  // Laboratory
  labAssessmentForms: 'unsaved_lab_assessment_rows',
  labAssessmentBuilder: 'unsaved_lab_assessment_pages',
  labGrades: 'unsaved_lab_grades',

  // AI keys and the assistant
  geminiKey: 'ovrana_gemini_api_key',
  groqKey: 'ovrana_groq_api_key',
  aiProvider: 'ovrana_preferred_ai_provider',
  siblingToolGeminiKey: 'dovel_kit_gemini_api_key',
  assistantSettings: 'ovrana-ai-settings',
  assistantHistory: 'ovrana-ai-history',
  assistantMemories: 'ovrana-ai-memories',

  // Presentations
  pptGeminiKey: 'ovrana_ppt_gemini_api_key',
  pptTextProvider: 'ovrana_ppt_ai_provider',
  pptImageProvider: 'ovrana_ppt_image_provider',
  pptWorkersAccountId: 'ovrana_ppt_workers_account_id',
  pptWorkersApiToken: 'ovrana_ppt_workers_api_token',
  pptWorkersNeurons: 'ovrana_ppt_workers_neurons',
  pptWorkersNeuronsDate: 'ovrana_ppt_workers_neurons_date',
  pptGoogleRequests: 'ovrana_ppt_google_default_requests',
  pptGoogleRequestsDate: 'ovrana_ppt_google_default_date',
  pptPollinationsKey: 'ovrana_ppt_pollinations_key',
  pptPollinationsModel: 'ovrana_ppt_pollinations_model',
  pptTemplate: 'pptx_template',
  pptPresentations: 'ovrana_ppt_presentations',
  pptPendingWrites: 'ovrana_ppt_pending_writes',
  pptInput: 'unsaved_ppt_input',

  // Lesson documents
  exemplarSchool: 'ovrana_teacher_school',
  exemplarTeacher: 'ovrana_teacher_name',
  exemplarSection: 'ovrana_teacher_section',
  exemplars: 'ovrana_matatag_exemplars',
  exemplarForm: 'unsaved_exemplar_form',
  lessonPlans: 'ovrana_lesson_plans',
  lessonPlanHandoff: 'lp_to_ppt',
  lessonPlanWork: 'unsaved_lesson_plan_work',
  weeklyPlan: 'unsaved_weekly_plan',

  // Classroom tools
  certificates: 'unsaved_certificates',
  groups: 'unsaved_groups',
  quiz: 'unsaved_quiz',
  rubric: 'unsaved_rubric',
  timer: 'unsaved_timer',
} as const;

/** Databases of the indexed store. */
export const TEACHER_DATABASES = {
  decks: 'sivra_ppt_db',
  pendingPictures: 'ovrana_ppt_pending_pictures',
} as const;

keepApart('teacher', [...Object.values(TEACHER_KEYS), ...Object.values(TEACHER_DATABASES)]);
