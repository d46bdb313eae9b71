// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { Actor, Formation } from '../../battle/state/battleTypes';
import type { BattlePage } from '../../page/pageState';

export function badgeIdentity(formation: Formation): string {
  return String(formation.number);
}

export function updateRocketBadge(page: BattlePage, launcher: Actor): void {}
