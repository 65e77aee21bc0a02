/*
 * Draws the template choices and keeps the selected id in state and in localStorage. A pick by the
 * user sets userSelectedTemplate, and while that is set applySuggestedTemplate leaves the choice
 * alone. restoreTemplate has to run before the first suggestion, or a stored choice could be
 * overwritten.
 */
import { render as draw, html } from 'lit-html';
import { readKey, writeKey } from '../../core/device/browser-storage';
import { TEACHER_KEYS } from '../../core/device/teacher-keys';
import type { Presentation } from '../../domain/presentations/deck';
import { suggestTemplate } from '../../domain/presentations/template-choice';
import { type DesignTemplate, findTemplate, PPTX_TEMPLATES } from '../../domain/presentations/templates';
import { findById, updateElementText } from '../../ui/elements';
import { getSelectedTemplate, render, state } from '../state';
import { colorVariables } from '../theme';

/** A stored id counts as the teacher's own choice, also when a suggestion stored it. */
export function restoreTemplate(): void {
  // When no template is found for the stored id, the selection in state stays as it is.
  const template = findTemplate(readKey('localStorage', TEACHER_KEYS.pptTemplate));
  if (template) Object.assign(state, { selectedTemplate: template.id, userSelectedTemplate: true });
}

function selectTemplate(id: string): void {
  state.selectedTemplate = id;
  writeKey('localStorage', TEACHER_KEYS.pptTemplate, id);
}

export function applySuggestedTemplate(deck: Presentation): void {
  if (state.userSelectedTemplate) return;
  const id = suggestTemplate(deck);
  // A suggestion that equals the current selection is stored only if the deck itself recommends
  // it. Otherwise nothing is written, so the next start does not take it for the teacher's choice
  // and later decks can still bring their own suggestion.
  if (id !== state.selectedTemplate || id === deck.themePalette?.recommendedTemplate) selectTemplate(id);
}

/**
 * The flag is set here and not in selectTemplate, which suggestions use as well.
 */
function pickTemplate(id: string): void {
  selectTemplate(id);
  state.userSelectedTemplate = true;
  render();
}

function templatePreviewHtml({
  colors: { primary, secondary, bg, surface, text },
  contentLayout,
}: DesignTemplate) {
  const style = colorVariables({ primary, secondary, bg, surface, text });
  return html`<span class="ppt-thumb" data-layout=${contentLayout} .style=${style} aria-hidden="true">
    ${['header', 'accent', 'extra', 'title', 'line', 'last-line', 'picture'].map(
      layer => html`<i class="ppt-thumb-${layer}"></i>`,
    )}
  </span>`;
}

// A click and not a change: picking the template that is already selected makes it the teacher's own too.
const cardView = (
  template: DesignTemplate,
) => html`<label class="ppt-template-card" title=${template.description}>
  <input
    type="radio"
    name="ppt-template"
    value=${template.id}
    .checked=${template.id === state.selectedTemplate}
    @click=${() => pickTemplate(template.id)}
  />
  ${templatePreviewHtml(template)}
  <strong>${template.name}</strong>
  <span class="soft">${template.subjects.slice(0, 3).join(', ')}</span>
</label>`;

export function renderTemplateGrid(): void {
  const grid = findById('ppt-template-grid');
  // lit-html updates the cards it drew before in place, so calling this at each render does not
  // rebuild them.
  if (grid) draw(PPTX_TEMPLATES.map(cardView), grid);
  updateElementText('ppt-template-desc', getSelectedTemplate().description);
}
