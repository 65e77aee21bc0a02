/*
 * Draws a studio for branching stories: an editor for one scene beside a stage where the story can
 * be played. The templates only read _vnState, and user actions go to the handlers from the story
 * editor, which own the changes. The editor half works on the open scene, while the preview draws
 * from _vnState.stage, so editing and playing keep separate positions. Mounting opens the screen
 * with the render function first, then brings back edits, then picks the story to show.
 */
import book from 'icon:book-open';
import play from 'icon:play';
import { html, nothing } from 'lit-html';
import { live } from 'lit-html/directives/live.js';
import { repeat } from 'lit-html/directives/repeat.js';
import { lookUp } from '../../../domain/studios/checks';
import {
  BACKGROUNDS,
  CHARACTERS,
  templateStory,
  type VnChoice,
  type VnScene,
} from '../../../domain/studios/story';
import { eventValue } from '../../../ui/elements';
import { button, type Entry, entriesOf, helpBox, options, panel, select, studio } from '../frame';
import { _vnState, bringBackEdits, handlers, openScene, screen, showStory } from './story-editor';
import './visual-novel-maker.css';

/**
 * Labels count from 1 but the handlers count from 0: the button "3. ..." selects index 2. The
 * pressed look comes from comparing that index with currentScene.
 */
const _vnRenderSceneList = () => html`
  <div id="vn-scene-list" class="mlab-vn-scenes" role="group" aria-label="Scenes">
    ${_vnState.scenes.map(({ title }, index) =>
      button(`${index + 1}. ${title}`, () => handlers._vnSelectScene(index), {
        pressed: index === _vnState.currentScene,
      }),
    )}
  </div>
  <div class="studio-buttons">
    ${button('+ New Scene', handlers._vnAddScene)} ${button('- Delete Scene', handlers._vnDeleteScene)}
  </div>
`;

/**
 * An empty target means that the choice ends the story. Other targets hold a scene's id, not its
 * title or position, so renaming a scene leaves the choices that lead to it intact.
 */
const _vnTargetOptions = (target: string) =>
  options([['', '(end story)'], ..._vnState.scenes.map(({ id, title }): Entry => [id, title])], target);

/** The text is stored as it is typed: `change` may come only when another scene is already open. */
function choiceRow({ text, target }: VnChoice, index: number) {
  // live() compares with what the input really holds, not with the value of the last render, so
  // state and field agree even after typing. The index in each listener is the row's position at
  // render time.
  return html`
    <div class="mlab-vn-choice">
      <input
        class="input"
        placeholder="Choice text"
        aria-label="Text of choice ${index + 1}"
        .value=${live(text)}
        @input=${(event: Event) => handlers._vnUpdateChoiceText(index, eventValue(event))}
      />
      <select
        class="input"
        aria-label="Choice ${index + 1} leads to"
        @change=${(event: Event) => handlers._vnUpdateChoiceTarget(index, eventValue(event))}
      >${_vnTargetOptions(target)}</select>
      ${button('x', () => handlers._vnDeleteChoice(index), { look: 'btn-icon btn-danger', name: `Delete choice ${index + 1}` })}
    </div>
  `;
}

/**
 * The choice object itself is the key, so deleting the first of three rows keeps the DOM of the
 * other two. Edits must change a choice in place: a fresh copy would count as a new row, and the
 * cursor in its input would be lost.
 */
const _vnRenderChoices = (choices: VnChoice[]) =>
  choices.length
    ? repeat(choices, choice => choice, choiceRow)
    : html`<p class="hint">No choices yet. Click + Add Choice.</p>`;

/**
 * These four fields share one handler and pass it no field name. The character list puts an empty
 * key first, so that a scene can have nobody on stage.
 */
const sceneFields = ({ title, bg, char, text, choices }: VnScene) => html`
  <div class="field">
    <label for="vn-scene-title">Scene Title</label>
    <input id="vn-scene-title" class="input" .value=${live(title)} @input=${handlers._vnUpdateScene} />
  </div>
  <div class="studio-pairs">
    ${select({ id: 'vn-scene-bg', label: 'Background', entries: entriesOf(BACKGROUNDS), value: bg }, handlers._vnUpdateScene)}
    ${select(
      {
        id: 'vn-scene-char',
        label: 'Character',
        entries: entriesOf({ '': 'None', ...CHARACTERS }),
        value: char,
      },
      handlers._vnUpdateScene,
    )}
  </div>
  <div class="field">
    <label for="vn-scene-text">Dialogue / Narration</label>
    <textarea id="vn-scene-text" class="input" rows="4" .value=${live(text)} @input=${handlers._vnUpdateScene}></textarea>
  </div>
  <span id="vn-choices-label" class="label">Choices</span>
  <div class="stack" role="group" aria-labelledby="vn-choices-label">
    <div id="vn-choices-list" class="stack">${_vnRenderChoices(choices)}</div>
    ${button('+ Add Choice', handlers._vnAddChoice)}
  </div>
`;

/** The pressed button may go with its scene, so the focus moves to what leads on. */
function stageButton(label: string, press: () => void) {
  // The search must come after press(), because it looks for the buttons that the press leaves on
  // the stage. With no button there, the focus goes to Start Story.
  const pressAndFocus = () => {
    press();
    (screen.find('#vn-stage-choices button') ?? screen.find('#vn-start-btn'))?.focus({ preventScroll: true });
  };
  return html`<button type="button" @click=${pressAndFocus}>${label}</button>`;
}

/**
 * An unknown background falls back to the classroom, so the class name stays one of the listed
 * ones. An unknown or empty character gives undefined, which lit-html draws as nothing.
 */
function _vnUpdatePreview() {
  const { bg, char, text, choices, isEnding } = _vnState.stage;
  return html`
    <div id="vn-stage" class="studio-stage mlab-vn-stage">
      <div id="vn-stage-bg" class="mlab-vn-bg bg-${lookUp(BACKGROUNDS, bg) ? bg : 'classroom'}"></div>
      <div id="vn-stage-char">${lookUp(CHARACTERS, char)?.figure}</div>
      <p id="vn-stage-text" aria-live="polite">${text}</p>
      <div id="vn-stage-choices" data-quick-steps>
        ${choices.map(({ text, target }) => stageButton(text, () => handlers._vnPlayScene(target)))}
        ${isEnding ? stageButton('The End — Play Again', handlers._vnResetStory) : nothing}
      </div>
    </div>
    <div class="studio-buttons">
      ${button('Start Story', handlers._vnStart, { id: 'vn-start-btn', icon: play, look: 'studio-go' })}
      ${button('Reset', handlers._vnResetStory)}
    </div>
  `;
}

function renderVisualNovelMakerSim() {
  // There may be no open scene. The panel then shows just the scene list with its buttons.
  const scene = openScene();
  return studio(
    {
      name: 'mlab-vn',
      icon: book,
      title: 'Visual Novel Maker',
      subtitle: 'Write a branching interactive story with scenes, choices, and endings',
    },
    html`
      <div class="studio-columns">
        ${panel('Scene Editor', [_vnRenderSceneList(), scene ? sceneFields(scene) : nothing])}
        <div class="stack">
          ${panel('Preview', _vnUpdatePreview())}
          <div class="studio-pairs">
            ${button('Save Project', handlers._vnSaveProject)} ${button('Load Project', handlers._vnLoadProject)}
            ${button('Load Template', handlers._vnLoadTemplate)}
            ${button('Export Text', handlers._vnExportText, { look: 'studio-main' })}
          </div>
        </div>
      </div>
      ${helpBox('How to Build a Visual Novel', [
        'Click + New Scene to add a scene',
        'Write the scene title, choose background and character',
        'Type dialogue or narration',
        'Add choices that lead to other scenes',
        'Click Start Story to play',
        'Click Save Project to keep your work',
      ])}
    `,
  );
}

function _vnInit(slot: HTMLElement): void {
  screen.open(slot, renderVisualNovelMakerSim);
  bringBackEdits();
  // Checked after bringBackEdits, so that scenes already in the state win; the template fills in
  // only for an empty list.
  showStory(_vnState.scenes.length ? _vnState.scenes : templateStory());
}

export { _vnInit as mount, _vnState as state, handlers };
