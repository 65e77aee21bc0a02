/** No sound of ours is longer, and hardly a rest in a song. */
const LONGEST_MS = 3000;

let ending: ReturnType<typeof setTimeout> | undefined;

/**
 * Tells an iPhone at the start of a sound that somebody wants to hear it, also where the phone is switched to silent. That
 * stops the music of other apps, so it ends with the sound.
 */
export function overrideSilentMode(): void {
  const { audioSession } = navigator as Navigator & { audioSession?: { type: 'auto' | 'playback' } };
  if (!audioSession) return;
  audioSession.type = 'playback';
  clearTimeout(ending);
  ending = setTimeout(() => {
    audioSession.type = 'auto';
  }, LONGEST_MS);
}
