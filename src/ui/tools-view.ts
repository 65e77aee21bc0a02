import { findById, setShown } from './elements';
import { focusHeading } from './focus-heading';
import { keepFocus } from './keep-focus';

const VIEWS = ['ppt-tools-menu', 'ppt-generator-app', 'lp-generator-app'] as const;

/** The tools section shows one thing at a time: its cards, or one of the two embedded generators. */
export function showToolsView(view: (typeof VIEWS)[number]): void {
  const isOpened = findById(view)?.hidden;
  keepFocus(
    () => {
      for (const id of VIEWS) setShown(id, id === view);
    },
    () => focusHeading(findById(view)),
  );
  // The control that was pressed may lie far down the page, below the head of what it opens.
  if (isOpened) scrollTo(0, 0);
}
