import '../core';
import '../ui';
import '../navigation';
import './classroom/lazy-actions';
import { loadSupportTools } from './classroom/bundles';
import { start } from './classroom/start';

void start().then(loadSupportTools);
