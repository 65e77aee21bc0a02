/*
 * Turns a lesson plan into lit-html markup, either read-only or with an Edit button and an
 * in-place editor for each part. planView lays out the title, lists and texts, then hands the
 * sections to parts, which picks editor or partBody for each one. Besides the plan passed in, it
 * reads the shared state: planForm fills gaps in the plan, and editing tells which parts are open.
 * The buttons only call handlers on page with the part's key, so a new draw is needed to show what
 * they changed.
 */
import picture from 'icon:image';
import pen from 'icon:pen';
import { html, nothing, type TemplateResult } from 'lit-html';
import { page } from '../../core/page';
import { nonBlankLines } from '../../domain/basics/text';
import {
  type DialogueTurn,
  focusFirst,
  headerLine,
  type LessonPlan,
  type LessonPlanSection,
  spokenLines,
} from '../../domain/documents/lesson-plan';
import { state } from './state';

const paragraphs = (text: string) =>
  text.trim() ? nonBlankLines(text).map(line => html`<p>${line}</p>`) : html`<p class="soft">No content.</p>`;

const box = (heading: string, content: TemplateResult) =>
  html`<div class="stack lp-box"><h4>${heading}</h4>${content}</div>`;

const listBox = (heading: string, items: string[]) =>
  items.length ? box(heading, html`<ul>${items.map(item => html`<li>${item}</li>`)}</ul>`) : nothing;

const partBox = (heading: unknown, content: unknown) =>
  html`<div class="stack lp-box"><h5>${heading}</h5>${content}</div>`;

/**
 * The first turn gets a heading even without a stage, the plain word "Stage". A later turn without
 * one gets no heading and so reads on under the one before.
 */
const turnView = (turn: DialogueTurn, position: number) => html`
  <div>
    ${turn.stage || !position ? html`<h6>${turn.stage || 'Stage'}</h6>` : nothing}
    ${spokenLines(turn).map(([label, text]) => html`<p><strong>${label}</strong> ${text}</p>`)}
  </div>`;

const partBody = ({
  content,
  teacherStudentDialogue: turns,
  suggestedTeacherDetails: tips,
  imageSuggestion,
}: LessonPlanSection) => [
  paragraphs(content),
  turns.length ? partBox('Sample Teacher-Student Discussion', turns.map(turnView)) : nothing,
  tips && partBox('Suggested Teacher Details / Tips', paragraphs(tips)),
  imageSuggestion && partBox(html`${picture} Suggested Visual`, html`<p>${imageSuggestion}</p>`),
];

/**
 * The text is bound to the value property, which lit sets again only when content itself differs
 * from the last draw, so a redraw leaves half-typed text alone.
 */
const editor = ({ key, content }: LessonPlanSection, heading: string) => html`
  <textarea class="input" rows="8" aria-label=${heading} .value=${content}></textarea>
  <div class="row">
    <button class="btn btn-primary" type="button" @click=${() => page.lpSaveSectionEdit(key)}>Save</button>
    <button class="btn" type="button" @click=${() => page.lpCancelSectionEdit(key)}>Cancel</button>
  </div>`;

function parts(sections: LessonPlanSection[], isEditable: boolean): TemplateResult[] {
  const { focusPart } = state.planForm;
  const orderedSections = focusFirst(sections, focusPart);
  return orderedSections.map((section, position) => {
    const { key } = section;
    const heading = section.label || key;
    // The first part alone isn't proof of a focus: focusPart may match no section, and then no
    // part gets the badge.
    const isFocus = position === 0 && key === focusPart;
    // state.editing holds keys, not sections. If two sections share a key, only the first one
    // opens, so there is one editor for each key that the Save handler is given.
    const isOpen =
      isEditable && state.editing.has(key) && orderedSections.find(other => other.key === key) === section;
    const edit = html`<button class="btn btn-quiet" type="button" @click=${() => page.lpEditSection(key)}>${pen} Edit</button>`;
    return html`
      <div class="stack lp-part ${isFocus ? 'lp-part-focus' : ''}">
        <div class="row apart nowrap">
          <h4 class="row">${isFocus ? html`<span class="badge info">Preview Focus</span>` : nothing} ${heading}</h4>
          ${isEditable ? edit : nothing}
        </div>
        <div id="lp-section-body-${key}" class="stack lp-body">
          ${isOpen ? editor(section, heading) : partBody(section)}
        </div>
      </div>`;
  });
}

export const planView = (plan: LessonPlan, { isEditable }: { isEditable: boolean }): TemplateResult => html`
  <div class="stack lp-plan">
    <div>
      <h3>${plan.title || state.planForm.topic}</h3>
      <p class="soft">${headerLine(plan, state.planForm)}</p>
    </div>
    ${plan.competency && html`<p><strong>Competency:</strong> ${plan.competency}</p>`}
    ${listBox('Unpacked Competency', plan.unpackedCompetency)}
    ${listBox('Learning Objectives', plan.learningObjectives)}
    ${listBox('Materials', plan.materials)}
    ${listBox('References', plan.references)}
    ${plan.learnerContext && box('Learner Context', html`<p>${plan.learnerContext}</p>`)}
    ${plan.declarationOfAIUse && box('Declaration of AI Use', html`<p><em>${plan.declarationOfAIUse}</em></p>`)}
    ${parts(plan.sections, isEditable)}
  </div>`;
