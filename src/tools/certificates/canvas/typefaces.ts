/*
 * Loads the stylesheet of the typefaces on demand, through retryImport.
 */
import { retryImport } from '../../../core/retry-import';

export const loadTypefaces = (silent = false): Promise<unknown> =>
  retryImport(() => import('./typefaces.css'), { silent });
