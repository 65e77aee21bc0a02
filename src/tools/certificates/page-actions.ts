/*
 * Carries out the page buttons: switching, adding, deleting, restyling and applying changes to
 * all. Adding, deleting and restyling record history before they touch `certificates`, then redraw
 * what depends on it; merely switching records nothing. Indexes may arrive as strings from
 * `data-arg`, hence the `Number` calls.
 */
import { createPage, MAX_PAGES, type SizeId } from '../../domain/tools/certificate';
import type { TemplateId } from '../../domain/tools/certificate-templates';
import { applyChanges, onChanged } from './canvas/apply-to-all';
import { cmRebuildCanvas, showCurrentPage } from './canvas/canvas';
import { loadPageToForm, markTemplateAndSize } from './form';
import { pushHistory } from './history';
import { certificates, currentPage, keepCurrentInRange } from './state';

export function cmSwitchPage(index: number | string): void {
  if (Number(index) === certificates.current) return;
  certificates.current = Number(index);
  showCurrentPage();
}

export function cmAddPage(): void {
  if (certificates.pages.length >= MAX_PAGES) {
    alert(`Maximum ${MAX_PAGES} pages allowed.`);
    return;
  }
  pushHistory();
  // The new page starts from the current one's values with an empty name. `push` returns the new
  // length, so one less is its index: a third page is opened as 2.
  cmSwitchPage(certificates.pages.push(createPage({ ...currentPage(), name: '' })) - 1);
}

export function cmDeletePage(index: number | string): void {
  if (certificates.pages.length === 1) alert('Cannot delete the only page.');
  else if (confirm(`Delete page ${Number(index) + 1}?`)) {
    pushHistory();
    certificates.pages.splice(Number(index), 1);
    // Deleting the last page while it is shown leaves `current` one past the end.
    keepCurrentInRange();
    showCurrentPage();
  }
}

function changeLook(part: 'template' | 'size', value: TemplateId | SizeId): void {
  pushHistory();
  const before = currentPage()[part];
  markTemplateAndSize(Object.assign(currentPage(), { [part]: value }));
  cmRebuildCanvas();
  onChanged(part, before);
}

export const cmSetTemplate = (template: TemplateId): void => changeLook('template', template);
export const cmSetSize = (size: SizeId): void => changeLook('size', size);

export function cmApplyToAll(): void {
  if (!applyChanges()) return;
  loadPageToForm(certificates.current);
  cmRebuildCanvas();
}
