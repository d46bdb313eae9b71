import { isServerBattle } from '../../page/pageActivity';
import type { BattlePage } from '../../page/pageState';
import { updateFactions } from '../hud/factionPanel';
import { finishDeparture } from '../matchToken';
import { pause } from '../pauseBattle';
import { networkBattle } from './networkBattle';

/** ms after which a player whose link stays lost has won. */
const LOST_LINK_MS = 480_000;

/** The battle stands still until the link is back. */
export function onLinkLost(page: BattlePage, left = false): void {
  clearTimeout(page.disconnectTimer);
  const battle = networkBattle(page);
  const { rewardToken, replayReturn } = page;
  if (rewardToken && !battle.result && !document.hidden && !left) {
    page.disconnectTimer = setTimeout(() => endWithoutOthers(page, rewardToken), LOST_LINK_MS);
  }
  // From its room it is resumed, or joined anew.
  if (isServerBattle(battle)) page.keptForRoom = false;
  page.networkMotion.clear();
  // A replay goes on; the battle behind it waits.
  if (replayReturn) replayReturn.paused = true;
  else pause(page, true);
  markPresence(page, battle.network?.player, false);
}

/** Somebody has come, or gone. */
export function markPresence(page: BattlePage, player: unknown, connected: boolean): void {
  const battle = networkBattle(page);
  const member = battle.networkRoster?.find((one) => one.player === player);
  if (!member) return;
  member.connected = connected;
  if (battle === page.state) updateFactions(page);
}

function endWithoutOthers(page: BattlePage, token: string): void {
  const isDirect = globalThis.OrvDirectGame?.direct?.client?.active;
  if (page.rewardToken === token && !document.hidden && !isDirect) {
    finishDeparture(page, true, { disconnected: true });
  }
}
