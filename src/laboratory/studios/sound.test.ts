/*
 * Tests what the studios play, mainly in two ways. Some tests render a voice offline into samples
 * and measure loudness and pitch there. Others replace the audio clock and the start of sources,
 * then check at which times notes are scheduled, or what happens when the clock stands still. The
 * last three open a whole studio and press its buttons.
 */
import { expect, test, vi } from 'vitest';
import { fullGrid } from '../../domain/studios/chiptune';
import { _karaokeSongs } from '../../domain/studios/karaoke-songs';
import { _sfxPresets, readSoundEffect } from '../../domain/studios/sound-effects';
import { _chipPlayStep } from './chiptune/chip-voices';
import { _karaokePlayMetronome, _karaokePlayNote } from './karaoke/karaoke-voices';
import { _karaokeScheduleNotes } from './karaoke/playback';
import { playEffect } from './sound-effects/sfx-voice';
import { buttonNamed, enter, openStudio, press, said } from './testing';

const RATE = 48_000;

/** Renders what is played, and measures any stretch of it. */
async function listen(play: (ctx: BaseAudioContext) => void) {
  // One channel and as many samples as the rate: exactly one second, so what is scheduled later
  // isn't heard here.
  const ctx = new OfflineAudioContext(1, RATE, RATE);
  play(ctx);
  const all = (await ctx.startRendering()).getChannelData(0);
  const between = (from: number, to: number) => [...all.subarray(from * RATE, to * RATE)];
  return {
    peak: (from: number, to: number) => Math.max(...between(from, to).map(Math.abs)),
    /** The frequency that is strongest, to the nearest hertz. */
    hz(from: number, to: number, below = 1300) {
      const samples = between(from, to);
      // Correlates the samples with a sine and a cosine of the frequency; taking both makes the
      // phase of the wave irrelevant. The work grows with candidates times samples, so keep the
      // stretches short.
      const strength = (hz: number) => {
        const sum = (wave: (angle: number) => number) =>
          samples.reduce(
            (total, sample, index) => total + sample * wave((2 * Math.PI * hz * index) / RATE),
            0,
          );
        return Math.hypot(sum(Math.sin), sum(Math.cos));
      };
      const strengths = Array.from({ length: below }, (_, hz) => strength(hz));
      return strengths.indexOf(Math.max(...strengths));
    },
  };
}

/**
 * Step 0 sounds at 0.1 s, which leaves a stretch before it that has to be silent.
 */
const stepOf = (track: number, row: number) => (ctx: BaseAudioContext) => {
  const grid = fullGrid();
  grid[track][0] = row;
  _chipPlayStep(ctx, grid, 0, 0.1);
};

/** Lets the test set the audio clock, and collects the times at which oscillators start. */
function onAudioClock() {
  const clock = { now: 0, starts: [] as { time: number; hz: number; type: string }[] };
  vi.spyOn(BaseAudioContext.prototype, 'currentTime', 'get').mockImplementation(() => clock.now);
  vi.spyOn(AudioScheduledSourceNode.prototype, 'stop').mockImplementation(() => {});
  // A plain function, because `this` has to be the node. It reads `frequency`, so it serves
  // oscillators but not noise buffers. Four decimals hide the rounding errors of added times.
  vi.spyOn(AudioScheduledSourceNode.prototype, 'start').mockImplementation(function (
    this: OscillatorNode,
    time = 0,
  ) {
    clock.starts.push({ time: Number(time.toFixed(4)), hz: this.frequency.value, type: this.type });
  });
  return clock;
}

test('the composer and the karaoke voice play A4 at 440 Hz, on time', async () => {
  for (const play of [
    stepOf(0, 4),
    stepOf(2, 7),
    (ctx: BaseAudioContext) => _karaokePlayNote(ctx, 'A4', 0.1, 0.2),
  ]) {
    const sound = await listen(play);
    // The karaoke voice also sounds the octave above.
    expect(Math.abs(sound.hz(0.11, 0.2, 800) - 440)).toBeLessThanOrEqual(1);
    expect([sound.peak(0, 0.1), sound.peak(0.41, 1)]).toEqual([0, 0]);
  }
});

test('O sounds like K, and a row past the notes is silent but for the drums', async () => {
  const [kick, open, lostNote, lostDrum] = await Promise.all(
    [stepOf(3, 0), stepOf(3, 3), stepOf(0, 9), stepOf(3, 9)].map(listen),
  );
  expect(kick.hz(0.1, 0.2)).toBeLessThan(120);
  expect(open.peak(0.1, 0.2)).toBe(kick.peak(0.1, 0.2));
  expect(lostNote.peak(0, 1)).toBe(0);
  expect(lostDrum.peak(0.1, 0.2)).toBeGreaterThan(0.02);
});

test('Jump rises from 200 to 600 Hz and is over after 0.2 s; Explosion rumbles', async () => {
  const jump = await listen(ctx => playEffect(ctx, readSoundEffect(_sfxPresets.jump)));
  // The pitch glides exponentially: in the middle of the first stretch it is 200 × 3^0.05, about
  // 211 Hz, and in the middle of the last 200 × 3^0.95, about 568 Hz. So short a stretch can't
  // tell neighbouring frequencies apart sharply, hence the wide tolerance.
  expect(Math.abs(jump.hz(0, 0.02) - 210)).toBeLessThan(15);
  expect(Math.abs(jump.hz(0.18, 0.2) - 570)).toBeLessThan(25);
  expect(jump.peak(0.201, 1)).toBe(0);
  const explosion = await listen(ctx => playEffect(ctx, readSoundEffect(_sfxPresets.explosion)));
  expect(explosion.peak(0, 0.2)).toBeGreaterThan(0.003);
  expect(explosion.hz(0, 0.2)).toBeLessThan(250);
});

test('the first click of four is higher', async () => {
  const clicks = await listen(ctx =>
    [0, 1, 2, 3].forEach(beat => void _karaokePlayMetronome(ctx, beat / 5, beat)),
  );
  expect([0, 0.2, 0.4, 0.6].map(time => Math.round(clicks.hz(time, time + 0.05) / 50) * 50)).toEqual([
    1200, 800, 800, 800,
  ]);
});

test('a song hands over each note and click once, at its own time, however late the tick', () => {
  const clock = onAudioClock();
  clock.now = 10;
  const playback = _karaokeScheduleNotes(
    new OfflineAudioContext(1, RATE, RATE),
    _karaokeSongs.bahaykubo,
    true,
  );
  // The loop sets the clock itself. The tick at 10.01 would repeat what the first one handed over,
  // and the long jumps to 13 and 52.8 would lose notes, if the playback didn't keep its place.
  for (clock.now of [10, 10.01, 13, 52.8]) playback.handOver?.();
  const notes = clock.starts.filter(({ type }) => type === 'triangle');
  expect([notes.length, notes[0].time, notes[59].time]).toEqual([60, 10, 52]);
  expect(
    clock.starts
      .filter(({ hz }) => hz === 1200)
      .slice(0, 2)
      .map(({ time }) => time),
  ).toEqual([10, 12.4]);
  expect(playback.hasEnded()).toBe(false);
  clock.now = 52.91;
  expect(playback.hasEnded()).toBe(true);
});

test('the loop wraps without a gap at 0.125 s a step, and a new tempo waits for the next Play', async () => {
  await openStudio('chiptune-composer');
  const clock = onAudioClock();
  vi.useFakeTimers();
  enter('#chip-tempo', 120);
  press('Clear', 'C4, step 1', 'A4, step 2', 'E5, step 16', 'Play');
  enter('#chip-tempo', 200);
  clock.now = 2;
  vi.advanceTimersByTime(25);
  // At 120 beats a minute a step lasts 0.125 s and the 16 steps 2 s: step 16 falls at 0.05 + 15 ×
  // 0.125 = 1.925, and step 1 returns at 2.05. At the new tempo of 200 a step would last 0.075 s,
  // and these times would differ.
  expect(clock.starts.map(({ time }) => time)).toEqual([0.05, 0.175, 1.925, 2.05, 2.175]);
  expect(clock.starts[2].hz).toBe(659.25);
});

test('an iPhone that is switched to silent is told that a studio sounds', async () => {
  const audioSession = { type: 'auto' };
  Object.defineProperty(navigator, 'audioSession', { value: audioSession, configurable: true });
  await openStudio('sfx-studio');
  expect(audioSession.type).toBe('auto');
  press('Test Sound');
  expect(audioSession.type).toBe('playback');
  Reflect.deleteProperty(navigator, 'audioSession');
});

test.each([
  ['karaoke-studio', 'Play / Pause', 'Sync Line', 'Sync Line', 'Save'],
  ['chiptune-composer', 'Play'],
  ['sfx-studio', 'Test Sound', 'Test Sound'],
] as const)(
  'where no sound can be played, the %s says so once and times nothing',
  async (simulation, ...presses) => {
    await openStudio(simulation);
    // Without a sound device the audio clock never starts.
    onAudioClock();
    vi.useFakeTimers();
    if (simulation === 'karaoke-studio') enter('#karaoke-song-select', 'magtanim');
    press(...presses);
    // Well past the 3 seconds after which the speaker compares the clock with its start. The
    // second Test Sound press cancels the first one's check, so one message comes.
    vi.advanceTimersByTime(10_000);
    expect(said.filter(text => text.startsWith('No sound can be played'))).toHaveLength(1);
    expect([buttonNamed(presses[0]).disabled, vi.getTimerCount()]).toEqual([false, 0]);
    // With the clock at rest, Sync Line must not have stored a time in the project.
    expect(localStorage.mlab_karaoke_project ?? '').not.toMatch(/lineTimestamps":\[\d/);
  },
);
