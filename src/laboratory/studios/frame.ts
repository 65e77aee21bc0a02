import { eventValue } from '../../ui/elements';
import './studio.css';
import pauseIcon from 'icon:pause';
import playIcon from 'icon:play';
import stopIcon from 'icon:stop';
import { html, nothing, type TemplateResult } from 'lit-html';
import { live } from 'lit-html/directives/live.js';
import type { Range } from '../../domain/studios/checks';

type Text = string | TemplateResult;

interface Heading {
  /** the studio's own class, which also sets its colour */
  name: string;
  icon: TemplateResult;
  title: string;
  subtitle: string;
}

export const studio = ({ name, icon, title, subtitle }: Heading, body: TemplateResult) => html`
  <div class="studio card ${name}">
    <header class="studio-header row nowrap">
      <span class="symbol studio-symbol">${icon}</span>
      <div>
        <h3>${title}</h3>
        <p>${subtitle}</p>
      </div>
    </header>
    <div class="studio-body stack">${body}</div>
  </div>
`;

export const panel = (title: Text, body: unknown) => html`
  <div class="studio-panel stack"><h4>${title}</h4>${body}</div>
`;

export const helpBox = (title: string, steps: Text[]) => html`
  <div class="studio-help">
    <h4>${title}</h4>
    <ol>${steps.map(step => html`<li>${step}</li>`)}</ol>
  </div>
`;

interface ButtonOptions {
  id?: string;
  icon?: TemplateResult;
  /** classes beside `btn` */
  look?: string;
  /** it shows that something runs */
  active?: boolean;
  /** one of several choices, or a switch: whether it is chosen */
  pressed?: boolean;
  disabled?: boolean;
  title?: string;
  /** for a screen reader, where the label doesn't tell enough */
  name?: string;
}

export const button = (label: string, press: () => void, options: ButtonOptions = {}) => html`
  <button
    type="button"
    id=${options.id ?? nothing}
    class="btn ${options.look ?? ''} ${options.active || options.pressed ? 'active' : ''}"
    title=${options.title ?? nothing}
    aria-label=${options.name ?? nothing}
    aria-pressed=${options.pressed ?? nothing}
    ?disabled=${options.disabled}
    @click=${() => press()}
  >${options.icon}${label}</button>
`;

export const playAndStop = (prefix: string, isPlaying: boolean, play: () => void, stop: () => void) => html`
  ${button(isPlaying ? 'Playing' : 'Play', play, {
    id: `${prefix}-play-btn`,
    icon: isPlaying ? pauseIcon : playIcon,
    look: 'studio-go',
    active: isPlaying,
  })}
  ${button('Stop', stop, { id: `${prefix}-stop-btn`, icon: stopIcon, look: 'studio-stop', disabled: !isPlaying })}
`;

interface Slider {
  id: string;
  label: string;
  range: Range;
  value: number | string;
  /** the value in words, with its unit */
  shown?: string;
}

let valueAtPress = '';

/** A finger sets the slider that it begins a scroll on, until the browser takes it for the scroll. */
function undoPress({ currentTarget }: Event): void {
  const slider = currentTarget as HTMLInputElement;
  if (slider.value === valueAtPress) return;
  slider.value = valueAtPress;
  slider.dispatchEvent(new Event('input', { bubbles: true }));
}

/** `input` also runs for a scroll that begins here, and once more when it is undone; `change` does not. */
export const slider = (
  { id, label, range, value, shown }: Slider,
  input: (value: string) => void,
  change?: () => void,
) => html`
  <div class="studio-slider">
    <label for=${id}>${label}</label>
    <input
      type="range"
      id=${id}
      min=${range.min}
      max=${range.max}
      step=${range.step ?? 1}
      aria-valuetext=${shown ?? nothing}
      .value=${live(String(value))}
      @input=${(event: Event) => input(eventValue(event))}
      @change=${change}
      @pointerdown=${(event: Event) => {
        valueAtPress = eventValue(event);
      }}
      @pointercancel=${undoPress}
    />
    <span id="${id}-val" aria-hidden="true">${shown ?? value}</span>
  </div>
`;

export type Entry = [value: string, label: string];

/** The entries of a list from a table of labels, or of records that have one. */
export const entriesOf = (table: Record<string, string | { label: string }>): Entry[] =>
  Object.entries(table).map(([value, entry]) => [value, typeof entry === 'string' ? entry : entry.label]);

export const options = (entries: Entry[], chosen: string) =>
  entries.map(
    ([value, label]) => html`<option value=${value} .selected=${live(value === chosen)}>${label}</option>`,
  );

export const select = (
  { id, label, entries, value }: { id: string; label: string; entries: Entry[]; value: string },
  change: (value: string) => void,
) => html`
  <div class="field">
    <label for=${id}>${label}</label>
    <select class="input" id=${id} @change=${(event: Event) => change(eventValue(event))}>
      ${options(entries, value)}
    </select>
  </div>
`;
