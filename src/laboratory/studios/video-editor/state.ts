import type { EditorClip } from '../../../domain/studios/clips';
import type { EditorMedia } from '../../../domain/studios/editor-media';
import { type AudioTrack, DEFAULT_PROJECT_NAME } from '../../../domain/studios/editor-project';
import { StudioScreen } from '../screen';

/** The size of the picture, whatever its size on the screen. */
export const WIDTH = 1280;
export const HEIGHT = 720;

/** The editor's one record. It lives as long as the page. */
export const sim = {
  media: [] as EditorMedia[],
  clips: [] as EditorClip[],
  audioTracks: [] as AudioTrack[],
  selectedClipId: null as string | null,
  /** the clip that the student has touched last, which a finger drags at once */
  touchedClipId: null as string | null,
  /** seconds */
  playhead: 0,
  isPlaying: false,
  /** the timeline's length in seconds */
  duration: 0,
  canvas: null as HTMLCanvasElement | null,
  ctx: null as CanvasRenderingContext2D | null,
  animFrame: null as number | null,
  projectName: DEFAULT_PROJECT_NAME,
  isFullscreen: false,
  isExporting: false,
  /** the store refused the last save, so its project is older than this one */
  isUnsaved: false,
  /** what the last save or load held, the playhead aside */
  lastSaved: '',
  /** another tab has stored a project since this page last read or wrote its own */
  isReplaced: false,
  /** what the last presses did, for a screen reader */
  news: [] as { text: string }[],
  /** files that are being read, and those that just failed */
  imports: [] as { name: string; hasFailed: boolean }[],
};

export const screen = new StudioScreen();

const NEWS_KEPT = 5;

/** A screen reader says what a log gains: also the same words again, and each of several files that arrive together. */
export function tell(text: string): void {
  sim.news = [...sim.news, { text }].slice(-NEWS_KEPT);
}

export const mediaOf = ({ mediaId }: EditorClip): EditorMedia | undefined =>
  sim.media.find(({ id }) => id === mediaId);

export const clipName = (clip: EditorClip): string => mediaOf(clip)?.name ?? 'Clip';

export const selectedClip = (): EditorClip | undefined =>
  sim.clips.find(({ id }) => id === sim.selectedClipId);
