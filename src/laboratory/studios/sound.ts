import { overrideSilentMode } from '../../core/device/audio-session';
import type { Timers } from './timers';

/** Equal temperament with A4 at 440 Hz. */
// biome-ignore format: an octave a line
export const NOTE_HZ: Record<string, number | undefined> = {
  C3: 130.81, D3: 146.83, E3: 164.81, F3: 174.61, G3: 196, A3: 220, B3: 246.94,
  C4: 261.63, D4: 293.66, E4: 329.63, F4: 349.23, G4: 392, A4: 440, B4: 493.88,
  C5: 523.25, D5: 587.33, E5: 659.25, F5: 698.46, G5: 783.99, A5: 880,
};

/** An exponential ramp can't reach 0. */
export const INAUDIBLE = 0.001;

const START_LIMIT_MS = 3000;

/** A studio's audio context. Browsers let it start only during a press, so it is made at the first sound. */
export class Speaker {
  #context?: AudioContext;

  /** `timers` end with the sound, and `onSilent` ends it where the browser finds nothing to play it on. */
  open(timers: Timers, onSilent: () => void): AudioContext {
    this.#context ??= new AudioContext();
    const context = this.#context;
    const { currentTime } = context;
    // Refused only when the context was closed before it started.
    context.resume().catch(() => {});
    timers.after(START_LIMIT_MS, () => {
      if (context.currentTime !== currentTime) return;
      onSilent();
      alert('No sound can be played on this device. Check its speaker or headphones, then try again.');
    });
    return context;
  }

  /** Silences at once, also what is already scheduled. */
  close(): void {
    this.#context?.close().catch(() => {});
    this.#context = undefined;
  }
}

export function oscillator(
  ctx: BaseAudioContext,
  type: OscillatorType,
  hz: number,
  time: number,
  seconds: number,
): OscillatorNode {
  const node = new OscillatorNode(ctx, { type, frequency: hz });
  node.start(time);
  node.stop(time + seconds);
  return node;
}

export function whiteNoise(ctx: BaseAudioContext, time: number, seconds: number): AudioBufferSourceNode {
  const buffer = ctx.createBuffer(1, Math.floor(ctx.sampleRate * seconds), ctx.sampleRate);
  const samples = buffer.getChannelData(0);
  for (let index = 0; index < samples.length; index++) samples[index] = 2 * Math.random() - 1;
  const node = new AudioBufferSourceNode(ctx, { buffer });
  node.start(time);
  return node;
}

export function sweep(param: AudioParam, from: number, to: number, time: number, seconds: number): void {
  param.setValueAtTime(from, time).exponentialRampToValueAtTime(to, time + seconds);
}

/** A gain stage that feeds the output. */
export function outputGain(ctx: BaseAudioContext): GainNode {
  const node = new GainNode(ctx, { gain: 0 });
  node.connect(ctx.destination);
  overrideSilentMode();
  return node;
}

export function decayingGain(ctx: BaseAudioContext, level: number, time: number, seconds: number): GainNode {
  const node = outputGain(ctx);
  sweep(node.gain, level, INAUDIBLE, time, seconds);
  return node;
}

/**
 * Timers jitter and the audio clock doesn't: `handOver` runs now and every 25 ms, and schedules what falls
 * due soon at its exact time.
 */
export function lookAhead(timers: Timers, handOver: () => void): void {
  timers.every(25, handOver);
  handOver();
}
