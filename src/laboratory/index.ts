import { render } from 'lit-html';
import { retryImport } from '../core/retry-import';
import { addToFacade, DEFAULT_ROOT } from './facade';
import { importFailureLine, loadingLine } from './loading-line';

/** Stands in until the engine has been fetched; the engine's own `init` then takes its place. */
async function init(containerId?: string): Promise<void> {
  const root = document.getElementById(containerId || DEFAULT_ROOT);
  if (root) render(loadingLine('Loading laboratory...'), root);
  const engine = await retryImport(() => import('./engine'), { silent: true }).catch((error: Error) => {
    if (root)
      render(
        importFailureLine(error, error.message, () => init(containerId)),
        root,
      );
  });
  await engine?.init(containerId);
}

addToFacade({ init });
