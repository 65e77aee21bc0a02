/*
 * Works the studios in a browser page and checks what the student gets to see: playback, strokes,
 * exports, branching stories and the place of the keyboard focus. The tests open a studio, press
 * its buttons by name and read the page back. Those that depend on timers go through
 * `openWithClock`, and then move the time by hand with `pass`. The audio clock is not moved by
 * fake timers, so karaoke tests that need it replace `currentTime` themselves.
 */
import { describe, expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { STUDIO_KEYS } from '../../core/device/studio-keys';
import { catchDownloads, chooseFiles } from '../../testing/device';
import { find, findAll, until } from '../../testing/screen';
import { cleanupSimulations } from '.';
import { buttonNamed, drag, enter, openStudio, pixelOf, press, said, silence, textOf } from './testing';

/**
 * The mount is awaited in real time and the timers are faked only afterwards, so nothing that the
 * mount waits for stands still. Timers that start later, such as those of a pressed Play, move
 * only with `pass`.
 */
async function openWithClock(simulation: Parameters<typeof openStudio>[0]): Promise<void> {
  await openStudio(simulation);
  vi.useFakeTimers();
}

/**
 * Returns `vi`, which is truthy, so `pass(83) && left()` first moves the time and then gives the
 * position.
 */
const pass = (ms: number) => vi.advanceTimersByTime(ms);

test('a studio stops when it goes out of sight, and works when it is back', async () => {
  await openStudio('chiptune-composer');
  press('Play');
  // As in a window that is being resized.
  find('#slot').style.width = '0';
  // A width of zero must not count as out of sight. The wait in real time gives an observer the
  // chance to report it; without the wait the check would come too early to prove anything.
  await new Promise(done => setTimeout(done, 100));
  expect(textOf('#chip-play-btn')).toBe('Playing');
  find('#slot').hidden = true;
  await until(() => buttonNamed('Stop').disabled);
  find('#slot').hidden = false;
  press('Play');
  expect(textOf('#chip-play-btn')).toBe('Playing');
});

test('the keyboard keeps its place when the pressed button is disabled or removed', async () => {
  const pressByKey = async (name: string) => {
    await userEvent.tab();
    buttonNamed(name).focus();
    await userEvent.keyboard('{Enter}');
  };
  await openStudio('chiptune-composer');
  press('Play');
  await pressByKey('Stop');
  expect(document.activeElement).toBe(buttonNamed('Play'));

  await openStudio('visual-novel-maker');
  press('2. At the Teacher’s Desk');
  // The focused button goes together with its choice, so the focus has to move on to a button that
  // stays.
  await pressByKey('Delete choice 1');
  expect(document.activeElement).toBe(buttonNamed('+ Add Choice'));
  press('Load Template');
});

test('a karaoke line that is typed gets its bar at once', async () => {
  await openStudio('karaoke-studio');
  enter('#karaoke-song-select', 'bahaykubo');
  enter('#karaoke-lyrics-input', `${find('#karaoke-lyrics-input').value}\nKundol, patola`);
  expect(findAll('.mlab-karaoke-tl-bar')).toHaveLength(5);
});

test('colour grading compares for two seconds and resets', async () => {
  await openWithClock('color-grading');
  const filter = () => find('#cg-image').style.filter;
  enter('#cg-brightness', 150);
  // Compare takes the filter away for a while. After 2000 ms both the slider's 150% and the preset
  // must be back, so neither may be reset by it.
  press('Noir B&W', 'Hold to Compare (Before)');
  expect([filter(), find('.mlab-cg-before').hidden]).toEqual(['none', false]);
  pass(2000);
  expect(filter()).toMatch(/^brightness\(150%\).* grayscale\(100%\)/);
  press('Reset All');
  expect([find('#cg-brightness').value, textOf('.mlab-cg-lut-btn.active')]).toEqual(['100', 'None']);
});

test('"Cool Blue" makes each color of the practice picture bluish', async () => {
  await openStudio('color-grading');
  press('Cool Blue');
  // Each color is painted on one pixel through the studio's own filter and read back. That tests
  // the result of the whole chain of filter functions, whose text alone would prove nothing about
  // the color.
  const context = new OffscreenCanvas(1, 1).getContext('2d')!;
  context.filter = find('#cg-image').style.filter;
  for (const color of ['#667eea', '#764ba2', '#f093fb', '#4facfe', '#00f2fe']) {
    context.fillStyle = color;
    context.fillRect(0, 0, 1, 1);
    const [red, green, blue] = context.getImageData(0, 0, 1, 1).data;
    expect(blue, color).toBeGreaterThan(Math.max(red, green));
  }
});

test('a stream runs its clock, keeps the twenty newest chat lines, and ends on the last scene pressed', async () => {
  await openWithClock('live-stream');
  // No time passes between the presses, so a late switch to the first scene would overwrite the
  // second one and show up below, after 65 seconds, when the clock reads 01:05.
  press('Start Stream', 'Main Scene', 'Outro Scene');
  expect(findAll('#ls-chat p')).toHaveLength(1);
  pass(65_000);
  expect([textOf('#ls-timer'), textOf('#ls-scene')]).toEqual(['01:05', 'Outro Scene']);
  expect([findAll('#ls-chat p').length, findAll('.mlab-ls-meter i').length]).toEqual([20, 24]);
  press('Stop Stream');
  expect([textOf('#ls-timer'), vi.getTimerCount()]).toEqual(['00:00', 0]);
});

test('the teleprompter scrolls at the speed it started with and stops at the end', async () => {
  await openWithClock('news-studio');
  const prompter = find('#news-tp-screen');
  press('Load Script', 'Start Teleprompter');
  // Changed while the text is running, the speed must not count until the next start: the first
  // second still brings 60 pixels.
  enter('#news-speed', 10);
  pass(1000);
  expect(prompter.scrollTop).toBe(60);
  pass(60_000);
  // `scrollTop` can be a fraction while the two heights are rounded, so the end counts as reached
  // within one pixel.
  expect(prompter.scrollHeight - prompter.clientHeight - prompter.scrollTop).toBeLessThanOrEqual(1);
  expect(textOf('#news-tp-btn')).toBe('Start Teleprompter');
  enter('#news-lt-name', '<i>Ana</i>');
  press('Show Lower-Third');
  expect(textOf('#news-lower-third')).toBe('<i>Ana</i>Title');
});

test('stop motion plays its frames, returns to the pose, and keeps both for the next mount', async () => {
  await openWithClock('stop-motion');
  const left = (id = 'sm-character') => find(`#${id}`).style.left;
  find('#sm-onion-toggle').click();
  press('Capture Frame', 'Move right', 'Capture Frame');
  // The drag goes far to the right and must end at 260px. The onion skin shows the last captured
  // pose, 60px, and not the present one.
  drag(find('#sm-character'), [
    [5, 5],
    [900, 5],
  ]);
  expect([left(), left('sm-onion'), textOf('#sm-duration')]).toEqual(['260px', '60px', '0.2s']);
  press('Play');
  // Two steps of 83 ms show the captured 50px and 60px. The third gives back the pose from before
  // Play, 260px, which was never captured.
  expect([1, 2, 3].map(() => pass(83) && left())).toEqual(['50px', '60px', '260px']);
  await openStudio('stop-motion');
  expect([left(), findAll('.mlab-sm-tile').length]).toEqual(['260px', 2]);
});

test('the podcast keeps a recording that was left running, trims its silence and tells its length', async () => {
  await openWithClock('podcast-studio');
  const heights = () => findAll('#pod-voice-track i').map(bar => Number.parseFloat(bar.style.height));
  press('Record', 'Add Background Music');
  // 10,000 ms give 100 bars, one for each 100 ms. The studio is opened anew while it still
  // records, and the recording must not be lost by that.
  pass(10_000);
  await openStudio('podcast-studio');
  expect([heights().length, textOf('#pod-timer'), textOf('#pod-music-btn')]).toEqual([
    100,
    '00:10',
    'Remove Music',
  ]);
  const loud = heights().filter(height => height > 25);
  // Trimming takes out the bars up to a height of 25 and keeps the order of the rest. The length
  // that the export tells is still that of the recording, 10 seconds.
  press('Trim Silent Parts', 'Play', 'Export MP3 (Simulation)');
  expect(heights()).toEqual(loud);
  pass(800);
  expect(findAll('#pod-waveform .playing')).toHaveLength(10);
  expect(said[0]).toMatch(/\nDuration: 10 seconds$/);
});

describe('karaoke', () => {
  const enabled = () =>
    ['play', 'sync', 'preview'].filter(name => !find(`#karaoke-${name}-btn`).disabled).join();

  test('lines are timed on the clock that the song started with, and the preview lights their words', async () => {
    await openWithClock('karaoke-studio');
    const clock = vi.spyOn(BaseAudioContext.prototype, 'currentTime', 'get').mockReturnValue(0);
    // Sets the audio clock and then lets 50 ms of timers pass, so that the page looks at the clock
    // again.
    const at = (seconds: number) => clock.mockReturnValue(seconds) && pass(50);
    enter('#karaoke-song-select', 'bahaykubo');
    press('Play / Pause');
    expect(enabled()).toBe('play,sync');
    // Playing began at 0, so the four lines get the times 1, 3, 8 and 12. With the last one timed,
    // Preview is enabled.
    for (const seconds of [1, 3, 8, 12]) at(seconds) && press('Sync Line');
    expect(enabled()).toBe('play,sync,preview');
    at(100);
    press('Preview');
    // The preview began at 100, so the song stands at 2.1 seconds, about halfway between the first
    // line's start at 1 and the second's at 3.
    at(102.1);
    const ball = find('.mlab-karaoke-ball');
    expect([enabled(), textOf('.mlab-karaoke-word.active')]).toEqual(['preview', 'kahit']);
    at(102.6);
    expect(find('.mlab-karaoke-ball')).toBe(ball);
    press('Stop Preview');
    expect([enabled(), vi.getTimerCount()]).toEqual(['play,preview', 0]);
    press('Preview');
    // The second preview began at 102.6. At 146 it is more than 43 seconds in, well past the last
    // line, and has to end by itself without leaving a timer.
    at(146);
    expect([enabled(), find('.mlab-karaoke-line.active'), vi.getTimerCount()]).toEqual([
      'play,preview',
      null,
      0,
    ]);

    press('Play / Pause');
    chooseFiles('#karaoke-audio-upload', silence(1));
    press('Use Uploaded Audio');
    at(148);
    // Playing began again at 146, before the switch to the uploaded track. The first line
    // therefore gets 148 - 146 = 2 in place of 1, and the other times stay.
    press('Sync Line', 'Save');
    expect(JSON.parse(localStorage.mlab_karaoke_project)).toMatchObject({
      songId: 'uploaded',
      lineTimestamps: [2, 3, 8, 12],
    });
  });

  test('the lit line of a long song stays on the screen with Sync Line', async () => {
    await openStudio('karaoke-studio');
    enter('#karaoke-song-select', 'bahaykubo');
    enter('#karaoke-lyrics-input', 'Singkamas at talong, sigarilyas at mani\n'.repeat(30));
    vi.spyOn(BaseAudioContext.prototype, 'currentTime', 'get').mockReturnValueOnce(0).mockReturnValue(1);
    press('Play / Pause', ...Array(15).fill('Sync Line'));
    const box = (selector: string) => find(selector).getBoundingClientRect();
    expect(box('#karaoke-sync-btn').bottom - box('#karaoke-stage').top).toBeLessThan(600);
    const isShown = ({ top, bottom }: DOMRect) =>
      top > box('#karaoke-stage').top && bottom < box('#karaoke-stage').bottom;
    await until(() => isShown(box('.mlab-karaoke-line.active')));
  });

  test('a song that is chosen after an uploaded track plays its own melody', async () => {
    await openStudio('karaoke-studio');
    chooseFiles('#karaoke-audio-upload', silence(1));
    press('Use Uploaded Audio');
    enter('#karaoke-song-select', 'magtanim');
    const track = vi.spyOn(HTMLMediaElement.prototype, 'play');
    press('Play / Pause', 'Save');
    expect([track.mock.calls.length, JSON.parse(localStorage.mlab_karaoke_project).useUploadedAudio]).toEqual(
      [0, false],
    );
  });

  test('the first entry of the list is no song, and asks nothing', async () => {
    await openStudio('karaoke-studio');
    enter('#karaoke-song-select', 'bahaykubo');
    enter('#karaoke-lyrics-input', 'La la');
    const asked = vi.spyOn(window, 'confirm');
    // The typed lyrics are unsaved, so another song would raise the question here. The empty entry
    // must leave them alone.
    enter('#karaoke-song-select', '');
    expect([asked.mock.calls, find('#karaoke-lyrics-input').value]).toEqual([[], 'La la']);
  });

  test('a file that cannot be played says so and cannot be used', async () => {
    await openStudio('karaoke-studio');
    chooseFiles('#karaoke-audio-upload', new File(['noise'], 'song.mp3', { type: 'audio/mpeg' }));
    press('Use Uploaded Audio');
    enter('#karaoke-lyrics-input', 'La la');
    press('Play / Pause');
    // Whether the bytes are audio shows only once the browser has tried to read them, so the note
    // is waited for.
    await until(() => textOf('.mlab-karaoke-upload-note') === 'This file cannot be played.');
    expect([enabled(), buttonNamed('Use Uploaded Audio').disabled]).toEqual(['play', true]);
  });

  test('a saved project asks for its audio file, which is not saved', async () => {
    const note = () => textOf('.mlab-karaoke-upload-note');
    await openStudio('karaoke-studio');
    chooseFiles('#karaoke-audio-upload', silence(1));
    press('Use Uploaded Audio', 'Save');
    await openStudio('karaoke-studio');
    press('Load');
    expect(note()).toBe('Audio files are not saved. Choose yours again, or there is no music.');
    chooseFiles('#karaoke-audio-upload', silence(1));
    expect(note()).toContain('Loaded: minus-one.wav.');
  });

  test('a new mount has no song, so Save cannot store empty lyrics', async () => {
    await openStudio('karaoke-studio');
    enter('#karaoke-song-select', 'tongtong');
    await openStudio('karaoke-studio');
    press('Save');
    expect(said).toEqual(['Select or upload a song first before saving.']);
    expect(localStorage).not.toHaveProperty(STUDIO_KEYS.karaokeProject);
  });
});

describe('pixel art', () => {
  test('a stroke is mapped by the size that the canvas has, and the PNG is transparent elsewhere', async () => {
    await openStudio('pixel-art-studio');
    const files = catchDownloads();
    find('#px-canvas').style.width = '160px';
    press('Green');
    // The canvas is shown at 160 pixels and exported at 320, so each position doubles: 29 becomes
    // 58, in the cell that is read at 50, and 155 becomes 310. The point at 5, given after one
    // outside the canvas, must leave its cell transparent, which is read at 10.
    drag(
      find('#px-canvas'),
      [
        [29, 5],
        [155, 155],
        [-9, 5],
        [5, 5],
      ],
      'mouse',
    );
    const stroked = find<HTMLCanvasElement>('#px-canvas').toDataURL();
    press('Frame 1', 'Export PNG');
    expect(find<HTMLCanvasElement>('#px-canvas').toDataURL(), 'drawn whole again').toBe(stroked);
    const png = await createImageBitmap(await until(() => files[0]));
    expect([files[0].name, png.width, png.height]).toEqual(['pixel-art.png', 320, 320]);
    const green = [0x38, 0xb7, 0x64, 255];
    expect([pixelOf(png, 50, 10), pixelOf(png, 310, 310), pixelOf(png, 10, 10)]).toEqual([
      green,
      green,
      [0, 0, 0, 0],
    ]);
  });

  test('a fast stroke colors all that the finger touched between two frames of the screen', async () => {
    await openStudio('pixel-art-studio');
    const canvas = find<HTMLCanvasElement>('#px-canvas');
    const { left, top } = canvas.getBoundingClientRect();
    const at = (type: string, x: number, coalescedEvents?: PointerEvent[]) =>
      new PointerEvent(type, { clientX: left + x, clientY: top + 110, coalescedEvents });
    canvas.dispatchEvent(at('pointerdown', 10));
    // A browser may join several moves into one event. The cells at 30 and 70 were touched and get
    // their color; the one at 50 was not, and no line is drawn through it.
    canvas.dispatchEvent(at('pointermove', 70, [at('pointermove', 30), at('pointermove', 70)]));
    expect([10, 30, 50, 70].map(x => pixelOf(canvas, x, 110)[3])).toEqual([255, 255, 0, 255]);
  });

  test('frames are copies of their own, and play in a loop until the step is left', async () => {
    await openWithClock('pixel-art-studio');
    const current = () => textOf('#px-frame-list .active');
    enter('#px-template', 'heart');
    press('Play');
    expect(vi.getTimerCount()).toBe(0);
    // The copy becomes frame 2, and the frame that was added before becomes frame 3. Filling the
    // copy must not reach its source: the corner of frame 1 stays at 0 while that of frame 2 is
    // 255.
    press('+ Frame', 'Frame 1', 'Copy', 'Fill', 'Sky blue');
    drag(find('#px-canvas'), [[2, 2]]);
    press('Play');
    const seen = [1, 2, 3, 4].map(
      () => pass(250) && [current(), pixelOf(find<HTMLCanvasElement>('#px-preview'), 1, 1)[3]],
    );
    expect(seen).toEqual([
      ['1', 0],
      ['2', 255],
      ['3', 0],
      ['1', 0],
    ]);
    cleanupSimulations();
    expect(vi.getTimerCount()).toBe(0);
  });
});

test('a story plays its branches; editing leaves the stage alone, and a deleted scene stays a target', async () => {
  await openStudio('visual-novel-maker');
  const files = catchDownloads();
  press('Start Story', 'Ask her classmates');
  const onStage = textOf('#vn-stage');
  press('3. Asking Around');
  enter('#vn-scene-text', 'Changed');
  expect(textOf('#vn-stage')).toBe(onStage);
  press('Continue', 'The End — Play Again');
  expect(textOf('#vn-stage')).toBe('Click "Start Story" to begin.');

  // The deleted scene has the id `ask`. The choice that leads to it keeps its target: the stage
  // ends the story there, the export still names it, and its list shows an empty value.
  press('- Delete Scene', '+ Add Choice', 'Start Story', 'Ask her classmates', 'Export Text');
  expect(textOf('#vn-stage-text')).toBe('The story ends here.');
  expect(await files[0].text()).toMatch(/- \[Ask her classmates\] -> ask\n.*- \[New choice\] -> start\n$/s);
  press('1. The Lost Wallet');
  expect(findAll('#vn-choices-list select').map(list => (list as HTMLSelectElement).value)).toEqual([
    'teacher',
    '',
  ]);
});

test("a choice's text is kept when a press that leaves the focus in its field opens another scene", async () => {
  await openStudio('visual-novel-maker');
  press('Load Template');
  // `fill` leaves the focus in the field, so the browser has sent no `change` event when the next
  // press draws the choices anew. The studio must have taken over the text without it.
  await userEvent.fill(find('[aria-label="Text of choice 1"]'), 'Hintayin siya');
  press('+ New Scene');
  expect(textOf('#vn-choices-list')).toBe('No choices yet. Click + Add Choice.');
  press('Start Story');
  expect(textOf('#vn-stage-choices')).toContain('Hintayin siya');
});
