/*
 * Renders the picture part of a slide's card: the visual, the background and the choice of image
 * AI. visualSegmentHtml combines a pictureView and a buttonView for the two kinds, with the
 * differences in wording, icon and start function held in KINDS. The views keep no state of their
 * own: they read picturesOf(slide) at each rendering, and a press goes through the ad gate to the
 * drawing code, which changes that state and renders again.
 */
import info from 'icon:circle-info';
import image from 'icon:image';
import mountain from 'icon:mountain';
import { html, nothing, type TemplateResult } from 'lit-html';
import { isAssessmentSlide, type Slide } from '../../domain/presentations/deck';
import { type PictureKind, SUGGESTED_PROMPTS, usablePicture } from '../../domain/presentations/pictures';
import { eventValue } from '../../ui/elements';
import { picturesOf, state } from '../state';
import { pptGenerateSlideBackgroundWithAd, pptGenerateSlideVisualWithAd } from './ad-gate';
import { providerOf, setSlideImageProvider } from './draw-pictures';

/**
 * The ids must match what providerOf returns, or no option is selected; a drawn picture whose
 * provider is not listed is labelled AI.
 */
const ENGINES = [
  { id: 'workers', name: 'Workers AI', option: 'Workers AI' },
  { id: 'google-user', name: 'Gemini', option: 'Google Gemini — My API Key' },
  { id: 'pollinations', name: 'Pollinations', option: 'Pollinations' },
];

/**
 * buttonView calls start with the position alone, so the drawing falls back on the suggested
 * prompt, the same one pictureView shows.
 */
const KINDS = {
  visual: {
    icon: image,
    alt: 'Slide visual',
    label: 'Generated live',
    suggestion: 'Suggested Graphic Prompt',
    button: { first: 'Render Visual Concept Image', again: 'Regenerate AI Graphic', busy: 'Rendering...' },
    start: pptGenerateSlideVisualWithAd,
  },
  background: {
    icon: mountain,
    alt: 'Background preview',
    label: 'Background',
    suggestion: 'Suggested Background Prompt',
    button: { first: 'Render Background Image', again: 'Regenerate Background', busy: 'Rendering BG...' },
    start: pptGenerateSlideBackgroundWithAd,
  },
};

const spinner = html`<span class="spinner" aria-hidden="true"></span>`;

function pictureView(slide: Slide, kind: PictureKind) {
  const { icon, alt, label, suggestion } = KINDS[kind];
  const pictures = picturesOf(slide);
  const address = usablePicture(pictures[kind]);
  // The background gives way to a spinner while it is drawn. A visual being redrawn stays in view,
  // and its button alone tells of the work.
  if (kind === 'background' && pictures.isDrawing.background) {
    return html`<p class="row ppt-picture-box ppt-drawing">${spinner} Generating background...</p>`;
  }
  if (!address) {
    // The prompt unfolds while it has the focus.
    return html`<div class="ppt-picture-box ppt-suggestion" tabindex="0">
      <p class="ppt-caption">${icon} ${suggestion}</p>
      <p>${SUGGESTED_PROMPTS[kind](slide, state.deck!.presentationData)}</p>
    </div>`;
  }
  const used = pictures.used[kind];
  // A picture without a record of who drew it gets the name of the provider chosen now.
  const drawnBy = used?.provider ?? providerOf(slide);
  const engine = ENGINES.find(({ id }) => id === drawnBy)?.name ?? 'AI';
  const reason = used?.fallbackReason || 'Provider failed; fell back to Pollinations';
  return html`<figure class="ppt-picture-box">
    <img src=${address} alt=${alt} decoding="async" />
    <figcaption class="row">
      <span class="badge">${icon} ${engine} · ${label}</span>
      ${used?.fellBackFrom ? html`<span class="badge warn" title=${reason}>(!) fallback</span>` : nothing}
    </figcaption>
  </figure>`;
}

function buttonView(slide: Slide, position: number, kind: PictureKind) {
  const { icon, button, start } = KINDS[kind];
  const pictures = picturesOf(slide);
  // Made a real boolean, since aria-disabled needs the word true or false and an unset flag would
  // leave the attribute empty.
  const isDrawing = Boolean(pictures.isDrawing[kind]);
  const text = isDrawing ? button.busy : usablePicture(pictures[kind]) ? button.again : button.first;
  // An unfolded prompt would fold up without the focus, and the button move away from the pointer.
  const keepUnfolded = (press: MouseEvent) =>
    document.activeElement?.matches('.ppt-suggestion') && press.preventDefault();
  // Not `disabled`, which would drop the focus for as long as the drawing takes.
  return html`<button class="btn" type="button" aria-disabled=${isDrawing} @mousedown=${keepUnfolded} @click=${() => isDrawing || start(position)}>
    ${isDrawing ? spinner : icon} ${text}
  </button>`;
}

export function visualSegmentHtml(slide: Slide, position: number): TemplateResult {
  // Both flags lock the choice of image AI below, so it can't change while either picture is being
  // drawn.
  const { isDrawing } = picturesOf(slide);
  const provider = providerOf(slide);
  // The option's selected is bound as a property: after a person has picked from the list,
  // changing the attribute would no longer move the choice.
  return html`<div class="ppt-picture">
      ${pictureView(slide, 'visual')}
      ${
        isAssessmentSlide(slide)
          ? html`<p class="ppt-no-visual ok">${info} Assessment slide — background-only design (no visual graphic needed)</p>`
          : buttonView(slide, position, 'visual')
      }
    </div>
    <div class="ppt-picture ppt-background">
      <p class="ppt-caption">Background Preview</p>
      ${pictureView(slide, 'background')} ${buttonView(slide, position, 'background')}
    </div>
    <label class="row nowrap ppt-slide-engine">
      <span class="label">Image AI:</span>
      <select
        class="input"
        ?disabled=${isDrawing.visual || isDrawing.background}
        @change=${(event: Event) => setSlideImageProvider(position, eventValue(event))}
      >
        ${ENGINES.map(({ id, option }) => html`<option value=${id} .selected=${id === provider}>${option}</option>`)}
      </select>
    </label>`;
}
