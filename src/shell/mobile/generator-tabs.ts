/*
 * Gives a generator page two tabs that switch between its form and its preview. The choice lives
 * in classes on the body, which the styles read together with the class that each panel gets here.
 * The tab buttons and the published operations run the same two functions.
 */
import { publish } from '../../core/page';
import { elementOf } from '../markup';
import markup from './generator-tabs.html?markup';

declare module '../../core/page' {
  interface PageOperations {
    /** only on a page with generator tabs */
    ovranaShowMobilePreview?(): void;
    ovranaShowMobileForm?(): void;
  }
}

type View = 'form' | 'preview';

const BUTTONS: Record<View, string> = { form: 'tabBtnForm', preview: 'tabBtnPreview' };

const panelOf = (view: View) =>
  document.querySelector(
    `.generator-${view}-panel, #exemplar-${view}-panel, #sivra-${view}-panel, #ppt-${view}-panel`,
  );

function mark(chosen: View): void {
  for (const [view, id] of Object.entries(BUTTONS)) {
    const button = document.getElementById(id)!;
    document.body.classList.toggle(`mobile-view-${view}-active`, view === chosen);
    button.classList.toggle('active', view === chosen);
    button.setAttribute('aria-pressed', String(view === chosen));
  }
}

function choose(view: View): void {
  mark(view);
  scrollTo({ top: 0, behavior: 'smooth' });
}

/** On a narrow screen a generator shows its form or its preview, one at a time. */
export function initGeneratorMobileTabs(): void {
  const form = panelOf('form');
  const preview = panelOf('preview');
  // Without both panels nothing is inserted or published, so callers must expect the operations to
  // be absent.
  if (!form || !preview) return;
  form.classList.add('generator-form-panel');
  preview.classList.add('generator-preview-panel');

  const tabs = elementOf(markup);
  const bar = document.querySelector('.page-bar') ?? document.querySelector('header');
  if (bar) bar.after(tabs);
  else document.body.prepend(tabs);
  document.body.classList.add('generator-page');
  // Only after the tabs are in the document, since the buttons are looked up by id. Unlike
  // `choose`, it leaves the scroll position alone.
  mark('form');

  const ovranaShowMobileForm = () => choose('form');
  const ovranaShowMobilePreview = () => choose('preview');
  document.getElementById(BUTTONS.form)!.addEventListener('click', ovranaShowMobileForm);
  document.getElementById(BUTTONS.preview)!.addEventListener('click', ovranaShowMobilePreview);
  publish({ ovranaShowMobileForm, ovranaShowMobilePreview });
}
