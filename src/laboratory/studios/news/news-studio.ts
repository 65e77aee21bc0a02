/*
 * Shows a news set with a caption over the picture, and a teleprompter that scrolls a script by
 * itself. What is typed stays in the page's own fields until a button reads it into the state,
 * from which the templates draw. The scrolling and the caption's entrance have timers of their
 * own, so that ending one leaves the other alone. `mount` starts from a fresh state, and `stop`
 * ends both timers.
 */
import newspaper from 'icon:newspaper';
import anchor from 'icon:user-tie';
import { html } from 'lit-html';
import { SAMPLE_NEWS, SAMPLE_NEWS_SCRIPT } from '../../../domain/laboratory/sample-news-script';
import { button, panel, slider, studio } from '../frame';
import { StudioScreen } from '../screen';
import { Timers } from '../timers';
import './news-studio.css';

const emptySet = () => ({
  script: 'Paste your news script here, then press Start to scroll...',
  scrolling: false,
  /** pixels a tick */
  speed: 3,
  /** kept here because `scrollTop` is rounded to the screen's own pixels, which can swallow a slow step */
  offset: 0,
  name: '',
  title: '',
  showsLowerThird: false,
  isSlidingIn: false,
});

const _newsTPState = emptySet();
const screen = new StudioScreen();
const update = screen.updaterOf(_newsTPState);
const scroll = new Timers();
const slide = new Timers();

/**
 * A script of nothing but spaces counts as empty and brings in the sample. The offset has to go
 * back to 0 along with the screen: during a scroll, the next tick would otherwise jump back to the
 * old place.
 */
function _newsLoadScript(): void {
  update({ script: screen.value('news-script').trim() || SAMPLE_NEWS_SCRIPT, offset: 0 });
  screen.find('#news-tp-screen')?.scrollTo(0, 0);
}

function stopScrolling(): void {
  scroll.stop();
  update({ scrolling: false });
}

function startScrolling(): void {
  const prompter = screen.find('#news-tp-screen');
  if (!prompter) return;
  const { speed } = _newsTPState;
  // Takes over the place where the reader has left the text, so a restart goes on from there.
  update({ scrolling: true, offset: prompter.scrollTop });
  // Twenty ticks a second: speed 3 moves the text by 60 pixels a second. The offset bypasses
  // `update`, as no template shows it.
  scroll.every(50, () => {
    _newsTPState.offset += speed;
    prompter.scrollTop = _newsTPState.offset;
    // A text 900 pixels high in a window of 300 ends at offset 600, after 200 ticks of 3 from the
    // top. One that fits the window stops at the first tick.
    if (_newsTPState.offset >= prompter.scrollHeight - prompter.clientHeight) stopScrolling();
  });
}

const _newsToggleTP = (): void => (_newsTPState.scrolling ? stopScrolling() : startScrolling());

function _newsShowLT(): void {
  update({
    name: screen.value('news-lt-name') || 'Reporter Name',
    title: screen.value('news-lt-title') || 'Title',
    showsLowerThird: true,
    isSlidingIn: true,
  });
  // Takes the `animate-in` class off again after half a second.
  slide.after(500, () => update({ isSlidingIn: false }));
}

const _newsHideLT = (): void => update({ showsLowerThird: false });

function set() {
  const { name, title, showsLowerThird, isSlidingIn } = _newsTPState;
  return html`
    <div class="studio-stage mlab-news-set">
      <span class="mlab-news-anchor">${anchor}</span>
      <strong class="mlab-news-logo">OVRANA NEWS</strong>
      <span class="studio-live">LIVE</span>
      <div id="news-lower-third" class="mlab-news-lower-third ${isSlidingIn ? 'animate-in' : ''}" ?hidden=${!showsLowerThird}>
        <b>${name}</b><span>${title}</span>
      </div>
    </div>
  `;
}

/**
 * The textarea has no value bound to it, so the template never writes over what is being typed.
 */
function teleprompter() {
  const { script, scrolling, speed } = _newsTPState;
  return html`
    <div id="news-tp-screen" class="studio-stage mlab-news-prompter"><p>${script}</p></div>
    <textarea id="news-script" class="input" aria-label="News script" placeholder="Type or paste your news script here..."></textarea>
    <div class="studio-buttons">
      ${button('Load Script', _newsLoadScript)}
      ${button(scrolling ? 'Stop Teleprompter' : 'Start Teleprompter', _newsToggleTP, {
        id: 'news-tp-btn',
        look: scrolling ? 'studio-stop' : 'studio-go',
        active: scrolling,
      })}
    </div>
    ${slider({ id: 'news-speed', label: 'Speed:', range: { min: 1, max: 10 }, value: speed }, value =>
      update({ speed: Number(value) }),
    )}
  `;
}

const lowerThirdForm = () => html`
  <input id="news-lt-name" class="input" aria-label="Reporter name" placeholder="Reporter name (e.g., ${SAMPLE_NEWS.reporter})" />
  <input id="news-lt-title" class="input" aria-label="Title" placeholder="Title (e.g., Student Reporter)" />
  <div class="studio-buttons">
    ${button('Show Lower-Third', _newsShowLT, { look: 'studio-main' })} ${button('Hide Lower-Third', _newsHideLT)}
  </div>
`;

// The generator stands under the picture that it changes, so that a phone shows both at once.
const renderNewsStudioSim = () =>
  studio(
    {
      name: 'mlab-news',
      icon: newspaper,
      title: 'News Studio',
      subtitle: 'Practice reading the news: nothing is recorded',
    },
    html`
      <div class="studio-columns">
        <div class="stack">${set()} ${panel('Lower-Thirds Generator', lowerThirdForm())}</div>
        ${panel('Teleprompter', teleprompter())}
      </div>
    `,
  );

export function mount(slot: HTMLElement): void {
  Object.assign(_newsTPState, emptySet());
  screen.open(slot, renderNewsStudioSim);
}

export function stop(): void {
  slide.stop();
  // The cancelled timer can no longer clear this flag. It is set before `stopScrolling`, whose
  // `update` comes last.
  _newsTPState.isSlidingIn = false;
  stopScrolling();
}

export const handlers = { _newsLoadScript, _newsToggleTP, _newsShowLT, _newsHideLT };
