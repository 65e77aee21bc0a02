/*
 * Turns one step of the grid into Web Audio nodes that sound at a given time on the context's
 * clock. The step player reads each track's cell, skips negative ones and passes the note's name
 * to a tone or drum voice, depending on the track's index. The module keeps no state between
 * calls, so steps can be scheduled ahead of time.
 */
import { type ChipGrid, TRACKS } from '../../../domain/studios/chiptune';
import { decayingGain, INAUDIBLE, NOTE_HZ, oscillator, outputGain, sweep, whiteNoise } from '../sound';

/** The voices of the first three tracks; the fourth has the drums. */
const TONES = [
  { type: 'square', peak: 0.15 },
  { type: 'triangle', peak: 0.2 },
  { type: 'sawtooth', peak: 0.1 },
] as const;

const SNARE = { cutOff: 800, level: 0.2, seconds: 0.12 };
const HI_HAT = { cutOff: 5000, level: 0.1, seconds: 0.05 };

function _chipPlayTone(ctx: BaseAudioContext, time: number, track: number, note: string): void {
  const hz = NOTE_HZ[note];
  if (!hz) return;
  const { type, peak } = TONES[track];
  const output = outputGain(ctx);
  // The 10 ms rise from 0 avoids a click. An exponential ramp can't reach 0, so the fade ends at
  // INAUDIBLE.
  output.gain
    .setValueAtTime(0, time)
    .linearRampToValueAtTime(peak, time + 0.01)
    .exponentialRampToValueAtTime(INAUDIBLE, time + 0.25);
  oscillator(ctx, type, hz, time, 0.3).connect(output);
}

function _chipPlayDrum(ctx: BaseAudioContext, time: number, drum: string): void {
  if (drum === 'K' || drum === 'O') {
    const kick = oscillator(ctx, 'sine', 120, time, 0.15);
    sweep(kick.frequency, 120, 40, time, 0.1);
    kick.connect(decayingGain(ctx, 0.3, time, 0.15));
    return;
  }
  // Any name other than K, O or S falls through to the hi-hat.
  const { cutOff, level, seconds } = drum === 'S' ? SNARE : HI_HAT;
  whiteNoise(ctx, time, 0.1)
    .connect(new BiquadFilterNode(ctx, { type: 'highpass', frequency: cutOff }))
    .connect(decayingGain(ctx, level, time, seconds));
}

export function _chipPlayStep(ctx: BaseAudioContext, grid: ChipGrid, step: number, time: number): void {
  TRACKS.forEach(({ notes }, track) => {
    const row = grid[track][step];
    if (row < 0) return;
    if (track < TONES.length) _chipPlayTone(ctx, time, track, notes[row]);
    else _chipPlayDrum(ctx, time, notes[row]);
  });
}
