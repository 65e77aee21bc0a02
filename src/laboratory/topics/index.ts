import { retryImport } from '../../core/retry-import';
import type { TopicSteps } from '../../domain/laboratory/content';
import type { Topic } from '../../domain/laboratory/topic';

/** A topic's lessons are the `steps` of `<topic id>.ts` in this folder. */
const FILES = import.meta.glob<{ steps: TopicSteps }>(['./{av,music,dim}-*.ts', '!./*.test.ts']);

/** Fetches the lessons of this topic alone and attaches them. Rejects when they can't be fetched. */
export async function loadSteps(topic: Topic): Promise<void> {
  const load = FILES[`./${topic.id}.ts`];
  if (load) topic.steps = (await retryImport(load, { silent: true })).steps;
}
