/*
 * Hands the rubric set-up to `startTool`, which skips it on an unclaimed page.
 */
import { startRubrics } from '../tools/rubrics';
import { startTool } from './kit/start-tool';

startTool(startRubrics);
