/*
 * Runs a pretend broadcast out of one state object and two sets of timers. Starting a stream sets
 * off the `onAir` timers, which count the seconds, add viewers and chat lines, and fill the sound
 * meters with random levels; nothing is captured from a microphone or sent. Scene changes go
 * through the separate `fade` timers, so they work on and off air alike. The templates read the
 * state, and the code changes it mostly through `update`. `mount` resets it before the first
 * drawing, and `stop` ends both sets of timers.
 */
import desktop from 'icon:desktop';
import eye from 'icon:eye';
import flag from 'icon:flag-checkered';
import play from 'icon:play';
import broadcast from 'icon:tower-broadcast';
import user from 'icon:user';
import video from 'icon:video';
import { html } from 'lit-html';
import { repeat } from 'lit-html/directives/repeat.js';
import { formatMinutes } from '../../../domain/basics/clock';
import { lookUp } from '../../../domain/studios/checks';
import { button, panel, studio } from '../frame';
import { StudioScreen } from '../screen';
import { Timers } from '../timers';
import './live-stream.css';

const SCENES = {
  intro: { name: 'Intro Scene', icon: play, color: '#7c3aed' },
  main: { name: 'Main Scene', icon: user, color: '#dc2626' },
  screen: { name: 'Screen Share', icon: desktop, color: '#2563eb' },
  outro: { name: 'Outro Scene', icon: flag, color: '#10b981' },
};

const _lsChatNames = ['Andrea', 'Benjie', 'Carla', 'Dodong', 'Ella', 'Gab', 'Inday', 'Jomar'];
const _lsChatMsgs = [
  'Hello!',
  'Nice stream!',
  'Cool!',
  'Where are you?',
  'Great content!',
  'Hi from Manila!',
  'Love this!',
  'More please!',
  'Awesome!',
  'Good morning!',
];
const CHAT_LINES = 20;
const METER_BARS = 12;

/**
 * A function rather than a constant, so that each `mount` gets new arrays. The first `shown` has
 * the video icon in place of the intro's own, until a scene is chosen.
 */
const offAir = () => ({
  streaming: false,
  timer: 0,
  viewers: 0,
  selected: 'intro',
  /** follows `selected` once the display has faded out */
  shown: { ...SCENES.intro, icon: video },
  chat: [] as { name: string; message: string }[],
  mic: [] as number[],
  music: [] as number[],
  isFading: false,
});

const _lsState = offAir();
const screen = new StudioScreen();
const update = screen.updaterOf(_lsState);
const onAir = new Timers();
const fade = new Timers();

const randomBelow = (count: number) => Math.floor(Math.random() * count);
const anyOf = (list: string[]) => list[randomBelow(list.length)];

/**
 * Reads the selection when it runs, not when the fade began, so after two quick choices the later
 * one is shown. An unknown key falls back to the intro.
 */
const showSelectedScene = () =>
  update({ shown: lookUp(SCENES, _lsState.selected) ?? SCENES.intro, isFading: false });

/**
 * `selected` changes at once, which marks the button as pressed, while the display keeps the old
 * scene for the 200 ms of the fade.
 */
function _lsSwitchScene(key: string): void {
  update({ selected: key, isFading: true });
  fade.after(200, showSelectedScene);
}

function _lsAddChatMessage(): void {
  const line = { name: anyOf(_lsChatNames), message: anyOf(_lsChatMsgs) };
  // With 20 lines present, the new one makes 21 and `slice(-20)` drops the oldest.
  update({ chat: [..._lsState.chat, line].slice(-CHAT_LINES) });
  screen.scrollToEnd('#ls-chat');
}

function _lsUpdateAudioBars(): void {
  const levels = () => Array.from({ length: METER_BARS }, () => Math.random() * 100);
  update({ mic: levels(), music: levels() });
}

/**
 * Call it only while off air, as `_lsToggleStream` does: the timers add up, and a second set would
 * count each second twice. Chat lines of an earlier stream stay.
 */
function startStream(): void {
  update({ streaming: true, timer: 0, viewers: 1 });
  onAir.every(1000, () => update({ timer: _lsState.timer + 1 }));
  onAir.every(3000, () => {
    // Adds 0, 1 or 2, so the count never falls during a stream: from 1 viewer, three ticks lead to
    // between 1 and 7.
    _lsState.viewers += randomBelow(3);
    _lsAddChatMessage();
  });
  onAir.every(150, _lsUpdateAudioBars);
  _lsAddChatMessage();
}

function stopStream(): void {
  onAir.stop();
  update({ streaming: false });
}

const _lsToggleStream = (): void => (_lsState.streaming ? stopStream() : startStream());

function preview() {
  const { streaming, timer, viewers, shown, isFading } = _lsState;
  return html`
    <div class="studio-stage mlab-ls-preview">
      <div id="ls-scene" class="mlab-ls-display ${isFading ? 'fading' : ''}" .style=${`background-color: ${shown.color}`}>
        ${shown.icon}<strong>${shown.name}</strong>
      </div>
      <span class="studio-live" ?hidden=${!streaming}>LIVE</span>
      <span id="ls-timer" class="mlab-ls-tag" role="timer">${formatMinutes(streaming ? timer : 0)}</span>
      <span id="ls-viewers" class="mlab-ls-tag" ?hidden=${!streaming}>
        ${eye}<span class="visually-hidden">Viewers:</span> ${viewers}
      </span>
    </div>
  `;
}

const sceneButtons = () =>
  Object.entries(SCENES).map(([key, { name, icon }]) =>
    button(name, () => _lsSwitchScene(key), { icon, pressed: key === _lsState.selected }),
  );

const meter = (label: string, levels: number[]) => html`
  <div class="mlab-ls-channel">
    <span>${label}</span>
    <div class="studio-stage mlab-ls-meter">
      ${levels.map(level => html`<i class=${level > 80 ? 'peak' : ''} .style=${`height: ${level}%`}></i>`)}
    </div>
  </div>
`;

/**
 * The line object itself is the key, so two lines with the same name and text still count as
 * different ones.
 */
const chat = () => html`
  <div id="ls-chat" class="mlab-ls-chat" role="log" aria-live="off" aria-label="Live Chat" tabindex="0">
    ${repeat(
      _lsState.chat,
      line => line,
      ({ name, message }) => html`<p><b>${name}:</b> ${message}</p>`,
    )}
  </div>
`;

const renderLiveStreamSim = () =>
  studio(
    {
      name: 'mlab-ls',
      icon: broadcast,
      title: 'Live Streaming Studio',
      subtitle: 'A pretend broadcast: nothing is filmed or sent',
    },
    html`
      <div class="studio-columns">
        <div class="stack">
          ${preview()}
          ${button(_lsState.streaming ? 'Stop Stream' : 'Start Stream', _lsToggleStream, {
            id: 'ls-stream-btn',
            icon: broadcast,
            look: 'studio-stop',
            active: _lsState.streaming,
          })}
        </div>
        <div class="stack">
          ${panel('Scenes', html`<div class="studio-pairs mlab-ls-scenes">${sceneButtons()}</div>`)}
          ${panel('Audio Mixer', [meter('Mic', _lsState.mic), meter('Music', _lsState.music)])}
        </div>
      </div>
      ${panel('Live Chat', chat())}
    `,
  );

export function mount(slot: HTMLElement): void {
  // Copies into the existing object, because `update` and the templates are bound to that one.
  Object.assign(_lsState, offAir());
  screen.open(slot, renderLiveStreamSim);
}

export function stop(): void {
  stopStream();
  fade.stop();
  // With its timer cancelled, a fade would never finish, so the selected scene is put in place
  // here.
  if (_lsState.isFading) showSelectedScene();
}

export const handlers = { _lsSwitchScene, _lsToggleStream };
