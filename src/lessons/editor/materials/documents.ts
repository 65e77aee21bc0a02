import fileIcon from 'icon:file-lines';
import { html, nothing, render } from 'lit-html';
import type { LessonDocument } from '../../../domain/lessons/lesson';
import { convertDocumentToEmbed } from '../../../domain/links';
import { formChanged, isUntouched, remember } from '../editor-form';
import { control, entryFrame, missingWords, readEntry, removeEntry, type Typed } from './material-entry';

let documentCounter = 0;

const container = () => document.getElementById('documents-container')!;
const entries = () => [...document.querySelectorAll<HTMLElement>('.document-field')];
const numberOf = (entry: HTMLElement) => Number(entry.id.slice('document-'.length));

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

type TypedDocument = Typed & { name: string; type: string };

function typedDocument(entry: HTMLElement): TypedDocument {
  return {
    name: control(entry, 'document-name').value.trim(),
    type: control(entry, 'document-type').value,
    source: control(entry, 'document-source').value,
    url: control(entry, 'document-url').value.trim(),
  };
}

const option = ([value, label]: [string, string]) => html`<option value=${value}>${label}</option>`;
const unknown = (value: string, known: Record<string, string>) =>
  value in known ? nothing : option([value, value]);

/** Teachers add documents from Google Drive; only those that came with a lesson can lie elsewhere. */
function view(entry: HTMLElement, { name, type, source, url }: TypedDocument, choosesSource: boolean) {
  const number = numberOf(entry);
  const service = source === 'googledrive' ? 'Google Drive' : 'OneDrive';
  const fields = html`
    <div class="field">
      <label for="document-name-${number}">Document Name</label>
      <input id="document-name-${number}" class="input document-name"
        placeholder=${choosesSource ? 'e.g., Chapter 1 Notes' : 'e.g., Chapter 1 Notes, Assignment Sheet'} />
    </div>
    <div class="field">
      <label for="document-type-${number}">Document Type</label>
      <select id="document-type-${number}" class="input document-type">
        ${Object.entries(choosesSource ? SHORT_TYPES : TYPES).map(option)} ${unknown(type, TYPES)}
      </select>
    </div>
    <div class="field" ?hidden=${!choosesSource}>
      <label for="document-source-${number}">Source</label>
      <select id="document-source-${number}" class="input document-source">
        ${Object.entries(SOURCES).map(option)} ${unknown(source, SOURCES)}
      </select>
    </div>
    <div class="field wide">
      <label for="document-url-${number}">${service} Share Link</label>
      <input id="document-url-${number}" class="input document-url" type="url"
        pattern="https?://.+" title="A web address that begins with https://"
        placeholder=${choosesSource ? 'Paste the share link here' : 'https://drive.google.com/file/d/FILE_ID/view'} />
      <p class="hint"><strong>How to get the link:</strong> Open file in ${service} → Share → Anyone with the link → Copy link</p>
    </div>
  `;
  return entryFrame({
    heading: `Document ${number}`,
    icon: fileIcon,
    missing: missingWords(entry, name, url, 'document', 'a name'),
    remove: () => removeDocumentField(number),
    fields,
  });
}

const draw = (entry: HTMLElement, typed = typedDocument(entry)) =>
  render(view(entry, typed, 'choosesSource' in entry.dataset), entry);

export const drawDocuments = (): void => entries().forEach(entry => void draw(entry));

function append(document_: Partial<LessonDocument>, choosesSource = false): HTMLElement {
  const { name = '', type = 'pdf', source = 'googledrive', url = '' } = document_;
  documentCounter += 1;
  const entry = document.createElement('div');
  entry.id = `document-${documentCounter}`;
  entry.className = 'document-field card stack';
  if (choosesSource) entry.dataset.choosesSource = '';
  draw(entry, { name, type, source, url });
  control(entry, 'document-name').value = name;
  control(entry, 'document-type').value = type;
  control(entry, 'document-source').value = source;
  control(entry, 'document-url').value = url;
  container().append(entry);
  return entry;
}

/** Shows these documents in place of those in the dialog. */
export function displayImportedMaterialsInUI(documents: LessonDocument[]): void {
  container().replaceChildren();
  documentCounter = 0;
  for (const record of documents) remember(append(record, true), record);
}

export function addDocumentField(): void {
  control(append({}), 'document-name').focus();
  formChanged();
}

export function removeDocumentField(number: number): void {
  removeEntry(`document-${number}`);
}

const embedLink = ({ source, url }: Typed) => convertDocumentToEmbed(url, source);

const read = (entry: HTMLElement) => readEntry<LessonDocument>(entry, typedDocument(entry), embedLink);

/** All entries, the half-filled ones too. */
export const typedDocuments = (): LessonDocument[] => entries().map(read);

export function getDocuments(): LessonDocument[] {
  const isComplete = (entry: HTMLElement) => {
    const { name, url } = typedDocument(entry);
    return Boolean(name && url) || isUntouched(entry);
  };
  return entries().filter(isComplete).map(read);
}
