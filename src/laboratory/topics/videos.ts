import type { TopicId } from '../../domain/laboratory/topic';

/**
 * The demonstration of a topic's `see` step: an 11-character YouTube id, with the video's title and where it was found
 * in a comment. Watch a video to its end before entering it, since children will see it. Without one the step page
 * says that none has been chosen.
 */
export const VIDEO_IDS: Partial<Record<TopicId, string>> = {};
