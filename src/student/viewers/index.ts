/*
 * Gathers the viewers' functions into one object and publishes it, and derives the page's added
 * operations from that same object, so a new export in a spread module reaches both.
 */
import './viewers.css';
import { publish } from '../../core/page';
import * as directVideo from './direct-video';
import * as documentsViewer from './documents-viewer';
import * as logoutConfirmation from './logout-confirmation';
import { viewMaterial } from './material-viewer';
import * as takeAssessmentNow from './take-assessment-now';

const actions = {
  ...directVideo,
  ...documentsViewer,
  ...logoutConfirmation,
  ...takeAssessmentNow,
  viewMaterial,
};
type Actions = typeof actions;
declare module '../../core/page' {
  interface PageOperations extends Actions {}
}
publish(actions);
