import type { TemplateResult } from 'lit-html';
import type { StepKey } from '../../domain/laboratory/cycle';
import type { TopicId } from '../../domain/laboratory/topic';

/** A topic's nine pictures. Each is a whole `<svg class="step-svg" viewBox="0 0 400 160">`. */
export type Scenes = Record<StepKey, () => TemplateResult>;

/** Fetched when the topic opens. The steps of a topic without an entry have no picture frame. */
export const stepAnimMap: Partial<Record<TopicId, () => Promise<{ scenes: Scenes }>>> = {};
