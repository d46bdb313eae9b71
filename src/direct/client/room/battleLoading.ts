import { reasonOf } from '../../../rules/reasonOf';
import type { DecodedMessage } from '../codec/codecPipe';
import { type Control, sendControl } from './controlMessages';
import type { GuestSeat, RoomSession } from './roomTypes';

/** ms in which every player must see the battle. */
const LOADING = 20_000;

/** Every device brings the battle onto its display; it begins for all at once. */
export function beginLoading(session: RoomSession, battleId: string): void {
  const { room, localPlayer, hostSide, hostProof, options, timers } = session;
  if (!room || !localPlayer) throw new Error('Invalid direct seats');
  Object.assign(session, { battleId, state: 'loading', localLoaded: false, activationAsked: false });
  timers.start('display', LOADING, () => session.close('Direct display preparation timeout'));
  const battle = { ...structuredClone(room), id: battleId };
  if (!hostSide) options.resume?.remember(battle, localPlayer, hostProof?.key);
  options.listener?.starting?.({ room: battle, player: localPlayer });
  session.notify();
}

/** The battle stands on this device's display. */
export function loaded(session: RoomSession): boolean {
  if (session.isClosed || session.state !== 'loading' || session.localLoaded) return false;
  session.localLoaded = true;
  try {
    if (session.hostSide) askActivation(session);
    else sendControl(session, session.hostLink, { type: 'direct.loaded' });
    return true;
  } catch (error) {
    session.close(reasonOf(error));
    return false;
  }
}

/** Once everybody sees the battle, the host asks whether they still do. */
export function askActivation(session: RoomSession): void {
  const { state, activationAsked, localLoaded, pipe, guests } = session;
  const isReady = localLoaded && pipe?.status().initialized === true;
  if (state !== 'loading' || activationAsked || !isReady) return;
  if (![...guests.values()].every((seat) => seat.loaded)) return;
  session.activationAsked = true;
  tellGuests(session, { type: 'direct.active' });
}

/** What a host hears of a guest who is loading. */
export function takeHostLoading(session: RoomSession, seat: GuestSeat, { type }: Control): void {
  if (type === 'direct.loaded' && !seat.loaded) {
    seat.loaded = true;
    askActivation(session);
  } else if (type === 'direct.active' && session.activationAsked && !seat.active) {
    seat.active = true;
    activate(session);
  } else if (!isLate(session, type)) {
    throw new Error('Unexpected direct loading message');
  }
}

/** Meant for the battle before, whose end the guest hadn't heard of. */
function isLate({ battleId, roomId }: RoomSession, type: unknown): boolean {
  const isOfBattle = typeof type === 'string' && (type.startsWith('battle.') || type === 'direct.depart');
  return isOfBattle && battleId !== roomId;
}

function activate(session: RoomSession): void {
  if (![...session.guests.values()].every((seat) => seat.active)) return;
  if (session.pipe?.activate() !== true) throw new Error('Direct activation refused');
  enterBattle(session, () => tellGuests(session, { type: 'direct.go' }));
}

function enterBattle(session: RoomSession, tell = () => {}): void {
  session.state = 'battle';
  session.timers.stop('display');
  tell();
  session.options.listener?.activated?.();
  session.notify();
}

function tellGuests(session: RoomSession, message: object): void {
  for (const { link } of [...session.guests.values()]) sendControl(session, link, message);
}

/** What a guest hears while he is loading: mostly the battle itself. */
export function takeGuestLoading(
  session: RoomSession,
  control: Control | null,
  message: DecodedMessage,
): void {
  const type = control?.type;
  if (type !== 'direct.active' && type !== 'direct.go') {
    session.options.listener?.packet?.(message);
    return;
  }
  if (!session.localLoaded) throw new Error('Direct display is not prepared');
  if (type === 'direct.go') enterBattle(session);
  else sendControl(session, session.hostLink, { type: 'direct.active' });
}
