import type { BattlePage } from '../../page/pageState';
import { quietBattle } from '../quietBattle';

/** The ways out of the game, and what the host binds on its dialogs. A page without a host shows none of them. */
export function wireHost(page: BattlePage): void {
  const host = globalThis.OrvaneRiVoPlatform;
  if (!host) return;
  document.addEventListener('click', ({ target }) => {
    if (!(target instanceof Element)) return;
    if (target.closest('#returnPlatform, [data-return-platform]')) leave(page, () => host.returnPlatform());
    else if (target.closest('#launchExit')) leave(page, () => host.exitPlatform());
  });
  host.bindLaunchWorld((source, checked) => page.lobbyUI?.open(source, checked));
  host.bindPanelSwipe();
}

function leave(page: BattlePage, exit: () => void): void {
  quietBattle(page);
  page.lobbyUI?.suspend(true);
  exit();
}
