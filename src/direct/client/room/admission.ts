import type { RoomSession, RoomState } from './roomTypes';

const OPEN: readonly RoomState[] = ['inviting', 'authenticating', 'waiting'];

/** Seats are being filled: players come, go and change places. */
export function isOpen({ state }: RoomSession): boolean {
  return OPEN.includes(state);
}

/** Whether this device may play with others now. */
export function canAdmit({ isClosed, options }: RoomSession): boolean {
  return !isClosed && options.permitted() === true;
}
