/*
 * Supplies the document-specific part of the lesson dialog: the fields of an entry, its choices
 * and the making of its embed link. The shared list calls `controls` on each draw and reads the
 * fields back by class, so every key of `blank` needs a control with the class `document-` plus
 * that key.
 */
import fileIcon from 'icon:file-lines';
import { html } from 'lit-html';
import type { LessonDocument } from '../../../domain/lessons/lesson';
import { convertDocumentToEmbed } from '../../../domain/links';
import { materialList, options } from './material-list';

/**
 * The keys are the values kept in a lesson. A type not listed here, say `zip`, gets an extra
 * option labelled `zip`, so it survives being shown and read.
 */
const TYPES: Record<string, string> = {
  pdf: '📄 PDF Document',
  word: '📝 Word Document (.docx)',
  powerpoint: '📊 PowerPoint Presentation (.pptx)',
  excel: '📈 Excel Spreadsheet (.xlsx)',
  image: '🖼️ Image (JPG, PNG)',
  text: '📃 Text File',
  other: '📎 Other',
};

/** A document that came with a lesson has one more field in its row, and shorter labels. */
const SHORT_TYPES = { ...TYPES, powerpoint: '📊 PowerPoint (.pptx)', image: '🖼️ Image', other: '📦 Other' };

const SOURCES: Record<string, string> = { googledrive: '🔵 Google Drive', onedrive: '🔷 OneDrive' };

type TypedDocument = Pick<Required<LessonDocument>, 'name' | 'type' | 'source' | 'url'>;

/** Teachers add documents from Google Drive; only those that came with a lesson can lie elsewhere. */
function controls(number: number, { type, source }: TypedDocument, choosesSource: boolean) {
  // Any source but `googledrive`, even an unlisted one, gets the OneDrive wording.
  const service = source === 'googledrive' ? 'Google Drive' : 'OneDrive';
  // No values are set here: the list fills the inputs once, after the first draw, so a redraw
  // leaves typed text alone. The source field is hidden rather than left out, because reading an
  // entry takes its value every time.
  return html`
    <div class="field">
      <label for="document-name-${number}">Document Name</label>
      <input id="document-name-${number}" class="input document-name"
        placeholder=${choosesSource ? 'e.g., Chapter 1 Notes' : 'e.g., Chapter 1 Notes, Assignment Sheet'} />
    </div>
    <div class="field">
      <label for="document-type-${number}">Document Type</label>
      <select id="document-type-${number}" class="input document-type">
        ${options(choosesSource ? SHORT_TYPES : TYPES, type)}
      </select>
    </div>
    <div class="field" ?hidden=${!choosesSource}>
      <label for="document-source-${number}">Source</label>
      <select id="document-source-${number}" class="input document-source">${options(SOURCES, source)}</select>
    </div>
    <div class="field wide">
      <label for="document-url-${number}">${service} Share Link</label>
      <input id="document-url-${number}" class="input document-url" type="url"
        pattern="https?://.+" title="A web address that begins with https://"
        placeholder=${choosesSource ? 'Paste the share link here' : 'https://drive.google.com/file/d/FILE_ID/view'} />
      <p class="hint"><strong>How to get the link:</strong> Open file in ${service} → Share → Anyone with the link → Copy link</p>
    </div>
  `;
}

export const documentList = materialList<TypedDocument, LessonDocument>({
  kind: 'Document',
  icon: fileIcon,
  named: 'name',
  blank: { name: '', type: 'pdf', source: 'googledrive', url: '' },
  controls,
  // Runs when the link or source differs from the record that filled the entry, or when that
  // record has no embed link. Switching only the source therefore converts the same link again.
  embedLink: ({ source, url }) => convertDocumentToEmbed(url, source),
});
