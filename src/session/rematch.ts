/*
 * Leads on from a battle: to the same one again, to the choices or the room, or out of the room to
 * a solo battle. Server battles go through `lobbyUI`; a local one is begun by `deploy`, or by
 * `replayLocal` if it was a drill with a `localSession`.
 */
import type { DeploymentPreferences } from '../page/handles/panelHandles';
import { isServerBattle } from '../page/pageActivity';
import { element } from '../page/pageElements';
import type { BattlePage } from '../page/pageState';
import { roomMode } from '../page/roomMode';
import { reasonOf } from '../rules/reasonOf';
import { deploymentDialog } from './battleDialogs';
import { finishDeparture } from './matchToken';
import { resetMatch, startAfresh } from './resetBattle';
import { deploy, dropKeptBattle } from './startBattle';

/** "再战": the same battle once more. */
export async function onRematch(page: BattlePage): Promise<void> {
  const { state } = page;
  if (!state.result) return;
  if (isServerBattle(state)) return rematchWithOthers(page);
  // Settings and session are taken before `startAfresh`, since both come from the battle that is
  // about to make way.
  const settings = settingsOfBattle(page);
  const session = state.localSession;
  startAfresh(page);
  if (!settings) return;
  if (session) {
    // Team and player of the old access stay; room and seed stand after the spread and so replace
    // the old ones.
    page.lobbyUI?.replayLocal({ ...session.access, room: 'local-rematch', seed: newSeed(), settings });
  } else {
    deploy(page, settings);
  }
}

async function rematchWithOthers(page: BattlePage): Promise<void> {
  const { lobbyUI } = page;
  if (!lobbyUI?.canRematch()) return;
  const [rematch, observe, restart] = ['rematch', 'observeMatch', 'restartMatch'].map((id) =>
    element(id, HTMLButtonElement),
  );
  // All three are locked while the answer is awaited, so that no second choice crosses the first.
  for (const button of [rematch, observe, restart]) button.disabled = true;
  const report = (text: string) => {
    element('resultMessage').textContent = text;
  };
  try {
    // A refusal is thrown so that it is reported in the same way as a failed request.
    if (!(await lobbyUI.rematch(report))) throw new Error('请等待双方结算完成后再试');
  } catch (error) {
    report(reasonOf(error));
    // Only a failure can open this button again; after a success it stays locked, while the other
    // two are freed in both cases.
    rematch.disabled = !lobbyUI.canRematch();
  } finally {
    observe.disabled = false;
    restart.disabled = false;
  }
}

/** The choices of the dialog, overlaid by what this battle was fought with. */
function settingsOfBattle(page: BattlePage): DeploymentPreferences | null {
  const { state, setup } = page;
  const chosen = setup?.get();
  const drillCount = state.localSession?.settings.count;
  // A drill's own count goes before that of the page: 3 in the drill and 5 on the page give 3. A
  // count of 0 or a missing faction gives no settings, and then no rematch begins.
  const count = typeof drillCount === 'number' ? drillCount : page.setupCount;
  if (!chosen || !count || !state.faction || !state.enemyFaction) return null;
  const [ownEra, enemyEra] = state.eraChoices ?? ['cross', 'cross'];
  return {
    ...chosen,
    ...state.deploymentLimits,
    mapId: state.mapId,
    count,
    faction: state.faction,
    enemyFaction: state.enemyFaction,
    ownEra,
    enemyEra,
    strategy: state.initialStrategy ?? chosen.strategy,
    persona: state.opponentPersona ?? chosen.persona,
    paint: state.playerPaint ?? chosen.paint,
  };
}

function newSeed(): number {
  // Ranges from 1 to 2147483646: the random number stays below 1, so the floor adds at most
  // 2147483645, and 0 can not come out.
  return 1 + Math.floor(Math.random() * 2_147_483_646);
}

/** "重新部署" of the result: back to the room, or to the choices before a battle. */
export function onRestart(page: BattlePage): void {
  if (!isServerBattle(page.state) || !page.state.result) {
    resetMatch(page, deploymentDialog);
    return;
  }
  startAfresh(page);
  page.lobbyUI?.open(roomMode() ?? 'direct');
}

/** The player leaves his room to fight alone. */
export function onRoomSolo(page: BattlePage): void {
  // The departure is settled while the page still holds the battle and its token, before the kept
  // battle is dropped.
  if (page.keptForRoom && page.rewardToken && isServerBattle(page.state)) departFromBattle(page);
  dropKeptBattle(page);
  page.lobbyUI?.leaveBattle();
  startAfresh(page);
  // `deploy` gets no settings here, so a missing count or faction is filled in beforehand.
  if (!page.setupCount || !page.setupFaction) page.setup?.reset({ quick: true });
  deploy(page);
}

/** Ends a rewarded battle as lost by leaving it. */
export function departFromBattle(page: BattlePage): void {
  const client = globalThis.OrvDirectGame?.direct?.client;
  // Read before `depart`, so that the check below goes by how things stood on leaving.
  const isDirect = client?.active === true;
  client?.depart();
  finishDeparture(page, false);
  // The others on the world server see who has gone only by his line.
  if (!isDirect && isServerBattle(page.state)) page.lobbyUI?.leaveBattle();
}
