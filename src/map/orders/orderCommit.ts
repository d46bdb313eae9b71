/*
 * Turns a tap on the map into an order and shows the player what became of it. The guard comes
 * first, then the order goes to the battle or the server, and the kind of result decides what
 * follows: a refusal, a note that the server must still confirm, or the full confirmation with
 * markers and canvas redrawn. The input mode is read before the order is delivered, because
 * delivery may end that mode while the fire numbers and the reconnaissance dot still depend on it.
 */
import { mapClick } from '../../battle/orders/mapClick';
import { FIRE_ZONES } from '../../battle/orders/markFireZones';
import { cancelInput, skipLostLaunchers } from '../../battle/state/selection';
import { BATTLE_BEGINS, showDeploymentCue } from '../../page/deploymentCue';
import { revealMarkers } from '../../page/fullView';
import { refreshReadouts } from '../../page/pageActivity';
import type { BattlePage } from '../../page/pageState';
import { status } from '../../page/statusLine';
import type { InputMode, MapClickPlacement, MapClickResult, Point } from '../../records/battleTypes';
import { formationUI, showCommand } from '../commands/commandPanel';
import { updateInput } from '../commands/orderPrompt';
import { updateMarkers } from '../overview/annotationLayers';
import { drawCanvas } from '../overview/overviewCanvas';
import { addReconClickDot } from '../signals/reconClickDots';
import { orderStatus } from './orderStatusTexts';
import { showRocketArea } from './rocketAreaMarks';

/** In a shared battle the server still has to agree: "network_order". */
type OrderResult = MapClickResult | { kind: 'network_order' };

/** Gives the order that a point of the map means. True: taken. False: refused. Nothing: there was nothing to do. */
export function commitMapOrder(
  page: BattlePage,
  point: Point,
  placement?: MapClickPlacement,
): boolean | undefined {
  const { state } = page;
  const mode = state.inputMode;
  // A placement carries its own order, so it passes even when no input mode is set; a bare tap
  // needs a mode.
  if (state.isReplay || state.delegated || (mode.kind === 'none' && !placement)) return undefined;
  if (mode.kind === 'deployment' && mode.index === 0) page.audio?.startCue();

  const result = deliverOrder(page, point, placement);
  markFireNumber(page, mode, result);
  if (result.kind === 'ignored') {
    status(page, '未下令', '未选择兵团、火箭炮或火力选点');
    updateInput(page);
    return false;
  }
  // The dot appears as soon as the request is sent in a shared battle, without waiting for the
  // server's answer.
  if (mode.kind === 'recon' && (result.kind === 'recon' || result.kind === 'network_order')) {
    addReconClickDot(page, point);
  }
  if (result.kind === 'network_order') {
    showCommand(page, state.command, state.option);
    status(page, '指令已发送', '等待服务器确认');
    updateInput(page);
  } else {
    confirmOrder(page, point, result);
    updateInput(page);
    updateMarkers(page);
    drawCanvas(page);
  }
  // Whatever is not 'ignored' counts as taken here, including 'rocket_unavailable' and
  // 'fire_duplicate', which reach the player as status texts.
  return true;
}

/** To the battle itself, or to the server of a shared one. */
function deliverOrder(page: BattlePage, point: Point, placement?: MapClickPlacement): OrderResult {
  const { state, lobbyUI } = page;
  // A local session goes through the lobby too, even when the lobby is not active; only without
  // either does the tap act on the state directly.
  if (!lobbyUI || !(state.localSession || lobbyUI.active)) {
    return mapClick(state, point.x, point.y, placement);
  }
  // The server refuses an order to a launcher that was lost between the command and the tap.
  if (!skipLostLaunchers(state)) {
    cancelInput(state);
    return { kind: 'rocket_unavailable' };
  }
  return lobbyUI.order(state, point, placement) as OrderResult;
}

/** Numbers the artillery zones down to 1. `mode` is the one before the order, which may have ended it. */
function markFireNumber({ fireNumberMarks }: BattlePage, mode: InputMode, { kind }: OrderResult): void {
  if (mode.kind !== 'fire') return;
  // A duplicate point gets no new number, so its kind is missing here.
  if (kind !== 'fire_point' && kind !== 'fire_complete' && kind !== 'network_order') return;
  const zone = mode.points.at(-1);
  if (!zone) return;
  const now = performance.now();
  // The list is read after delivery, so it already counts the new zone: a list of one gives
  // FIRE_ZONES, a full list gives 1.
  const number = FIRE_ZONES + 1 - mode.points.length;
  // The key must have the same form as the one that drawArtilleryAreas looks up, or the zone is
  // drawn without its number.
  fireNumberMarks.set(`${zone.x}:${zone.y}`, { point: { ...zone }, number, at: now, completedAt: null });
  if (mode.points.length < FIRE_ZONES) return;
  for (const mark of fireNumberMarks.values()) mark.completedAt = now;
}

function confirmOrder(
  page: BattlePage,
  point: Point,
  result: Exclude<MapClickResult, { kind: 'ignored' }>,
): void {
  const { state } = page;
  if (result.kind === 'rocket_queued') showRocketArea(page, result.id, point, 1);
  // The launcher itself is counted in: with 2 remaining it shows 3, and with 0 remaining it shows
  // 1, which also completes the open rocket marks.
  if (result.kind === 'rocket_batch') showRocketArea(page, result.id, point, result.remaining + 1);
  revealMarkers(page);
  page.viewFocus = { x: point.x, y: point.y };
  if (result.kind === 'formation') {
    const formation = state.formations.find(({ id }) => id === result.id);
    if (formation) showCommand(page, formation.orderTask, formation.orderShape);
  }
  if (result.kind === 'formations') showCommand(page, state.command, state.option);
  if (result.kind === 'deployment_complete') beginBattle(page);
  status(page, ...orderStatus(state, result));
  if (result.kind === 'deployment_complete') refreshReadouts(page);
}

function beginBattle(page: BattlePage): void {
  formationUI(page);
  showDeploymentCue(page, BATTLE_BEGINS, 'Battle begins', 2600);
  page.audio?.startCue();
}
