import { keepApart } from './owners';

/** What a pupil makes in the laboratory: `owners.ts` keeps apart what stands under these names. */
export const STUDIO_KEYS = {
  videoProject: 'capcut-sim-project',
  karaokeProject: 'mlab_karaoke_project',
  chiptuneProject: 'mlab_chiptune_project',
  savedSounds: 'mlab_sfx_saved',
  pixelProject: 'mlab_pixel_project',
  novelProject: 'mlab_vn_project',
  stopMotionFrames: 'mlab_sm_frames',
  assessmentAnswers: 'mapeh-lab-answers',
  assessmentScores: 'mapeh-lab-scores',
} as const;

/** A database of the indexed store. */
export const VIDEO_MEDIA_DATABASE = 'capcut-sim-db';

const CHECKLIST_PREFIX = 'mlab-cl-';
const LINK_PREFIX = 'mlab-link-';
const REFLECTION_PREFIX = 'mlab-reflection-';

/** The answers to one laboratory's assessment that its pupil has not handed in. */
export const labAnswersKey = (labCodeId: unknown): string => `${STUDIO_KEYS.assessmentAnswers}-${labCodeId}`;

/** One tick box of a laboratory step's checklist. */
export const labChecklistKey = (topicId: string, stepIndex: number, itemIndex: number): string =>
  `${CHECKLIST_PREFIX}${topicId}-${stepIndex}-${itemIndex}`;

/** The answer to one question of a laboratory's reflection journal. */
export const labReflectionKey = (topicId: string, position: number): string =>
  `${REFLECTION_PREFIX}${topicId}-${position}`;

/** The link saved on a laboratory step. */
export const labLinkKey = (topicId: string, stepIndex: number): string =>
  `${LINK_PREFIX}${topicId}-${stepIndex}`;

keepApart('pupil', [
  ...Object.values(STUDIO_KEYS),
  VIDEO_MEDIA_DATABASE,
  CHECKLIST_PREFIX,
  LINK_PREFIX,
  REFLECTION_PREFIX,
]);
