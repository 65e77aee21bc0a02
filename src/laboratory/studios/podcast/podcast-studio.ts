/*
 * Simulates making a podcast episode: recording, replaying, trimming, adding music and exporting,
 * with random bar heights in place of sound. The handlers change one shared record through
 * `update`, which also redraws the studio from that record. Timers drive both recording and
 * replay: recording appends heights to `waveData`, stopping copies them to the voice track, and
 * replay feeds them back one by one into the live strip. Leaving ends both but keeps the take for
 * the next visit.
 */
import circle from 'icon:circle';
import fileExport from 'icon:file-export';
import microphone from 'icon:microphone';
import music from 'icon:music';
import play from 'icon:play';
import podcast from 'icon:podcast';
import scissors from 'icon:scissors';
import stopIcon from 'icon:stop';
import { html } from 'lit-html';
import { formatMinutes } from '../../../domain/basics/clock';
import { button, panel, slider, studio } from '../frame';
import { StudioScreen } from '../screen';
import { Timers } from '../timers';
import './podcast-studio.css';

/**
 * At ten bars a second while recording, the strip holds the last six seconds.
 */
const LIVE_BARS = 60;
/** More than the widest track has room for. */
const TRACK_BARS = 400;
/**
 * Trimming drops bars of this height or less. Heights start at 20, so roughly one bar in sixteen
 * goes: 5 of the 80 points between 20 and 100.
 */
const SILENCE = 25;

/** Bars are heights in percent. Nothing is recorded: they are random. */
const _podState = {
  recording: false,
  playing: false,
  hasRecorded: false,
  timer: 0,
  waveData: [] as number[],
  liveBars: [] as { height: number; isReplayed: boolean }[],
  voiceBars: [] as number[],
  musicBars: [] as number[],
  voiceVolume: 80,
  musicVolume: 30,
};
const screen = new StudioScreen();
const update = screen.updaterOf(_podState);
/**
 * Recording and replay have a timer group of their own, so one can end without stopping the other.
 */
const recorder = new Timers();
const replay = new Timers();

const between = (low: number, high: number) => low + Math.random() * (high - low);

const addLiveBar = (height: number, isReplayed: boolean) =>
  update({ liveBars: [..._podState.liveBars, { height, isReplayed }].slice(-LIVE_BARS) });

function _podUpdateWaveform(): void {
  const height = between(20, 100);
  _podState.waveData.push(height);
  addLiveBar(height, false);
}

function _podToggleRecord(): void {
  if (_podState.recording) return;
  // Replay reads `waveData` as it runs, so it has to end before the list is emptied for the new
  // take.
  stopReplay();
  update({ recording: true, timer: 0, waveData: [] });
  recorder.every(1000, () => update({ timer: _podState.timer + 1 }));
  recorder.every(100, _podUpdateWaveform);
}

/**
 * Without the first check, leaving the studio before a recording was made would set `hasRecorded`
 * and enable Play, since `stop` also calls this. The voice track gets a copy of the first 400
 * heights, about 40 seconds.
 */
function _podStop(): void {
  if (!_podState.recording) return;
  recorder.stop();
  update({ recording: false, hasRecorded: true, voiceBars: _podState.waveData.slice(0, TRACK_BARS) });
}

function stopReplay(): void {
  replay.stop();
  update({ playing: false });
}

/**
 * Play is enabled by `hasRecorded`, yet a take that was stopped within the first 100 ms has no
 * bars, hence the check on the length. A bar lasts 80 ms here against 100 ms in recording: 50 bars
 * recorded in 5 seconds replay in 4. One more tick after the last bar ends the replay.
 */
function _podPlay(): void {
  if (_podState.playing || !_podState.waveData.length) return;
  update({ playing: true, liveBars: [] });
  let next = 0;
  replay.every(80, () => {
    if (next < _podState.waveData.length) addLiveBar(_podState.waveData[next++], true);
    else stopReplay();
  });
}

function _podToggleMusic(): void {
  // The list doubles as the switch: empty means no music, and `mixing` picks its label and look by
  // the same test.
  update({ musicBars: _podState.musicBars.length ? [] : Array.from({ length: 50 }, () => between(10, 40)) });
}

function _podTrim(): void {
  if (!_podState.waveData.length) return;
  const waveData = _podState.waveData.filter(height => height > SILENCE);
  update({ waveData, voiceBars: waveData.slice(0, TRACK_BARS), liveBars: [] });
}

function _podExport(): void {
  alert(
    [
      'Simulation: Your podcast would be exported as MP3 (128 kbps).',
      '',
      'In a real app, this would download an MP3 file.',
      `Duration: ${_podState.timer} seconds`,
    ].join('\n'),
  );
}

const bar = (height: number, look = '') => html`<i class=${look} .style=${`height: ${height}%`}></i>`;

const track = (id: string, bars: number[], hint: string) => html`
  <div id=${id} class="studio-stage mlab-pod-bars mlab-pod-track">
    ${bars.length ? bars.map(height => bar(height)) : html`<p>${hint}</p>`}
  </div>
`;

const _podRenderTimeline = () => [
  track('pod-voice-track', _podState.voiceBars, 'Voice track — record to see waveform'),
  track('pod-music-track', _podState.musicBars, 'Music track'),
];

function booth() {
  const { recording, playing, hasRecorded, timer, liveBars } = _podState;
  const recordLabel = hasRecorded ? 'Re-record' : 'Record';
  return html`
    <div class="studio-stage mlab-pod-booth">
      <span class="mlab-pod-mic ${recording ? 'active' : ''}">${microphone}</span>
      <div id="pod-waveform" class="mlab-pod-bars">
        ${liveBars.map(({ height, isReplayed }) => bar(height, isReplayed ? 'playing' : ''))}
      </div>
      <span id="pod-timer" class="mlab-pod-clock" role="timer">${formatMinutes(timer)}</span>
    </div>
    <div class="studio-buttons">
      ${button(recording ? 'Recording...' : recordLabel, _podToggleRecord, {
        id: 'pod-record-btn',
        icon: circle,
        look: `studio-stop ${recording ? 'recording' : ''}`,
      })}
      ${button('Stop', _podStop, { id: 'pod-stop-btn', icon: stopIcon, disabled: !recording })}
      ${button('Play', _podPlay, { id: 'pod-play-btn', icon: play, look: 'studio-go', active: playing, disabled: !hasRecorded })}
    </div>
  `;
}

const volume = (id: string, label: string, name: 'voiceVolume' | 'musicVolume') =>
  slider({ id, label, range: { min: 0, max: 100 }, value: _podState[name] }, value =>
    update({ [name]: Number(value) }),
  );

function mixing() {
  const hasMusic = _podState.musicBars.length > 0;
  return html`
    <div>
      ${volume('pod-voice-volume', 'Voice Volume', 'voiceVolume')}
      ${volume('pod-music-volume', 'Music Volume', 'musicVolume')}
    </div>
    ${button(hasMusic ? 'Remove Music' : 'Add Background Music', _podToggleMusic, {
      id: 'pod-music-btn',
      icon: music,
      look: hasMusic ? 'btn-primary' : '',
      active: hasMusic,
    })}
  `;
}

const renderPodcastStudioSim = () =>
  studio(
    {
      name: 'mlab-pod',
      icon: podcast,
      title: 'Podcast Studio',
      subtitle: 'Practice the steps of an episode: no sound is recorded',
    },
    html`
      ${booth()}
      ${panel('Timeline', _podRenderTimeline())}
      <div class="studio-columns">
        ${panel('Mixing', mixing())}
        ${panel('Trim Dead Air', [
          button('Trim Silent Parts', _podTrim, { icon: scissors }),
          button('Export MP3 (Simulation)', _podExport, { icon: fileExport, look: 'studio-main' }),
        ])}
      </div>
    `,
  );

export function mount(slot: HTMLElement): void {
  // Resets the strip and the volumes before the first draw; the take, its timer and the tracks
  // stay as they were.
  Object.assign(_podState, { liveBars: [], voiceVolume: 80, musicVolume: 30 });
  screen.open(slot, renderPodcastStudioSim);
}

export function stop(): void {
  _podStop();
  stopReplay();
}

export const handlers = { _podToggleRecord, _podStop, _podPlay, _podToggleMusic, _podTrim, _podExport };

export { _podState as state };
