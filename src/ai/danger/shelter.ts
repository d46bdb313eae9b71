import type { Actor, Area, BattleState, Point, Team } from '../../records/battleTypes';
import { isWithin } from '../../rules/distances';
import type { TacticalApi } from '../battleServices';

/** Artillery and rockets do nothing this near to a barracks. */
const SHELTER_RADIUS = 200;

export function shielded(s: BattleState, p: Point): boolean {
  for (const base of s.bases) if (isWithin(base, p, SHELTER_RADIUS)) return true;
  return false;
}

export function shelters(s: BattleState): Area[] {
  return s.bases.map(({ x, y }) => ({ x, y, radius: SHELTER_RADIUS }));
}

/** Crews that serve their gun don't run. */
export function protectedLauncher(u: Actor): boolean {
  if (u.type === 'artillery') return true;
  return u.type === 'rocket' && Boolean(u.manualPrepare || u.salvo || u.pendingFireArea);
}

/** Where a side's waves and new guns appear. */
export function spawnPoint(_s: BattleState, team: Team, { BASES }: Pick<TacticalApi, 'BASES'>): Point {
  return { ...BASES[team] };
}
