import { retryImport } from '../../core/retry-import';
import type { TopicSteps } from '../../domain/laboratory/content';
import { ZERIN_STEPS } from '../../domain/laboratory/cycle';
import type { Topic } from '../../domain/laboratory/topic';
import { MEDIA_HOSTS } from '../../domain/links';
import { VIDEO_IDS } from './videos';

/** `<topic id>.ts` in this folder exports the topic's nine steps. */
const FILES = import.meta.glob<TopicSteps>(['./{av,music,dim}-*.ts', '!./*.test.ts']);

/** Fetches the lessons of this topic alone and attaches them. Rejects when they can't be fetched. */
export async function loadSteps(topic: Topic): Promise<void> {
  const load = FILES[`./${topic.id}.ts`];
  if (!load) return;
  const lessons = await retryImport(load, { silent: true });
  topic.steps = Object.fromEntries(ZERIN_STEPS.map(({ key }) => [key, lessons[key]]));
  const video = VIDEO_IDS[topic.id];
  if (video) topic.steps.see = { ...lessons.see, video: `https://www.${MEDIA_HOSTS.youTube}/embed/${video}` };
}
