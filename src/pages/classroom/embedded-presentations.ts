import { retryImport } from '../../core/retry-import';

/** Fetches the presentation generator with its markup, and puts it into the tools section. */
export async function loadPresentations(): Promise<void> {
  const [{ default: generator }, { default: slideshow }] = await Promise.all([
    // `index` and `student-portal` carry the same copy.
    retryImport(() =>
      document.documentElement.dataset.page === 'teacher-dashboard'
        ? import('../../presentations/generator.html?markup&page=teacher-dashboard')
        : import('../../presentations/generator.html?markup&page=index'),
    ),
    retryImport(() => import('../../presentations/slideshow/slideshow.html?markup')),
  ]);
  if (!document.getElementById('ppt-input-panel')) {
    const parse = (markup: string) => document.createRange().createContextualFragment(markup);
    document.getElementById('ppt-generator-app')?.append(parse(generator));
    document.body.append(parse(slideshow));
  }
  // Last: once its actions are published, nobody waits for the markup any more.
  await retryImport(() => import('../../presentations'));
}
