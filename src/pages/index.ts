import '../core';
import '../ui';
import '../navigation';
import { start } from './start';

void start();
