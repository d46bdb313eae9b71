import { type RoomMode, roomMode } from '../../page/roomMode';
import { isResting, type Lobby } from '../lobby';

/** Whether the player looks at the lobby itself: only then his device is open to others. */
export function isInSight(lobby: Lobby): boolean {
  const { isDirectVisible, isBattleActive } = lobby.options;
  return !isResting(lobby) && isDirectVisible() && !isBattleActive();
}

export function syncDirectVisibility(lobby: Lobby): void {
  lobby.directProvider?.setVisible(isInSight(lobby));
}

/**
 * Where other devices are looked for: "direct" around this one, "world" among all. Nothing on a page without direct
 * play, whose battles set the same mode.
 */
export function deviceMode({ directProvider }: Lobby): RoomMode | undefined {
  return directProvider ? roomMode() : undefined;
}

/** Devices all over the world are offered to each other, and not to those around. */
export function isWorldOfDevices(lobby: Lobby): boolean {
  return lobby.options.online && deviceMode(lobby) === 'world';
}

export function showingWorld(lobby: Lobby): boolean {
  return isWorldOfDevices(lobby) && lobby.directSelected && isInSight(lobby);
}

/** The player's room is the one on his own device, or on that of his host. */
export function directOwnSelected({ directOwn, directSelected }: Lobby): boolean {
  return directOwn !== null && (directOwn.members > 1 || !directOwn.hostSide || directSelected);
}

/** He is there with others, and what he says is for them. */
export function isDirectOwnShared(lobby: Lobby): boolean {
  return directOwnSelected(lobby) && (lobby.directOwn?.members ?? 0) > 1;
}

/** The page shows rooms of devices only, whichever of its two sources is chosen. */
export function runsDirectRooms(lobby: Lobby): boolean {
  return lobby.state?.peerOnly === true || !lobby.options.online || Boolean(deviceMode(lobby));
}

/** A battle is saved while it runs, but only one that was cut can go on. */
export function canResume({ directState, directOwn, options }: Lobby): boolean {
  if (options.hasHosted() || directOwn?.state === 'loading' || directOwn?.state === 'battle') return false;
  return directState.savedMatch === true && directOwn?.hostSide !== false;
}
