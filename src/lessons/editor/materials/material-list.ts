import trash from 'icon:trash';
import { html, nothing, render, type TemplateResult } from 'lit-html';
import { formChanged, isUntouched, recordOf, remember, untouchedRecord } from '../editor-form';

/** A video or document as its entry in the form holds it. */
interface Typed {
  title?: string;
  name?: string;
  source: string;
  url: string;
}

interface Kind<Values extends Typed> {
  kind: 'Video' | 'Document';
  icon: TemplateResult;
  /** the field that says what an entry is */
  named: 'title' | 'name';
  /** what a new entry holds */
  blank: Values;
  /** The control of each field has it in its class: "video-title". */
  controls(number: number, values: Values, isFromLesson: boolean): TemplateResult;
  /** for a link that has another control with each source */
  linkControl?(source: string): string;
  /** what is wrong with an entry that lacks nothing */
  problem?(values: Values): string;
  embedLink(values: Values): string;
}

/** The options of a choice. Lessons made elsewhere may name another one. */
export const options = (labels: Record<string, string>, chosen: string) =>
  Object.entries({ ...labels, [chosen]: labels[chosen] ?? chosen }).map(
    ([value, label]) => html`<option value=${value}>${label}</option>`,
  );

/** The entries of one kind in the lesson dialog. */
export function materialList<Values extends Typed, Item extends Partial<Values>>({
  kind,
  icon,
  named,
  blank,
  controls,
  linkControl = () => 'url',
  problem = () => '',
  embedLink,
}: Kind<Values>) {
  const prefix = kind.toLowerCase();
  let counter = 0;
  const container = () => document.getElementById(`${prefix}s-container`)!;
  const entries = () => [...document.querySelectorAll<HTMLElement>(`.${prefix}-field`)];
  const control = (entry: Element, name: string) =>
    entry.querySelector<HTMLInputElement>(`.${prefix}-${name}`)!;
  const fieldsOf = (entry: Element, source: string) =>
    (Object.keys(blank) as (keyof Values)[]).map(
      name => [name, control(entry, name === 'url' ? linkControl(source) : String(name))] as const,
    );

  function read(entry: Element): Values {
    const fields = fieldsOf(entry, control(entry, 'source').value);
    return Object.fromEntries(fields.map(([name, { value }]) => [name, value.trim()])) as object as Values;
  }

  /** Records that came with a lesson are kept as they are. */
  function whatIsWrong(entry: Element, values: Values): string {
    const { [named]: name, url } = values;
    if (isUntouched(entry) || !(name || url)) return '';
    if (name && url) return problem(values);
    return name
      ? `Add a link, or this ${prefix} is left out of the lesson.`
      : `Add a ${named}, or remove this ${prefix}.`;
  }

  function draw(entry: HTMLElement, values = read(entry)): void {
    const number = Number(entry.id.slice(prefix.length + 1));
    const wrong = whatIsWrong(entry, values);
    const view = html`
      <div class="row apart">
        <h4 class="row">${icon} ${kind} ${number}</h4>
        <button class="btn btn-danger" type="button" @click=${() => remove(number)}>${trash} Remove</button>
      </div>
      <div class="editor-fields">${controls(number, values, 'isFromLesson' in entry.dataset)}</div>
      <p class="entry-missing" role="status">${wrong || nothing}</p>
    `;
    render(view, entry);
    // A save leaves out what has no name, so the form's own check asks before a pasted link is lost.
    control(entry, named).setCustomValidity(values[named] ? '' : wrong);
  }

  function append(item?: Item): HTMLElement {
    counter += 1;
    const entry = document.createElement('div');
    entry.id = `${prefix}-${counter}`;
    entry.className = `${prefix}-field card stack`;
    if (item) entry.dataset.isFromLesson = '';
    const values = { ...blank, ...item };
    draw(entry, values);
    for (const [name, input] of fieldsOf(entry, values.source)) input.value = (values[name] ?? '') as string;
    container().append(entry);
    return entry;
  }

  function remove(number: number): void {
    const entry = document.getElementById(`${prefix}-${number}`);
    if (!entry) return;
    // The next entry's button comes under the pointer, and the form stays where it is.
    const next = entry.nextElementSibling?.querySelector('button');
    const addButton = entry.parentElement?.nextElementSibling as HTMLElement | null;
    entry.remove();
    (next ?? addButton)?.focus();
    formChanged();
  }

  /**
   * The entry as a record. Untouched, it is the one that filled it; corrected, it keeps what the form doesn't show, and a
   * new link gets its own embed link.
   */
  function recordIn(entry: Element): Item {
    const values = read(entry);
    const record = recordOf<Typed & { embedUrl?: string }>(entry);
    const isSameLink = record?.url === values.url && record.source === values.source;
    const embedUrl = (isSameLink && record.embedUrl) || embedLink(values);
    return untouchedRecord<Item>(entry) ?? ({ ...record, ...values, embedUrl } as object as Item);
  }

  function isComplete(entry: Element): boolean {
    const { [named]: name, url } = read(entry);
    return Boolean(name && url) || isUntouched(entry);
  }

  return {
    draw: (): void => entries().forEach(entry => void draw(entry)),
    /** Shows these records in place of those in the dialog. */
    show(records: Item[]): void {
      container().replaceChildren();
      counter = 0;
      for (const record of records) remember(append(record), record);
    },
    add(): void {
      control(append(), named).focus();
      formChanged();
    },
    remove,
    /** Of the entry added last. Numbers are not given again while the dialog is open. */
    lastNumber: (): number => counter,
    /** The half-filled ones too. */
    all: (): Item[] => entries().map(recordIn),
    complete: (): Item[] => entries().filter(isComplete).map(recordIn),
  };
}
