import { startRubrics } from '../tools/rubrics';
import { startPage } from './kit/start';

void startPage(startRubrics);
