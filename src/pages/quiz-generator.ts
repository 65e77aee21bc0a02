/*
 * Hands the quiz set-up to `startTool`, which skips it on an unclaimed page.
 */
import { startQuiz } from '../tools/quiz';
import { startTool } from './kit/start-tool';

startTool(startQuiz);
