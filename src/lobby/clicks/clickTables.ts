/*
 * Turns a click into an action by matching the data attributes of the pressed button against two
 * tables. Rooms of devices are looked up first and end the search, so they work without the lobby
 * service; the table of the service is reached only online and once a state is there. Device
 * operations started by name go through directAction, which drops a press while another one runs.
 * Promises are started with void, so a failure must be dealt with where the work is done, as click
 * waits for nothing.
 */
import type { DirectProvider } from '../../page/handles/lobbyHandles';
import { reasonOf } from '../../rules/reasonOf';
import { directAction } from '../direct/directAction';
import { closeDialogAround } from '../frame/wireFrame';
import type { Lobby } from '../lobby';
import { show } from '../notice';
import { pairDialog } from '../pairing/codeDialog';
import { manualDialog } from '../pairing/manualDialog';
import { joinPublic, publicCode } from '../pairing/worldAdverts';
import { act } from '../service/lobbyActions';
import { request } from '../service/lobbyRequest';
import { rememberRoom } from '../service/recentRooms';
import { openSpace } from '../space/openSpace';
import { startRoom } from './homeStart';
import { closeDrill, goHome, joinRunningRoom, observeRoom, relate, toggleLocks } from './roomActions';
import { chooseCountry, chooseSeat } from './roomChoices';

/** What a pressed button carries, by its data attribute. */
type Press = (lobby: Lobby, value: string, button: HTMLButtonElement) => void;

/** Rooms of devices. */
const DIRECT: readonly (readonly [string, Press])[] = [
  ['directMove', (lobby, slot) => void moveTo(lobby, Number(slot))],
  ['directJoin', (lobby, card, { dataset }) => joinDevice(lobby, card, dataset.directSlot)],
  ['directAction', (lobby, name, button) => void (button.disabled || WAYS.get(name)?.(lobby, button))],
];

/**
 * These names are values of data-direct-action, so "start" and "leave" here are apart from the
 * attributes of the same name in WORLD. The buttons are made in directCard.ts, and "resume" is set
 * in paintDirect.ts; a name missing here makes the press do nothing. The table can call run while
 * it is being built because function declarations are hoisted.
 */
const WAYS = new Map<string, (lobby: Lobby, button: HTMLButtonElement) => void>([
  ['solo', playAlone],
  ['more', showMoreWays],
  ['manual', manualDialog],
  ['pair', pairDialog],
  ['qr', run((provider) => provider.qr())],
  ['scan', run((provider) => provider.scan())],
  ['start', run((provider) => provider.start())],
  ['resume', run((provider) => provider.resume())],
  ['replace', run((provider) => provider.replace())],
  ['leave', run((provider) => provider.leave())],
]);

/** Rooms of the lobby service. */
const WORLD: readonly (readonly [string, Press])[] = [
  ['country', chooseCountry],
  ['home', goHomeFromElsewhere],
  ['leave', (lobby) => void act(lobby, () => goHome(lobby))],
  [
    'social',
    (lobby, action, { dataset }) => void act(lobby, () => relate(lobby, dataset.player ?? '', action)),
  ],
  ['space', (lobby, player) => void act(lobby, () => visit(lobby, player))],
  ['slot', (lobby, slot, { dataset }) => chooseSeat(lobby, dataset.room ?? '', Number(slot))],
  ['join', (lobby, room) => void act(lobby, () => joinRunningRoom(lobby, room))],
  ['observe', (lobby, room) => void act(lobby, () => observeRoom(lobby, room))],
  ['battle', returnToBattle],
  ['closeDrill', (lobby, room) => void act(lobby, () => closeDrill(lobby, room))],
  [
    'lockSeat',
    (lobby, slot, { dataset }) => void act(lobby, () => toggleLocks(lobby, dataset.room ?? '', Number(slot))),
  ],
  ['start', (lobby, room) => void act(lobby, () => startRoom(lobby, room))],
];

/** Does what the pressed button says. */
export function click(lobby: Lobby, { target }: Event): void {
  // The press may land on the icon or label inside a button, so the nearest enclosing button is
  // sought.
  const button = target instanceof Element ? target.closest('button') : null;
  if (!button) return;
  for (const [name, press] of DIRECT) {
    const value = button.dataset[name];
    // Only undefined means absent: an attribute without a value reads as an empty string and still
    // counts.
    if (value === undefined) continue;
    press(lobby, value, button);
    return;
  }
  if (!lobby.state || !lobby.options.online) return;
  // Unlike the loop above, this one goes on after a match, so a button with two of these
  // attributes sets off both, in table order.
  for (const [name, press] of WORLD) {
    const value = button.dataset[name];
    if (value !== undefined) press(lobby, value, button);
  }
}

async function moveTo(lobby: Lobby, slot: number): Promise<void> {
  try {
    // This doesn't pass through directAction, so directBusy neither blocks a change of seat nor is
    // set by it.
    await lobby.directProvider?.move(slot);
  } catch (failure) {
    show(lobby, reasonOf(failure));
  }
}

function joinDevice(lobby: Lobby, card: string, chosen: string | undefined): void {
  // Without a chosen seat the slot stays undefined; Number(undefined) would hand on NaN instead.
  const slot = chosen === undefined ? undefined : Number(chosen);
  const code = publicCode(card);
  void directAction(lobby, (provider) =>
    code === null ? provider.join(card, slot) : joinPublic(lobby, code, slot),
  );
}

function playAlone(lobby: Lobby, button: HTMLButtonElement): void {
  // First: the room is drawn anew when it is hidden, and the button then stands in no dialog any more.
  closeDialogAround(button);
  lobby.directProvider?.setVisible(false);
  window.dispatchEvent(new Event('orv-room-solo'));
}

function showMoreWays(lobby: Lobby): void {
  // Only the flag changes here; the repaint makes directRoomActions add or leave out the further
  // ways.
  lobby.moreConnections = !lobby.moreConnections;
  lobby.display.direct();
}

function run(operation: (provider: DirectProvider) => unknown): (lobby: Lobby) => void {
  return (lobby) => void directAction(lobby, operation);
}

function goHomeFromElsewhere(lobby: Lobby, home: string): void {
  // Someone already in his home room and not observing has nowhere to go, so no request is made.
  // With own.room "a" and home "a", only an observation still leads to goHome.
  const { own, observation } = lobby.state ?? {};
  if (own?.room !== home || observation) void act(lobby, () => goHome(lobby));
}

function visit(lobby: Lobby, player: string): Promise<void> {
  return openSpace(player, (route, method, data) => request(lobby, route, method, data));
}

function returnToBattle(lobby: Lobby, room: string): void {
  rememberRoom(lobby, room);
  void lobby.options.onBattle?.(room);
}
