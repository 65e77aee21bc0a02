import { readKey, writeKey } from '../core/device/browser-storage';
import { KEYS } from '../core/device/storage-keys';
import { afterPaint } from '../ui/when-idle';
import { isAttemptOnScreen, outsideAttempts } from './attempt';

interface Sound {
  wave: OscillatorType;
  level: number;
  seconds: number;
  tune(frequency: AudioParam, start: number): unknown;
}

const SOUNDS: Record<string, Sound | undefined> = {
  click: {
    wave: 'sine',
    level: 0.08,
    seconds: 0.05,
    tune: (frequency, t) => frequency.setValueAtTime(600, t).exponentialRampToValueAtTime(800, t + 0.04),
  },
  success: {
    wave: 'triangle',
    level: 0.12,
    seconds: 0.35,
    tune: (frequency, t) =>
      frequency
        .setValueAtTime(440, t)
        .setValueAtTime(554.37, t + 0.08)
        .setValueAtTime(659.25, t + 0.16),
  },
  alert: {
    wave: 'sawtooth',
    level: 0.1,
    seconds: 0.2,
    tune: (frequency, t) => frequency.setValueAtTime(320, t).linearRampToValueAtTime(220, t + 0.15),
  },
};

const CLICKING = '.btn-primary, .ovr-btn-primary, .tab-btn, .theme-toggle, [data-action="toggleTheme"]';

/** Longer than any sound, and than a device needs to play it. */
const SUSPEND_AFTER_MS = 1000;

let isOn = readKey('localStorage', KEYS.soundEffects) !== 'false';
let context: AudioContext | undefined;
let suspending: ReturnType<typeof setTimeout> | undefined;

function play(sound: Sound): void {
  try {
    context ??= new AudioContext();
    context.resume().catch(() => {});
    // A running context keeps the audio hardware awake.
    clearTimeout(suspending);
    suspending = setTimeout(() => context?.suspend(), SUSPEND_AFTER_MS);
    const start = context.currentTime;
    const end = start + sound.seconds;
    const oscillator = new OscillatorNode(context, { type: sound.wave });
    const volume = new GainNode(context);
    sound.tune(oscillator.frequency, start);
    volume.gain.setValueAtTime(sound.level, start).linearRampToValueAtTime(0.001, end);
    oscillator.connect(volume).connect(context.destination);
    oscillator.start(start);
    oscillator.stop(end);
  } catch {
    // A device without audio stays silent.
  }
}

export function ovrPlaySound(type: string): void {
  const sound = SOUNDS[type];
  // The first one opens the device's audio, which holds a slow phone up for a tenth of a second.
  if (isOn && sound && !isAttemptOnScreen()) afterPaint(() => play(sound));
}

export function toggleSound(): void {
  isOn = !isOn;
  writeKey('localStorage', KEYS.soundEffects, String(isOn));
  alert(isOn ? '🔊 Audio FX Enabled' : '🔇 Audio FX Muted');
}

function playClick(event: Event): void {
  // The path, not the target: the theme button has replaced its icon by now.
  if (event.composedPath().some(node => node instanceof Element && node.matches(CLICKING))) {
    ovrPlaySound('click');
  }
}

export function initClickSounds(): void {
  outsideAttempts(signal => document.addEventListener('click', playClick, { signal }));
}
