import { deviceStorage } from '../../page/deviceStorage';
import { findElement } from '../../page/pageElements';

const KEY = 'orv.lastWorld';
const ROOM_ID = /^[0-9a-f-]{36}$/;

export const PREVIOUS_WORLD = 'previousWorld';

export function isRoomId(value: unknown): value is string {
  return typeof value === 'string' && ROOM_ID.test(value);
}

/** The room of the last battle that the player can return to. Nothing else is kept: he asks for a ticket again. */
export function rememberedWorld(): string | null {
  let room: string | null = null;
  try {
    room = deviceStorage.getItem(KEY);
  } catch {
    // Without storage there is nothing to return to.
  }
  if (isRoomId(room)) return room;
  if (room !== null) rememberWorld(null);
  return null;
}

export function rememberWorld(room: string | null): void {
  const kept = isRoomId(room) ? room : null;
  try {
    if (kept) deviceStorage.setItem(KEY, kept);
    else deviceStorage.removeItem(KEY);
  } catch {
    // The button below serves as long as the page lives.
  }
  const button = findElement(PREVIOUS_WORLD);
  if (button) button.hidden = kept === null;
}
