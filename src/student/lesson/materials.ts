/*
 * Shows a lesson's documents as cards and opens them in a new tab. loadMaterials draws the cards,
 * and each button holds on to its own document; openMaterial instead looks one up by its place in
 * the current session's lesson. Both end in openInTab, which picks the address or tells the
 * student that there is none.
 */
import external from 'icon:arrow-up-right-from-square';
import file from 'icon:file';
import excel from 'icon:file-excel';
import image from 'icon:file-image';
import pdf from 'icon:file-pdf';
import powerpoint from 'icon:file-powerpoint';
import word from 'icon:file-word';
import { html, render, type TemplateResult } from 'lit-html';
import { currentSession } from '../../core/session/session';
import type { LessonDocument } from '../../domain/lessons/lesson';
import { safeAddress } from '../../domain/links';
import { showToastNotification } from '../../ui/messages';

const TYPES: Record<string, [icon: TemplateResult, label: string]> = {
  pdf: [pdf, 'PDF Document'],
  word: [word, 'Word Document'],
  powerpoint: [powerpoint, 'PowerPoint Presentation'],
  excel: [excel, 'Excel Spreadsheet'],
  image: [image, 'Image File'],
};

/**
 * A missing type becomes the text "undefined", matches no key and gets the plain file icon.
 */
export const getMaterialIcon = (type: unknown): TemplateResult => TYPES[String(type)]?.[0] ?? file;
export const getMaterialTypeLabel = (type: unknown): string => TYPES[String(type)]?.[1] ?? 'File';

/** The lesson can be read anew while its cards stand: each opens what it names. */
export function loadMaterials(materials: LessonDocument[]): void {
  // An empty array passes this check: the section is shown with an empty list, so a caller that
  // wants it hidden has to test the length first.
  const list = document.getElementById('materials-list');
  if (!Array.isArray(materials) || !list) {
    console.warn('⚠️ There are no materials, or no place for them');
    return;
  }
  document.getElementById('materials-section')?.toggleAttribute('hidden', false);
  const cards = materials.map(
    material => html`
      <li class="card material-card">
        ${getMaterialIcon(material.type)}
        <div>
          <h3>${material.name}</h3>
          <p class="hint">${getMaterialTypeLabel(material.type)}</p>
        </div>
        <button class="btn" type="button" aria-label="Open ${material.name}" @click=${() => openInTab(material)}>
          Open ${external}
        </button>
      </li>
    `,
  );
  // Rendering into the same list again updates the cards that stand there and does not append a
  // second set.
  render(cards, list);
}

function openInTab({ embedUrl, url }: LessonDocument): void {
  // The embed address goes first; the plain one is used only when safeAddress gives null or
  // undefined for it.
  const address = safeAddress(embedUrl) ?? safeAddress(url);
  // With noopener the return value is null even on success, so it cannot tell whether a tab was
  // opened.
  if (address) open(address, '_blank', 'noopener,noreferrer');
  else showToastNotification('❌ This document cannot be opened because it has no URL.', 'error');
}

export function openMaterial(index: number | string): void {
  // The index may come as text: "1" finds the second document. One out of range, or no number at
  // all, finds none and is only logged.
  const material = currentSession.lesson?.documents?.[Number(index)];
  if (material) openInTab(material);
  else console.error('❌ This lesson has no such material');
}
