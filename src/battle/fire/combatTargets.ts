// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { BattleState, Team } from '../state/battleTypes';

export type { ShotTarget as Target } from '../../ai/battleServices';

/** The targets of one pass in their fixed order, with the indexes built over them on first use. */
export interface TargetList extends Iterable<Target> {
  entries: Target[];
  [cache: string]: unknown;
}

export function combatTargets(s: BattleState): TargetList {
  throw new Error('not built yet: combatTargets');
}

export function activeTarget(t: Target): boolean {
  return false;
}

export function armored(t: { type?: string }): boolean {
  return t.type === 'vehicle' || t.type === 'artillery' || t.type === 'rocket';
}

export function knownTo(t: Target, team: Team): boolean {
  return false;
}
