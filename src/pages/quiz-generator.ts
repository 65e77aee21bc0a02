import { startQuiz } from '../tools/quiz';
import { startPage } from './kit/start';

void startPage(startQuiz);
