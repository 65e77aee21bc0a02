/*
 * Publishes the exports of `rubrics.ts` except `startRubrics`, which importers receive directly.
 */
import { publish } from '../../core/page';
import * as rubrics from './rubrics';

const { startRubrics, ...actions } = rubrics;
publish(actions);

export { startRubrics };
