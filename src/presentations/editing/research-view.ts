/*
 * Builds the research part of a slide's card: a text, up to four thumbnails and up to five
 * sources. Addresses pass through `safeAddress` before they become a link or an image. A picture
 * that fails to load is hidden afterwards, together with the boxes it leaves empty.
 */
import globe from 'icon:globe';
import image from 'icon:image';
import link from 'icon:link';
import { html, nothing, type TemplateResult } from 'lit-html';
import { shorten } from '../../domain/basics/text';
import { safeAddress } from '../../domain/links';
import type { Slide } from '../../domain/presentations/deck';

/** A picture that can't be had goes, and after the last of them their heading and an empty box. */
function hideThumbnail({ target }: Event): void {
  let part: HTMLElement = (target as HTMLElement).closest('li')!;
  part.hidden = true;
  // Climbs as long as the surrounding box shows nothing but a caption. The last thumbnail takes
  // its list along, the list takes the box with the heading, and the climb ends at `.ppt-research`
  // at the latest.
  while (
    !part.matches('.ppt-research') &&
    !part.parentElement!.querySelector(':scope > :not([hidden], .ppt-caption)')
  ) {
    part = part.parentElement!;
    part.hidden = true;
  }
}

const thumbnail = (address: string) => html`<li>
  <img src=${address} alt="Research image" width="80" height="60" loading="lazy" @error=${hideThumbnail} />
  <a href=${address} target="_blank" rel="noopener noreferrer" aria-label="Open the image">↗</a>
</li>`;

function source(text: string) {
  // Text that is no acceptable address still appears, but as a plain label. A link keeps the whole
  // address while its label is shortened.
  const address = safeAddress(text);
  const label = shorten(text, 60);
  return html`<li>${address ? html`<a href=${address} target="_blank" rel="noopener noreferrer">${label}</a>` : label}</li>`;
}

/** The addresses come from the web through a model: only web addresses are linked or loaded. */
export function renderWebResearchSection({
  webResearch,
  imageLinks,
  researchSources,
}: Slide): TemplateResult | typeof nothing {
  const text = webResearch.trim();
  // Refused addresses become empty lists, which `flatMap` drops before `slice` counts: with one
  // refused among five, the other four are shown.
  const images = imageLinks.flatMap(address => safeAddress(address) ?? []).slice(0, 4);
  // Sources alone don't open the section; they accompany a text or a picture.
  if (!text && !images.length) return nothing;
  return html`<div class="ppt-research">
    ${
      text
        ? html`<p class="ppt-caption">${globe} Web Research (Additional Discussion Info)</p>
          <p class="ppt-research-text">${webResearch}</p>`
        : nothing
    }
    ${
      images.length
        ? html`<div class="stack ppt-tight ppt-images">
            <p class="ppt-caption">${image} Related Images from the Internet</p>
            <ul class="row ppt-thumbnails">${images.map(thumbnail)}</ul>
          </div>`
        : nothing
    }
    ${
      researchSources.length
        ? html`<p class="ppt-caption">${link} Sources</p>
          <ul class="ppt-sources">${researchSources.slice(0, 5).map(source)}</ul>`
        : nothing
    }
  </div>`;
}
