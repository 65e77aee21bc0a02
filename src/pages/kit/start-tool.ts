import { listen, SIGN_OUT_CHANNEL } from '../../core/device/channel';
import { claimPage } from '../../core/device/owners';
import { loadAnew } from '../../core/session/signed-out';
import { startPage } from './start';

/** How a tool begins. What another teacher typed on this page goes first: the browser has it filled in again for anybody. */
export function startTool(setUp: () => unknown): void {
  if (!claimPage()) {
    loadAnew();
    return;
  }
  // A message drops a page from the browser's back/forward cache. At Back it begins anew then, with its fields filled in.
  listen(SIGN_OUT_CHANNEL, () => {});
  void startPage(setUp);
}
