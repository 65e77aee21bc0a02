/*
 * Runs the common page start with no set-up of its own.
 */
import { startPage } from './kit/start';

void startPage();
