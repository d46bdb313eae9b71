/*
 * Binds the page's buttons and inputs to their actions through one table of element id, event type
 * and function. wireControls walks the table once, so a new control needs only a row and its
 * element in the markup. Clicks on elements that may be created later are caught at the document
 * by onAnyClick. The small functions below check whether an action fits the present moment, change
 * battle, camera or dialogs, and then ask for the redraw that the change needs.
 */
import { setActiveEra } from '../../battle/opening/formationGroups';
import { activateBadge } from '../../map/badges/badgeActivation';
import { updateBadges } from '../../map/badges/worldBadges';
import { cancelTargets } from '../../map/commands/cancelOrder';
import { chooseCount, onCommandsClick } from '../../map/commands/commandActions';
import { formationUI } from '../../map/commands/commandPanel';
import { closeBadgeChoice } from '../../map/orders/dropChoices';
import { cameraInput } from '../../map/view/cameraOwnership';
import { jumpEvent } from '../../map/view/eventCamera';
import {
  focusSelected,
  fullMap,
  rotateView,
  setZoom,
  tiltView,
  toggleMapMode,
} from '../../map/view/viewControls';
import { showDialog } from '../../page/dialogs';
import { redrawView } from '../../page/pageActivity';
import { element } from '../../page/pageElements';
import type { BattlePage } from '../../page/pageState';
import { openGuide } from '../../screens/guide/beginnerGuide';
import { deploymentDialog, launchDialog, returnToLaunch } from '../battleDialogs';
import { allHosts } from '../hosting/hostingControls';
import { updateCaptureCountdowns } from '../hud/captureCountdowns';
import { updateUI } from '../hud/hudPass';
import { askMatchAction, onConfirmMatchAction, onMatchActionClosed } from '../matchActions';
import { pause } from '../pauseBattle';
import { onRematch, onRestart } from '../rematch';
import { resetMatch } from '../resetBattle';
import { restoreSolo } from '../restoreSolo';
import { quickStart, requestStart } from '../startBattle';

/**
 * Actions may ignore the event or both arguments. A returned promise is not waited for.
 */
type Action = (page: BattlePage, event: Event) => void | Promise<void>;

/** Element, event, what it does: every control of the markup that no other module looks after. */
const CONTROLS: readonly (readonly [id: string, type: string, action: Action])[] = [
  // Dialogs before a battle
  ['launchResume', 'click', (page) => restoreSolo(page, 'launchDialog')],
  ['launchStart', 'click', quickStart],
  ['launchDeployment', 'click', deploymentDialog],
  ['closeDeployment', 'click', returnToLaunch],
  ['resumeSolo', 'click', (page) => restoreSolo(page, 'deploymentDialog')],
  ['deploymentHistory', 'click', openHistory],
  ['deploymentHosted', 'click', allHosts],
  ['openDeployment', 'click', openDeployment],
  ['deployButton', 'click', requestStart],

  // Command panel
  ['eraSwitch', 'click', onEraClick],
  ['countButtons', 'click', onCountClick],
  ['countSelect', 'change', (page, event) => chooseCount(page, Number(chosenValue(event)))],
  ['commands', 'click', (page, event) => onCommandsClick(page, event as MouseEvent)],
  ['cancelTargets', 'click', cancelTargets],
  ['worldBadges', 'click', onBadgeKey],
  ['sideToggle', 'click', changeSide],

  // View
  ['mapModeToggle', 'click', toggleMapMode],
  ['zoomIn', 'click', (page) => setZoom(page, page.camera.zoom * 1.35)],
  ['zoomOut', 'click', (page) => setZoom(page, page.camera.zoom / 1.35)],
  ['fullMap', 'click', fullMap],
  ['focusFormation', 'click', focusSelected],
  ['eventJump', 'click', onEventJump],
  ['cameraBack', 'click', onCameraBack],
  ['rotateLeft', 'click', (page) => rotateView(page, -15)],
  ['rotateRight', 'click', (page) => rotateView(page, 15)],
  ['resetHeading', 'click', (page) => rotateView(page, -page.camera.yaw)],
  ['cameraPitch', 'input', (page, event) => tiltView(page, Number(chosenValue(event)))],

  // The battle as a whole
  ['pauseButton', 'click', (page) => pause(page, !page.paused)],
  ['resetDemo', 'click', (page) => resetMatch(page, launchDialog)],
  ['newGame', 'click', (page) => askMatchAction(page, 'new')],
  ['surrenderGame', 'click', (page) => askMatchAction(page, 'surrender')],
  ['closeMatchAction', 'click', () => element('matchActionDialog', HTMLDialogElement).close()],
  ['matchActionDialog', 'close', onMatchActionClosed],
  ['confirmMatchAction', 'click', onConfirmMatchAction],

  // Result
  ['observeMatch', 'click', observeMatch],
  ['rematch', 'click', onRematch],
  ['restartMatch', 'click', onRestart],

  // Reference
  ['helpGame', 'click', openGuide],
  ['equipmentReference', 'click', openReference],
];

export function wireControls(page: BattlePage): void {
  for (const [id, type, action] of CONTROLS) {
    // `void` drops the action's result, so a slow action does not block the listener, and a second
    // click can start it again before the first has ended.
    element(id).addEventListener(type, (event) => void action(page, event));
  }
  // One listener for the whole document, so close buttons and countdowns work even if their
  // elements are added after this call.
  document.addEventListener('click', (event) => onAnyClick(page, event));
  for (const type of ['selectstart', 'contextmenu']) document.addEventListener(type, keepTextAlone);
}

function onAnyClick(page: BattlePage, event: MouseEvent): void {
  if (!(event.target instanceof Element)) return;
  // The attribute's value is the id of the dialog to close, and closest also finds it when an icon
  // inside the button was hit.
  const closing = event.target.closest<HTMLElement>('[data-close-dialog]')?.dataset.closeDialog;
  if (closing) element(closing, HTMLDialogElement).close();
  // The reference panel brings this button along.
  if (event.target.closest('#closeReference')) closeReference(page);
  // Two steps, so that the click must lie on the close button and that button inside a countdown;
  // a click elsewhere on the countdown does nothing.
  const countdown = event.target.closest('.capture-close')?.closest('.capture-countdown');
  if (countdown) {
    // The class is set before the two updates, so they already meet the countdown in its minimized
    // form.
    countdown.classList.add('minimized');
    updateCaptureCountdowns(page);
    updateBadges(page, true);
  }
}

/** A battle is no text: only in fields, and where a text is marked for it, is there something to select. */
function keepTextAlone(event: Event): void {
  const { target } = event;
  // A selection can start on a text node, which has no closest; its parent element is asked
  // instead. With any other target the place is null and the event is prevented.
  const place = target instanceof Element ? target : target instanceof Node ? target.parentElement : null;
  if (!place?.closest('input, textarea, [contenteditable="true"], .selectable')) event.preventDefault();
}

function chosenValue(event: Event): string {
  // currentTarget is the element the listener was bound to, and it is set only while the event is
  // being delivered. Read it at once, not after an await.
  return (event.currentTarget as HTMLInputElement | HTMLSelectElement).value;
}

function openDeployment(page: BattlePage): void {
  // Guards against opening the dialog over a battle that has already begun.
  if (page.state.phase === 'deployment') showDialog('deploymentDialog');
}

function openHistory(page: BattlePage): void {
  // The library is mounted after the controls are wired, so the handle is looked up at the click.
  page.historyUI?.open();
}

function onEraClick(page: BattlePage, event: Event): void {
  const era = dataOf(event, 'era');
  // The comparison comes first: it rejects clicks between the buttons and narrows the text to the
  // two values that setActiveEra is called with. If that returns false, there is nothing to
  // redraw.
  if ((era !== '1970' && era !== '2030') || !setActiveEra(page.state, era)) return;
  closeBadgeChoice(page);
  formationUI(page);
  updateUI(page);
}

function onCountClick(page: BattlePage, event: Event): void {
  const count = dataOf(event, 'count');
  // Drops only a missing or empty value; the text '0' would pass and arrive as the number 0.
  if (count) chooseCount(page, Number(count));
}

/** Taps on badges belong to the map's gestures; what comes without a pointer is a key. */
function onBadgeKey(page: BattlePage, event: Event): void {
  // In a click event, detail counts the presses of the pointer, so it is 1 or more for a tap and 0
  // for Enter or Space.
  if ((event as MouseEvent).detail !== 0 || !(event.target instanceof Element)) return;
  const badge = event.target.closest<HTMLElement>('.world-badge');
  // Both fields are passed as they are; one that the badge does not carry arrives as undefined.
  if (badge) activateBadge(page, { formation: badge.dataset.formation, rocket: badge.dataset.rocket });
}

/** What the pressed button of a group carries. */
function dataOf(event: Event, name: string): string | undefined {
  if (!(event.target instanceof Element)) return undefined;
  // With 'era' this finds the nearest element carrying data-era, from the target upwards, and
  // reads dataset.era. Names must be single lower-case words, since dataset writes hyphenated ones
  // in camel case.
  return event.target.closest<HTMLElement>(`[data-${name}]`)?.dataset[name];
}

function changeSide(page: BattlePage): void {
  // On the phone layout the press has no effect; elsewhere each press moves to the other state of
  // the class.
  if (!page.mobileQuery.matches) element('workspace').classList.toggle('left');
}

function onEventJump(page: BattlePage): void {
  // Marks the movement as the player's own before the jump, so that the jump comes after it and is
  // not preceded by an unmarked camera change.
  cameraInput(page);
  jumpEvent(page);
}

/**
 * The remembered view is good for one return: position and zoom are restored, then the memory is
 * cleared and the button disabled until something enables it again. Without a remembered view
 * nothing happens.
 */
function onCameraBack(page: BattlePage): void {
  const { cameraReturn } = page;
  if (!cameraReturn) return;
  page.camera.focus(cameraReturn, cameraReturn.zoom);
  page.cameraReturn = null;
  element('cameraBack', HTMLButtonElement).disabled = true;
  cameraInput(page);
  redrawView(page);
}

function observeMatch(page: BattlePage): void {
  if (!page.state.result) return;
  // close() from a script sends no cancel event, so the refusal that answerCloseRequests binds to
  // this dialog does not stand in the way.
  element('resultDialog', HTMLDialogElement).close();
  element('demoPanel').hidden = true;
  // Called without an argument here, while openReference passes true; the same panel serves both
  // uses.
  page.debrief?.open();
  redrawView(page);
}

function openReference(page: BattlePage): void {
  page.debrief?.open(true);
  redrawView(page);
}

/**
 * Resets the panel before the redraw, so the view is drawn with the panel already put back.
 */
function closeReference(page: BattlePage): void {
  page.debrief?.reset();
  redrawView(page);
}
