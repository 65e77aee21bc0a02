import { startTimer } from '../tools/timer';
import { startPage } from './kit/start';

void startPage(startTimer);
