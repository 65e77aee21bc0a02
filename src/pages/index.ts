import '../core';
import '../ui';
import '../navigation';
import './classroom/lazy-actions';
import { publishLater } from '../core/page';
import { startLanding } from '../shell/landing';
import { loadSupportTools } from './classroom/bundles';
import { start } from './classroom/start';
import { loadShell } from './kit/shell';

// The search button is on screen before the shell is here.
publishLater(loadShell, ['toggleCommandPalette']);
startLanding();

void start().then(loadSupportTools);
