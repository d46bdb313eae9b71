/*
 * Puts the marker controls on the map shell and runs a placement from the choice of a kind to its
 * end. The page holds the state: networkSignal is the kind being placed, markerDraft its first
 * point. chooseMarker clears other pending input before it arms a kind; submitMarker takes the
 * finished draft, checks the limit and hands it to mapSignal or to the lobby connection. The
 * cancel button, a reached limit and a placed marker all leave through dropPlacement.
 */
import { cancelInput } from '../../battle/state/selection';
import { iconify, iconPlace } from '../../page/icons';
import { showBattleNotice } from '../../page/notices';
import { wake } from '../../page/pageActivity';
import { element } from '../../page/pageElements';
import type { BattlePage } from '../../page/pageState';
import type { MarkerDraft } from '../../page/state/signalState';
import { status } from '../../page/statusLine';
import { atLimit, definitions, type MarkerKind } from '../../rules/markers/mapMarkers';
import { enterCommandCleanScreen } from '../cleanScreen/commandCleanScreen';
import { updateInput } from '../commands/orderPrompt';
import { cancelQuickDefense, closeBadgeChoice } from '../orders/dropChoices';
import { officerEraButtons } from '../orders/officerControls';
import { mapSignal } from './mapSignals';
import { hideMarkerEditor } from './markerEditor';
import { markerPalette } from './markerPalette';
import { endMarkerPlacement } from './markerPlacement';
import { ownPlayer } from './ownMarkers';
import { paintMarker } from './paintMarker';

const ID_LENGTH = 64;

/** The marker layer, the bar with its buttons and swatches, the draft point and the cancel button. */
export function mountMarkerBar(page: BattlePage): void {
  // markerPin finds this layer by its class; without it a pin would be made but never attached to
  // the page.
  const layer = document.createElement('div');
  layer.className = 'battle-map-signals';
  element('worldBadges').after(layer);

  const bar = document.createElement('div');
  bar.id = 'battleSignals';
  bar.role = 'group';
  bar.ariaLabel = '标记栏';
  const label = document.createElement('span');
  label.textContent = '战术标记';
  bar.append(label);
  let kind: MarkerKind;
  for (kind in definitions) bar.append(kindButton(page, kind));
  bar.append(
    ...officerEraButtons(page),
    markerPalette((color) => paintMarker(page, color)),
  );

  const draftPoint = document.createElement('div');
  draftPoint.id = 'markerDraftPoint';
  draftPoint.hidden = true;
  element('mapShell').append(bar, cancelButton(page), draftPoint);
  iconify(element('mapShell'));
}

/** The next taps on the map place a marker of this kind. */
export function chooseMarker(page: BattlePage, kind: MarkerKind): void {
  const { state } = page;
  if (state.phase !== 'running' || state.isReplay || state.network?.spectator) return;
  cancelQuickDefense(page);
  closeBadgeChoice(page);
  enterCommandCleanScreen(page);
  page.networkSignal = kind;
  // A first point set for an earlier choice is dropped, so switching kinds halfway through an
  // arrow starts from nothing.
  page.markerDraft = null;
  hideMarkerEditor(page);
  page.orderPlacement.cancel();
  cancelInput(state);
  updateInput(page);
  // endMarkerPlacement returns at once unless the body has this class; without it the cancel
  // button would stay visible and aiming would stay on.
  document.body.classList.add('marker-placement');
  element('cancelMarker').hidden = false;
  const phone = globalThis.OrvaneRiVoMobile;
  phone?.closeMenus?.();
  phone?.setAiming?.(true);
  const { label, minimum } = definitions[kind];
  const drawn = minimum !== undefined;
  status(page, label, drawn ? '点地图确定起点，再点地图确定方向与长度' : '点地图放置标记');
  wake(page);
}

/** Puts the finished marker on the map; in a shared battle the server does. */
export function submitMarker(page: BattlePage, draft: MarkerDraft): void {
  const { state, mapSignals } = page;
  const player = ownPlayer(page);
  if (atLimit(mapSignals.values(), player, draft.kind)) {
    const { limit } = definitions[draft.kind];
    // Reaching the limit ends the placement too: nothing is added, and the player has to choose a
    // kind again.
    showBattleNotice(page, `该类标记最多${limit}个，请先清除旧标记`, 'warning');
  } else {
    // mapSignal takes the id as the marker's key. Without one the key would be player and kind,
    // and a second marker of that kind would replace the first.
    const marker = { ...draft, markerId: newMarkerId() };
    // When the send fails, the method returns before dropPlacement, so the chosen kind stays
    // armed.
    if (!state.network) mapSignal(page, { ...marker, player });
    else if (!page.lobbyUI?.send({ ...marker, type: 'battle.ping-map' })) return;
  }
  dropPlacement(page);
}

function dropPlacement(page: BattlePage): void {
  page.networkSignal = null;
  page.markerDraft = null;
  hideMarkerEditor(page);
  endMarkerPlacement();
  updateInput(page);
  wake(page);
}

/** Letters, digits, "_" and "-", as every battle asks for. */
function newMarkerId(): string {
  // Only pages from a safe address get an id from the browser.
  const made =
    globalThis.crypto?.randomUUID?.() ??
    `m-${Math.floor(performance.now()).toString(36)}-${Math.random().toString(36).slice(2)}`;
  // A UUID has 36 characters and passes uncut. In the fallback, 123456 ms gives "m-2n9c-" and then
  // the random digits, whose leading "0." is sliced off.
  return made.slice(0, ID_LENGTH);
}

function kindButton(page: BattlePage, kind: MarkerKind): HTMLButtonElement {
  const { label, icon } = definitions[kind];
  const button = iconButton(label, icon, () => chooseMarker(page, kind));
  button.dataset.signal = kind;
  // The readouts enable it when the battle runs.
  button.disabled = true;
  return button;
}

function cancelButton(page: BattlePage): HTMLButtonElement {
  const button = iconButton('取消标记', 'x', () => dropPlacement(page));
  button.id = 'cancelMarker';
  button.hidden = true;
  return button;
}

function iconButton(title: string, icon: string, press: () => void): HTMLButtonElement {
  const button = document.createElement('button');
  button.type = 'button';
  button.title = title;
  button.ariaLabel = title;
  button.append(iconPlace(icon));
  button.addEventListener('click', press);
  return button;
}
