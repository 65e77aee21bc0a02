import cross from 'icon:xmark';
import { html, nothing, render } from 'lit-html';
import { withAdvice } from '../../../domain/ai-advice';
import { messageOf } from '../../../domain/basics/errors';
import type { Row } from '../../../domain/basics/wire';
import { itemsOf, recordOf, textOf } from '../../../domain/documents/values';
import { byId, field } from '../../../ui/elements';
import { restoreLostFocus } from '../../../ui/keep-focus';
import { askForExemplar } from '../request';
import { engineFields } from './engine';
import { askFor, getSubjectValue } from './form';

const standard = (label: string, value: unknown) =>
  value ? html`<p><strong>${label}</strong> ${textOf(value)}</p>` : nothing;

const bullets = (label: string, value: unknown) =>
  itemsOf(value).length
    ? html`<div><strong>${label}</strong><ul>${itemsOf(value).map(item => html`<li>${textOf(item)}</li>`)}</ul></div>`
    : nothing;

function closePreview(): void {
  byId('unpacked-preview').hidden = true;
  byId('unpack-btn').focus();
}

const preview = (unpacked: Row) => html`
  <div class="row apart">
    <h4>DepEd Unpacked Targets Preview</h4>
    <button class="btn btn-quiet btn-icon" type="button" aria-label="Close the preview" @click=${closePreview}>${cross}</button>
  </div>
  ${standard('Anchored Content Standard:', unpacked.contentStandards)}
  ${standard('Anchored Performance Standard:', unpacked.performanceStandards)}
  ${bullets('Unpacked Cognitive & Skill Dimensions:', unpacked.unpackedTargets)}
  ${bullets('Suggested SMART Objectives:', unpacked.suggestedObjectives)}`;

function fillIfBlank(id: string, value: unknown): void {
  if (value && !field(id).value.trim()) field(id).value = textOf(value);
}

function showBusy(isBusy: boolean): void {
  byId('unpack-spinner').hidden = !isBusy;
  field('unpack-btn').disabled = isBusy;
}

export async function handleUnpackPreview(): Promise<void> {
  const request = {
    gradeLevel: field('grade-level').value,
    subject: getSubjectValue(),
    competency: field('melc').value.trim(),
    topic: field('topic').value.trim(),
    ...engineFields(),
  };
  if (!request.competency && !request.topic) {
    askFor('melc', 'Please enter a Learning Competency or Topic first to unpack.');
    return;
  }
  showBusy(true);
  try {
    const reply = await askForExemplar('unpack-competency', request, 'Failed to unpack competency.');
    const unpacked = recordOf(reply.unpacked);
    fillIfBlank('content-standard', unpacked.contentStandards);
    fillIfBlank('performance-standard', unpacked.performanceStandards);
    byId('unpacked-preview').hidden = false;
    render(preview(unpacked), byId('unpacked-preview'));
  } catch (error) {
    alert(`Could not unpack competency: ${withAdvice(messageOf(error))}`);
  } finally {
    showBusy(false);
    restoreLostFocus(byId('unpack-btn'), { preventScroll: true });
  }
}
