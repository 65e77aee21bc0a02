import '../core';
import '../ui';
import '../navigation';
import { teacherSide } from './offers';
import { start } from './start';

void start(teacherSide);
