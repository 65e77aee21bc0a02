import { publish } from '../../core/page';
import { AppSettings } from './app-settings';

export { AppSettings };

declare module '../../core/page' {
  interface PageOperations {
    /** absent on pages that no lock concerns */
    AppSettings?: typeof AppSettings;
  }
}

publish({ AppSettings });
