import { overrideSilentMode } from '../../core/device/audio-session';

export type SoundKind = 'bell' | 'chime' | 'alarm' | 'none';

interface Sound {
  wave: OscillatorType;
  /** Hz */
  notes: number[];
  /** seconds between the starts of two notes */
  step: number;
  peak: number;
  length: number;
}

const SOUNDS: Record<Exclude<SoundKind, 'none'>, Sound> = {
  bell: { wave: 'sine', notes: [523.25, 659.25, 783.99], step: 0.15, peak: 0.3, length: 0.8 },
  chime: {
    wave: 'triangle',
    notes: [880, 1108.73, 1318.51, 1108.73, 880],
    step: 0.2,
    peak: 0.25,
    length: 0.5,
  },
  alarm: { wave: 'square', notes: [880, 660, 880, 660, 880, 660], step: 0.15, peak: 0.15, length: 0.12 },
};

let audioCtx: AudioContext | undefined;

/** Phones let a context sound only if a press made or resumed it. Undefined where there is no audio. */
export function getAudioCtx(): AudioContext | undefined {
  try {
    const { webkitAudioContext } = window as { webkitAudioContext?: typeof AudioContext };
    audioCtx ??= new (window.AudioContext ?? webkitAudioContext)();
    if (audioCtx.state !== 'running') audioCtx.resume().catch(() => {});
  } catch (error) {
    console.warn('⚠️ The timer has no sound:', error);
  }
  return audioCtx;
}

/** Whether the browser keeps the page silent because nobody has pressed anything in it since it was loaded. */
export const needsPress = (): boolean =>
  audioCtx !== undefined && audioCtx.state !== 'running' && !navigator.userActivation?.hasBeenActive;

export function playSound(kind: SoundKind): void {
  if (kind === 'none') return;
  const context = getAudioCtx();
  if (!context) return;
  overrideSilentMode();
  const { wave, notes, step, peak, length } = SOUNDS[kind];
  const now = context.currentTime;
  notes.forEach((frequency, index) => {
    const start = now + index * step;
    const oscillator = context.createOscillator();
    const volume = context.createGain();
    oscillator.type = wave;
    oscillator.frequency.value = frequency;
    volume.gain.setValueAtTime(peak, start);
    volume.gain.exponentialRampToValueAtTime(0.001, start + length);
    oscillator.connect(volume).connect(context.destination);
    oscillator.start(start);
    oscillator.stop(start + length);
  });
}
