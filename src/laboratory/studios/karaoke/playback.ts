import { _karaokeGenerateNotes, melodyLength } from '../../../domain/studios/karaoke';
import type { KaraokeSong } from '../../../domain/studios/karaoke-songs';
import { _karaokePlayMetronome, _karaokePlayNote } from './karaoke-voices';

const LOOK_AHEAD_S = 0.1;

/** One run through a song. It keeps the clock that it started with, whatever is chosen meanwhile. */
export interface Playback {
  /** the player, when it is the uploaded track that plays */
  player?: HTMLAudioElement;
  /** seconds since the start */
  elapsed(): number;
  /** in seconds; 0 while it isn't known */
  length(): number;
  hasEnded(): boolean;
  /** Schedules the sounds that fall due next. */
  handOver?(): void;
}

export function _karaokeScheduleNotes(
  ctx: BaseAudioContext,
  song: KaraokeSong,
  metronomeEnabled: boolean,
): Playback {
  const startTime = ctx.currentTime;
  const notes = _karaokeGenerateNotes(song);
  const length = melodyLength(notes);
  const beatLength = 60 / song.tempo;
  const elapsed = () => ctx.currentTime - startTime;
  let nextNoteIndex = 0;
  let beat = 0;
  return {
    elapsed,
    length: () => length,
    hasEnded: () => elapsed() > length + 0.5,
    handOver() {
      const horizon = elapsed() + LOOK_AHEAD_S;
      for (; nextNoteIndex < notes.length && notes[nextNoteIndex].time < horizon; nextNoteIndex++) {
        const { note, time, duration } = notes[nextNoteIndex];
        _karaokePlayNote(ctx, note, startTime + time, duration);
      }
      for (; metronomeEnabled && beat * beatLength < horizon; beat++) {
        _karaokePlayMetronome(ctx, startTime + beat * beatLength, beat % 4);
      }
    },
  };
}

export function playUpload(player: HTMLAudioElement, onRefused: () => void): Playback {
  player.currentTime = 0;
  player.play().catch(error => {
    // A pause before the sound has started rejects too.
    if (error.name === 'AbortError') return;
    console.warn('⚠️ The uploaded track did not start:', error);
    onRefused();
  });
  return {
    player,
    elapsed: () => player.currentTime,
    length: () => (Number.isFinite(player.duration) ? player.duration : 0),
    hasEnded: () => player.ended,
  };
}
