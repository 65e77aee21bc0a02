/*
 * Draws the question pages of the lesson editor with lit-html and adds, removes, switches and
 * fills them. The state lies in the document itself: the chosen type in a page's select, the shown
 * area in `data-tab`, the place in `data-page`, and the page in view in the class `active`.
 * Functions change that state first and then draw again from it, one page through `drawPage` or
 * all pages and tabs through `renumberPages`. Adding or removing a page ends in `formChanged`,
 * while `populatePages` fills the dialog without calling it.
 */
import checkIcon from 'icon:check';
import copyIcon from 'icon:copy';
import eyeIcon from 'icon:eye';
import fileIcon from 'icon:file-lines';
import trash from 'icon:trash';
import { html, nothing, render } from 'lit-html';
import { readPrintedTest } from '../../../domain/question-format/printed-test';
import { PAGE_TYPE_NAMES, type PageType, type QuestionPage } from '../../../domain/question-format/question';
import { pagesWithText, QUESTION_TYPES, readPage } from '../../../domain/question-format/question-types';
import { formChanged, remember } from '../editor-form';
import {
  AREAS,
  areaType,
  builderPages,
  numberOf,
  pageAt,
  pagesContainer,
  previewIds,
  questionArea,
  typeOf,
} from './builder-pages';
import { previewPage } from './previews';
import { copySampleFormat } from './sample-format';

const tabs = () => document.getElementById('pages-tabs')!;

const essayNote = html`<p class="notice info instructions-warning"><strong>Note:</strong> Essay questions require manual grading. Students will submit their answers, and you'll need to review and assign scores in the results section.</p>`;

/** The text area of one type, with what helps to fill it; beside it what the text reads as. */
function area(type: PageType, pageType: PageType, number: number, isActive: boolean) {
  // Page types can share an area, and then heading, placeholder and rules come from the page's own
  // type. A `true-false` page, for example, uses the same box as multiple-choice questions but
  // shows its own rules.
  const formatType = type === areaType(pageType) ? pageType : type;
  const format = QUESTION_TYPES[formatType];
  const preview = previewIds(type, number);
  return html`
    <div id="${type}-tab-${number}" class="assessment-tab-content ${isActive ? 'active' : ''}">
      <div class="stack">
        <div class="field">
          <label for="${format.input}-${number}">${format.heading}</label>
          <textarea id="${format.input}-${number}" class="input" rows="12" autocorrect="off" spellcheck="false" placeholder=${format.placeholder}></textarea>
        </div>
        <div class="row question-tools">
          <button class="btn" type="button" @click=${() => previewPage(number)}>${eyeIcon} Preview Questions</button>
          <button class="btn" type="button" @click=${(event: Event) => copySampleFormat(formatType, event.currentTarget as HTMLButtonElement)}><span>${copyIcon} Copy Sample Format</span><span hidden>${checkIcon} Copied!</span></button>
        </div>
        <details class="format-guide">
          <summary>📋 Format Rules:</summary>
          <ul>
            ${format.rules.map(({ caption, text }) => html`<li>${caption ? html`<strong>${caption}:</strong> ` : nothing}${text}</li>`)}
            <li>Students get the questions in different orders: a reading passage must stand in each question that needs it</li>
          </ul>
        </details>
        ${type === 'essay' ? essayNote : nothing}
      </div>
      <div class="stack">
        <div class="question-check stack" role="status"></div>
        <section id=${preview.box} class="question-preview" tabindex="0" aria-label="Preview of Page ${number}" hidden>
          <h5>📋 Preview - How Students Will See:</h5>
          <div id=${preview.content} class="stack"></div>
        </section>
      </div>
    </div>
  `;
}

/**
 * Draws a page for its place, the first time or again. lit-html changes only bindings that differ,
 * and the values of the text areas and the select aren't bound, so what was typed and chosen stays
 * when the number changes.
 */
function drawPage(page: HTMLElement, number: number): void {
  page.dataset.page = String(number);
  const type = typeOf(page);
  // Only the first drawing sets the tab; later ones keep what `switchAssessmentTab` stored.
  page.dataset.tab ??= type;
  const view = html`
    <div class="page-header row apart">
      <h4>Page ${number} Assessment</h4>
      <button class="btn btn-danger remove-page" type="button" @click=${() => removePage(number)}>${trash} Remove Page</button>
    </div>
    <div class="field">
      <label for="assessment-type-${number}">Select Assessment Type for This Page</label>
      <select id="assessment-type-${number}" class="input" required @change=${() => switchAssessmentType(number)}>
        ${Object.entries(PAGE_TYPE_NAMES).map(([value, label]) => html`<option value=${value}>${label}</option>`)}
      </select>
      <p class="hint">All questions on this page will be of the selected type</p>
    </div>
    ${AREAS.map(one => area(one, type, number, one === page.dataset.tab))}
  `;
  render(view, page);
}

export function createPageContent(number: number): HTMLElement {
  const page = document.createElement('div');
  page.className = 'assessment-page stack';
  drawPage(page, number);
  return page;
}

/** Pages are known by their place: after a removal all parts of the others move up with them. */
export function renumberPages(): void {
  const pages = builderPages();
  // If the second of three pages is removed, the third comes to index 1 and is drawn as page 2:
  // `assessment-type-3` becomes `assessment-type-2`, and its buttons act on page 2.
  pages.forEach((page, index) => void drawPage(page, index + 1));
  const view = pages.map((page, index) => {
    // The tabs take this class as they find it, so callers must set it before they renumber.
    const isActive = page.classList.contains('active');
    return html`<button class="btn page-tab ${isActive ? 'active' : ''}" type="button" data-page=${index + 1}
      aria-pressed=${isActive} @click=${() => switchPage(index + 1)}>${fileIcon} Page ${index + 1}</button>`;
  });
  render(view, tabs());
  updateRemoveButtons();
}

/** A single page can't be removed. */
export function updateRemoveButtons(): void {
  // Counts the buttons in the document, so it has to run after a page was added or removed. The
  // page template doesn't bind `hidden`, and drawing a page again would not correct it.
  const buttons = document.querySelectorAll<HTMLElement>('.remove-page');
  for (const button of buttons) button.hidden = buttons.length === 1;
}

export function switchPage(number: number): void {
  for (const page of builderPages()) page.classList.toggle('active', numberOf(page) === number);
  renumberPages();
}

/**
 * Adds a page at the end, but neither activates it nor draws its tab; callers finish with
 * `switchPage`.
 */
export function appendPage(type: PageType = 'multiple-choice', text = ''): HTMLElement {
  const page = createPageContent(builderPages().length + 1);
  // The page must be in the document before its type is chosen, because `switchAssessmentType`
  // looks it up by number.
  pagesContainer().append(page);
  choosePageType(page, type);
  // Comes after the choice of type, which decides what area the text belongs in.
  questionArea(page).value = text;
  return page;
}

export function addNewPage(): void {
  switchPage(numberOf(appendPage()));
  formChanged();
}

export function removePage(number: number): void {
  if (builderPages().length <= 1) {
    alert('You must have at least one assessment page!');
    return;
  }
  if (!confirm(`Are you sure you want to remove Page ${number}?`)) return;
  const page = pageAt(number);
  // Asked while the page is still there. The first page comes into view only if the removed one
  // was in view.
  const wasShown = page?.classList.contains('active');
  page?.remove();
  if (wasShown) pageAt(1)?.classList.add('active');
  renumberPages();
  // The clicked button is gone with its page, so the focus moves to the tab of the page in view.
  tabs().querySelector<HTMLElement>('.active')?.focus();
  formChanged();
}

export function switchAssessmentTab(tabName: string, number = 1): void {
  const page = pageAt(number);
  if (!page) return;
  page.dataset.tab = tabName;
  drawPage(page, number);
}

/**
 * Draws again even if the old and new type share an area, because the format rules change with the
 * type.
 */
export function switchAssessmentType(number: number): void {
  const page = pageAt(number);
  if (page) switchAssessmentTab(areaType(typeOf(page)), number);
}

/**
 * A value set by script fires no `change` event, so the switch has to be called here.
 */
export function choosePageType(page: HTMLElement, type: PageType): void {
  page.querySelector('select')!.value = type;
  switchAssessmentType(numberOf(page));
}

/** Makes what is written under another type part of the lesson: under the chosen type, if it was pasted before that choice. */
export function addOtherType(page: HTMLElement, type: PageType): void {
  const otherArea = questionArea(page, type);
  const { value } = otherArea;
  const isOfType = /^(?:A\)|MATCH:|ENUM:)/im.test(value) || readPage(type, value).questions.length > 0;
  let pageOfType = page;
  // If the chosen type has text already, the other text gets a page of its own. If not, the page
  // takes the other type when the text fits it; otherwise the text is read anew as the chosen
  // type.
  if (questionArea(page).value.trim()) pageOfType = appendPage(type, value);
  else if (isOfType) choosePageType(page, type);
  else questionArea(page).value = readPrintedTest(value, typeOf(page));
  // Once the page has taken the other type, both are the same area, and emptying it would lose the
  // text.
  if (questionArea(pageOfType) !== otherArea) otherArea.value = '';
  switchPage(numberOf(pageOfType));
  questionArea(pageOfType).focus();
  formChanged();
}

/** Empties the builder. */
export function clearPages(): void {
  pagesContainer().replaceChildren();
  renumberPages();
}

/**
 * Shows these pages in place of those in the dialog. Questions without text are written out as text. They
 * are saved as they came unless somebody changes the page; `keepAll` holds for pages with text too.
 */
export function populatePages(pages: QuestionPage[], keepAll: boolean): void {
  clearPages();
  for (const source of pages) {
    const withText = pagesWithText([source]);
    // One source can become several pages. If it yields none with text, it is shown as it is and
    // not dropped.
    for (const shown of withText.length ? withText : [source]) {
      const page = appendPage(shown.type as PageType, shown.questionsText);
      // Looks at the source, because `shown` may carry text that was only written out from its
      // questions.
      const hasText = Boolean(source.questionsText?.trim());
      if (shown.questions?.length && (keepAll || !hasText)) {
        remember(page, hasText ? source : { ...shown, questionsText: '' });
      }
    }
  }
  switchPage(1);
}

/** The pages of a lesson file. */
export const populateImportedAssessmentPages = (pages: QuestionPage[]): void => populatePages(pages, true);
