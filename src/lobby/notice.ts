import type { Lobby } from './lobby';

/** Tells the player something in the line below the heading. What is about the connection goes when it works again. */
export function show(lobby: Lobby, message: string, connection = false): void {
  lobby.connectionNotice = connection && message !== '';
  lobby.display.notice(message);
}
