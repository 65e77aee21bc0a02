/*
 * Rebuilds a stored video-editor project from an untyped value, field by field.
 * `readEditorProject` runs the stored lists through the clip and audio track readers, and a clip
 * passes its text and filter settings on to readers of their own. Gaps are filled with defaults
 * and several numbers are held to a range, but a clip of negative length throws.
 */
import { clamp } from '../basics/clamp';
import { damaged, readList, readMap, readNumber, readText } from './checks';
import { type ClipText, type EditorClip, type FilterValues, filterValues, newId } from './clips';

export interface AudioTrack {
  id: string;
  name: string;
}

export const DEFAULT_PROJECT_NAME = 'My Video Project';

function readClipText(value: unknown): ClipText {
  const text = readMap(value, 'text');
  return {
    content: readText(text.content, 'text'),
    fontSize: clamp(readNumber(text.fontSize, 'text', 48), 8, 120),
    color: readText(text.color, 'text', '#ffffff'),
    x: clamp(readNumber(text.x, 'text', 50), 0, 100),
    y: clamp(readNumber(text.y, 'text', 80), 0, 100),
    font: readText(text.font, 'text') || 'Arial',
  };
}

/**
 * Walks the neutral set's names, so unknown stored names are dropped and a missing one stays
 * neutral, such as 100 for contrast. Negative values become 0; there is no upper limit.
 */
function readFilterValues(value: unknown): FilterValues {
  const stored = readMap(value ?? {}, 'filter');
  const values = filterValues();
  for (const name of Object.keys(values) as (keyof FilterValues)[]) {
    values[name] = Math.max(0, readNumber(stored[name], 'filter', values[name]));
  }
  return values;
}

/**
 * Length and end stand in for each other: `trimIn` 2 and `trimOut` 6 give a duration of 4, while
 * `trimIn` 2 and duration 4 give a `trimOut` of 6. `trimIn` has to be read first, as both build on
 * it.
 */
function readClip(value: unknown): EditorClip {
  const clip = readMap(value, 'clip');
  const trimIn = Math.max(0, readNumber(clip.trimIn, 'clip', 0));
  const duration = readNumber(clip.duration, 'clip', readNumber(clip.trimOut, 'clip', trimIn) - trimIn);
  if (duration < 0) throw damaged('clip');
  return {
    id: readText(clip.id, 'clip') || newId('c'),
    mediaId: readText(clip.mediaId, 'clip'),
    type: readText(clip.type, 'clip'),
    trimIn,
    trimOut: readNumber(clip.trimOut, 'clip', trimIn + duration),
    duration,
    text: clip.text ? readClipText(clip.text) : null,
    transition: readText(clip.transition, 'clip', 'none'),
    filter: readText(clip.filter, 'clip', 'none'),
    filterValues: readFilterValues(clip.filterValues),
    volume: readNumber(clip.volume, 'clip', 100),
  };
}

function readAudioTrack(value: unknown): AudioTrack {
  const track = readMap(value, 'audio track');
  // Fields that the type doesn't declare are kept; the checked id and name come after the spread
  // so that they win.
  return { ...track, id: readText(track.id, 'audio track'), name: readText(track.name, 'audio track') };
}

export function readEditorProject(value: unknown) {
  const project = readMap(value, 'project');
  return {
    name: readText(project.name, 'name') || DEFAULT_PROJECT_NAME,
    clips: readList(project.clips, 'list of clips', readClip),
    audioTracks: readList(project.audioTracks, 'list of audio tracks', readAudioTrack),
    playhead: Math.max(0, readNumber(project.playhead, 'playhead', 0)),
  };
}
