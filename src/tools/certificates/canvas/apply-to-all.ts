import { type CertificatePage, FIELD_LABELS, type TextField } from '../../../domain/tools/certificate';
import { byId } from '../../../ui/elements';
import { controlOf, renderPageTabs } from '../form';
import { certificates, currentPage } from '../state';
import { canvasElement, floatBeside, hideFloating } from './floating';

const CHECK_AFTER_MS = 500;

/** Each page's texts as last accepted: a field that differs from them is offered to all pages. */
const base = new WeakMap<CertificatePage, Record<TextField, string>>();
let pendingField: TextField | undefined;
let timer: ReturnType<typeof setTimeout> | undefined;

export function takeBase(...pages: CertificatePage[]): void {
  for (const page of pages) base.set(page, { ...page });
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
  byId('cm-apply-text').textContent = `✏️ ${FIELD_LABELS[field]} changed`;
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
    if (page[field] !== base.get(page)?.[field]) showApplyWidget(field);
    else if (pendingField === field) hideApplyWidget();
  }, CHECK_AFTER_MS);
}

export function cmApplyToThisPage(): void {
  const field = pendingField;
  // Only for keys: on a phone, a focused text would bring up its keyboard.
  const isByKey = byId('cm-apply').querySelector(':focus-visible');
  takeBase(currentPage());
  hideApplyWidget();
  if (field && isByKey) controlOf(field).focus();
}

export const cmDismissApply = cmApplyToThisPage;

export function cmApplyToAll(): void {
  if (!pendingField) return;
  const value = currentPage()[pendingField];
  for (const page of certificates.pages) page[pendingField] = base.get(page)![pendingField] = value;
  cmApplyToThisPage();
  renderPageTabs();
}

/** For a page that is being left: it keeps the change that the widget offers. */
export function keepPendingField(): void {
  if (pendingField) base.get(currentPage())![pendingField] = currentPage()[pendingField];
  hideApplyWidget();
}
