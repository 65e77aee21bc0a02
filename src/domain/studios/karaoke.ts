import { isMap } from '../basics/wire';
import { type Range, readColor, readList, readMap, readNumber, readText, snap } from './checks';
import type { KaraokeSong } from './karaoke-songs';

/** One melody note; both times are in seconds. */
export interface KaraokeNoteEvent {
  note: string;
  time: number;
  duration: number;
}

const SHORTEST_MELODY_S = 30;

/** The song in whole passes, as many as fill half a minute. */
export function _karaokeGenerateNotes({ notes, tempo }: KaraokeSong): KaraokeNoteEvent[] {
  const beat = 60 / tempo;
  const melody: KaraokeNoteEvent[] = [];
  let beatsGone = 0;
  while (notes.length && beatsGone * beat < SHORTEST_MELODY_S) {
    for (const [note, beats] of notes) {
      if (note !== 'rest') melody.push({ note, time: beatsGone * beat, duration: 0.85 * beats * beat });
      beatsGone += beats;
    }
  }
  return melody;
}

export const melodyLength = (melody: KaraokeNoteEvent[]): number =>
  melody.length ? melody.at(-1)!.time + 0.4 : 0;

export const wordsOf = (line: string): string[] => line.split(/\s+/);

/** What is lit on the stage; -1 is nothing. */
export interface Highlight {
  line: number;
  word: number;
}

export const UNLIT: Highlight = { line: -1, word: -1 };

/** A line lasts until the next one's time, the last until the song's end, and its words share that evenly. */
export function highlightAt(lines: string[], times: number[], elapsed: number, length: number): Highlight {
  const endOf = (line: number) => times[line + 1] ?? (length || elapsed + 5);
  const line = times.findIndex((start, index) => start <= elapsed && elapsed < endOf(index));
  if (!lines[line]) return UNLIT;
  const count = wordsOf(lines[line]).length;
  const wordTime = (endOf(line) - times[line]) / count;
  return { line, word: Math.min(count - 1, Math.floor((elapsed - times[line]) / wordTime)) };
}

export const FONT_SIZE: Range = { min: 16, max: 48 };

export const DEFAULT_STYLE = {
  fontColor: '#ffffff',
  activeColor: '#fbbf24',
  bgColor: '#4c1d95',
  fontSize: '28',
};

export type KaraokeStyle = typeof DEFAULT_STYLE;

/** What a stored project restores; whatever it lacks stays as it is on the screen. */
export interface KaraokeProject {
  songId: string;
  useUploadedAudio: boolean;
  lyrics?: string;
  lineTimestamps?: number[];
  style: Partial<KaraokeStyle>;
}

function readStyle(value: unknown): Partial<KaraokeStyle> {
  const stored = readMap(value ?? {}, 'style');
  const style: Partial<KaraokeStyle> = {};
  for (const name of ['fontColor', 'activeColor', 'bgColor'] as const) {
    if (stored[name]) style[name] = readColor(stored[name]);
  }
  if (stored.fontSize) style.fontSize = String(snap(readNumber(stored.fontSize, 'font size', 0), FONT_SIZE));
  return style;
}

/** Null for what names no song, and so is no project at all. */
export function readKaraokeProject(value: unknown): KaraokeProject | null {
  if (!isMap(value) || !value.songId) return null;
  const { lyrics, lineTimestamps } = value;
  const readTime = (time: unknown) => Math.max(0, readNumber(time, 'sync time', 0));
  return {
    songId: readText(value.songId, 'song'),
    useUploadedAudio: value.useUploadedAudio === true,
    lyrics: lyrics === undefined ? undefined : readText(lyrics, 'text of the lyrics'),
    lineTimestamps: lineTimestamps ? readList(lineTimestamps, 'list of sync times', readTime) : undefined,
    style: readStyle(value.style),
  };
}
