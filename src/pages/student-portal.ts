import '../core';
import '../ui';
import '../navigation';
import '../student';
import { publishLater } from '../core/page';
import { studentSide } from './sides';
import { start } from './start';

// Whoever types faster than the line brings the rest waits for it after "Enter Lesson".
publishLater(studentSide, ['enterLesson']);

void start({ whileTyping: studentSide }).then(() => import('./offers'));
