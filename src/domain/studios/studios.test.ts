/*
 * Checks the pure logic of the studios, from video clips, grading and karaoke to pixel art,
 * stories and stored projects. Most cases sit at an edge: a cut between two clips, the shortest
 * clip, a corner in a fill, or stored values outside their range. The tests share just the
 * `clipOf` helper and build their own data, so they can run in any order.
 */
import { describe, expect, test } from 'vitest';
import { _chipPresets, readChiptuneProject } from './chiptune';
import { clipAt, type EditorClip, newClip, newClipText, splitAt, trimTo } from './clips';
import { mediaType } from './editor-media';
import { readEditorProject } from './editor-project';
import { gradeChain, NEUTRAL_GRADE } from './grade';
import { _karaokeGenerateNotes, highlightAt, melodyLength, readKaraokeProject } from './karaoke';
import { _karaokeSongs, UPLOADED_SONG } from './karaoke-songs';
import { _pxCreateBlankFrame, _pxFloodFill, readPixelProject } from './pixel-art';
import { _sfxPresets, readSoundEffect } from './sound-effects';
import { newScene, readStoryProject, storyText } from './story';

/**
 * `more` overrides fields as they are and nothing is recalculated, so a test that changes the trim
 * must keep `duration` in step itself.
 */
const clipOf = (type: string, duration: number, more: Partial<EditorClip> = {}): EditorClip => ({
  ...newClip({ id: 'm', name: 'file', type, duration, width: 0, height: 0, thumbnail: null }),
  ...more,
});

describe('clips', () => {
  test.each([
    ['video', 3, 3],
    ['video', 25, 10],
    ['image', 0, 5],
    ['audio', 30, 10],
    ['application', 0, 5],
  ])('a %s of %d s gives a clip of %d s', (type, length, duration) => {
    // A length of 0 means unknown and gives 5 s, while an image gets 5 s whatever its length.
    expect(clipOf(type, length)).toMatchObject({ trimIn: 0, trimOut: duration, duration });
  });

  test('a split leaves text and transition with the first part, and no part under 0.3 s', () => {
    const text = newClipText('Hi', '', '');
    // No `duration` is needed here: 25 s is cut down to 10, which is also 12 - 2.
    const clip = clipOf('video', 25, { trimIn: 2, trimOut: 12, text, transition: 'fade', filter: 'bw' });
    // The cut falls at 2 + 4 = 6 in media time, not at 4, because `splitAt` counts from the clip's
    // own start.
    expect(splitAt(clip, 4)).toMatchObject([
      { id: clip.id, trimIn: 2, trimOut: 6, duration: 4, text, transition: 'fade' },
      { trimIn: 6, trimOut: 12, duration: 6, text: null, transition: 'none', filter: 'bw' },
    ]);
    // 0.29 makes the first part too short and 4.71 the second. 4.7 passes only through the small
    // tolerance for rounding.
    const allowed = [0.29, 0.3, 4.7, 4.71].map(seconds => Boolean(splitAt(clipOf('image', 5), seconds)));
    expect(allowed).toEqual([false, true, true, false]);
  });

  test.each([
    ['left', -3, 0, 6],
    ['left', 5.8, 2, 6],
    ['right', 99, 2, 8],
    ['right', 2.2, 2, 6],
  ] as const)('the %s edge of 2..6 dragged to %d gives %d..%d', (side, time, trimIn, trimOut) => {
    const clip = clipOf('video', 8, { trimIn: 2, trimOut: 6, duration: 4 });
    // The media is 8 s long, so 99 stops at 8 and -3 at 0. Dragging to 5.8 or 2.2 would leave 0.2
    // s, so the clip stays untouched.
    trimTo(clip, side, time, 8);
    expect(clip).toMatchObject({ trimIn, trimOut, duration: trimOut - trimIn });
  });

  test('a cut shows the later clip, and the end shows none', () => {
    const clips = [clipOf('video', 3), clipOf('image', 5)];
    // Each clip holds its start but not its end: 3 belongs to the second clip, and 8, the total,
    // to none.
    expect(clipAt(clips, 3)).toEqual({ clip: clips[1], localTime: 0 });
    expect(clipAt(clips, 8)).toBeNull();
  });

  test('the size of a text is held to 8..120, and is 48 when it is no number', () => {
    // `parseInt` reads leading digits, so "30px" counts as 30.
    const sizes = ['200', '3', '30px', 'big', ''].map(size => newClipText('Hi', '', size).fontSize);
    expect(sizes).toEqual([120, 8, 30, 48, 48]);
  });

  test('a file without a MIME type is told by its name', () => {
    // Endings match in any case, and a name that fits no pattern counts as video.
    const types = ['a.MKV', 'a.FLAC', 'a.jpeg', 'nodot'].map(name => mediaType({ name, type: '' }));
    expect(types).toEqual(['video', 'audio', 'image', 'video']);
  });
});

// Temperature 100 turns the hue by 0.3 × 100 = 30 degrees. With a tint of 100 the turn is 90 + 20
// = 110 instead, yet the temperature still sets the sepia. A tint of -50 gives -(90 + 10).
test.each([
  [{ temp: 100 }, 'hue-rotate(30deg) sepia(30%)'],
  [{ temp: -1 }, 'hue-rotate(180.3deg) sepia(0%)'],
  [{ temp: 100, tint: 100 }, 'hue-rotate(110deg) sepia(30%)'],
  [{ tint: -50 }, 'hue-rotate(-100deg) sepia(0%)'],
])('the grade %o ends in %s', (grade, end) => {
  // "constructor" is no look, though plain objects inherit that name. The chain must end with the
  // sliders, without a trailing space.
  expect(gradeChain({ ...NEUTRAL_GRADE, ...grade }, 'constructor')).toBe(
    `brightness(100%) contrast(100%) saturate(100%) ${end}`,
  );
});

describe('karaoke', () => {
  // One pass of Bahay Kubo has 30 notes in 37 beats of 0.6 s, so 22.2 s. That is under 30 s, so a
  // second pass follows. The last note starts at beat 70, or 42 s, and `melodyLength` adds 0.4.
  // The uploaded song has no notes and must not loop forever.
  test.each([
    [_karaokeSongs.bahaykubo, 60, 42.4],
    [_karaokeSongs.leronleron, 54, 35.309],
    [_karaokeSongs.tongtong, 81, 38.9],
    [_karaokeSongs.magtanim, 56, 35.829],
    [UPLOADED_SONG, 0, 0],
  ])('$title is played in whole passes', (song, notes, length) => {
    expect(_karaokeGenerateNotes(song)).toHaveLength(notes);
    expect(melodyLength(_karaokeGenerateNotes(song))).toBeCloseTo(length, 3);
  });

  test.each([
    ['before the first line', 9.9, 20, -1, -1],
    ['the words share their line evenly', 11.1, 20, 0, 2],
    ['a line of one word', 13.9, 20, 1, 0],
    ['a timed line that was removed', 15, 20, -1, -1],
  ])('highlight: %s', (_, elapsed, length, line, word) => {
    // The first line runs from 10 to 12 s and its four words get 0.5 s each, so 11.1 falls in word
    // 2; the double space adds no word. The third time has no line left, so nothing is lit at 15.
    expect(highlightAt(['one two  three four', 'five'], [10, 12, 14], elapsed, length)).toEqual({
      line,
      word,
    });
  });

  test('the last line stays lit when the length is not known', () => {
    // With length 0 the end is always 5 s ahead of the elapsed time.
    expect(highlightAt(['one'], [1], 500, 0)).toEqual({ line: 0, word: 0 });
  });
});

test('a fill stays inside edges and does not cross a corner', () => {
  const frame = _pxCreateBlankFrame();
  // The two black cells touch only at a corner and shut off the top left cell. That leaves 256 - 3
  // = 253 cells to fill.
  frame[0][1] = frame[1][0] = '#000000';
  _pxFloodFill(frame, 8, 8, '#38b764');
  // Filling again with the same colour must do nothing; without the guard in `_pxFloodFill` the
  // recursion would never end.
  _pxFloodFill(frame, 8, 8, '#38b764');
  expect(frame[0][0]).toBe('');
  expect(frame.flat().filter(color => color === '#38b764')).toHaveLength(253);
});

test('a story is written as an outline, unescaped, whose choices name the ids that they lead to', () => {
  const choices = [
    { text: 'Go <on>', target: 'lost' },
    { text: 'Wait', target: 'scene_7' },
    { text: 'Stay', target: '' },
  ];
  // The blank scene gets the id `scene_7`, which the second choice names. No scene is called
  // "lost", and the outline still prints it.
  const story = [
    { id: 'a', title: 'A & B', bg: 'city', char: 'robot', text: 'One\nTwo', choices },
    newScene([], 7),
  ];
  expect(storyText(story)).toBe(
    'SCENE 1: A & B\nBackground: city | Character: robot\nOne\nTwo\n- [Go <on>] -> lost\n- [Wait] -> scene_7\n- [Stay] -> END\n' +
      '\nSCENE 2: New Scene\nBackground: classroom\n\n- (ENDING)\n',
  );
  expect(newScene(story, 7).id).toBe('scene_8');
});

test('every mood preset has four tracks of sixteen steps', () => {
  for (const { grid } of Object.values(_chipPresets))
    expect(grid.map(({ length }) => length)).toEqual([16, 16, 16, 16]);
});

test.each([
  ['a negative tempo', readChiptuneProject, { tempo: -5 }, { tempo: 60, grid: undefined }],
  ['a tempo of 0', readChiptuneProject, { tempo: 0 }, { tempo: undefined }],
  ['a sprite without frames', readPixelProject, { fps: 99 }, { fps: 12, frames: [_pxCreateBlankFrame()] }],
  ['a sprite without a rate', readPixelProject, { fps: 0 }, { fps: 4 }],
  ['Coin Collect', readSoundEffect, _sfxPresets.coin, { endPitch: 1000 }],
  ['Footstep', readSoundEffect, _sfxPresets.footstep, { duration: 0.1, noise: 0.3 }],
  [
    'a huge font',
    readKaraokeProject,
    { songId: 'x', style: { fontSize: '900' } },
    { style: { fontSize: '48' } },
  ],
  ['a bare scene', readStoryProject, { scenes: [{ bg: 'moon' }] }, { scenes: [{ bg: 'moon', choices: [] }] }],
  ['an empty name', readEditorProject, { name: '' }, { name: 'My Video Project', clips: [], playhead: 0 }],
])('%s is held to what the controls can show', (_, read, stored, expected) => {
  // Only the listed fields are compared. A frame rate of 99 is lowered to 12, but 0 counts as
  // missing and gives the default of 4.
  expect(read(stored)).toMatchObject(expected);
});
