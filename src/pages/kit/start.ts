import { listenForActions, run } from '../../core/actions';
import { isStorageBlocked } from '../../core/device/browser-storage';
import '../../core/older-browsers';
import { publish } from '../../core/page';
import { retryImport } from '../../core/retry-import';
import { preventAccidentalInput } from '../../ui/accidental-input';
import { initializeModalOverlayHandler, listenForDialogKeys } from '../../ui/dialogs/dialog';
import { toggleTheme, updateThemeIcon } from '../../ui/theme';
import { followTranslation } from '../../ui/translated-text';
import { hideGlobalLoader } from '../../ui/waiting/busy';
import { listenForSlowImports } from '../../ui/waiting/import-notice';
import { loadShell } from './shell';

/** The portal fetches the shell once its student has all that is needed; the style guide has none. */
const WITHOUT_SHELL = ['student-portal', 'design-preview'];

/** Messenger and similar apps open links in a browser of their own, which loses sessions and saves no files. */
const IN_APP = /FBAN|FBAV|Instagram|FB_IAB|FB4A|FB5A|FBIOS/;

/** A warning that can't be fetched leaves the page usable. */
const loadWarning = <T>(load: () => Promise<T>, show: (module: T) => void): unknown =>
  retryImport(load, { silent: true }).then(show, () => {});

/**
 * How every page begins. `setUp` is the page's own start; a control that was pressed before the script
 * arrived runs after it.
 */
export async function startPage(setUp: () => unknown = () => {}): Promise<void> {
  document.documentElement.hidden = false;
  publish({ toggleTheme });
  updateThemeIcon();
  followTranslation();
  const pressed = window.__ovrPressed?.();
  listenForActions();
  preventAccidentalInput();
  listenForDialogKeys();
  initializeModalOverlayHandler();
  listenForSlowImports();
  if (isStorageBlocked()) {
    loadWarning(
      () => import('./blocked-site-data'),
      ({ warnOfBlockedSiteData }) => warnOfBlockedSiteData(),
    );
  }
  try {
    await setUp();
  } finally {
    hideGlobalLoader();
    const page = document.documentElement.dataset.page ?? '';
    if (IN_APP.test(navigator.userAgent || navigator.vendor)) {
      loadWarning(
        () => import('../../shell/in-app-browser'),
        ({ warnOfInAppBrowser }) => warnOfInAppBrowser(page),
      );
    }
    if (page && !WITHOUT_SHELL.includes(page)) void loadShell();
  }
  if (pressed) run(pressed);
}
