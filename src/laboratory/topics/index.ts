import { retryImport } from '../../core/retry-import';
import type { LabStep } from '../../domain/laboratory/content';
import { type StepKey, ZERIN_STEPS } from '../../domain/laboratory/cycle';
import type { Topic } from '../../domain/laboratory/topic';
import { MEDIA_HOSTS } from '../../domain/links';
import type { Lesson } from './shared';
import { VIDEO_IDS } from './videos';

/** `<topic id>.ts` in this folder exports the topic's nine steps. */
const FILES = import.meta.glob<Record<StepKey, Lesson>>(['./{av,music,dim}-*.ts', '!./*.test.ts']);

const stepOf = (lesson: Lesson): LabStep => ({
  ...lesson,
  content: lesson.content.map(block =>
    typeof block === 'string' ? { type: 'paragraph', text: block } : block,
  ),
});

/** Fetches the lessons of this topic alone and attaches them. Rejects when they can't be fetched. */
export async function loadSteps(topic: Topic): Promise<void> {
  const load = FILES[`./${topic.id}.ts`];
  if (!load) return;
  const lessons = await retryImport(load, { silent: true });
  topic.steps = Object.fromEntries(ZERIN_STEPS.map(({ key }) => [key, stepOf(lessons[key])]));
  const video = VIDEO_IDS[topic.id];
  if (video) topic.steps.see!.video = `https://www.${MEDIA_HOSTS.youTube}/embed/${video}`;
}
