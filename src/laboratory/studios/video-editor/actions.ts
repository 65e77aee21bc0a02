/*
 * Turns what the user does in the video editor into changes of the shared `sim`. Most of them pass
 * through `edit`, which applies the change, stores it and then redraws the page and the preview.
 * Actions with a dialog stop the playback first. Imports, loading and the moves of a trim drag
 * keep their own order of steps, because storing at each step would be wrong or too costly there.
 */
import {
  type EditorClip,
  FILTERS,
  filterValues,
  newClipText,
  SHORTEST_CLIP_S,
  TRANSITIONS,
  type TrimSide,
  totalDuration,
  trimTo,
} from '../../../domain/studios/clips';
import { followPointer } from '../drag';
import { Timers } from '../timers';
import { drawFrame } from './compositor';
import { importMedia, isUnreadable } from './media-files';
import { stopSim } from './playback';
import {
  addClip,
  calcDuration,
  deleteClip,
  loadProject,
  moveClip,
  saveChange,
  saveProject,
  selectClip,
  splitClip,
} from './project';
import { clipName, mediaOf, screen, selectedClip, sim, tell } from './state';

const FAILURE_SHOWN_MS = 3000;
const failureLines = new Timers();

/** For actions that open a dialog: the page stands still under it, but the playback's clock does not. */
const editInDialog = (change: (clip: EditorClip) => void) => {
  stopSim();
  editSelected(change);
};

/** Changes the project, and stores and shows the result. Refused during an export, which records the project as it is. */
function edit(change: () => void): void {
  if (sim.isExporting) return;
  change();
  saveChange();
  screen.draw();
  drawFrame();
}

const editSelected = (change: (clip: EditorClip) => void) =>
  edit(() => {
    // Without a selection nothing changes, though `edit` still stores and redraws.
    const clip = selectedClip();
    if (clip) change(clip);
  });

export async function handleFileImport(file: File): Promise<void> {
  const line = { name: file.name, hasFailed: false };
  // The next person at this page has a list of her own.
  const { imports } = sim;
  const removeLine = () => {
    // Finds the line by identity, so two files of the same name keep separate lines.
    imports.splice(imports.indexOf(line), 1);
    screen.draw();
  };
  imports.push(line);
  screen.draw();
  try {
    const media = await importMedia(file);
    // During the wait `sim.imports` may have become another person's list, who should not hear of
    // this file.
    if (imports === sim.imports)
      tell(isUnreadable(media) ? `${file.name} cannot be read` : `${file.name} imported`);
    removeLine();
    drawFrame();
  } catch (error) {
    console.error('❌ Import failed:', error);
    line.hasFailed = true;
    screen.draw();
    failureLines.after(FAILURE_SHOWN_MS, removeLine);
  }
}

export function clearFailedImports(): void {
  // Must come before the lines are removed: a late `removeLine` would get -1 from `indexOf` and
  // cut off the last line, which belongs to another file.
  failureLines.stop();
  const running = sim.imports.filter(({ hasFailed }) => !hasFailed);
  // Emptied and refilled in place, because running imports hold this very array. With a new one
  // they would stay silent and their lines would never leave the screen.
  sim.imports.splice(0, Infinity, ...running);
  screen.draw();
}

/**
 * The scroll follows the edit, whose redraw puts the new clip on the page.
 */
export function addClipToTimeline(mediaId: string): void {
  edit(() => {
    const clip = addClip(mediaId);
    if (!clip) return;
    selectClip(clip.id);
    tell(`${clipName(clip)} added to the timeline as clip ${sim.clips.length}`);
  });
  // A phone has room for four clips; a fifth would arrive unseen.
  screen.scrollToEnd('#cc-tl-track');
}

export const onClipClick = (id: string): void =>
  edit(() => {
    selectClip(id);
    sim.touchedClipId = id;
  });

export const onMoveClip = (from: number, to: number): void => edit(() => moveClip(from, to));

export const onDeleteClip = (): void => edit(() => sim.selectedClipId && deleteClip(sim.selectedClipId));

export const onSplitClip = (): void => {
  // Without a selection only this message is given; `editSelected` below then skips its callback.
  if (!selectedClip()) edit(() => tell('Not split: select a clip first'));
  editSelected(clip => {
    // The playhead counted from the clip's own start. With clips of 4 and 6 seconds and the
    // playhead at 7, the second clip is cut at 3. Both parts must be longer than the shortest clip
    // allowed, so a playhead outside the clip is refused too.
    const point = sim.playhead - totalDuration(sim.clips.slice(0, sim.clips.indexOf(clip)));
    const isInside = point > SHORTEST_CLIP_S && point < clip.duration - SHORTEST_CLIP_S;
    if (isInside) splitClip(clip.id, point);
    tell(isInside ? `${clipName(clip)} split in two` : 'Not split: move the playhead into the clip first');
  });
};

/** Cancel keeps what was there. */
const askFor = (question: string, current: string) => prompt(question, current) ?? current;

export const onAddText = (): void =>
  editInDialog(clip => {
    // Cancel leaves the text alone, while an empty or blank answer removes it.
    const content = prompt('Enter text:', clip.text?.content ?? '');
    if (content === null) return;
    clip.text = content.trim()
      ? newClipText(
          content,
          askFor('Color (hex):', clip.text?.color ?? '#ffffff'),
          askFor('Font size (8-120):', String(clip.text?.fontSize ?? 48)),
        )
      : null;
  });

function choose<Option extends { label: string }>(question: string, options: Option[]): Option | undefined {
  const lines = options.map(({ label }, index) => `${index + 1}. ${label}`);
  // The list counts from 1, so "2" picks index 1. Cancel, words and numbers outside the list all
  // end in `undefined`, which callers take as no choice.
  return options[Number.parseInt(prompt([question, ...lines].join('\n'), '1') ?? '', 10) - 1];
}

export const onAddTransition = (): void =>
  editInDialog(clip => {
    clip.transition = choose('Choose transition:', TRANSITIONS)?.id ?? clip.transition;
  });

export const onAddFilter = (): void =>
  editInDialog(clip => {
    const filter = choose('Choose filter:', FILTERS);
    if (filter) clip.filter = filter.id;
    if (filter?.values) clip.filterValues = filterValues(filter.values);
  });

export const onRename = (name: string): void =>
  edit(() => {
    sim.projectName = name;
  });

const NEW_PROJECT =
  'Start new project? Your film will be deleted, also the saved one: Load cannot bring it back. Your media stay.';

export const onNewProject = (): void =>
  edit(() => {
    stopSim();
    if (!confirm(NEW_PROJECT)) return;
    Object.assign(sim, {
      clips: [],
      audioTracks: [],
      selectedClipId: null,
      playhead: 0,
      projectName: 'New Project',
    });
    // Overwrites the stored film with the empty project, as the question has warned.
    saveProject();
  });

export function onSaveProject(): void {
  stopSim();
  const isSaved = saveProject();
  // Drawn before the dialog, which holds up the page until it is closed.
  screen.draw();
  alert(isSaved ? 'Project saved!' : 'Save failed');
}

export function onLoadProject(): void {
  // Loading does not pass through `edit`, which would store the project again at once, so it has
  // to refuse an export itself.
  if (sim.isExporting) return;
  stopSim();
  // Either the browser could not store this film or another tab has stored a different one. In
  // both cases loading would lose what is on the screen; otherwise no question is needed.
  const isOnlyHere = sim.isUnsaved || sim.isReplaced;
  if (isOnlyHere && !confirm('The film that you see here is not saved, and will be lost. Go on?')) return;
  const isLoaded = loadProject();
  screen.draw();
  drawFrame();
  alert(isLoaded ? 'Project loaded!' : 'No saved project');
}

export const deleteAudio = (id: string): void =>
  edit(() => {
    sim.audioTracks = sim.audioTracks.filter(track => track.id !== id);
  });

export const edgeOf = (clip: EditorClip, side: TrimSide): number =>
  side === 'left' ? clip.trimIn : clip.trimOut;

/**
 * Media that are unknown or have no duration allow 10 seconds.
 */
export const trimLimit = (clip: EditorClip): number => mediaOf(clip)?.duration ?? 10;

export const nudgeEdge = (clip: EditorClip, side: TrimSide, seconds: number): void =>
  edit(() => trimTo(clip, side, edgeOf(clip, side) + seconds, trimLimit(clip)));

/**
 * The default handle is read while the press is being dispatched. The browser clears
 * `currentTarget` afterwards, so a later call has to pass the handle.
 */
export function onTrimStart(
  press: PointerEvent,
  clipId: string,
  side: TrimSide,
  handle = press.currentTarget as HTMLElement,
): void {
  press.preventDefault();
  press.stopPropagation();
  const clip = sim.clips.find(({ id }) => id === clipId);
  if (!clip || sim.isExporting) return;
  const before = { ...clip };
  // Each move counts from this edge and the press, not from the move before, so errors do not add
  // up.
  const edge = edgeOf(clip, side);
  // 600 also replaces a width of 0, which would make the division below fail.
  const trackWidth = screen.find('#cc-tl-track')?.clientWidth || 600;
  onClipClick(clipId);
  const drag = {
    // The preview is left alone until the release, so that the drag stays light.
    move({ clientX }: PointerEvent) {
      // On a track 600 pixels wide with a film of 30 seconds, 60 pixels to the right add 3
      // seconds.
      trimTo(clip, side, edge + ((clientX - press.clientX) / trackWidth) * sim.duration, trimLimit(clip));
      calcDuration();
      screen.draw();
    },
    end(release?: PointerEvent) {
      // The browser has taken the finger for a swipe.
      if (!release) Object.assign(clip, before);
      // The moves changed the clip without storing it; the release stores the whole drag as one
      // edit.
      edit(calcDuration);
    },
  };
  followPointer(press, drag, handle);
}

export function toggleFullscreen(): void {
  type Prefixed = { webkitRequestFullscreen?(): void; webkitExitFullscreen?(): void };
  const editor = screen.find<HTMLElement & Prefixed>('#cc-editor');
  if (!editor) return;
  // `call` gives the method its object back, which it loses when picked with `??`. The flag itself
  // is set in `onFullscreenChange`.
  const change = sim.isFullscreen
    ? (document.exitFullscreen ?? (document as Prefixed).webkitExitFullscreen)?.call(document)
    : (editor.requestFullscreen ?? editor.webkitRequestFullscreen)?.call(editor);
  // A refusal changes nothing.
  change?.catch(() => {});
}

export function onFullscreenChange(): void {
  const { fullscreenElement, webkitFullscreenElement } = document as Document & {
    webkitFullscreenElement?: Element;
  };
  // Read from the document, so leaving fullscreen by a key of the browser counts as well.
  sim.isFullscreen = Boolean(fullscreenElement ?? webkitFullscreenElement);
  screen.draw();
}
