/*
 * Words the prompts from which a slide's visual and background are drawn, and settles which engine
 * name and which stored picture entries count. A suggested prompt starts from the slide's own
 * visual description and falls back on its title and points when that is too short. A style can
 * then be put in front of the prompt, while the negative prompts list what the picture must not
 * show.
 */
import type { Presentation, Slide } from './deck';

/** Stands in a picture's place after its last try. */
export const FAILED_PICTURE = 'failed';

/**
 * Gives undefined for an empty string, for anything that is not a string and for the failure mark,
 * so callers need a single check before they show a picture.
 */
export const usablePicture = (entry: unknown): string | undefined =>
  typeof entry === 'string' && entry && entry !== FAILED_PICTURE ? entry : undefined;

export type PictureKind = 'visual' | 'background';

/** Which engine drew a picture. */
export interface UsedImageProvider {
  provider: string;
  intended: string;
  fellBackFrom?: string | null;
  fallbackReason?: string | null;
}

/** `pollinations`, `workers` or `google-user`; a name that we don't know is passed on to the server. */
export type ImageProviderId = string;

/** Engines, each with the other names that it goes by. */
const ALIASES = {
  'google-user': ['google', 'google-default', 'gemini'],
  workers: ['workers-ai', 'worker', 'worker-ai', 'cloudflare'],
  pollinations: ['pollination', 'pollinations.ai'],
};

/**
 * Null and an empty name become `pollinations`. An alias such as "gemini" becomes `google-user`,
 * while a name found in no list comes back unchanged. The match is exact, so "Gemini" with a
 * capital is not taken for an alias.
 */
export function normalizeImageProvider(name?: string | null): ImageProviderId {
  const engine = name || 'pollinations';
  return Object.entries(ALIASES).find(([, others]) => others.includes(engine))?.[0] ?? engine;
}

const FLAWS =
  'signature, deformed hands, extra fingers, blurry, low quality, pixelated, distorted, discolored, washed out, pale, dull colors, grainy, noisy, jpeg artifacts, ugly, cartoonish bad art, amateur';

/** A visual may carry labels; a background lies under text and may not. */
export const NEGATIVE_PROMPT_VISUAL = `watermark, ${FLAWS}, misspelled words, garbled text, illegible letters`;
export const NEGATIVE_PROMPT = `text, watermark, letters, ${FLAWS}`;

/**
 * Surrounding spaces do not count towards the length. Ten characters still give the fallback, and
 * eleven are used as the concept.
 */
function conceptOf({ visualDescription }: Slide, otherwise: string): string {
  const description = visualDescription.trim();
  return description.length > 10 ? description : otherwise;
}

/**
 * Only the first three points go in, which keeps the picture on one idea. Without points the title
 * serves as the key concept.
 */
function getVisualSuggestedPrompt(slide: Slide, { topic, subject }: Presentation): string {
  const keyPoints = slide.contentPoints.slice(0, 3).join('; ');
  return [
    `Focused educational illustration of ${conceptOf(slide, `the core concept of "${slide.title}": ${keyPoints}`)}.`,
    `Topic: "${topic}" (${subject}).`,
    `Slide: "${slide.title}".`,
    `Key concept: ${keyPoints || slide.title}.`,
    'Clear central focus, vibrant colors, accurate details.',
  ].join(' ');
}

/**
 * All points are named here, not just three, but only when the description is too short to set the
 * scene itself.
 */
function getBackgroundSuggestedPrompt(slide: Slide, { topic, subject }: Presentation): string {
  const setting = `the setting and environment for "${slide.title}" — ${slide.contentPoints.join('; ')}`;
  return [
    `Wide panoramic background scene of ${conceptOf(slide, setting)}.`,
    `This is for the lesson topic "${topic}" (${subject}).`,
    'Create a wide-angle, immersive environment showing the REAL PLACE',
    'or SETTING where these concepts exist — the actual location,',
    'landscape, classroom, laboratory, outdoor scene, or environment',
    'directly related to the content.',
    'Show the authentic atmosphere and context of this specific topic,',
    'not a generic backdrop. Wide cinematic composition with soft depth',
    'and slightly muted tones so text remains readable when overlaid.',
    'Set in a modern educational context.',
    'No text, no words, no labels, no letters in the image.',
  ].join(' ');
}

/** What is drawn unless the teacher words it otherwise. */
export const SUGGESTED_PROMPTS = {
  visual: getVisualSuggestedPrompt,
  background: getBackgroundSuggestedPrompt,
};

/**
 * An empty style leaves the prompt exactly as it was worded.
 */
export const buildImageStylePrompt = (prompt: string, style: string): string =>
  style ? `${style}, set in a modern educational environment: ${prompt}` : prompt;
