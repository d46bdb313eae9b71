import type { BattlePage } from '../../page/pageState';
import type { BattleState, NetworkHeader } from '../../records/battleTypes';

type Header = Readonly<NetworkHeader> | null | undefined;

/** The battle that packets are about: the one on display, or the one that waits behind a replay. */
export function networkBattle({ replayReturn, state }: BattlePage): BattleState {
  return replayReturn?.state ?? state;
}

/** Whether two headers are about the same player in the same battle. */
export function isSameSeat(one: Header, other: Header): boolean {
  if (!one || !other) return false;
  return (['room', 'player', 'team', 'matchId'] as const).every((name) => one[name] === other[name]);
}
