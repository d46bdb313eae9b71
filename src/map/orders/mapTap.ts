/*
 * Gives a tap on the map to one receiver and stops there. The order of the questions decides what
 * a tap means: the opening of a shared battle comes first, then a marker being placed, the turn of
 * a quick defence, the turn of an order just given, a new order, and last a plain commit. Taps
 * that hit no battlefield leave before anything is changed.
 */
import { redrawView, wake } from '../../page/pageActivity';
import type { BattlePage } from '../../page/pageState';
import { status } from '../../page/statusLine';
import type { Point } from '../../records/battleTypes';
import { inside } from '../../rules/battlefield/battlefieldOutline';
import { definitions, type MarkerKind } from '../../rules/markers/mapMarkers';
import { positionQuickDefend } from '../badges/quickButtonPlacement';
import { updateInput } from '../commands/orderPrompt';
import { submitMarker } from '../signals/markerBar';
import { hideMarkerEditor } from '../signals/markerEditor';
import { updateMarkerPoint } from '../signals/markerPlacement';
import { localPoint } from '../view/mapPoint';
import { clearOfficerEra, hideQuickButtons } from './dropChoices';
import { commitMapOrder } from './orderCommit';

/** World units from the start of a marker within which a second tap gives no direction. */
const SHORTEST_MARKER = 1;

/** A tap on the map goes to the first that waits for a point. */
export function mapClicked(page: BattlePage, event: PointerEvent): void {
  const { state, camera, quickDefense, orderPlacement } = page;
  if (state.isReplay || state.delegated) return;
  if (camera.pitch === 0) {
    status(page, '水平视角', '抬高俯仰角后可选择地面目标');
    return;
  }
  const tap = localPoint(event);
  const point = camera.world(tap.x, tap.y);
  if (!point || !inside(point.x, point.y)) return;
  // From here on the tap counts, so an era chosen for the officers is let go whoever takes the
  // point.
  clearOfficerEra(page);
  if (state.networkOpening) {
    deployFirst(page, point);
    return;
  }
  if (page.networkSignal) {
    placeMarker(page, page.networkSignal, point);
    return;
  }
  hideMarkerEditor(page);
  hideQuickButtons();
  wake(page);
  // True means the tap was used as a heading. It must come before `orderPlacement`, or the same
  // tap would send the regiment away.
  if (quickDefense.orient(point)) {
    const { pending } = quickDefense;
    if (pending) orderPlacement.showFacing(pending.point, pending.heading, pending.era, pending.expires);
    return;
  }
  if (orderPlacement.click(point)) return;
  if (orderPlacement.begin(point)) {
    page.badgeOrderSelected = false;
    positionQuickDefend(page);
    return;
  }
  commitMapOrder(page, point);
}

/** Before a shared battle every tap sends one more regiment to its first target. */
function deployFirst(page: BattlePage, { x, y }: Point): void {
  const opening = page.state.networkOpening;
  // Without a lobby, or when `send` refuses, neither sound nor text claims that the target went
  // out.
  if (opening?.selected || !page.lobbyUI?.send({ type: 'battle.deploy', x, y })) return;
  page.audio?.startCue();
  const more = opening?.protocol === 2;
  status(page, '首次部署', more ? '目的地已发送，可继续布置下一个兵团' : '目的地已发送，等待开战');
}

function placeMarker(page: BattlePage, kind: MarkerKind, { x, y }: Point): void {
  const { label, minimum } = definitions[kind];
  const draft = page.markerDraft;
  if (minimum === undefined) {
    submitMarker(page, { kind, x, y, color: 'blue' });
  } else if (!draft) {
    // The first tap only fixes the start; nothing is submitted until the second.
    page.markerDraft = { kind, x, y, color: 'blue' };
    updateMarkerPoint(page);
    updateInput(page);
    redrawView(page);
    wake(page);
    status(page, label, '再点地图确定方向与长度');
  } else if (Math.hypot(x - draft.x, y - draft.y) >= SHORTEST_MARKER) {
    // Reached from one world unit on. A second tap (0.6, 0.6) away, about 0.85, is ignored and the
    // draft keeps waiting.
    submitMarker(page, { ...draft, endX: x, endY: y });
  }
}
