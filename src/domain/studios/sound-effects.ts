/*
 * Defines the sound effects of a small generator: the waveforms, the limits of the controls, the
 * presets, the readers and the level for drawing a wave. Presets and stored values both have to
 * pass through `readSoundEffect`, which snaps numbers to the ranges and rejects unknown waveforms.
 * `previewLevel` relies on that, since it picks its wave function by the waveform's name.
 */
import { damaged, lookUp, type Range, readList, readMap, readNumber, readText, snap } from './checks';

export const WAVEFORMS = {
  sine: 'Sine (smooth)',
  square: 'Square (buzzy)',
  sawtooth: 'Sawtooth (bright)',
  triangle: 'Triangle (soft)',
  noise: 'Noise (static)',
};

export type Waveform = keyof typeof WAVEFORMS;

export const PITCH: Range = { min: 50, max: 1000 };
export const DURATION: Range = { min: 0.05, max: 1.5, step: 0.05 };
export const NOISE: Range = { min: 0, max: 1, step: 0.05 };

const preset = (
  label: string,
  waveform: Waveform,
  [startPitch, endPitch]: number[],
  duration: number,
  noise = 0,
) => ({ label, waveform, startPitch, endPitch, duration, noise });

/**
 * These are raw values, not yet snapped: the coin's end pitch of 1200 is read as 1000, and the
 * footstep's 0.08 s as 0.1 s.
 */
export const _sfxPresets = {
  jump: preset('Jump', 'square', [200, 600], 0.2),
  coin: preset('Coin Collect', 'square', [900, 1200], 0.1),
  explosion: preset('Explosion', 'sawtooth', [100, 80], 0.6, 0.8),
  powerup: preset('Power-up', 'square', [300, 900], 0.5),
  footstep: preset('Footstep', 'sine', [150, 120], 0.08, 0.3),
  laser: preset('Laser', 'sawtooth', [800, 200], 0.15),
};

/** An effect as the form can hold it, from a preset, the controls or the store. */
export function readSoundEffect(value: unknown) {
  const effect = readMap(value, 'sound');
  // The jump preset fills in whatever the stored effect lacks.
  const { jump } = _sfxPresets;
  const waveform = readText(effect.waveform, 'waveform', jump.waveform);
  // The cast to `Waveform` below rests on this check.
  if (!lookUp(WAVEFORMS, waveform)) throw damaged('waveform');
  return {
    type: readText(effect.type, 'sound type', 'jump'),
    waveform: waveform as Waveform,
    startPitch: snap(readNumber(effect.startPitch, 'pitch', jump.startPitch), PITCH),
    endPitch: snap(readNumber(effect.endPitch, 'pitch', jump.endPitch), PITCH),
    duration: snap(readNumber(effect.duration, 'duration', jump.duration), DURATION),
    noise: snap(readNumber(effect.noise, 'noise amount', jump.noise), NOISE),
  };
}

export type SoundEffect = ReturnType<typeof readSoundEffect>;

export function readSavedSounds(value: unknown): SoundEffect[] {
  // `readList` takes a missing list for an empty one, so without this line an absent store would
  // pass as no sounds.
  if (!value) throw damaged('list of sounds');
  return readList(value, 'list of sounds', readSoundEffect);
}

/**
 * From -1 up to 1, and new at each call, so a noisy wave looks different each time it is drawn.
 */
const randomLevel = () => 2 * Math.random() - 1;

/** Each wave by its phase, from 0 up to 1. */
const SHAPES: Record<Waveform, (phase: number) => number> = {
  sine: phase => Math.sin(2 * Math.PI * phase),
  square: phase => (phase <= 0.5 ? 1 : -1),
  sawtooth: phase => 2 * phase - 1,
  triangle: phase => (phase < 0.5 ? 4 * phase - 1 : 3 - 4 * phase),
  noise: randomLevel,
};

/** The drawn wave, from -1 to 1, at the share `t` of the effect's length. It fades out to the right. */
export function previewLevel(effect: SoundEffect, t: number): number {
  const pitch = effect.startPitch + (effect.endPitch - effect.startPitch) * t;
  // The remainder is the phase within the current cycle. For the jump preset at `t` 0.1, the pitch
  // is 240, so 0.1 × 240 × 0.2 = 4.8 cycles and the phase is 0.8. The square wave gives -1 there,
  // which the fade turns into -0.9.
  const level = SHAPES[effect.waveform]((t * pitch * effect.duration) % 1);
  return (level * (1 - effect.noise) + randomLevel() * effect.noise) * (1 - t);
}
