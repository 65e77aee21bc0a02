/*
 * Drives the whole video editor in a real browser. Files enter through the file input or
 * importMedia, presses and pointer events act on the drawn page, and the results are read from
 * canvas pixels, localStorage, `sim` and the texts on the page. Each test begins with an opened
 * studio and a new project without clips. Spies on browser prototypes imitate other browsers and
 * conditions, such as a full store or a canvas without filters, so they have to be in place before
 * the step that meets them.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { cdp } from 'vitest/browser';
import { page } from '../../../core/page';
import { FILTERS } from '../../../domain/studios/clips';
import { catchDownloads, chooseFiles, fillStorage } from '../../../testing/device';
import { find, findAll, until } from '../../../testing/screen';
import { cleanupSimulations } from '..';
import { buttonNamed, drag, enterAs, openStudio, pixelOf, press, said, silence, textOf } from '../testing';
import { sim } from './state';

/**
 * Looked up at each call, because the editor publishes its operations only once it has been
 * fetched.
 */
const editor = () => page.MAPEH_LAB_SIM!;
/**
 * Pixels as red, green, blue and alpha, the form in which the canvas gives them back.
 */
const [BLACK, RED, WHITE] = [
  [0, 0, 0, 255],
  [255, 0, 0, 255],
  [255, 255, 255, 255],
];

/**
 * PNG loses nothing, so the tests can compare the drawn pixels with exact values.
 */
async function redPicture(width: number, height: number): Promise<File> {
  const ctx = new OffscreenCanvas(width, height).getContext('2d')!;
  ctx.fillStyle = '#f00';
  ctx.fillRect(0, 0, width, height);
  return new File([await ctx.canvas.convertToBlob()], 'red.png', { type: 'image/png' });
}

/**
 * The default size is 16:9 like the canvas and fills it. Such a picture makes a clip of 5 s.
 */
async function addPicture(width = 160, height = 90): Promise<void> {
  editor().addClipToTimeline((await editor().importMedia(await redPicture(width, height))).id);
}

/** Sound alone makes a video element with a length. */
function importFilm() {
  // Sound alone has a video width of 0, which the import would take for a film that cannot be
  // read.
  vi.spyOn(HTMLVideoElement.prototype, 'videoWidth', 'get').mockReturnValue(640);
  // 8 s of silence, so that the tests can seek well inside the film.
  return editor().importMedia(new File([silence(8)], 'film.webm', { type: 'video/webm' }));
}

/** iPhones read no picture of a video until it is wound or played. */
function readPicturesLate(): void {
  // Holds the elements that have finished a seek; the others have no picture to draw yet.
  const wound = new WeakSet<object>();
  // The original is kept bound, since the spy below replaces it and would otherwise call itself.
  const createElement = document.createElement.bind(document);
  vi.spyOn(document, 'createElement').mockImplementation((name: string) => {
    const element = createElement(name);
    // Added before the element is handed out, so it runs before the editor's own listeners and
    // hides the event from them.
    element.addEventListener('loadeddata', event => event.stopImmediatePropagation());
    element.addEventListener('seeked', () => wound.add(element));
    return element;
  });
  const { drawImage } = CanvasRenderingContext2D.prototype;
  vi.spyOn(CanvasRenderingContext2D.prototype, 'drawImage').mockImplementation(function (
    this: CanvasRenderingContext2D,
    ...call: unknown[]
  ) {
    // A source that was never wound is skipped without an error, and the canvas keeps what it had.
    if (wound.has(call[0] as object)) Reflect.apply(drawImage, this, call);
  });
}

/**
 * Sets up the answers before the press, because a prompt is answered within it. They are used in
 * order, and once they run out each further prompt is canceled.
 */
function answer(button: string, ...answers: (string | null)[]): void {
  vi.spyOn(window, 'prompt').mockImplementation(() => answers.shift() ?? null);
  press(button);
}

/**
 * The pixel is read right after the seek, so the frame has to be painted before onSeek returns.
 * The default y is the middle row of the 720.
 */
function shownAt(seconds: number, x: number, y = 360): number[] {
  editor().onSeek(seconds);
  return pixelOf(sim.canvas!, x, y);
}

/**
 * The event does not bubble, so it reaches only a listener on the element itself.
 */
const key = (element: HTMLElement, key: string) =>
  element.dispatchEvent(new KeyboardEvent('keydown', { key }));

beforeEach(async () => {
  await openStudio('capcut');
  // Questions are answered with yes from here on, already before New is pressed.
  vi.spyOn(window, 'confirm').mockReturnValue(true);
  press('New');
});

test('every file becomes an item, also when the store refuses it; one that cannot be read says so', async () => {
  // Throws in the call itself, where a caller that waits only for an error event would miss it.
  vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(() => {
    throw new Error('The store is full');
  });
  // A browser without the film's decoder plays its sound alone.
  const soundOnly = new File([silence(2)], 'hevc.mp4', { type: 'video/mp4' });
  // Given no type, so that its kind has to come from the name: the list below still calls it a
  // video.
  const broken = new File(['x'], 'broken.mp4');
  chooseFiles('#cc-file-input', await redPicture(90, 160), silence(2), broken, soundOnly);
  // All four rows stand there at once, before the first file has been read.
  expect(findAll('.cc-media-loading')).toHaveLength(4);
  await until(() => !find('.cc-media-loading'));
  // Opening the studio again shows that the list outlives a mount although nothing could be
  // stored.
  await openStudio('capcut');
  expect(
    findAll('.cc-media-item')
      .map(row => row.innerText.replace(/\s+/g, ' ').trim())
      .sort(),
  ).toEqual([
    'broken.mp4 video · 0:05 This file cannot be read.',
    'hevc.mp4 video · 0:05 This file cannot be read.',
    'minus-one.wav audio · 0:02',
    'red.png image · 0:05',
  ]);
  // A file that cannot be read has a row, but no button that would add it.
  expect(findAll('.cc-media-item button').map(({ ariaLabel }) => ariaLabel)).not.toContain(
    'Add broken.mp4 to the timeline',
  );

  // A reload gives the list back, without the files.
  sim.media = sim.media.map(media => ({ ...media, id: `stored-${media.id}` }));
  // The seek is there for its redraw, since `sim.media` was replaced behind the editor's back.
  editor().onSeek(0);
  expect(findAll('.cc-media-item button').map(({ ariaLabel }) => ariaLabel)).toEqual([
    'Add minus-one.wav to the timeline',
    'Add red.png to the timeline',
  ]);
});

test('each file is read once the one before it is there, and only a clip asks for a file that is gone', async () => {
  // With a setter that does nothing, no picture loads until the test itself sends the load event.
  const asked = vi.spyOn(HTMLImageElement.prototype, 'src', 'set').mockImplementation(() => {});
  const picture = await redPicture(90, 160);
  chooseFiles('#cc-file-input', picture, picture);
  await until(() => asked.mock.calls.length);
  // Gives a second read the time to begin, which would show that the files are not read one by
  // one.
  await new Promise(done => setTimeout(done, 100));
  expect([asked.mock.calls.length, findAll('.cc-media-loading').length]).toEqual([1, 2]);
  // The spy's contexts are the images whose `src` was set, in the order of the calls.
  const arrive = (index: number) =>
    (asked.mock.contexts[index] as HTMLImageElement).dispatchEvent(new Event('load'));
  arrive(0);
  await until(() => asked.mock.calls.length === 2);
  arrive(1);
  await until(() => !find('.cc-media-loading'));

  // The new id belongs to no file that was read, as after a reload.
  sim.media = sim.media.slice(0, 1).map(media => ({ ...media, id: 'yesterday' }));
  editor().onSeek(0);
  expect(textOf('#cc-media-list')).toContain('File missing');
  // The row alone says that the file is missing; the notice comes with the clip that needs it.
  expect(find('.cc-notice')).toBeNull();
  editor().addClipToTimeline('yesterday');
  expect(textOf('.cc-notice')).toMatch(/^Files are not kept/);
});

test('an iPhone measures a film that names no length, and shows it', async () => {
  // Comes first, because it only affects elements that are created after it.
  readPicturesLate();
  const canvas = document.createElement('canvas');
  const ctx = canvas.getContext('2d')!;
  // A recorder writes its film as it goes, so the length is not known when the file begins.
  const recorder = new MediaRecorder(canvas.captureStream(20));
  ctx.fillStyle = '#f00';
  // A captured canvas gives new frames only when it is painted, so the same red is painted again
  // every 50 ms.
  const drawing = setInterval(() => ctx.fillRect(0, 0, 300, 150), 50);
  const film = await new Promise<Blob>(resolve => {
    // Started without a time slice, the recorder hands over its data in one piece when it stops.
    recorder.ondataavailable = ({ data }) => resolve(data);
    recorder.start();
    setTimeout(() => recorder.stop(), 1500);
  });
  clearInterval(drawing);
  const { id, duration } = await editor().importMedia(new File([film], 'phone.webm', { type: 'video/webm' }));
  // The recording lasts about 1.5 s. The wide bounds allow for a recorder that starts or stops
  // late.
  expect(duration).toBeGreaterThan(0.5);
  expect(duration).toBeLessThan(3);
  editor().addClipToTimeline(id);
  // Compression shifts the colors a little, so a strong red is enough.
  expect(pixelOf(sim.canvas!, 640, 360)[0]).toBeGreaterThan(200);
});

test('clips are split, trimmed and reordered by finger, mouse and keys, and every edit is stored', async () => {
  // A clip is known by where it starts in its picture. Reading this from localStorage checks the
  // order and the storing together.
  const starts = () =>
    JSON.parse(localStorage['capcut-sim-project']).clips.map(({ trimIn }: { trimIn: number }) => trimIn);
  await addPicture();
  // The split at 0.3 s is refused, so the 5 s picture ends up as three clips: 0 to 1, 1 to 3 and 3
  // to 5.
  for (const seconds of [0.3, 3, 1]) {
    editor().onSeek(seconds);
    press('Split');
  }
  expect(starts()).toEqual([0, 1, 3]);

  const dragFirst = () =>
    drag(findAll('.cc-clip-body')[0], [
      [5, 5],
      [300, 5],
    ]);
  // Adding the clip has selected it, not the finger: this is a swipe along the timeline.
  dragFirst();
  expect(starts()).toEqual([0, 1, 3]);
  // The click is what puts the clip in hand, so the same movement now drags it.
  findAll('.cc-clip-body')[0].click();
  dragFirst();
  expect(starts()).toEqual([1, 3, 0]);
  // The clip that starts at 3 goes from the second place to the first, and the focus has to go
  // with it.
  key(findAll('.cc-clip-body')[1], 'ArrowLeft');
  expect([starts(), document.activeElement]).toEqual([[3, 1, 0], find('.cc-clip-body')]);
  // The empty text and 1.5 are no index and change nothing. Only 2 moves the last clip onto the
  // first.
  for (const text of ['', '1.5', '2']) {
    const dataTransfer = new DataTransfer();
    dataTransfer.setData('text/plain', text);
    find('.cc-clip').dispatchEvent(new DragEvent('drop', { dataTransfer }));
  }
  expect(starts()).toEqual([0, 3, 1]);

  // The film lasts 5 s, so a fifth of the track's width is one second.
  const trimSecond = () =>
    drag(findAll('.cc-trim-left')[1], [
      [0, 0],
      [find('#cc-tl-track').clientWidth / 5, 0],
    ]);
  const body = findAll('.cc-clip-body')[2];
  findAll('.cc-clip-body')[0].click();
  // A swipe along clips that are not selected scrolls.
  trimSecond();
  drag(body, [
    [5, 5],
    [-300, 5],
  ]);
  expect(starts()).toEqual([0, 3, 1]);
  // Measured once before the tile moves, so that the positions below stay relative to where it
  // stood.
  const { left, top } = body.getBoundingClientRect();
  const touch = (type: string, x: number) =>
    body.dispatchEvent(new PointerEvent(type, { clientX: left + x, clientY: top, pointerType: 'touch' }));
  touch('pointerdown', 5);
  // Moving before the hold has selected the clip would count as a swipe.
  await until(() => find('.cc-clip.selected .cc-clip-body') === body);
  // Far beyond the left end of the track, which has to end at the first place and not at a
  // negative one.
  touch('pointermove', -600);
  touch('pointerup', -600);
  expect(starts()).toEqual([1, 0, 3]);
  // The hold has also put the clip in hand, so this drag needs no second hold.
  drag(findAll('.cc-clip-body')[0], [
    [5, 5],
    [600, 5],
  ]);
  expect(starts()).toEqual([0, 3, 1]);

  // On a phone, the edges cover half of a short clip.
  findAll('.cc-trim-left')[1].click();
  trimSecond();
  key(findAll('.cc-trim-left')[1], 'ArrowRight');
  // The drag moves the start from 3 to 4 and the key adds 0.1. The sum is not exact in floating
  // point.
  expect(starts()[1]).toBeCloseTo(4.1);
  // Lengths of 1, 0.9 and 2 s make 3.9 s, which the clock shows as 0:03.
  expect(textOf('#cc-time')).toBe('0:01 / 0:03');
});

// Each of these acts leaves the film as it is. A store made all the same would overwrite what
// another tab has saved since.
test.each<[string, () => void]>([
  ['a cancelled question', () => answer('Transition', null)],
  ['the same answer again', () => answer('Filter', '1')],
  ['a refused split', () => press('Split')],
  ['a tap on the edge of a clip', () => drag(find('.cc-trim-right'), [[0, 0]])],
  ['a key on an edge that is at its end', () => key(find('.cc-trim-left'), 'ArrowLeft')],
  [
    'a clip that is dropped where it was',
    () =>
      drag(find('.cc-clip-body'), [
        [5, 5],
        [30, 5],
      ]),
  ],
])('%s stores nothing over the film of another tab, and the next change does', async (_, act) => {
  await addPicture();
  // Selects the clip, which the questions and the drags below need.
  find('.cc-clip-body').click();
  // Any text that this editor would not write shows whether the entry was touched.
  localStorage['capcut-sim-project'] = 'theirs';
  act();
  expect(localStorage['capcut-sim-project']).toBe('theirs');
  // A real change is stored, which also proves that the silence before was not a store that had
  // stopped working.
  answer('Filter', '2');
  expect(localStorage['capcut-sim-project']).toContain('bright');
});

test('Cancel keeps the color and the size of a text', async () => {
  await addPicture();
  // The answers are the content, the color and the size, in the order of the questions.
  answer('Text', 'Pista', '#ff0000', '90');
  answer('Text', 'Pista!', null, null);
  expect(sim.clips[0].text).toMatchObject({ content: 'Pista!', color: '#ff0000', fontSize: 90 });
});

test('the browser leaves a swipe on the clip that was tapped to its drag', async () => {
  await addPicture();
  editor().onSeek(2);
  press('Split');
  const [first, second] = findAll('.cc-clip-body');
  first.click();
  const frame = frameElement!.getBoundingClientRect();
  // Sends touches through the browser's own input, so that its scrolling can claim them. Events
  // dispatched by script would pass that by.
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...places: HTMLElement[]) =>
    cdp().send('Input.dispatchTouchEvent', {
      type,
      touchPoints: places.map(place => {
        const { x, y, width } = place.getBoundingClientRect();
        // The tests run inside a frame, but these coordinates count from the top page, so the
        // place of the frame is added.
        return { x: frame.x + x + width / 2, y: frame.y + y + 9 };
      }),
    });
  await touch('touchStart', first);
  await touch('touchMove', second);
  await touch('touchMove', second);
  await touch('touchEnd');
  // The clip that starts at 2 is now first, so the drag was not cut short by a scroll.
  await until(() => sim.clips[0].trimIn === 2);
});

// The pixels at 600 and 680 lie on either side of the middle at 640. Halfway through Slide Left
// the picture has reached the middle from the right, so the left one is still black and the right
// one red.
test.each([
  ['Fade', '2', [127, 0, 0, 255], [127, 0, 0, 255]],
  ['Slide Left', '3', BLACK, RED],
  ['Slide Right', '4', RED, BLACK],
  ['Wipe', '5', RED, BLACK],
  ['Dissolve', '6', [255, 64, 64, 255], [255, 64, 64, 255]],
])('%s is half done at 0.25 s and over at 0.5 s', async (_, number, left, right) => {
  await addPicture();
  answer('Transition', number);
  // There is no transition 9, so the one chosen before has to stay.
  answer('Transition', '9');
  expect([shownAt(0.25, 600), shownAt(0.25, 680), shownAt(0.5, 5), shownAt(0.5, 1275)]).toEqual([
    left,
    right,
    RED,
    RED,
  ]);
});

test('a portrait picture has bars; the filter spares the text, whose unusable colour is white', async () => {
  await addPicture(72, 128);
  // At a height of 720 the picture is 405 wide, which leaves bars of 437.5 on both sides. So 430
  // is still black and 445 is red.
  expect([shownAt(1, 430), shownAt(1, 445)]).toEqual([BLACK, RED]);
  // Neither a color nor a size that can be used; the text must still be drawn, in white.
  answer('Text', '█', 'rainbow', 'huge');
  answer('Filter', '5');
  // Pure red turns to the gray 54, about 0.2126 of 255, while the text at a height of 576 stays
  // white.
  expect([shownAt(1, 640), shownAt(1, 640, 576)]).toEqual([[54, 54, 54, 255], WHITE]);
  answer('Filter', '1');
  // A text of spaces alone takes the text away, and the red shows again.
  answer('Text', '  ');
  expect(shownAt(1, 640, 576)).toEqual(RED);
});

test('every filter looks the same where the canvas has none, as in Safari', async () => {
  const ctx = new OffscreenCanvas(1280, 720).getContext('2d')!;
  // Each column has its own hue and lightness, from black at the left to almost white at the
  // right, so one row of pixels tries 1280 colors.
  for (let x = 0; x < 1280; x++) {
    ctx.fillStyle = `hsl(${x * 7} 90% ${x / 12.8}%)`;
    ctx.fillRect(x, 0, 1, 720);
  }
  const colors = new File([await ctx.canvas.convertToBlob()], 'colors.png', { type: 'image/png' });
  editor().addClipToTimeline((await editor().importMedia(colors)).id);
  const filtered = () =>
    FILTERS.map((_, index) => {
      // The question counts the filters from 1 and the list from 0.
      answer('Filter', String(index + 1));
      return [...sim.ctx!.getImageData(0, 360, 1280, 1).data];
    });
  const expected = filtered();
  const { prototype } = CanvasRenderingContext2D;
  // Kept so that the property can be put back as it was.
  const native = Object.getOwnPropertyDescriptor(prototype, 'filter')!;
  // Without the property, setting `filter` has no effect on the picture, so the editor has to
  // compute the colors itself.
  Reflect.deleteProperty(prototype, 'filter');
  const actual = filtered();
  // Put back before the expectation, so that a failure does not leave the browser without it.
  Object.defineProperty(prototype, 'filter', native);
  // The largest difference in any channel, for each filter.
  const differences = actual.map((pixels, index) =>
    Math.max(...pixels.map((value, at) => Math.abs(value - expected[index][at]))),
  );
  // Rounding may differ by up to 4 of 255. The message lists the differences in the order of the
  // filters.
  expect(Math.max(...differences), String(differences)).toBeLessThan(5);
});

test('a title that is too long for its size keeps both its ends', async () => {
  await addPicture(72, 128);
  answer('Text', '█'.repeat(40), '#ffffff', '60');
  // The portrait picture leaves black bars here, so white marks the text. It reaches from before
  // 60 to beyond 1220, but not to the edges.
  expect([10, 60, 1220, 1270].map(x => shownAt(1, x, 576))).toEqual([BLACK, WHITE, WHITE, BLACK]);
});

test('playback goes on from a seek and stops on the end card', async () => {
  await addPicture();
  answer('Filter', '2');
  press('Play', 'Pause');
  expect([sim.canvas!.width, pixelOf(sim.canvas!, 1275, 715)]).toEqual([1280, RED]);
  press('Play');
  // Leaves a tenth of a second to play, so the end comes soon.
  editor().onSeek(4.9);
  await until(() => !sim.isPlaying);
  expect([textOf('#cc-time'), pixelOf(sim.canvas!, 5, 5)]).toEqual(['0:05 / 0:05', [0x1e, 0x29, 0x3b, 255]]);
});

test('a clip that is added beyond the edge of the track is scrolled into view', async () => {
  await addPicture();
  // Each added clip becomes the selected one, so the check below looks at the last of seven.
  for (let more = 0; more < 6; more++) editor().addClipToTimeline(sim.clips[0].mediaId);
  expect(find('.cc-clip.selected').getBoundingClientRect().right).toBeLessThan(innerWidth);
});

test('a video is wound to its start before its cut, and a slow seek is left to finish', async () => {
  await addPicture();
  const { id } = await importFilm();
  const video = editor().getMediaEl(id) as HTMLVideoElement;
  editor().addClipToTimeline(id);
  // The picture fills the first 5 s, so 11 s is 6 s into the film.
  editor().onSeek(11);
  await until(() => !video.seeking);
  editor().onSeek(0);
  press('Play');
  // The film is wound back to 0 ahead of its cut at 5 s, but must not play while the picture is
  // shown.
  expect([video.currentTime, video.paused]).toEqual([0, true]);

  editor().onSeek(5);
  await until(() => !video.paused);
  // Pretends that the seek never finishes, as on a slow device.
  vi.spyOn(video, 'seeking', 'get').mockReturnValue(true);
  const seek = vi.spyOn(video, 'currentTime', 'set');
  editor().onSeek(12);
  // A new seek for each frame would cut off the one before, and a slow device would never show a
  // picture.
  expect(seek).not.toHaveBeenCalled();
  press('Pause');
  // Once paused, the film is sent to the right place after all: 12 s less the 5 s of the picture
  // is 7.
  expect([video.paused, seek.mock.calls]).toEqual([true, [[7]]]);
});

test('the last frame stays while a video seeks and has no picture, as in Firefox', async () => {
  await addPicture();
  const { id } = await importFilm();
  editor().addClipToTimeline(id);
  expect(shownAt(1, 640)).toEqual(RED);
  const video = editor().getMediaEl(id) as HTMLVideoElement;
  vi.spyOn(video, 'seeking', 'get').mockReturnValue(true);
  // The length is known, but no frame can be drawn yet.
  vi.spyOn(video, 'readyState', 'get').mockReturnValue(HTMLMediaElement.HAVE_METADATA);
  // 6 s lies in the film. Clearing the canvas before there is a frame would show black here.
  expect(shownAt(6, 640)).toEqual(RED);
});

test('a film that the store refused outlives a mount, and is tried again at a press, but not over another tab’s', async () => {
  const full = fillStorage();
  await addPicture();
  await openStudio('capcut');
  // Storing works again from here on, so only the other tab's entry can keep the film from being
  // stored.
  full.mockRestore();
  localStorage['capcut-sim-project'] = 'theirs';
  find('.cc-clip-body').click();
  expect(localStorage['capcut-sim-project']).toBe('theirs');
  localStorage.removeItem('capcut-sim-project');
  // The click changes nothing in the film. It is stored now because the earlier attempt had
  // failed.
  find('.cc-clip-body').click();
  expect(JSON.parse(localStorage['capcut-sim-project']).clips).toHaveLength(1);
});

test('an export refuses edits, waits while the page is hidden, and is cancelled by leaving', async () => {
  const files = catchDownloads();
  // Without clips the export is refused, which gives the one message expected at the end.
  press('Export');
  await addPicture();
  press('Export');
  editor().onDeleteClip();
  editor().play();
  // Edits and play were called while the export ran; the playhead moving on shows that it was not
  // disturbed.
  await until(() => sim.playhead > 0.1);
  vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
  const pause = vi.spyOn(MediaRecorder.prototype, 'pause');
  document.dispatchEvent(new Event('visibilitychange'));
  // The clip is still there, no frame is due and the recorder has been paused once.
  expect([sim.clips.length, sim.isPlaying, sim.animFrame, pause.mock.calls.length]).toEqual([
    1,
    false,
    null,
    1,
  ]);
  cleanupSimulations();
  // The recorder is reached through the spy on its pause, since the test has no other hold on it.
  await until(() => (pause.mock.contexts[0] as MediaRecorder).state === 'inactive');
  expect([textOf('.toast'), said, files]).toEqual(['Export canceled.', ['Add clips before exporting'], []]);
});

test('where the recorder knows no WebM, the film is an MP4', async () => {
  // Bound and kept before the spy takes its place, because the spy still asks it about the other
  // types.
  const isSupported = MediaRecorder.isTypeSupported.bind(MediaRecorder);
  vi.spyOn(MediaRecorder, 'isTypeSupported').mockImplementation(
    type => !type.includes('webm') && isSupported(type),
  );
  const start = vi.spyOn(MediaRecorder.prototype, 'start');
  await addPicture();
  press('Export');
  await until(() => start.mock.calls.length);
  expect((start.mock.contexts[0] as MediaRecorder).mimeType).toContain('video/mp4');
});

test('a screen reader hears each import, addition and split, also the same one again', async () => {
  const heard: string[] = [];
  const listener = new MutationObserver(changes => {
    // Only added nodes with text count. A message that is repeated has to arrive as a new node to
    // be heard again.
    for (const { addedNodes } of changes)
      for (const { textContent } of addedNodes) if (textContent?.trim()) heard.push(textContent);
  });
  listener.observe(find('#cc-news'), { childList: true });
  const picture = await redPicture(90, 160);
  chooseFiles('#cc-file-input', picture, picture, new File(['x'], 'broken.png', { type: 'image/png' }));
  await until(() => !find('.cc-media-loading'));
  // The first Split finds no clip selected. After the clip is added the playhead stands at its
  // start, so the next two are refused as well.
  press('Split', 'Add red.png to the timeline', 'Split', 'Split');
  // From the back to the front: the clip from 0 to 5 is cut at 4, and then the piece from 0 to 4
  // at 2.
  for (const seconds of [4, 2]) {
    editor().onSeek(seconds);
    press('Split');
  }
  // Three imports and six presses that each say something.
  await until(() => heard.length === 9);
  listener.disconnect();
  expect(heard.slice(0, 3).sort()).toEqual([
    'broken.png cannot be read',
    'red.png imported',
    'red.png imported',
  ]);
  expect(heard.slice(3)).toEqual([
    'Not split: select a clip first',
    'red.png added to the timeline as clip 1',
    'Not split: move the playhead into the clip first',
    'Not split: move the playhead into the clip first',
    'red.png split in two',
    'red.png split in two',
  ]);
});

test('a recording without frames fails in words and downloads nothing', async () => {
  const files = catchDownloads();
  await addPicture();
  drag(find('.cc-trim-right'), [
    [0, 0],
    [-0.9 * find('#cc-tl-track').clientWidth, 0],
  ]);
  // The recorder runs as usual, but each piece of data it delivers is empty.
  vi.spyOn(BlobEvent.prototype, 'data', 'get').mockReturnValue(new Blob());
  press('Export');
  // The film is recorded as it plays, which takes longer than the usual wait.
  expect(await until(() => said[0], 20_000)).toMatch(/^Export failed: The recording cannot be played/);
  // The button can be pressed again, so a failed export does not leave the editor locked.
  expect([files, buttonNamed('Export').disabled]).toEqual([[], false]);
});

test.each([
  ['without a media store', true],
  ['that arrives after she has left', false],
])('a pupil finds her import again %s, and the next one does not find it', async (_, isBlocked) => {
  if (isBlocked)
    vi.spyOn(IDBFactory.prototype, 'open').mockImplementation(() => {
      // Thrown by the call to open itself, so there is not even a request to wait for.
      throw new DOMException('Site data is blocked', 'SecurityError');
    });
  const editorOf = async (pupil: string) => {
    enterAs(pupil);
    await openStudio('capcut');
  };
  await editorOf('the first on this device');
  // The true setter, with which the test later lets the picture load.
  const { set } = Object.getOwnPropertyDescriptor(HTMLImageElement.prototype, 'src')!;
  let read: (() => void) | undefined;
  vi.spyOn(HTMLImageElement.prototype, 'src', 'set').mockImplementation(function (this: Element, address) {
    // Holds the load back until the test calls `read`, so that it can choose who is at the device
    // by then.
    read = () => set!.call(this, address);
  });

  // The name contains the case, so the two runs do not share a pupil's imports.
  await editorOf(`ana ${isBlocked}`);
  chooseFiles('#cc-file-input', await redPicture(90, 160));
  await until(() => read);
  // Without a store the import is finished before she leaves. In the other case it is still being
  // read when the next pupil arrives.
  if (isBlocked) {
    read!();
    await until(() => find('.cc-media-item'));
  }
  await editorOf(`ben ${isBlocked}`);
  expect(textOf('#cc-media-list')).toBe('No media yet.Import files to start.');
  read!();
  // Gives a late import the time to land in the wrong list.
  await new Promise(done => setTimeout(done, 300));
  expect(textOf('#cc-media-list')).toBe('No media yet.Import files to start.');
  // Nor may the next pupil be told about the import of the one before.
  expect(sim.news).toEqual([]);
  await editorOf(`ana ${isBlocked}`);
  expect(textOf('#cc-media-list')).toMatch(/^red.png image · 0:05$/);
});

test('the page asks before imported files are lost, but not the next pupil, who has opened no studio', async () => {
  // dispatchEvent returns false when a listener has called preventDefault, which is how a page
  // asks the browser to warn.
  const isAskedBeforeLeaving = () => !dispatchEvent(new Event('beforeunload', { cancelable: true }));
  enterAs('carla');
  await openStudio('capcut');
  await addPicture();
  // Noted before the change of pupil, since the answer depends on who is there.
  const isCarlaAsked = isAskedBeforeLeaving();
  enterAs('dan');
  expect([isCarlaAsked, isAskedBeforeLeaving()]).toEqual([true, false]);
});
