import type { LobbyState } from '../page/handles/lobbyHandles';
import type { BattlePage } from '../page/pageState';

/** How many others sit in the player's own room and wait for him to begin. */
export function waitingGuests({ lobbyUI }: BattlePage): number {
  const { player, homeRoom }: LobbyState = lobbyUI?.getState() ?? {};
  if (homeRoom?.state !== 'waiting') return 0;
  return (homeRoom.seats ?? []).filter((seat) => seat?.player && seat.player !== player).length;
}
