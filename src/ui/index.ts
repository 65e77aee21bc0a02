/*
 * Gathers the functions of several modules into one object and hands it to `publish`. The typing
 * of `PageOperations` is derived from that object, so an export added to a spread module appears
 * in both.
 */
import { publish } from '../core/page';
import { closeModal, initializeModalOverlayHandler, openModal, resetModalStyles } from './dialogs/dialog';
import * as helpers from './helpers';
import * as messages from './messages';
import * as theme from './theme';
import * as busy from './waiting/busy';
import { setButtonLoading } from './waiting/submit-button';

const actions = {
  ...busy,
  ...helpers,
  ...messages,
  ...theme,
  setButtonLoading,
  openModal,
  closeModal,
  resetModalStyles,
  initializeModalOverlayHandler,
};

type Actions = typeof actions;
declare module '../core/page' {
  interface PageOperations extends Actions {}
}

publish(actions);
