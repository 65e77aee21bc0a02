export interface SiteSettings {
  /** any value but the text "false" counts as on */
  ads_enabled?: unknown;
}

export const adsAreOn = ({ ads_enabled }: SiteSettings): boolean => ads_enabled !== 'false';

/** What the administrator can lock. */
export const FEATURES = {
  'ppt-generator': 'Lesson Plan to PPT',
  'sivra-lesson-plan': 'SIVRA Lesson Plan Generator',
  'add-lesson': 'Create Lesson',
  'add-student': 'Add Student',
  'mapeh-lab': 'MAPEH Laboratory',
  assessment: 'Start Assessment',
  'ai-assistant': 'AI Assistant',
};

export type FeatureKey = keyof typeof FEATURES;

/** A lock as the administrator reads it. */
export interface FeatureLock {
  feature_key: string;
  feature_label?: string;
  is_locked: unknown;
  lock_note?: string | null;
  locked_by?: string | null;
  locked_at?: string | null;
}
