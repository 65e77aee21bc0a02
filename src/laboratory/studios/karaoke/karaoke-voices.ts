import { decayingGain, INAUDIBLE, NOTE_HZ, oscillator, outputGain } from '../sound';

/** A soft flute-like note: a triangle wave and a sine an octave above it. */
export function _karaokePlayNote(ctx: BaseAudioContext, note: string, time: number, duration: number): void {
  const hz = NOTE_HZ[note];
  if (!hz) return;
  const peak = duration < 0.15 ? 0.08 : 0.12;
  const output = outputGain(ctx);
  output.gain
    .setValueAtTime(0, time)
    .linearRampToValueAtTime(peak, time + 0.02)
    .setValueAtTime(peak, time + duration / 2)
    .exponentialRampToValueAtTime(INAUDIBLE, time + duration);
  const filter = new BiquadFilterNode(ctx, { type: 'lowpass', frequency: 1200 });
  filter.connect(output);
  oscillator(ctx, 'triangle', hz, time, duration + 0.05).connect(filter);
  oscillator(ctx, 'sine', 2 * hz, time, duration + 0.05).connect(filter);
}

/** The first beat of four clicks higher. */
export function _karaokePlayMetronome(ctx: BaseAudioContext, time: number, beatIndex: number): void {
  oscillator(ctx, 'sine', beatIndex === 0 ? 1200 : 800, time, 0.06).connect(
    decayingGain(ctx, 0.08, time, 0.05),
  );
}
