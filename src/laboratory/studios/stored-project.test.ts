/*
 * Works the studios through their buttons and fields, and checks when work is kept, replaced or
 * lost and when the student is asked first. Two questions are told apart: the one on leaving the
 * page, probed by `isAskedBeforeLeaving`, and `confirm`, which the tests refuse and then allow
 * through a spy. `shown` records the studio before and after, so that a refusal can be proved to
 * change nothing. The marks of unsaved work live in a module and not in a mount, so several tests
 * end with a save that clears them.
 */
import { describe, expect, test, vi } from 'vitest';
import { KEYS } from '../../core/device/storage-keys';
import { STUDIO_KEYS } from '../../core/device/studio-keys';
import { fillStorage } from '../../testing/device';
import { find, findAll } from '../../testing/screen';
import { cleanupSimulations } from '.';
import { drag, enter, enterAs, openStudio, press, said, textOf } from './testing';

/** All that the studio shows: its markup, what its controls hold, and its canvases. */
const shown = () => ({
  markup: find('#slot').innerHTML,
  values: findAll('input, select, textarea').map(control => (control as HTMLInputElement).value),
  pictures: findAll('canvas').map(canvas => (canvas as HTMLCanvasElement).toDataURL()),
});

/**
 * A listener that wants the browser to ask calls `preventDefault`, and `dispatchEvent` then
 * returns false. The event has to be cancelable, or the answer here would be false whatever the
 * listeners did.
 */
const isAskedBeforeLeaving = () => !dispatchEvent(new Event('beforeunload', { cancelable: true }));

test('the page asks before edits are left that Save has not stored', async () => {
  await openStudio('visual-novel-maker');
  press('Load Template');
  await openStudio('chiptune-composer');
  expect(isAskedBeforeLeaving()).toBe(false);
  press('A4, step 2');
  expect(isAskedBeforeLeaving()).toBe(true);
  press('Save');
  expect(isAskedBeforeLeaving()).toBe(false);
  // The story is edited and then left for the composer, which is saved. The page must still ask,
  // because it looks at the places of all registered studios and not only at the one on the
  // screen.
  await openStudio('visual-novel-maker');
  enter('#vn-scene-title', 'Si Pagong');
  await openStudio('chiptune-composer');
  expect(isAskedBeforeLeaving()).toBe(true);
  await openStudio('visual-novel-maker');
  press('Load Template');
  expect(isAskedBeforeLeaving()).toBe(false);
});

test.each([
  ['pixel-art-studio', '#px-fps', 'Save Project'],
  ['chiptune-composer', '#chip-tempo', 'Save'],
  ['karaoke-studio', '#karaoke-font-size', 'Save'],
] as const)(
  'in the %s a scroll that begins on %s is no work, but a new value is',
  async (studio, id, save) => {
    await openStudio(studio);
    // Without a song the karaoke studio refuses to save, and the mark of unsaved work would
    // outlast this test.
    if (studio === 'karaoke-studio') enter('#karaoke-song-select', 'magtanim');
    const slider = find(id);
    const before = slider.value;
    // The browser cancels the pointer when a touch turns out to be a scroll. By then the slider
    // has jumped to its maximum and sent `input`, so the studio has to put the old value back and
    // count no edit.
    slider.dispatchEvent(new PointerEvent('pointerdown'));
    slider.value = slider.max;
    slider.dispatchEvent(new Event('input'));
    slider.dispatchEvent(new PointerEvent('pointercancel'));
    expect([slider.value, isAskedBeforeLeaving()]).toEqual([before, false]);
    enter(id, slider.max);
    expect(isAskedBeforeLeaving()).toBe(true);
    press(save);
  },
);

test.each([
  ['pixel-art-studio', '+ Frame', 'Save Project'],
  ['pixel-art-studio', 'Clear Frame', 'Save Project'],
  ['visual-novel-maker', '+ New Scene', 'Save Project'],
  ['chiptune-composer', 'Clear', 'Save'],
  ['stop-motion', 'Capture Frame', 'Delete Last'],
  ['karaoke-studio', 'Reset Sync', 'Save'],
] as const)('the page asks before the work of the %s is left after "%s"', async (simulation, change, end) => {
  await openStudio(simulation);
  const before = isAskedBeforeLeaving();
  press(change);
  expect([before, isAskedBeforeLeaving()]).toEqual([false, true]);
  press(end);
});

test.each([
  ['pixel-art-studio', '+ Frame', () => enter('#px-template', 'coin')],
  ['visual-novel-maker', '+ New Scene', () => press('Load Template')],
  ['chiptune-composer', 'A4, step 2', () => enter('#chip-preset', 'rpg')],
] as const)(
  'a template replaces unsaved work in the %s only when the student agrees',
  async (simulation, edit, choose) => {
    await openStudio(simulation);
    press(edit);
    // Holds the values of the controls too, so a refused template must also leave its list as it
    // was, and not on the name that was chosen.
    const mine = shown();
    const asked = vi.spyOn(window, 'confirm').mockReturnValue(false);
    choose();
    expect(shown()).toEqual(mine);
    asked.mockReturnValue(true);
    choose();
    expect(shown()).not.toEqual(mine);
    // The agreed template has cleared the mark of unsaved work, so the third choice goes through
    // unasked: two questions for three choices.
    choose();
    expect(asked).toHaveBeenCalledTimes(2);
  },
);

test.each([
  ['pixel-art-studio', 'Clear Frame', () => drag(find('#px-canvas'), [[30, 30]])],
  [
    'pixel-art-studio',
    '- Frame',
    () => {
      press('+ Frame');
      drag(find('#px-canvas'), [[30, 30]]);
    },
  ],
  ['visual-novel-maker', '- Delete Scene', () => enter('#vn-scene-text', 'Mahabang kuwento')],
  ['chiptune-composer', 'Clear', () => press('A4, step 2')],
] as const)(
  'in the %s "%s" drops unsaved work only when the student agrees',
  async (simulation, slip, make) => {
    await openStudio(simulation);
    make();
    const mine = shown();
    const asked = vi.spyOn(window, 'confirm').mockReturnValue(false);
    press(slip);
    expect(shown()).toEqual(mine);
    asked.mockReturnValue(true);
    press(slip);
    expect(shown()).not.toEqual(mine);
    press(simulation === 'chiptune-composer' ? 'Save' : 'Save Project');
  },
);

test('another song drops timed lines only when the student agrees', async () => {
  await openStudio('karaoke-studio');
  enter('#karaoke-song-select', 'magtanim');
  enter('#karaoke-lyrics-input', 'Isa');
  const asked = vi.spyOn(window, 'confirm').mockReturnValue(false);
  enter('#karaoke-song-select', 'tongtong');
  // The list already stands on the new song when the question comes, so a refusal must set it back
  // as well. Otherwise the old lyrics would stand under another song's name.
  expect([find('#karaoke-song-select').value, find('#karaoke-lyrics-input').value]).toEqual([
    'magtanim',
    'Isa',
  ]);
  asked.mockReturnValue(true);
  enter('#karaoke-song-select', 'tongtong');
  expect(find('#karaoke-lyrics-input').value).not.toBe('Isa');
  press('Save');
});

test.each([
  ['pixel-art-studio', ['+ Frame', 'Save Project'], () => enter('#px-template', 'coin')],
  ['pixel-art-studio', ['Save Project'], () => press('Clear Frame')],
  ['visual-novel-maker', ['+ New Scene', 'Save Project'], () => press('Load Template')],
  ['chiptune-composer', ['A4, step 2', 'Save'], () => openStudio('chiptune-composer')],
  ['chiptune-composer', ['A4, step 2', 'Save'], () => press('Clear')],
  ['karaoke-studio', ['Save'], () => openStudio('karaoke-studio')],
] as const)(
  'in the %s Save asks before something new replaces what was saved',
  async (simulation, work, begin) => {
    // A new mount of the karaoke studio has no song, and Save stores nothing then, so one is
    // chosen after each mount.
    const chooseSong = () => simulation === 'karaoke-studio' && enter('#karaoke-song-select', 'magtanim');
    await openStudio(simulation);
    chooseSong();
    press(...work);
    const saved = { ...localStorage };
    // Beginning anew must let go of the saved project. A template, for example, is opened without
    // a `savedAt`, so Save finds a stored project that the work does not go on from, and asks.
    await begin();
    chooseSong();
    const asked = vi.spyOn(window, 'confirm').mockReturnValue(false);
    press(work.at(-1)!);
    expect([asked.mock.calls.length, { ...localStorage }]).toEqual([1, saved]);
    asked.mockReturnValue(true);
    // The agreed save makes its own time the new origin, so the second press finds its own project
    // and is silent. With the refusal above that makes two questions for three presses.
    press(work.at(-1)!, work.at(-1)!);
    expect(asked).toHaveBeenCalledTimes(2);
  },
);

test('Save asks before it replaces the project of an earlier visit that was not loaded', async () => {
  enterAs('cora');
  const key = `${STUDIO_KEYS.pixelProject}@cora`;
  localStorage.setItem(KEYS.firstPupil, 'ana');
  localStorage.setItem(key, '{"monday":1}');
  await openStudio('pixel-art-studio');
  press('+ Frame');
  const asked = vi.spyOn(window, 'confirm').mockReturnValue(false);
  press('Save Project');
  // The stored text has no `savedAt` and nothing was loaded, so the work goes on from no known
  // project. That alone must raise the question.
  expect([asked.mock.calls.length, localStorage.getItem(key)]).toEqual([1, '{"monday":1}']);
  asked.mockReturnValue(true);
  press('Save Project', 'Save Project');
  expect([asked.mock.calls.length, localStorage.getItem(key)]).toEqual([
    2,
    expect.stringContaining('frames'),
  ]);
});

describe('pupils who share a phone', () => {
  test.each([
    ['pixel-art-studio', ['+ Frame', 'Save Project'], ['+ Frame']],
    ['visual-novel-maker', ['+ New Scene', 'Save Project'], ['+ New Scene', '1. The Lost Wallet']],
    ['chiptune-composer', ['A4, step 2', 'Save'], ['C4, step 3']],
    ['sfx-studio', ['Save Current Sound'], []],
    ['stop-motion', ['Capture Frame'], []],
  ] as const)('find their own work in the %s, saved or not', async (simulation, saved, unsaved) => {
    enterAs('nobody yet');
    await openStudio(simulation);
    const empty = shown();
    enterAs('Ana');
    await openStudio(simulation);
    press(...saved, ...unsaved);
    const ofAna = shown();
    const stored = { ...localStorage };

    enterAs('ben');
    await openStudio(simulation);
    expect(shown()).toEqual(empty);
    expect(isAskedBeforeLeaving()).toBe(false);
    press(...saved);
    // Ben has saved with the same buttons, so a key that the two shared would show up here as a
    // changed text.
    for (const [key, text] of Object.entries(stored)) expect(localStorage.getItem(key), key).toBe(text);
    // Another case and a trailing space still mean the same pupil.
    enterAs('ana ');
    await openStudio(simulation);
    expect(shown()).toEqual(ofAna);
  });

  test('have their unsaved work kept for a page that is dropped once they have left', async () => {
    enterAs('dina');
    await openStudio('pixel-art-studio');
    press('+ Frame');
    // Leaving the laboratory puts the marked edits in the tab's storage, because the page may be
    // dropped later, while it shows somebody else's work.
    cleanupSimulations();
    const kept = sessionStorage.getItem(STUDIO_KEYS.pixelProject);
    expect(JSON.parse(kept!).frames).toHaveLength(2);
    enterAs('elsa');
    await openStudio('pixel-art-studio');
    press('+ Frame', 'Save Project');
    // Elsa's save drops the unsaved copy of her own place only. Were it dropped for the studio as
    // a whole, Dina's edits would be gone.
    expect(sessionStorage.getItem(STUDIO_KEYS.pixelProject)).toBe(kept);
    enterAs('dina');
    press('Save Project');
  });

  test('save on the next day what they went on with after a save, and are not asked', async () => {
    localStorage.setItem(KEYS.firstPupil, 'ana');
    enterAs('fe');
    await openStudio('pixel-art-studio');
    press('+ Frame', 'Save Project', '+ Frame');
    cleanupSimulations();
    // A pupil that the page has not seen yet finds what a page of yesterday has left.
    for (const key of Object.keys(localStorage).filter(key => key.endsWith('@fe')))
      localStorage.setItem(key.replace('@fe', '@gina'), localStorage.getItem(key)!);
    // From here on only `localStorage` can bring the edits back, as after all apps were closed.
    sessionStorage.clear();
    enterAs('gina');
    await openStudio('pixel-art-studio');
    const asked = vi.spyOn(window, 'confirm');
    press('Save Project');
    const stored = localStorage.getItem(`${STUDIO_KEYS.pixelProject}@gina`)!;
    // Three frames prove that the unsaved copy came back, since the saved project has two. Nothing
    // is asked, because checking the copy also takes over its `savedAt`, and that equals the one
    // in the store.
    expect([JSON.parse(stored).frames.length, asked.mock.calls.length]).toEqual([3, 0]);
    enterAs('fe');
    press('Save Project');
  });

  test('are asked each before they replace what another tab has saved', async () => {
    const asked = vi.spyOn(window, 'confirm').mockReturnValue(false);
    enterAs('ana');
    await openStudio('pixel-art-studio');
    press('+ Frame', 'Save Project');
    // Kept to prove at the end that Ana's project stands at the plain key, on which the choice of
    // `key` in the loop rests.
    const ofAna = Object.keys(localStorage);
    for (const pupil of ['ben', 'ana']) {
      enterAs(pupil);
      await openStudio('pixel-art-studio');
      press('+ Frame');
      const key = pupil === 'ana' ? STUDIO_KEYS.pixelProject : `${STUDIO_KEYS.pixelProject}@${pupil}`;
      // Written behind the page's back, as another tab would do it. Ana has saved in this test and
      // Ben has not, but in both cases the foreign text carries no time that their work goes on
      // from, so Save must ask.
      localStorage.setItem(key, '{"theirs":1}');
      press('Save Project');
      expect([asked.mock.calls.length, localStorage.getItem(key)], pupil).toEqual([1, '{"theirs":1}']);
      asked.mockClear();
    }
    expect(ofAna).toContain(STUDIO_KEYS.pixelProject);
  });
});

// `work` makes a project, and `spoil` changes the screen so that Load has something to undo. The
// records in `wrong` are sound JSON of the wrong shape, for example a tempo of 'fast'. `words`
// holds the messages for a missing project, a failed Load and a refused Save, in this order.
describe.each([
  {
    simulation: 'karaoke-studio',
    key: STUDIO_KEYS.karaokeProject,
    buttons: ['Save', 'Load'],
    work() {
      enter('#karaoke-song-select', 'magtanim');
      enter('#karaoke-lyrics-input', ' <b>Isa</b>\n\nDalawa');
      enter('#karaoke-font-size', 40);
      press('Reset Sync');
    },
    spoil: () => enter('#karaoke-song-select', 'tongtong'),
    wrong: [
      { songId: 'tongtong', lyrics: 'x', lineTimestamps: 'soon' },
      { songId: 'tongtong', style: { bgColor: 'url(x)' } },
    ],
    words: [
      /^No saved project found\.$/,
      /^Could not load project: .|^Saved project is invalid\.$/,
      /^Could not save project: The store is full$/,
    ],
  },
  {
    simulation: 'chiptune-composer',
    key: STUDIO_KEYS.chiptuneProject,
    buttons: ['Save', 'Load'],
    work() {
      enter('#chip-tempo', 77);
      press('A4, step 2');
    },
    spoil() {
      enter('#chip-tempo', 190);
      press('Clear');
    },
    wrong: [{ tempo: 180, grid: [1, 2] }, { tempo: 'fast' }],
    words: [/^No saved chiptune found\.$/, /^Could not load: ./, /^Could not save: The store is full$/],
  },
  {
    simulation: 'pixel-art-studio',
    key: STUDIO_KEYS.pixelProject,
    buttons: ['Save Project', 'Load Project'],
    work() {
      enter('#px-template', 'coin');
      enter('#px-fps', 9);
      press('+ Frame', 'Frame 1');
    },
    spoil: () => press('Clear Frame', 'Copy'),
    wrong: [{ fps: 2, frames: [[['#000000']]] }, { frames: 'many' }],
    words: [/^No saved pixel art found\.$/, /^Could not load: ./, /^Could not save: The store is full$/],
  },
  {
    simulation: 'visual-novel-maker',
    key: STUDIO_KEYS.novelProject,
    buttons: ['Save Project', 'Load Project'],
    work: () => enter('#vn-scene-title', 'Si Pagong'),
    spoil: () => press('Load Template', '+ New Scene'),
    wrong: [{ scenes: [{ id: 'a' }, null] }, { scenes: [{ choices: 3 }] }],
    words: [/^No saved visual novel found\.$/, /^Could not load: ./, /^Could not save: The store is full$/],
  },
  {
    simulation: 'capcut',
    key: STUDIO_KEYS.videoProject,
    buttons: ['Save', 'Load'],
    work: () => enter('#cc-name', 'Pista'),
    // Load has to find the project from before the name changed. It is read before the typing and
    // put back afterwards, whatever the typing stores.
    spoil() {
      const stored = localStorage.getItem(STUDIO_KEYS.videoProject)!;
      enter('#cc-name', 'Other');
      localStorage.setItem(STUDIO_KEYS.videoProject, stored);
    },
    wrong: [
      { name: 'Lost', clips: 'none' },
      { name: 'Lost', clips: [{ duration: -1 }] },
    ],
    words: [/^No saved project$/, /^No saved project$/, /^Save failed$/],
  },
] as const)('$simulation', ({ simulation, key, buttons: [save, load], work, spoil, wrong, words }) => {
  const [missing, failed, refused] = words;

  test('Load brings back what was saved, also after a later save was refused', async () => {
    await openStudio(simulation);
    work();
    press(save);
    const saved = shown();
    spoil();
    expect(shown()).not.toEqual(saved);
    fillStorage();
    press(save, load);
    // The whole list is compared, so no other message may come between. The refused save must
    // leave the earlier text in the store, for that is what Load opens.
    expect(said).toEqual([
      expect.stringMatching(/saved.*!$/),
      expect.stringMatching(refused),
      expect.stringMatching(/loaded!$/),
    ]);
    expect(shown()).toEqual(saved);
  });

  test('Save asks before it replaces what another tab has saved, also after a Load that was refused', async () => {
    await openStudio(simulation);
    work();
    press(save);
    const theirs = JSON.stringify({ ...JSON.parse(localStorage.getItem(key)!), savedAt: 'theirs' });
    localStorage.setItem(key, theirs);
    // A browser tells only the other tabs of a change, so the event for this one is sent by hand.
    dispatchEvent(new StorageEvent('storage', { key }));
    // The video studio shows a notice while two projects stand against each other, where the
    // others ask at Save. The notice must outlive a new mount and a refused Load, and goes once
    // Save has settled the matter.
    if (simulation === 'capcut') {
      expect(textOf('#slot')).toContain('Another tab has stored a project too.');
      await openStudio(simulation);
      expect([textOf('#slot').includes('Another tab'), localStorage.getItem(key)]).toEqual([true, theirs]);
      vi.spyOn(window, 'confirm').mockReturnValueOnce(false);
      press(load);
      expect(textOf('#slot')).toContain('Another tab');
      press(save);
      expect(textOf('#slot')).not.toContain('Another tab');
    } else {
      // Load asks only when there are edits to lose. These make it ask, so the first refusal goes
      // to Load and the second to Save.
      work();
      const asked = vi.spyOn(window, 'confirm').mockReturnValueOnce(false).mockReturnValueOnce(false);
      press(load, save);
      // A refused Load must not take over the time of the foreign project, or Save would regard
      // that project as its own origin and replace it unasked.
      expect([asked.mock.calls.length, localStorage.getItem(key)]).toEqual([2, theirs]);
      press(save);
    }
    expect(localStorage.getItem(key)).not.toContain('theirs');
  });

  test('a missing or damaged project is told, and changes nothing', async () => {
    await openStudio(simulation);
    work();
    const before = shown();
    localStorage.removeItem(key);
    press(load);
    expect(said.pop()).toMatch(missing);
    // The first text cannot be parsed, the next two hold no project, and the rest have a wrong
    // part. The check comes before the assignment, so even a record with one good field, such as
    // the tempo of 180, changes nothing.
    for (const text of ['{oops', 'null', '[]', ...wrong.map(record => JSON.stringify(record))]) {
      localStorage.setItem(key, text);
      press(load);
      expect(said.pop(), text).toMatch(failed);
      expect(shown(), text).toEqual(before);
    }
  });
});

test('a composition that names no tempo leaves that of the screen', async () => {
  // An absent tempo is allowed, unlike a wrong one, so the 150 that is entered below stays.
  localStorage.setItem(STUDIO_KEYS.chiptuneProject, '{"grid":[]}');
  await openStudio('chiptune-composer');
  enter('#chip-tempo', 150);
  press('Load');
  expect(textOf('#chip-tempo-val')).toBe('150 BPM');
});

test('without site data nothing is taken for the work of another tab', async () => {
  // Where site data is blocked, reading the property `localStorage` itself throws, so the getter
  // is replaced and not its methods.
  vi.spyOn(window, 'localStorage', 'get').mockImplementation(() => {
    throw new DOMException('Site data is blocked', 'SecurityError');
  });
  const asked = vi.spyOn(window, 'confirm');
  await openStudio('pixel-art-studio');
  press('Save Project', 'Save Project');
  // The write fails and is told each time, but the page holds the text. Save therefore notes its
  // time all the same, and finds its own project at the second press.
  expect([said.length, asked.mock.calls.length]).toEqual([2, 0]);
  await openStudio('capcut');
  enter('#cc-name', 'Pista');
  await openStudio('capcut');
  expect(textOf('#slot')).not.toContain('Another tab');
});

describe('saved sounds', () => {
  test.each(['{oops', 'null', '{}', '[{"waveform":"custom"}]'])(
    '%s is replaced by the next save',
    async text => {
      await openStudio('sfx-studio');
      press('Clear Saved');
      localStorage.setItem(STUDIO_KEYS.savedSounds, text);
      // The damaged text was stored after the first mount. This one has to read it and show an
      // empty list instead of failing.
      await openStudio('sfx-studio');
      expect(textOf('#sfx-saved-list')).toBe('');
      enter('#sfx-type', 'powerup');
      press('Save Current Sound');
      expect(textOf('#sfx-saved-list')).toBe('1. powerup (square, 300Hz)');
      expect(JSON.parse(localStorage.getItem(STUDIO_KEYS.savedSounds)!)).toHaveLength(1);
    },
  );

  test('of two tabs stand side by side', async () => {
    await openStudio('sfx-studio');
    press('Clear Saved', 'Save Current Sound');
    vi.spyOn(window, 'confirm').mockReturnValueOnce(false);
    press('Clear Saved');
    const list = JSON.parse(localStorage.getItem(STUDIO_KEYS.savedSounds)!);
    // Another tab adds a coin sound. The next save must add to the two that are stored now, which
    // makes three, and not to the single sound that this page has listed.
    localStorage.setItem(STUDIO_KEYS.savedSounds, JSON.stringify([...list, { ...list[0], type: 'coin' }]));
    press('Save Current Sound');
    expect(JSON.parse(localStorage.getItem(STUDIO_KEYS.savedSounds)!)).toHaveLength(3);
    // The other tab takes sounds away again. The event names no key, as when a whole store is
    // cleared, and the list must be read anew for that too.
    localStorage.setItem(STUDIO_KEYS.savedSounds, JSON.stringify(list));
    dispatchEvent(new StorageEvent('storage'));
    expect(textOf('#sfx-saved-list')).toBe('1. jump (square, 200Hz)');
  });

  test('a sound that the store refused outlives a new mount, and replays into the form', async () => {
    await openStudio('sfx-studio');
    press('Clear Saved', 'Save Current Sound');
    // The first sound stands in the store already; the second can live on only in the page.
    fillStorage();
    enter('#sfx-type', 'laser');
    enter('#sfx-noise', 0.35);
    press('Save Current Sound');
    await openStudio('sfx-studio');
    expect(find('#sfx-type').value).toBe('jump');
    press('Play sound 2');
    expect([find('#sfx-type').value, textOf('#sfx-noise-val'), textOf('#sfx-duration-val')]).toEqual([
      'laser',
      '35%',
      '0.15 s',
    ]);
  });
});
