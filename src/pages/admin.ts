/*
 * Starts the admin console through the shared page start.
 */
import { startConsole } from '../admin/console';
import { startPage } from './kit/start';

void startPage(startConsole);
