/*
 * Publishes the exports of `quiz.ts` except `startQuiz`, together with `qgRemoveFile`, and hands
 * `startQuiz` on to importers.
 */
import { publish } from '../../core/page';
import { qgRemoveFile } from './attachments';
import * as quiz from './quiz';

const { startQuiz, ...controls } = quiz;
publish({ ...controls, qgRemoveFile });

export { startQuiz };
