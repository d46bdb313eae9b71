/** Where the player meets others: among the devices around him, or among all of the world. */
export type RoomMode = 'direct' | 'world';

declare global {
  /** Direct play comes as a script of its own, so they find it in the window. */
  var orvRoomMode: RoomMode | undefined;
}

/** Nothing until he has gone to the rooms; each reader has his own answer to that. */
export function roomMode(): RoomMode | undefined {
  return globalThis.orvRoomMode;
}

export function setRoomMode(mode: RoomMode): void {
  globalThis.orvRoomMode = mode;
}
