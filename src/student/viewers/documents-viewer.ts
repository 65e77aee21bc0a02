/*
 * Lists a lesson's documents in an overlay and opens a chosen one, either in a frame over the
 * window or, on phones and narrow windows, in a new tab. The button passes the session's documents
 * to the list, which keeps them in `currentDocuments` until it closes; a card then hands on only
 * its index. Opening by index falls back to the session's lesson when no list is open, so it also
 * works without the list.
 */
import external from 'icon:arrow-up-right-from-square';
import expand from 'icon:expand';
import file from 'icon:file-lines';
import warning from 'icon:triangle-exclamation';
import { html, render } from 'lit-html';
import { currentSession } from '../../core/session/session';
import type { LessonDocument } from '../../domain/lessons/lesson';
import { documentFrameAddress, documentViewerAddress, safeAddress } from '../../domain/links';
import { isMobileDevice } from '../../ui/helpers';
import { showToastNotification } from '../../ui/messages';
import { getMaterialIcon, getMaterialTypeLabel } from '../lesson/materials';
import { openOverlay } from './overlay';

/**
 * The limit is inclusive: 768 is small, 769 is not. It is measured at each call, so an open list
 * keeps the backdrop choice it started with.
 */
const isSmallScreen = () => innerWidth <= 768;

let currentDocuments: LessonDocument[] | null = null;

export function showDocumentsButton(): void {
  let button = document.getElementById('view-documents-btn');
  if (!button) {
    button = document.createElement('button');
    button.id = 'view-documents-btn';
    button.className = 'btn btn-primary';
    // The lesson is read at the click, not when the button is made, so the one button kept in the
    // body also serves a lesson loaded later.
    button.addEventListener('click', () => showDocumentsViewer(currentSession.lesson?.documents ?? []));
    render(html`${file} View Learning Materials`, button);
    document.body.append(button);
  }
  button.hidden = false;
}

export function showDocumentsViewer(documents: LessonDocument[]): void {
  if (!documents?.length) {
    showToastNotification('📭 No learning materials available for this lesson.', 'info');
    return;
  }
  currentDocuments = documents;
  const cards = documents.map(
    ({ name, type }, index) => html`
      <li class="card stack">
        <h3>${getMaterialIcon(type)} ${name}</h3>
        <p class="hint">${getMaterialTypeLabel(type)}</p>
        <button class="btn btn-wide" type="button" @click=${() => viewDocumentFullscreen(index)}>
          ${expand} Open Document
        </button>
      </li>
    `,
  );
  openOverlay(
    'documents-viewer-modal',
    close => html`
      <div class="viewer-header row">
        <h2>${file} Learning Materials</h2>
        <button id="close-documents-modal" class="btn" type="button" @click=${close}>Close</button>
      </div>
      <ul class="content columns">${cards}</ul>
    `,
    {
      label: 'Learning Materials',
      closesOnEscape: true,
      closesOnBackdrop: !isSmallScreen(),
      fadeMs: 300,
      onClosed: () => {
        currentDocuments = null;
      },
    },
  );
}

/** Phones show a document better in a tab of its own than in a frame. */
function openInViewer(link: string): void {
  // Asking `open` for `noopener` would make it return null even on success, and a blocked popup
  // could not be told apart; hence the opener is cut afterwards.
  const tab = open(documentViewerAddress(link, false), '_blank');
  if (tab) tab.opener = null;
  else showToastNotification('🚫 Popup blocked. Please allow popups to view the document.', 'error');
}

export function viewDocumentFullscreen(index: number | string): void {
  // An index given as text, such as '1', becomes 1; one past the end gives undefined and stops at
  // the error below.
  const material = (currentDocuments ?? currentSession.lesson?.documents ?? [])[Number(index)];
  const link = safeAddress(material?.url);
  // A document may have either address or both. The tab and the link prefer `link`, the frame
  // prefers `frameLink`, and each falls back on the other; the check below guarantees one of them,
  // which the `!` assertions rely on.
  const frameLink = material && safeAddress(documentFrameAddress(material));
  if (!material || !(link || frameLink)) {
    console.error('❌ This lesson has no such document, or it has no link');
    return;
  }
  if (isMobileDevice() || isSmallScreen()) {
    openInViewer(link ?? frameLink!);
    return;
  }

  /** Gone after the first load; a link in the framed page leads to another one. */
  const loadingNote = () => document.querySelector<HTMLElement>('.document-fullscreen-modal .viewer-loading');
  const loaded = () => loadingNote()?.remove();
  const failed = () => {
    const note = loadingNote();
    if (note) render(html`${warning} Failed to load document. Try "Open in New Tab"`, note);
  };
  openOverlay(
    'document-fullscreen-modal',
    close => html`
      <div class="viewer-header row">
        <h2>${file} ${material.name}</h2>
        <a class="btn" href=${link ?? frameLink!} target="_blank" rel="noopener noreferrer">
          ${external} Open in New Tab
        </a>
        <button id="doc-close-btn" class="btn" type="button" @click=${close}>Close</button>
      </div>
      <p class="viewer-loading" role="status"><span class="spinner"></span> Loading document...</p>
      <iframe
        title=${material.name}
        src=${frameLink ?? link!}
        allow="autoplay; fullscreen"
        allowfullscreen
        @load=${loaded}
        @error=${failed}
      ></iframe>
      <p class="viewer-note">If document doesn't load, click "Open in New Tab"</p>
    `,
    { label: material.name, closesOnEscape: true, closesOnBackdrop: true, fadeMs: 200 },
  );
}
