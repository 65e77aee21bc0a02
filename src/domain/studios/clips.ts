import { clamp } from '../basics/clamp';
import type { EditorMedia } from './editor-media';

export interface ClipText {
  content: string;
  /** pixels of the 1280 × 720 picture */
  fontSize: number;
  /** as typed, so it may be no colour at all */
  color: string;
  /** the text's centre, in percent of the picture */
  x: number;
  y: number;
  font: string;
}

/** Percentages. */
const NO_FILTER = { brightness: 100, contrast: 100, saturate: 100, grayscale: 0, sepia: 0 };

export type FilterValues = typeof NO_FILTER;

/** `duration` is always `trimOut - trimIn`; a clip starts where those before it end. */
export interface EditorClip {
  id: string;
  mediaId: string;
  type: string;
  trimIn: number;
  trimOut: number;
  duration: number;
  text: ClipText | null;
  transition: string;
  filter: string;
  filterValues: FilterValues;
  volume: number;
}

export const SHORTEST_CLIP_S = 0.3;
const LONGEST_NEW_CLIP_S = 10;

export const TRANSITIONS = [
  { id: 'none', label: 'None' },
  { id: 'fade', label: 'Fade' },
  { id: 'slide-left', label: 'Slide Left' },
  { id: 'slide-right', label: 'Slide Right' },
  { id: 'wipe', label: 'Wipe' },
  { id: 'dissolve', label: 'Dissolve' },
  { id: 'zoom-in', label: 'Zoom In' },
  { id: 'zoom-out', label: 'Zoom Out' },
];

export const FILTERS: { id: string; label: string; values?: Partial<FilterValues> }[] = [
  { id: 'none', label: 'None' },
  { id: 'bright', label: 'Bright', values: { brightness: 130 } },
  { id: 'contrast', label: 'High Contrast', values: { contrast: 150 } },
  { id: 'vivid', label: 'Vivid', values: { brightness: 105, contrast: 110, saturate: 160 } },
  { id: 'bw', label: 'B&W', values: { saturate: 0, grayscale: 100 } },
  { id: 'sepia', label: 'Sepia', values: { sepia: 80 } },
  { id: 'cool', label: 'Cool', values: { brightness: 95, contrast: 105, saturate: 110 } },
  { id: 'warm', label: 'Warm', values: { brightness: 105, saturate: 120, sepia: 20 } },
];

export const filterValues = (values?: Partial<FilterValues>): FilterValues => ({ ...NO_FILTER, ...values });

export const filterChain = ({ filter, filterValues }: EditorClip): string =>
  filter === 'none'
    ? 'none'
    : Object.entries(filterValues)
        .map(([name, percent]) => `${name}(${percent}%)`)
        .join(' ');

export const newId = (kind: 'm' | 'c'): string =>
  `${kind}-${Date.now()}-${Math.random().toString(36).slice(2, 8)}`;

export function newClip({ id, type, duration: length }: EditorMedia): EditorClip {
  const duration = type === 'image' ? 5 : Math.min(length || 5, LONGEST_NEW_CLIP_S);
  return {
    id: newId('c'),
    mediaId: id,
    type,
    trimIn: 0,
    trimOut: duration,
    duration,
    text: null,
    transition: 'none',
    filter: 'none',
    filterValues: filterValues(),
    volume: 100,
  };
}

/** A text in the lower middle of the picture, from the answers as they were typed. */
export function newClipText(content: string, color: string, size: string): ClipText {
  const typed = Number.parseInt(size, 10);
  const fontSize = Number.isNaN(typed) ? 48 : clamp(typed, 8, 120);
  return { content, fontSize, color: color || '#ffffff', x: 50, y: 80, font: 'Arial' };
}

export const totalDuration = (clips: EditorClip[]): number =>
  clips.reduce((sum, { duration }) => sum + duration, 0);

/** The clip that shows at a time, and how far into it that is. At a cut it is the later one. */
export function clipAt(clips: EditorClip[], time: number): { clip: EditorClip; localTime: number } | null {
  let start = 0;
  for (const clip of clips) {
    if (start <= time && time < start + clip.duration) return { clip, localTime: time - start };
    start += clip.duration;
  }
  return null;
}

// 5 - 4.7 is a hair under 0.3.
const isTooShort = (seconds: number) => seconds < SHORTEST_CLIP_S - 1e-9;

/** The two parts of a clip; null when one would be too short. Text and transition stay with the first. */
export function splitAt(clip: EditorClip, seconds: number): [EditorClip, EditorClip] | null {
  if (isTooShort(seconds) || isTooShort(clip.duration - seconds)) return null;
  const cut = clip.trimIn + seconds;
  return [
    { ...clip, trimOut: cut, duration: seconds },
    {
      ...clip,
      id: newId('c'),
      trimIn: cut,
      duration: clip.trimOut - cut,
      text: null,
      transition: 'none',
      filterValues: { ...clip.filterValues },
    },
  ];
}

export type TrimSide = 'left' | 'right';

/** Moves one edge to a time inside the media, unless that leaves the clip too short. */
export function trimTo(clip: EditorClip, side: TrimSide, time: number, mediaLength: number): void {
  const trimIn = side === 'left' ? Math.max(0, time) : clip.trimIn;
  const trimOut = side === 'right' ? Math.min(mediaLength, time) : clip.trimOut;
  const duration = trimOut - trimIn;
  if (!isTooShort(duration)) Object.assign(clip, { trimIn, trimOut, duration });
}
