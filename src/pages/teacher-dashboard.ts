import '../core';
import '../ui';
import '../navigation';
import '../accounts';
import './offers';
import { support } from './sides';
import { start } from './start';

void start().then(support);
