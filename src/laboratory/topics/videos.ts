import type { TopicId } from '../../domain/laboratory/topic';
import { MEDIA_HOSTS } from '../../domain/links';

/**
 * The demonstration of each topic's `see` step: an 11-character YouTube id, with the video's title and where
 * it was found in a comment. Watch a video to its end before entering it, since children will see it.
 */
export const VIDEO_IDS: Record<TopicId, string | null> = {
  'av-capcut': null,
  'av-news-broadcasting': null,
  'av-podcast': null,
  'av-stop-motion': null,
  'av-live-streaming': null,
  'av-color-grading': null,
  'music-karaoke': null,
  'dim-chiptune': null,
  'dim-sfx-studio': null,
  'dim-pixel-art': null,
  'dim-visual-novel': null,
};

/** To be spread into the `see` step. Without a video the step page says that none has been chosen. */
export function videoOf(topicId: TopicId): { video?: string } {
  const id = VIDEO_IDS[topicId];
  return id ? { video: `https://www.${MEDIA_HOSTS.youTube}/embed/${id}` } : {};
}
