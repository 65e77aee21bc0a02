/*
 * Holds the scenes of a visual novel together with what its stage shows, and offers the operations
 * that edit, play and store them. Playing copies a scene into `stage`, while edits go to `scenes`,
 * so the two meet only when a scene is played again. Handlers that change scenes also mark the
 * project as edited. Loading goes through `stored`, whose `assign` calls showStory and so returns
 * to the first scene and an idle stage.
 */
import { STUDIO_KEYS } from '../../../core/device/studio-keys';
import { download } from '../../../core/files/download';
import {
  newScene,
  readStoryProject,
  storyText,
  templateStory,
  type VnScene,
} from '../../../domain/studios/story';
import { StudioScreen } from '../screen';
import { storedProject } from '../stored-project';

/** A copy of what is played, so that editing never changes the stage. */
type Stage = Pick<VnScene, 'bg' | 'char' | 'text' | 'choices'> & { isEnding: boolean };

/**
 * One object shared by each reset, so a stage is replaced and never changed in place.
 */
const IDLE: Stage = {
  bg: 'classroom',
  char: '',
  text: 'Click "Start Story" to begin.',
  choices: [],
  isEnding: false,
};

export const _vnState = { scenes: [] as VnScene[], currentScene: 0, stage: IDLE };
export const screen = new StudioScreen();
const update = screen.updaterOf(_vnState);
const stored = storedProject(STUDIO_KEYS.novelProject, {
  record: () => ({ scenes: _vnState.scenes }),
  check: readStoryProject,
  // A project without scenes keeps the present ones.
  assign: ({ scenes = _vnState.scenes }) => showStory(scenes),
  saved: 'Visual novel saved!',
  loaded: 'Visual novel loaded!',
  missing: 'No saved visual novel found.',
});
export const { bringBackEdits } = stored;

/** None only in a loaded story without scenes. */
export const openScene = (): VnScene | undefined => _vnState.scenes[_vnState.currentScene];

export const showStory = (scenes: VnScene[]): void => update({ scenes, currentScene: 0, stage: IDLE });

/**
 * Changes the scene in place, so it has to mark the edit and redraw by itself.
 */
function editScene(edit: (scene: VnScene) => void): void {
  const scene = openScene();
  if (scene) edit(scene);
  stored.setEdited(true);
  screen.draw();
}

/**
 * An index without a choice changes no choice.
 */
const editChoice = (index: number, changes: object) =>
  editScene(({ choices }) => choices[index] && Object.assign(choices[index], changes));

function stageOf(id: string | undefined): Stage {
  if (!id) return IDLE;
  const scene = _vnState.scenes.find(scene => scene.id === id);
  // A choice can lead to a scene that has been deleted. The last background and character then
  // stay under the closing line.
  if (!scene) return { ..._vnState.stage, text: 'The story ends here.', choices: [], isEnding: false };
  // A deep copy, because the choices are objects of their own that later edits change.
  return { ...structuredClone(scene), isEnding: scene.choices.length === 0 };
}

export const handlers = {
  _vnAddScene(): void {
    const { scenes } = _vnState;
    stored.setEdited(true);
    // push returns the new length, so one less is the index of the new scene, which is opened at
    // once.
    update({ currentScene: scenes.push(newScene(scenes, Date.now())) - 1 });
    screen.scrollToEnd('#vn-scene-list');
  },
  _vnDeleteScene(): void {
    const { scenes, currentScene } = _vnState;
    // The last remaining scene cannot be deleted.
    if (scenes.length < 2) return;
    // A scene without text is deleted without a question.
    if (scenes[currentScene].text && !stored.mayReplace('This scene is not saved, and will be lost. Go on?'))
      return;
    scenes.splice(currentScene, 1);
    stored.setEdited(true);
    // The next scene moves into the gap. After deleting index 2 of three, the smaller of 2 and 1
    // opens the new last one.
    update({ currentScene: Math.min(currentScene, scenes.length - 1) });
  },
  _vnSelectScene(index: number): void {
    if (_vnState.scenes[index]) update({ currentScene: index });
  },
  _vnUpdateScene: (): void =>
    editScene(scene => {
      for (const field of ['title', 'bg', 'char', 'text'] as const)
        scene[field] = screen.value(`vn-scene-${field}`);
    }),
  _vnAddChoice: (): void =>
    editScene(({ choices }) => {
      const { scenes, currentScene } = _vnState;
      // A new choice leads to the scene that follows, and from the last back to the first: (2 + 1)
      // % 3 is 0. A single scene has nowhere to lead.
      const target = scenes.length > 1 ? scenes[(currentScene + 1) % scenes.length].id : '';
      choices.push({ text: 'New choice', target });
    }),
  _vnDeleteChoice: (index: number): void => editScene(({ choices }) => choices.splice(index, 1)),
  _vnUpdateChoiceText: (index: number, text: string): void => editChoice(index, { text }),
  _vnUpdateChoiceTarget: (index: number, target: string): void => editChoice(index, { target }),
  // Starts from the first scene, whichever one is open in the editor.
  _vnStart: (): void => update({ stage: stageOf(_vnState.scenes[0]?.id) }),
  _vnResetStory: (): void => update({ stage: IDLE }),
  _vnPlayScene: (id: string): void => update({ stage: stageOf(id) }),
  _vnLoadTemplate: (): unknown => stored.open({ scenes: templateStory() }),
  _vnSaveProject: stored.save,
  _vnLoadProject: stored.load,
  _vnExportText: (): void => download(storyText(_vnState.scenes), 'visual-novel.txt', 'text/plain'),
};
