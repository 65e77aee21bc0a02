import trash from 'icon:trash';
import { html, nothing, render, type TemplateResult } from 'lit-html';
import { repeat } from 'lit-html/directives/repeat.js';
import { type LabAssessment, passingScoreOf } from '../../domain/laboratory/assessment';
import type { Id } from '../../domain/laboratory/records';
import { findById } from '../../ui/elements';
import { isBadInput } from '../../ui/refuse-bad-input';
import { fieldText } from '../screen';

/** One question row of the form, or one page of the builder. */
type Part<Fields> = Fields & { id: string };

/** An assessment that a teacher edits. Both editors are drawn from it, and write into it whatever is typed. */
export interface Draft<Fields = object> {
  labCodeId: Id;
  /** what it began with; none for a new assessment */
  opened?: LabAssessment | null;
  /** what was sent last. Its reply may have been lost after the platform had stored it. */
  sent?: LabAssessment | null;
  title: string;
  passing: string;
  parts: Part<Fields>[];
  partsMade: number;
  /** its content when it was opened, or sent to be saved */
  untouched: string;
  /** typed before the page was loaded anew */
  isBroughtBack?: boolean;
}

export const contentOf = ({ title, passing, parts }: Draft) => JSON.stringify([title, passing, parts]);

export const isEdited = (draft: Draft): boolean => contentOf(draft) !== draft.untouched;

function addPart<Fields>(draft: Draft<Fields>, fields: Fields, prefix: string): string {
  const id = `${prefix}${draft.partsMade++}`;
  draft.parts.push({ ...fields, id });
  return id;
}

/** Writes what is typed into a record. Of what is no number nothing could be drawn anew, so the last one stays. */
export const typeInto =
  <Name extends string>(record: Record<Name, string>, name: Name) =>
  ({ target }: Event): void => {
    const field = target as HTMLInputElement;
    if (!isBadInput(field)) record[name] = field.value;
  };

/** A field with its label, which writes what is typed into a record. One with a `min` takes whole numbers. */
export const typedField = <Name extends string>(
  id: string,
  label: string,
  record: Record<Name, string>,
  name: Name,
  { placeholder, min, max }: { placeholder?: string; min?: number; max?: number },
): TemplateResult => html`
  <label for=${id}>${label}</label>
  <input
    id=${id}
    class="input"
    type=${min === undefined ? 'text' : 'number'}
    inputmode=${min === undefined ? nothing : 'numeric'}
    min=${min ?? nothing}
    max=${max ?? nothing}
    placeholder=${placeholder ?? nothing}
    autocorrect="off"
    value=${record[name]}
    @input=${typeInto(record, name)}
  />
`;

/** How an editor's ids begin: `-title`, `-passing` and its button `-save`. */
export type Editor = 'mlab-assessment' | 'mlab-builder';

export const titleFields = (editor: Editor, draft: Draft): TemplateResult => html`
  <div class="mlab-editor-fields">
    <div class="field mlab-wide">
      ${typedField(`${editor}-title`, 'Assessment Title', draft, 'title', { placeholder: 'e.g. CapCut Editing Quiz' })}
    </div>
    <div class="field">
      ${typedField(`${editor}-passing`, 'Passing Score (%)', draft, 'passing', { min: 0, max: 100 })}
    </div>
  </div>
`;

interface PartList<Fields> {
  editor: Editor;
  /** the id of the list's element, and how those of a part's element and of a part begin */
  ids: { list: string; box: string; part: string };
  draft(): Draft<Fields> | null;
  newPart(position: number): Fields;
  heading(part: Fields, position: number): string;
  types: Record<string, string>;
  typeLabel: string;
  /** the fields beside and below the type */
  fields(part: Part<Fields>, typeField: TemplateResult): TemplateResult;
}

/** The parts of the open draft, each with a type of its own and a button that removes it. */
export function partList<Fields extends { type: string }>({
  editor,
  ids,
  draft,
  newPart,
  heading,
  types,
  typeLabel,
  fields,
}: PartList<Fields>) {
  const typeField = ({ id, type }: Part<Fields>) => html`
    <div class="field">
      <label for="type-${id}">${typeLabel}</label>
      <select id="type-${id}" class="input" @change=${() => setType(id)}>
        ${Object.entries(types).map(
          ([key, label]) => html`<option value=${key} ?selected=${key === type}>${label}</option>`,
        )}
      </select>
    </div>
  `;

  function partBox(part: Part<Fields>, position: number) {
    const title = heading(part, position);
    return html`
      <div id="${ids.box}-${part.id}" class="mlab-editor-part stack" role="group" aria-label=${title}>
        <div class="row apart">
          <strong>${title}</strong>
          <button
            class="btn btn-quiet btn-icon"
            type="button"
            aria-label="Remove ${title.toLowerCase()}"
            @click=${() => remove(part.id)}
          >
            ${trash}
          </button>
        </div>
        ${fields(part, typeField(part))}
      </div>
    `;
  }

  function draw(): void {
    const list = findById(ids.list);
    const parts = draft()?.parts;
    if (list && parts)
      render(
        repeat(parts, ({ id }) => id, partBox),
        list,
      );
  }

  function add(): void {
    const open = draft();
    if (!open) return;
    const id = addPart(open, newPart(open.parts.length), ids.part);
    draw();
    findById(`type-${id}`)?.focus();
  }

  function remove(removed: string): void {
    const open = draft();
    if (open) open.parts = open.parts.filter(({ id }) => id !== removed);
    draw();
    findById(`${editor}-add`)?.focus({ preventScroll: true });
  }

  function setType(changed: string): void {
    const part = draft()?.parts.find(({ id }) => id === changed);
    if (part) part.type = fieldText(`type-${changed}`) as Fields['type'];
    draw();
  }

  function newDraft(labCodeId: Id, opened: LabAssessment | null | undefined, parts: Fields[]): Draft<Fields> {
    const made: Draft<Fields> = {
      labCodeId,
      opened,
      title: opened?.title ?? '',
      passing: String(passingScoreOf(opened)),
      parts: [],
      partsMade: 0,
      untouched: '',
    };
    for (const part of parts.length ? parts : [newPart(0)]) addPart(made, part, ids.part);
    made.untouched = contentOf(made);
    return made;
  }

  return { newDraft, draw, add, remove, setType };
}
