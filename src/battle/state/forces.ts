// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { Actor, BattleState, Era, FactionId, Formation, Losses, Point } from './battleTypes';

export interface ForceStats {
  vehicles: number;
  infantry: number;
  scoutGroups: number;
  scoutPeople: number;
  airbornePeople: number;
  artillery: number;
  rockets: number;
  wounded: number;
  evading: number;
  losses: Losses;
  friendlyLosses: Losses;
}

export function livingActors(s: BattleState): Actor[] {
  return [];
}

export function formationMembers(s: BattleState, f: Formation): Actor[] {
  return [];
}

export function centroid(s: BattleState, f: Formation): Point {
  throw new Error('not built yet: centroid');
}

export function activeFormations(s: BattleState, era: Era = s.activeEra): Formation[] {
  return [];
}

export function ownedSupport(s: BattleState): Actor[] {
  return [];
}

export function opposingFaction(id: string | null): FactionId | null {
  return null;
}

export function setContacts(s: BattleState, enabled: boolean): void {}

export function stats(s: BattleState, era: Era | null = null): ForceStats {
  throw new Error('not built yet: stats');
}
