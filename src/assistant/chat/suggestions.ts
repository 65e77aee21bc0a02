/*
 * Draws a strip of suggested prompts as buttons. A press hands the prompt's text and mode to
 * `runPrompt`, which sends it at once or, while an answer is awaited, puts it into the message
 * field if that is empty. Sending sets `view.showsSuggestions` to false, which hides the strip.
 */
import book from 'icon:book-open';
import teacher from 'icon:chalkboard-user';
import chart from 'icon:chart-line';
import question from 'icon:circle-question';
import desktop from 'icon:desktop';
import spreadsheet from 'icon:file-excel';
import signed from 'icon:file-signature';
import palette from 'icon:palette';
import { html, type TemplateResult } from 'lit-html';
import type { AssistantMode } from '../../domain/assistant/conversation';
import { runPrompt } from './send';
import { view } from './view-state';

export interface AssistantPrompt {
  icon: TemplateResult;
  mode: AssistantMode;
  text: string;
}

export const promptLibrary: { all: AssistantPrompt[] } = {
  all: [
    { icon: book, mode: 'matatag', text: 'Unpack a MATATAG Competency with 4As + GRR' },
    { icon: question, mode: 'matatag', text: 'Generate 5 HOTS Multiple Choice Questions with rationales' },
    {
      icon: chart,
      mode: 'item_analysis',
      text: 'How do I interpret item difficulty and discrimination index?',
    },
    { icon: teacher, mode: 'matatag', text: 'Suggest 3-tier differentiated activities for my class' },
    { icon: signed, mode: 'admin', text: 'Draft a Classroom Observation (CO) reflection narrative' },
    { icon: desktop, mode: 'general', text: 'How do I generate PowerPoint slides from a lesson plan?' },
    { icon: palette, mode: 'general', text: 'Suggest an engaging Grade 7 Music & Arts rhythm activity' },
    {
      icon: spreadsheet,
      mode: 'general',
      text: 'How do I export class results to Excel with item analysis?',
    },
  ],
};

const CHIP_LENGTH = 35;

function chip({ icon, mode, text }: AssistantPrompt): TemplateResult {
  // The call is not awaited, yet when it sends, it runs as far as its request before returning.
  // `showsSuggestions` is therefore already false when the focus moves on.
  const press = () => {
    void runPrompt(text, mode);
    // The strip is gone now, and the focus with it. The field would bring up a phone's keyboard.
    document.getElementById('ovrana-ai-messages')?.focus();
  };
  // The first prompt has 42 characters and shows as "Unpack a MATATAG Competency with 4A..."; the
  // title keeps its full text.
  return html`<button class="btn small ovrana-ai-sugg" type="button" title=${text} @click=${press}>
    ${icon} ${text.length > CHIP_LENGTH ? `${text.slice(0, CHIP_LENGTH)}...` : text}
  </button>`;
}

/**
 * The strip stays in the page and is only marked hidden.
 */
export const renderSuggestions = (): TemplateResult =>
  html`<div id="ovrana-ai-suggestions" class="row nowrap" role="group" aria-label="Suggested prompts" ?hidden=${!view.showsSuggestions}>
    ${promptLibrary.all.map(chip)}
  </div>`;
