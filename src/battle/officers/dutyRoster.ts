import type {
  Actor,
  BattleState,
  DefenseResponse,
  Formation,
  Officer,
  Point,
} from '../../records/battleTypes';
import { squaredDistance } from '../../rules/distances';
import { centroid, formationMembers } from '../state/forces';
import type { Attacker, Threat } from './defenseThreats';
import { isPresent } from './defenseThreats';

/** An officer who can be called away from his plan. */
export interface Candidate {
  f: Formation;
  /** What he is about when nobody calls him. */
  strategy: number;
  enabled: readonly boolean[];
  center: Point;
  strength: number;
}

/** Who is free, and who has got which duty. */
export interface DutyRoster {
  candidates: Candidate[];
  /** Officers with a duty, and those who are needed where they are. */
  taken: Set<Formation>;
  responses: Map<Formation, DefenseResponse>;
  handled: Set<Threat>;
}

export function openRoster(
  s: BattleState,
  allies: readonly Formation[],
  officers: readonly Officer[],
  strategyOf: (f: Formation) => number,
): DutyRoster {
  const candidates: Candidate[] = [];
  for (const f of allies) {
    if (!f.officerId || f.officerAI || !isPresent(f)) continue;
    const strategy = strategyOf(f);
    const enabled = officers[f.officerId - 1]?.strategies ?? [];
    const members: Actor[] = formationMembers(s, f);
    if (!enabled[strategy - 1] || members.length === 0) continue;
    candidates.push({ f, strategy, enabled, center: centroid(s, f), strength: members.length });
  }
  return { candidates, taken: new Set(), responses: new Map(), handled: new Set() };
}

export function masters({ enabled }: Candidate, ...strategies: number[]): boolean {
  return strategies.some((strategy) => enabled[strategy - 1]);
}

/** Laboratories, barracks, guns and lines are relieved by whoever may defend, withdraw or raid. */
export function relieves(candidate: Candidate): boolean {
  return masters(candidate, 2, 4, 5);
}

/** The free officers who are fit for a duty, the nearest first, then by number. */
export function freeFor(roster: DutyRoster, place: Point, isFit: (c: Candidate) => boolean): Candidate[] {
  const free = roster.candidates.filter((c) => !roster.taken.has(c.f) && isFit(c));
  return nearestFirst(free, (c) => squaredDistance(c.center, place));
}

export function nearestFirst(candidates: Candidate[], distance: (c: Candidate) => number): Candidate[] {
  return candidates.sort((a, b) => distance(a) - distance(b) || (a.f.officerId ?? 0) - (b.f.officerId ?? 0));
}

export function assign(roster: DutyRoster, f: Formation, response: DefenseResponse): void {
  roster.taken.add(f);
  roster.responses.set(f, response);
}

/** Sends officers against an attacker until they are as many as he is. */
export function dispatch(
  roster: DutyRoster,
  { threat, enemy, strength }: Attacker,
  duty: Pick<DefenseResponse, 'kind' | 'labId' | 'assetId' | 'assetType'>,
): void {
  let sent = 0;
  for (const { f, strength: own } of freeFor(roster, enemy, relieves)) {
    const goal = { x: enemy.x, y: enemy.y };
    assign(roster, f, { ...duty, lineId: null, targetId: enemy.id, goal });
    roster.handled.add(threat);
    sent += own;
    if (sent >= strength) return;
  }
}
