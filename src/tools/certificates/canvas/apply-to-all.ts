import { type CertificatePage, FIELD_LABELS, type TextField } from '../../../domain/tools/certificate';
import { byId } from '../../../ui/elements';
import { controlOf } from '../form';
import { certificates, currentPage } from '../state';
import { canvasElement, floatBeside, hideFloating } from './floating';

const CHECK_AFTER_MS = 500;

/** What a page can give to all others. A number is a logo's slot. A recipient's name is that page's own. */
type Part = Exclude<TextField, 'name'> | 'template' | 'size' | number;

/** Changes that the teacher has neither applied to all pages nor kept here, each with its page and earlier value. */
const changes = new Map<Part, { page: CertificatePage; before: string | null }>();
let offeredPart: Part | undefined;
let timer: ReturnType<typeof setTimeout> | undefined;

const LABELS = { ...FIELD_LABELS, template: 'Template', size: 'Paper Size' };
const labelOf = (part: Part) => (typeof part === 'number' ? `Logo ${part + 1}` : LABELS[part]);

const valueIn = (page: CertificatePage, part: Part) =>
  typeof part === 'number' ? (page.logos[part] ?? null) : page[part];

function copyPart(part: Part, from: CertificatePage, to: CertificatePage): void {
  if (typeof part !== 'number') {
    Object.assign(to, { [part]: from[part] });
    return;
  }
  while (to.logos.length <= part) to.maxLogoSlots = to.logos.push(null);
  to.logos[part] = from.logos[part];
}

/** What the other pages have instead of a changed text. None have anything else once it was typed back. */
function otherValues(part: Part): (string | null)[] {
  const { page, before } = changes.get(part)!;
  const value = valueIn(page, part);
  if (value === before) return [];
  return certificates.pages.map(other => valueIn(other, part)).filter(other => other !== value);
}

/** Whether other pages lack this and none has another value, so that copying it there replaces nothing. */
function fillsGaps(part: Part): boolean {
  const { page } = changes.get(part)!;
  const others = otherValues(part);
  return Boolean(valueIn(page, part)) && others.length > 0 && !others.some(Boolean);
}

const alsoOffered = () => [...changes.keys()].filter(part => part !== offeredPart && fillsGaps(part));

function hideApplyWidget(): void {
  clearTimeout(timer);
  offeredPart = undefined;
  hideFloating('apply');
  byId('cm-apply').classList.remove('docked');
}

/** Beside its text, the offer may lie on the toolbar or on the next text being edited. It then waits at the bottom. */
export function dockApplyWidgetIfInTheWay(): void {
  const offer = byId('cm-apply').getBoundingClientRect();
  const isUnder = (part: Element) => {
    const { left, right, top, bottom } = part.getBoundingClientRect();
    return left < offer.right && right > offer.left && top < offer.bottom && bottom > offer.top;
  };
  if ([...document.querySelectorAll('#cm-toolbar, #cm-canvas :focus')].some(isUnder))
    byId('cm-apply').classList.add('docked');
}

/** When another page is shown, only changes that fill gaps on other pages are still offered. */
export function forgetOtherPages(): void {
  hideApplyWidget();
  for (const [part, { page }] of changes) {
    if (!certificates.pages.includes(page) || !fillsGaps(part)) changes.delete(part);
  }
}

export function placeApplyWidget(): void {
  if (offeredPart === undefined) return;
  const element = canvasElement(typeof offeredPart === 'number' ? `logo_${offeredPart}` : offeredPart);
  floatBeside(byId('cm-apply'), element ?? canvasElement('emoji')!, 'above', 6);
}

const controlFor = (part: Part): HTMLElement =>
  typeof part === 'number'
    ? byId('cm-logos').querySelectorAll('button')[part]
    : part === 'template' || part === 'size'
      ? byId(`cm-${part}s`).querySelector<HTMLElement>('[aria-pressed="true"]')!
      : controlOf(part);

function showApplyWidget(part: Part): void {
  offeredPart = part;
  const others = alsoOffered().map(labelOf);
  const also = others.length ? ` · also ${others.join(', ')}` : '';
  byId('cm-apply-text').textContent = `✏️ ${labelOf(part)} changed${also}`;
  placeApplyWidget();
  // The field may lie in a part of the certificate that is scrolled away. Only the backdrop follows it.
  const backdrop = byId('cm-backdrop');
  const { offsetTop, offsetHeight } = byId('cm-apply');
  const lowest = offsetTop + 3 * offsetHeight - backdrop.clientHeight;
  backdrop.scrollTop = Math.min(offsetTop - 6, Math.max(backdrop.scrollTop, lowest));
  dockApplyWidgetIfInTheWay();
  // On a narrow screen the widget stands at the bottom, where it could cover the field being typed in.
  if (document.activeElement === controlFor(part)) controlFor(part).scrollIntoView({ block: 'nearest' });
}

/** Offers a change of the current page to all others, once the teacher pauses. */
export function onChanged(part: Part | 'name', before: string | null): void {
  if (part === 'name') return;
  if (changes.get(part)?.page !== currentPage()) changes.set(part, { page: currentPage(), before });
  offer(part);
}

function offer(part: Part): void {
  clearTimeout(timer);
  timer = setTimeout(() => {
    if (otherValues(part).length) return showApplyWidget(part);
    changes.delete(part);
    if (offeredPart === part) hideApplyWidget();
  }, CHECK_AFTER_MS);
}

/** The next change is offered after a pause, so that a double press answers only one. */
function close(answeredPart: Part): void {
  // Only for keys: on a phone, a focused text would bring up its keyboard.
  const isByKey = byId('cm-apply').querySelector(':focus-visible');
  changes.delete(answeredPart);
  hideApplyWidget();
  if (isByKey) controlFor(answeredPart).focus();
  const next = [...changes].find(([, { page }]) => page === currentPage());
  if (next) offer(next[0]);
}

export function cmApplyToThisPage(): void {
  if (offeredPart !== undefined) close(offeredPart);
}

export function cmDismissApply(): void {
  if (offeredPart === undefined) return;
  for (const [part, { page }] of changes) if (page === currentPage()) changes.delete(part);
  close(offeredPart);
}

/** Pages that had another text than this one, such as another award, get the change only if the teacher agrees. */
function pagesToChange(part: Part): CertificatePage[] {
  const { pages } = certificates;
  const { page: from, before } = changes.get(part)!;
  const replaceable = [null, '', before, valueIn(from, part)];
  const others = pages.filter(page => !replaceable.includes(valueIn(page, part)));
  const numbers = others.map(page => pages.indexOf(page) + 1).join(', ');
  const question = `${labelOf(part)} was different on page ${numbers} before. Replace it there too? "Cancel" changes only the other pages.`;
  return !others.length || confirm(question) ? pages : pages.filter(page => !others.includes(page));
}

/** Answers whether the current page has got something that was changed on another. */
export function applyChanges(): boolean {
  if (offeredPart === undefined) return false;
  const parts = [offeredPart, ...alsoOffered()];
  const isFromOthers = parts.some(part => changes.get(part)!.page !== currentPage());
  for (const part of parts) {
    for (const page of pagesToChange(part)) copyPart(part, changes.get(part)!.page, page);
    changes.delete(part);
  }
  close(offeredPart);
  return isFromOthers;
}
