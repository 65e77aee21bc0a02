import '../core';
import '../ui';
import '../navigation';
import './offers';
import { support } from './sides';
import { start } from './start';

// Messenger and its kin open links in a browser of their own, which loses sessions.
if (/FBAN|FBAV|Instagram|FB_IAB|FB4A|FB5A|FBIOS/.test(navigator.userAgent || navigator.vendor)) {
  void import('../navigation/in-app-browser').then(({ warnOfInAppBrowser }) => warnOfInAppBrowser());
}

void start().then(support);
