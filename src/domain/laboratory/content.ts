import type { StepKey } from './cycle';

/** Marks the one gap in the text of a `fillblank` item. */
export const BLANK = '___';

export interface QuizItem {
  question: string;
  options: string[];
  /** the position of the right option, from 0 */
  answer: number;
  explanation: string;
}

/** The fields of each type of block. Every text is plain text. */
interface BlockFields {
  heading: { text: string };
  paragraph: { text: string };
  tip: { text: string };
  warning: { text: string };
  list: { items: string[] };
  checklist: { items: string[] };
  questions: { items: string[] };
  terms: { items: { term: string; def: string }[] };
  vocabulary: { items: { word: string; definition: string; example: string }[] };
  image: { src: string; caption: string };
  screenshot: { src: string; caption: string };
  gif: { src: string; caption: string };
  quiz: { items: QuizItem[] };
  truefalse: { items: { statement: string; answer: boolean; explanation: string }[] };
  fillblank: { items: { text: string; answer: string; also?: string }[] };
  matching: { items: { left: string; right: string }[] };
  /** The items stand in the right order. */
  ordering: { items: { text: string }[] };
  flashcards: { items: { front: string; back: string }[] };
  rubric: { items: { criteria: string; max: number }[] };
  reflection: { prompts: string[] };
  checkpoint: { question: string; onYes: string; onNo: string };
  upload: { label: string; accept: string };
}

export type BlockType = keyof BlockFields;
export type Block<Type extends BlockType> = { type: Type } & BlockFields[Type];
export type ContentBlock = { [Type in BlockType]: Block<Type> }[BlockType];

export type SimulationId =
  | 'capcut'
  | 'news-studio'
  | 'podcast-studio'
  | 'stop-motion'
  | 'live-stream'
  | 'color-grading'
  | 'karaoke-studio'
  | 'chiptune-composer'
  | 'sfx-studio'
  | 'pixel-art-studio'
  | 'visual-novel-maker';

export interface LabStep {
  title: string;
  description: string;
  estimatedTime: `${number} min`;
  /** the embed address of a video; `see` only */
  video?: string;
  /** `simulate` only */
  simulation?: SimulationId;
  content: ContentBlock[];
}

/** The lessons of one topic. */
export type TopicSteps = Record<StepKey, LabStep>;
