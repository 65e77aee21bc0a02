/*
 * Starts the timer through the shared tool start.
 */
import { startTimer } from '../tools/timer';
import { startTool } from './kit/start-tool';

startTool(startTimer);
