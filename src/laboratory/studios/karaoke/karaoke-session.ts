/*
 * Holds the karaoke work in one state object and runs the two kinds of playback on it: a timing
 * run, in which the student marks when each line starts, and a preview that lights the words by
 * those times. Handlers change the state mostly through update, which also redraws. Both runs
 * share one playback, one speaker and one set of timers, so a new run first stops the former.
 * Timestamps are matched to lyric lines by index, counting only lines that aren't blank.
 */
import type { TemplateResult } from 'lit-html';
import { STUDIO_KEYS } from '../../../core/device/studio-keys';
import { nonBlankLines } from '../../../domain/basics/text';
import { lookUp } from '../../../domain/studios/checks';
import {
  DEFAULT_STYLE,
  highlightAt,
  type KaraokeProject,
  readKaraokeProject,
  UNLIT,
} from '../../../domain/studios/karaoke';
import { _karaokeSongs, type KaraokeSong, UPLOADED_SONG } from '../../../domain/studios/karaoke-songs';
import { StudioScreen } from '../screen';
import { lookAhead, Speaker } from '../sound';
import { storedProject } from '../stored-project';
import { Timers } from '../timers';
import { _karaokeScheduleNotes, type Playback, playUpload } from './playback';

/**
 * A function, so that each fresh session gets its own lineTimestamps array; Sync Line writes into
 * that array in place.
 */
const initialState = () => ({
  currentSong: undefined as KaraokeSong | undefined,
  /** the entry that the song list shows */
  listedSong: '',
  isPlaying: false,
  isPreviewing: false,
  canPreview: false,
  /** the line that Sync Line times next */
  currentLine: 0,
  lineTimestamps: [] as number[],
  lit: UNLIT,
  /** percent */
  progress: 0,
  style: DEFAULT_STYLE,
  lyrics: '',
  upload: undefined as { name: string; url: string; isBroken: boolean } | undefined,
});

export const _karaokeState = initialState();
export const screen = new StudioScreen();
const timers = new Timers();
const _karaokeAudioCtx = new Speaker();
const stored = storedProject(STUDIO_KEYS.karaokeProject, {
  record: project,
  check: readKaraokeProject,
  assign: restore,
  saved: 'Karaoke project saved to this browser!',
  refused: 'Could not save project: ',
  loaded: 'Karaoke project loaded!',
  missing: 'No saved project found.',
  invalid: 'Saved project is invalid.',
  failed: 'Could not load project: ',
});
/**
 * Set only while a run is going. Sync Line takes its time from here, and the upload handlers look
 * at its player to see whether the run depends on the audio element.
 */
let playback: Playback | undefined;

/** Scrolls only the stage: `scrollIntoView` would also move Sync Line from under the finger. */
function centerLitLine(): void {
  const stage = screen.find('#karaoke-stage');
  const line = screen.find('.mlab-karaoke-line.active');
  if (stage && line) stage.scrollTop = line.offsetTop - (stage.clientHeight - line.offsetHeight) / 2;
}

/**
 * The former line is read before the merge, and the stage is scrolled after the draw, because
 * centerLitLine finds its line by the class that the draw sets. A new word or progress value in
 * the same line doesn't scroll, so the student can look elsewhere meanwhile.
 */
function update(changes: Partial<typeof _karaokeState>): void {
  const formerLine = _karaokeState.lit.line;
  Object.assign(_karaokeState, changes);
  screen.draw();
  if (_karaokeState.lit.line !== formerLine) centerLitLine();
}

const audioPlayer = () => screen.find<HTMLAudioElement>('#karaoke-audio-player');
/**
 * Word -1 marks the line as a whole: the view lights it without a word or the ball.
 */
const litLine = (line: number) => ({ line, word: -1 });

export const _karaokeParseLyrics = (): string[] =>
  _karaokeState.currentSong ? nonBlankLines(_karaokeState.lyrics) : [];

export function writeLyrics(lyrics: string): void {
  stored.setEdited(true);
  update({ lyrics });
}

/** Notes that are already scheduled sound to their end. */
function _karaokeOnSongEnd(): void {
  timers.stop();
  playback = undefined;
  // Only a preview takes its light away at the end. After a timing run the line that comes next
  // stays lit.
  update({ isPlaying: false, isPreviewing: false, ...(_karaokeState.isPreviewing && { lit: UNLIT }) });
}

export function _karaokeStopAudio(): void {
  _karaokeAudioCtx.close();
  audioPlayer()?.pause();
  _karaokeOnSongEnd();
}

export function onUnplayableUpload(): void {
  // A built-in melody plays on when the uploaded file fails, as its run has no player.
  if (playback?.player) _karaokeStopAudio();
  const { upload } = _karaokeState;
  update({ upload: upload && { ...upload, isBroken: true } });
}

/** Starts the song from its beginning: with the metronome for timing lines, or as the preview. */
function _karaokeSchedulePlayback(song: KaraokeSong, lines: string[], isPreview: boolean): void {
  _karaokeStopAudio();
  // Falsy for a built-in song, and also for an uploaded song whose file isn't there, as after
  // loading a project. Both then take the branch of scheduled notes.
  const player = song === UPLOADED_SONG && _karaokeState.upload && audioPlayer();
  const run = player
    ? playUpload(player, onUnplayableUpload)
    : _karaokeScheduleNotes(_karaokeAudioCtx.open(timers, _karaokeStopAudio), song, !isPreview);
  playback = run;
  // The length can be missing or 0 while it isn't known yet, and progress then stays at 0.
  // Otherwise 30 of 120 seconds gives 25 percent, capped at 100. In a timing run the light is left
  // alone, because Sync Line moves it.
  timers.every(50, () => {
    const [elapsed, length] = [run.elapsed(), run.length()];
    update({
      progress: length ? Math.min(100, (elapsed / length) * 100) : 0,
      ...(isPreview && { lit: highlightAt(lines, _karaokeState.lineTimestamps, elapsed, length) }),
    });
  });
  update({
    isPlaying: !isPreview,
    isPreviewing: isPreview,
    progress: 0,
    lit: isPreview ? UNLIT : litLine(0),
  });
  lookAhead(timers, () => (run.hasEnded() ? _karaokeOnSongEnd() : run.handOver?.()));
}

/** The lines that the student has timed or written belong to the song. */
function hasOwnLines(): boolean {
  const { lineTimestamps, lyrics, currentSong } = _karaokeState;
  // Compares the whole text, so a single added space already counts as the student's own. Without
  // a song the text is compared with an empty one.
  return lineTimestamps.length > 0 || lyrics !== (currentSong?.lyrics ?? []).join('\n');
}

/**
 * When the student keeps her work, the redraw sets the list back to listedSong, since the browser
 * already shows the entry that she picked.
 */
function chooseSong(songId: string): void {
  // The list's first entry is no song, and replaces nothing.
  if (!songId || !hasOwnLines() || stored.mayReplace()) {
    if (songId) stored.beginAnother();
    _karaokeSelectSong(songId);
  } else screen.draw();
}

/**
 * Asks nothing, so restore can use it too. An id without a song changes only the list entry; the
 * current song and its run go on.
 */
function _karaokeSelectSong(songId: string): void {
  _karaokeState.listedSong = songId;
  const song = lookUp<KaraokeSong>(_karaokeSongs, songId);
  if (!song) return;
  _karaokeStopAudio();
  update({
    currentSong: song,
    lyrics: song.lyrics.join('\n'),
    lineTimestamps: [],
    currentLine: 0,
    canPreview: false,
    lit: UNLIT,
    progress: 0,
  });
}

function _karaokePlaySong(): void {
  const { isPlaying, currentSong } = _karaokeState;
  const lines = _karaokeParseLyrics();
  if (isPlaying) _karaokeStopAudio();
  else if (currentSong && lines.length) {
    // Times from an earlier run stay until Sync Line overwrites them one by one. Nothing is drawn
    // here, because starting the playback draws.
    Object.assign(_karaokeState, { currentLine: 0, canPreview: false });
    _karaokeSchedulePlayback(currentSong, lines, false);
  }
}

function _karaokeSyncLine(): void {
  const { isPlaying, currentLine, lineTimestamps } = _karaokeState;
  const count = _karaokeParseLyrics().length;
  // Until the sound starts its clock stands at 0, and without a sound device it stays there.
  const time = playback?.elapsed();
  if (!isPlaying || !time || currentLine >= count) return;
  lineTimestamps[currentLine] = time;
  stored.setEdited(true);
  const next = currentLine + 1;
  // With 3 lines, the third press has currentLine 2: next becomes 3, the preview opens, no line is
  // lit, and a fourth press is turned away above.
  update({ currentLine: next, lit: litLine(next), canPreview: next >= count });
}

function _karaokePlayPreview(): void {
  const { isPreviewing, currentSong, lineTimestamps } = _karaokeState;
  const lines = _karaokeParseLyrics();
  if (isPreviewing) _karaokeStopAudio();
  else if (currentSong && lineTimestamps.length && lines.length)
    _karaokeSchedulePlayback(currentSong, lines, true);
}

function _karaokeResetSync(): void {
  // Asks only when every line has been passed; a half-timed song is reset without a question.
  if (_karaokeState.canPreview && !stored.mayReplace('The lines that you timed are not saved. Reset them?'))
    return;
  // Must come before the update, since ending a preview clears the light that the update then puts
  // on the first line.
  _karaokeStopAudio();
  stored.setEdited(true);
  update({ lineTimestamps: [], currentLine: 0, canPreview: false, lit: litLine(0), progress: 0 });
}

/**
 * Called on `change`, while the style itself follows `input`. A scroll that brushes the font
 * slider is thus undone without marking the project as edited.
 */
export const markEdited = (): void => stored.setEdited(true);

function _karaokeUpdateStyle(): void {
  update({
    style: {
      fontColor: screen.value('karaoke-font-color'),
      activeColor: screen.value('karaoke-active-color'),
      bgColor: screen.value('karaoke-bg-color'),
      fontSize: screen.value('karaoke-font-size'),
    },
  });
}

function releaseUpload(): void {
  if (_karaokeState.upload) URL.revokeObjectURL(_karaokeState.upload.url);
}

function _karaokeAudioUpload(input: HTMLInputElement): void {
  const [file] = input.files ?? [];
  if (!file) return;
  // A new source pauses the player, and a playback that follows it would never end.
  if (playback?.player) _karaokeStopAudio();
  // An object URL keeps its file in memory until it is revoked, and the update below drops the
  // only reference to the old one.
  releaseUpload();
  update({ upload: { name: file.name, url: URL.createObjectURL(file), isBroken: false } });
}

function _karaokeUseUploadedAudio(): void {
  if (!_karaokeState.upload || _karaokeState.upload.isBroken) return;
  if (_karaokeState.currentSong !== UPLOADED_SONG) stored.beginAnother();
  update({ currentSong: UPLOADED_SONG, listedSong: '', lit: UNLIT });
  alert('Uploaded audio is ready. Paste the lyrics, then click Play to sync.');
}

function project() {
  const { currentSong, lyrics, lineTimestamps, style } = _karaokeState;
  // No song gives undefined, and a song without an id gives 'uploaded'. Restore goes by
  // useUploadedAudio first, and then doesn't read songId.
  const songId = currentSong && (currentSong.id ?? 'uploaded');
  return { songId, useUploadedAudio: currentSong === UPLOADED_SONG, lyrics, lineTimestamps, style };
}

function _karaokeSaveProject(): void {
  if (_karaokeState.currentSong) stored.save();
  else alert('Select or upload a song first before saving.');
}

/**
 * The song comes first, because selecting it replaces the lyrics and clears the times. Lyrics and
 * times that were saved then go on top.
 */
function restore({ songId, useUploadedAudio, lyrics, lineTimestamps, style }: KaraokeProject): void {
  if (useUploadedAudio) update({ currentSong: UPLOADED_SONG, listedSong: '' });
  else _karaokeSelectSong(songId);
  if (lyrics !== undefined) update({ lyrics });
  if (lineTimestamps) update({ lineTimestamps, currentLine: lineTimestamps.length });
  // Read only now, after the updates above. Two saved times for five lines give currentLine 2: the
  // third line is lit and the preview stays closed.
  const { currentLine } = _karaokeState;
  update({
    style: { ..._karaokeState.style, ...style },
    lit: litLine(currentLine),
    canPreview: currentLine >= _karaokeParseLyrics().length,
  });
}

/** Begins anew, unless there is work that Save has not stored. */
export function openSession(slot: HTMLElement, view: () => TemplateResult): void {
  // Edited work stays in memory as it is, with its upload. Otherwise the URL is released before
  // the fresh state overwrites it.
  if (!stored.isEdited()) {
    releaseUpload();
    stored.beginAnother();
    Object.assign(_karaokeState, initialState());
  }
  screen.open(slot, view);
  stored.bringBackEdits();
}

export const handlers = {
  _karaokeSelectSong: chooseSong,
  _karaokePlaySong,
  _karaokeSyncLine,
  _karaokePlayPreview,
  _karaokeResetSync,
  _karaokeUpdateStyle,
  _karaokeAudioUpload,
  _karaokeUseUploadedAudio,
  _karaokeSaveProject,
  _karaokeLoadProject: stored.load,
};
