/*
 * Checks when playing a sound wakes and suspends the audio context.
 */
import { expect, it, vi } from 'vitest';
import { until } from '../testing/screen';
import { ovrPlaySound } from './sounds';

it('a sound waits until its press is drawn, and the device’s audio rests after the last one', async () => {
  const resume = vi.spyOn(AudioContext.prototype, 'resume');
  const suspend = vi.spyOn(AudioContext.prototype, 'suspend');
  ovrPlaySound('click');
  expect(resume).not.toHaveBeenCalled();
  await until(() => resume.mock.calls.length);
  ovrPlaySound('click');
  // The second click clears the timer of the first, so two resumes are followed by one suspend.
  await until(() => suspend.mock.calls.length);
  expect([resume.mock.calls.length, suspend.mock.calls.length]).toEqual([2, 1]);
});
