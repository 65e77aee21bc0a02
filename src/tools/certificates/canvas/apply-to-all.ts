import {
  type CertificatePage,
  FIELD_LABELS,
  sharedChange,
  TEXT_FIELDS,
  type TextField,
  type Texts,
  textsOf,
} from '../../../domain/tools/certificate';
import { byId } from '../../../ui/elements';
import { controlOf, renderPageTabs } from '../form';
import { certificates, currentPage } from '../state';
import { canvasElement, floatBeside, hideFloating } from './floating';

const CHECK_AFTER_MS = 500;

/** Each page's texts as last accepted: a field that differs from them is offered to all pages. */
const base = new WeakMap<CertificatePage, Texts>();
let pendingField: TextField | undefined;
let timer: ReturnType<typeof setTimeout> | undefined;

const baseOf = (page: CertificatePage): Texts => base.get(page)!;

export function takeBase(...pages: CertificatePage[]): void {
  for (const page of pages) base.set(page, textsOf(page));
}

/** For a page made from another: what that one has yet to give to all pages, the new page may give them too. */
export function copyBase(from: CertificatePage, to: CertificatePage): void {
  // A single page had nobody to share with.
  if (certificates.pages.length === 1) takeBase(from);
  base.set(to, { ...baseOf(from) });
}

export const serializeBase = (): string => JSON.stringify(certificates.pages.map(baseOf));

export function restoreBase(text: string): void {
  const texts: Texts[] = JSON.parse(text);
  for (const [index, page] of certificates.pages.entries()) base.set(page, texts[index]);
}

/** A recipient's name is that page's own. */
const isToShare = (page: CertificatePage, field: TextField) =>
  field !== 'name' && page[field] !== baseOf(page)[field];

/** What else "Apply to All Pages" takes: every field changed since it was last pressed, on whichever page. */
function otherChanges(): [TextField, string][] {
  return TEXT_FIELDS.flatMap(field => {
    const value = sharedChange(certificates.pages.map(page => [baseOf(page)[field], page[field]]));
    return field === pendingField || field === 'name' || value === undefined ? [] : [[field, value]];
  });
}

export function hideApplyWidget(): void {
  clearTimeout(timer);
  pendingField = undefined;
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

export function placeApplyWidget(): void {
  if (pendingField) floatBeside(byId('cm-apply'), canvasElement(pendingField)!, 'above', 6);
}

function showApplyWidget(field: TextField): void {
  pendingField = field;
  const others = otherChanges().map(([other]) => FIELD_LABELS[other]);
  const also = others.length ? ` · also ${others.join(', ')}` : '';
  byId('cm-apply-text').textContent = `✏️ ${FIELD_LABELS[field]} changed${also}`;
  placeApplyWidget();
  // The field may lie in a part of the certificate that is scrolled away. Only the backdrop follows it.
  const backdrop = byId('cm-backdrop');
  const { offsetTop, offsetHeight } = byId('cm-apply');
  const lowest = offsetTop + 3 * offsetHeight - backdrop.clientHeight;
  backdrop.scrollTop = Math.min(offsetTop - 6, Math.max(backdrop.scrollTop, lowest));
  dockApplyWidgetIfInTheWay();
  // On a narrow screen the widget stands at the bottom, where it could cover the field being typed in.
  if (document.activeElement === controlOf(field)) controlOf(field).scrollIntoView({ block: 'nearest' });
}

export function onFieldChanged(field: TextField): void {
  clearTimeout(timer);
  // When the timer fires, an export may have made another page current for the moment.
  const page = currentPage();
  timer = setTimeout(() => {
    if (certificates.pages.length === 1) return;
    if (isToShare(page, field)) showApplyWidget(field);
    else if (pendingField === field) hideApplyWidget();
  }, CHECK_AFTER_MS);
}

/** Answers the offer, and only for its own field: the others are still to be asked about. */
function close(isKept: boolean): void {
  const field = pendingField;
  if (!field) return;
  // Only for keys: on a phone, a focused text would bring up its keyboard.
  const isByKey = byId('cm-apply').querySelector(':focus-visible');
  if (isKept) baseOf(currentPage())[field] = currentPage()[field];
  hideApplyWidget();
  if (isByKey) controlOf(field).focus();
}

export const cmDismissApply = (): void => close(true);

export function cmApplyToThisPage(): void {
  close(true);
  const next = TEXT_FIELDS.find(field => isToShare(currentPage(), field));
  if (next) showApplyWidget(next);
}

/** Answers whether the current page has got a text that was changed on another. */
export function applyChanges(): boolean {
  if (!pendingField) return false;
  const before = JSON.stringify(textsOf(currentPage()));
  const changes: [TextField, string][] = [[pendingField, currentPage()[pendingField]], ...otherChanges()];
  for (const page of certificates.pages) {
    for (const [field, value] of changes) page[field] = baseOf(page)[field] = value;
  }
  close(false);
  renderPageTabs();
  return JSON.stringify(textsOf(currentPage())) !== before;
}
