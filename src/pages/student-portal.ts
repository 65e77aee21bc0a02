import '../core';
import '../ui';
import '../navigation';
import '../student';
import { studentSide } from './offers';
import { start } from './start';

void start(studentSide);
