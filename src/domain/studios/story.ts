/*
 * Holds the branching stories of a visual novel: scenes linked by choices that name the id of the
 * next scene. It offers a finished sample story, makes blank scenes, writes a story out as text
 * and reads a stored one back. Nothing here checks that a target exists, so code that follows a
 * choice must cope with an id that no scene has.
 */
import { readList, readMap, readText } from './checks';

export interface VnChoice {
  text: string;
  /** a scene's id; empty ends the story */
  target: string;
}

/** A scene without choices is an ending. */
export interface VnScene {
  id: string;
  title: string;
  bg: string;
  /**
   * Empty when nobody is in the scene; the outline then leaves the character out.
   */
  char: string;
  text: string;
  choices: VnChoice[];
}

export const BACKGROUNDS = {
  classroom: 'Classroom',
  forest: 'Forest',
  city: 'City',
  space: 'Space',
  home: 'Home',
};

export const CHARACTERS = {
  maya: { label: 'Maya', figure: '👩' },
  jun: { label: 'Jun', figure: '👦' },
  lola: { label: 'Lola', figure: '👵' },
  robot: { label: 'Robot', figure: '🤖' },
};

/**
 * A function rather than a constant, so each call gives new objects and editing one story can't
 * change the next. Both choices of the first scene lead to the same ending.
 */
export const templateStory = (): VnScene[] => [
  {
    id: 'start',
    title: 'The Lost Wallet',
    bg: 'classroom',
    char: 'maya',
    text: 'After class, Maya finds a blue wallet under a chair. What should she do?',
    choices: [
      { text: 'Give it to the teacher', target: 'teacher' },
      { text: 'Ask her classmates', target: 'ask' },
    ],
  },
  {
    id: 'teacher',
    title: 'At the Teacher’s Desk',
    bg: 'classroom',
    char: 'maya',
    text: 'Maya hands the wallet to her teacher, who finds a name inside and calls Jun.',
    choices: [{ text: 'Continue', target: 'end' }],
  },
  {
    id: 'ask',
    title: 'Asking Around',
    bg: 'classroom',
    char: 'jun',
    text: 'Jun is searching his bag. "I lost a blue wallet with my jeepney fare in it!"',
    choices: [{ text: 'Continue', target: 'end' }],
  },
  {
    id: 'end',
    title: 'Back with Its Owner',
    bg: 'classroom',
    char: 'jun',
    text: 'Jun has his wallet back. "Salamat, Maya! Now I can ride home."',
    choices: [],
  },
];

/**
 * Tries the next number until the id is free: with `scene_7` taken, 7 gives `scene_8`. The scene
 * is only returned; adding it to the story is up to the caller.
 */
export function newScene(story: VnScene[], now: number): VnScene {
  const id = `scene_${now}`;
  // Two scenes with one id could not be told apart as targets.
  if (story.some(scene => scene.id === id)) return newScene(story, now + 1);
  return { id, title: 'New Scene', bg: 'classroom', char: '', text: '', choices: [] };
}

/** The story as a plain-text outline. */
export function storyText(story: VnScene[]): string {
  const choiceLine = ({ text, target }: VnChoice) => `- [${text}] -> ${target || 'END'}`;
  // The empty last entry closes each scene with a line break and the outer join adds another,
  // which leaves a blank line between scenes. No choices join to an empty text, which `||`
  // replaces with the ending mark.
  return story
    .map(({ title, bg, char, text, choices }, index) =>
      [
        `SCENE ${index + 1}: ${title}`,
        `Background: ${bg}${char ? ` | Character: ${char}` : ''}`,
        text,
        choices.map(choiceLine).join('\n') || '- (ENDING)',
        '',
      ].join('\n'),
    )
    .join('\n');
}

/**
 * A missing target is read as empty, which ends the story.
 */
function readChoice(value: unknown): VnChoice {
  const { text, target } = readMap(value, 'choice');
  return { text: readText(text, 'choice'), target: readText(target, 'choice') };
}

/**
 * Only a missing background becomes the classroom; an unknown name such as "moon" is kept as
 * stored.
 */
function readScene(value: unknown): VnScene {
  const scene = readMap(value, 'scene');
  return {
    id: readText(scene.id, 'scene'),
    title: readText(scene.title, 'scene'),
    bg: readText(scene.bg, 'scene', 'classroom'),
    char: readText(scene.char, 'scene'),
    text: readText(scene.text, 'scene'),
    choices: readList(scene.choices, 'list of choices', readChoice),
  };
}

/** One without `scenes` leaves the story on the screen as it is. */
interface VnProject {
  scenes?: VnScene[];
}

export function readStoryProject(value: unknown): VnProject {
  const { scenes } = readMap(value, 'story');
  // An empty list still counts as `scenes` and gives a story without any; only a missing or
  // otherwise falsy value leaves the key out.
  return scenes ? { scenes: readList(scenes, 'list of scenes', readScene) } : {};
}
