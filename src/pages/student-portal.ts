import '../core';
import '../ui';
import '../navigation';
import { studentSide } from './offers';
import { start } from './start';

void start(studentSide);
