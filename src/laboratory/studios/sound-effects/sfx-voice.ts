/*
 * Plays one effect on an audio context: filtered noise alone, or a gliding tone with an optional
 * layer of noise, fading out over the effect's duration.
 */
import type { SoundEffect } from '../../../domain/studios/sound-effects';
import { decayingGain, oscillator, sweep, whiteNoise } from '../sound';

/** From this amount on, noise replaces the tone, and the pitches steer its filter. */
const ALL_NOISE = 0.7;

export function playEffect(ctx: BaseAudioContext, effect: SoundEffect): void {
  const { waveform, startPitch, endPitch, duration, noise } = effect;
  const now = ctx.currentTime;
  if (waveform === 'noise' || noise >= ALL_NOISE) {
    const filter = new BiquadFilterNode(ctx, { type: 'lowpass' });
    sweep(filter.frequency, startPitch, endPitch, now, duration);
    whiteNoise(ctx, now, duration)
      .connect(filter)
      .connect(decayingGain(ctx, 0.3, now, duration));
    return;
  }
  const tone = oscillator(ctx, waveform, startPitch, now, duration);
  sweep(tone.frequency, startPitch, endPitch, now, duration);
  tone.connect(decayingGain(ctx, 0.25, now, duration));
  // A noise of 0.5 adds a layer that starts at a gain of 0.1, beside the tone's 0.25.
  if (noise > 0) whiteNoise(ctx, now, duration).connect(decayingGain(ctx, noise * 0.2, now, duration));
}
