/*
 * Keeps the form's controls and the pages in `certificates` in step. `loadPageToForm` fills the
 * controls from a page, `saveCurrentPage` reads them all back, and `setField` writes one text to
 * both sides. Logo slots and page tabs are drawn anew from the state while the focus is looked
 * after. A page has to be loaded before it is saved: saving right after a switch would write the
 * former page's texts into the new one.
 */
import plus from 'icon:plus';
import upload from 'icon:upload';
import { html, nothing, render } from 'lit-html';
import {
  type CertificatePage,
  DEFAULT_LABEL,
  SIZES,
  TEXT_FIELDS,
  type TextField,
} from '../../domain/tools/certificate';
import { byId } from '../../ui/elements';
import { keepFocus } from '../../ui/keep-focus';
import { markChosen } from '../controls';
import { certificates, currentPage } from './state';

const FORM_FIELD_MAP: Record<TextField, string> = {
  school: 'cm-school',
  type: 'cm-type',
  name: 'cm-name',
  desc: 'cm-desc',
  date: 'cm-date',
  emoji: 'cm-emoji',
  sig1: 'cm-sig1',
  sig1t: 'cm-sig1-title',
  sig2: 'cm-sig2',
  sig2t: 'cm-sig2-title',
  label: 'cm-label',
};

export const controlOf = (field: TextField) =>
  byId<HTMLInputElement | HTMLSelectElement | HTMLTextAreaElement>(FORM_FIELD_MAP[field]);

/** A choice gains the value as an option if it lacks it: a type or an emoji can be edited on the canvas. */
function setControl(field: TextField, value: string): void {
  const control = controlOf(field);
  // A select given a value without a matching option goes blank, and the next `saveCurrentPage`
  // would store that empty text in the page.
  if (control instanceof HTMLSelectElement && ![...control.options].some(option => option.value === value)) {
    control.add(new Option(value, value));
  }
  control.value = value;
}

/** Changes a text of the current page, and its control with it. */
export function setField(field: TextField, value: string): void {
  currentPage()[field] = value;
  setControl(field, value);
}

export function saveCurrentPage(): void {
  for (const field of TEXT_FIELDS) currentPage()[field] = controlOf(field).value;
}

export function markTemplateAndSize({ template, size }: CertificatePage): void {
  markChosen('cmSetTemplate', template);
  markChosen('cmSetSize', size);
  byId('cm-size-label').textContent = SIZES[size].label;
}

export function renderLogoSlots({ logos }: CertificatePage): void {
  const tile = (picture: string | null, slot: number) => html`<div class="cm-slot">
    <button class="btn" type="button" data-action="cmUploadLogo" data-arg=${slot}>
      ${picture ? html`<img src=${picture} alt="Logo ${slot + 1}" />` : html`${upload} Logo ${slot + 1}`}
    </button>
    ${picture ? html`<button class="cm-remove" type="button" data-action="cmRemoveLogo" data-arg=${slot} aria-label="Remove logo ${slot + 1}">×</button>` : nothing}
  </div>`;
  const tiles = html`${logos.map(tile)}
    <div class="cm-slot"><button class="btn" type="button" data-action="cmAddLogoSlot">${plus} Add</button></div>`;
  // Looked up before rendering, since the focused button may vanish along with its logo. The slot
  // itself remains, and its first button can take the focus.
  const slot = document.activeElement?.closest('.cm-slot');
  keepFocus(
    () => render(tiles, byId('cm-logos')),
    () => slot?.querySelector('button')?.focus(),
  );
}

export function renderPageTabs(): void {
  const { pages, current } = certificates;
  const tabs = pages.map(
    ({ name }, index) => html`<div class="cm-tab">
      <button type="button" data-action="cmSwitchPage" data-arg=${index} aria-current=${index === current}><span class="one-line">${name || `Page ${index + 1}`}</span></button>
      ${pages.length > 1 ? html`<button type="button" data-action="cmDeletePage" data-arg=${index} aria-label="Delete page ${index + 1}">×</button>` : nothing}
    </div>`,
  );
  const bar = byId('cm-tabs');
  // Asked before rendering, because a deleted tab takes the focused button with it and the answer
  // would then be lost.
  const isInBar = bar.contains(document.activeElement);
  keepFocus(
    () => render(tabs, bar),
    () => isInBar && bar.children[current].querySelector('button')!.focus(),
  );
  // Not `scrollIntoView`, which would also move the page away from the canvas.
  const { offsetLeft, offsetWidth } = bar.children[current] as HTMLElement;
  // Scrolls only as far as needed: the inner maximum brings the tab's right edge into view, the
  // outer minimum keeps its left edge from being passed. In a bar 300 wide at scroll 0, a tab at
  // 350 that is 100 wide gives max(0, 150) and then min(350, 150), so 150.
  bar.scrollLeft = Math.min(offsetLeft, Math.max(bar.scrollLeft, offsetLeft + offsetWidth - bar.clientWidth));
}

export function loadPageToForm(index: number): void {
  const page = certificates.pages[index];
  // A page without a label shows the default in its control, so the next save stores that default
  // as the page's own label.
  for (const field of TEXT_FIELDS) setControl(field, page[field] || (field === 'label' ? DEFAULT_LABEL : ''));
  markTemplateAndSize(page);
  renderLogoSlots(page);
  byId('cm-counter').textContent = `${index + 1} of ${certificates.pages.length}`;
}
