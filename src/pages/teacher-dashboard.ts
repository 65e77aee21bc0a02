import '../core';
import '../ui';
import '../navigation';
import '../accounts';
import { teacherSide } from './sides';
import './offers';
import { start } from './start';

void start({ whileTyping: teacherSide });
