import { publish } from '../core/page';
import * as busy from './busy';
import { closeModal, initializeModalOverlayHandler, openModal, resetModalStyles } from './dialog';
import * as helpers from './helpers';
import * as messages from './messages';
import { setButtonLoading } from './submit-button';
import * as theme from './theme';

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
