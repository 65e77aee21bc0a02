import type { TemplateResult } from 'lit-html';
import type { StepKey } from '../../domain/laboratory/cycle';
import type { TopicId } from '../../domain/laboratory/topic';

/** A topic's nine pictures, as its file exports them. Each is a whole `<svg class="step-svg" viewBox="0 0 400 160">`. */
export type Scenes = Record<StepKey, () => TemplateResult>;

/** Fetched when the topic opens. The steps of a topic without an entry have no picture frame. */
export const stepAnimMap: Partial<Record<TopicId, () => Promise<Scenes>>> = {
  'av-capcut': () => import('./av-capcut'),
  'av-news-broadcasting': () => import('./av-news-broadcasting'),
  'av-podcast': () => import('./av-podcast'),
  'av-stop-motion': () => import('./av-stop-motion'),
  'av-live-streaming': () => import('./av-live-streaming'),
  'av-color-grading': () => import('./av-color-grading'),
  'music-karaoke': () => import('./music-karaoke'),
  'dim-chiptune': () => import('./dim-chiptune'),
  'dim-sfx-studio': () => import('./dim-sfx-studio'),
  'dim-pixel-art': () => import('./dim-pixel-art'),
  'dim-visual-novel': () => import('./dim-visual-novel'),
};
