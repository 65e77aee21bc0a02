import '../core';
import '../ui';
import '../navigation';
import './classroom/lazy-actions';
import { retryImport } from '../core/retry-import';
import { loadSupportTools } from './classroom/bundles';
import { start } from './classroom/start';

// Messenger and its kin open links in a browser of their own, which loses sessions.
if (/FBAN|FBAV|Instagram|FB_IAB|FB4A|FB5A|FBIOS/.test(navigator.userAgent || navigator.vendor)) {
  void retryImport(() => import('../navigation/in-app-browser')).then(({ warnOfInAppBrowser }) =>
    warnOfInAppBrowser(),
  );
}

void start().then(loadSupportTools);
