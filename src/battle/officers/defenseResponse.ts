import type {
  Actor,
  BattleState,
  DefenseResponse,
  Formation,
  Officer,
  OfficerPlan,
  Point,
} from '../../records/battleTypes';
import { COMMANDER } from '../../rules/commander';
import { squaredDistance } from '../../rules/distances';
import { centroid } from '../state/forces';
import { defenseLines, groupThreats } from './defenseThreats';
import { assign, type DutyRoster, freeFor, masters, openRoster } from './dutyRoster';
import { type LineGuards, shareLines } from './lineDuties';
import type { Overview } from './officerOverview';
import { shareAssets, shareLabs } from './siteDuties';

/** Enemies this close to the commander call for cover. */
const COMMANDER_RADIUS = 450;
const COVER_DISTANCE = 180;

/**
 * The duty for which an officer has to leave his plan, if there is one. Every officer of an owner shares all
 * of them out in the same way, so that they act together without agreeing on anything.
 */
export function officerDefenseResponse(
  s: BattleState,
  f: Formation,
  plan: OfficerPlan,
  { allies, enemies, labs, signals }: Overview,
  officers: readonly Officer[],
): DefenseResponse | null {
  const owners = allies.includes(f) ? allies : [...allies, f];
  const roster = openRoster(s, owners, officers, (ally) => {
    const resumed = ally.officerDefenseResponse?.resume.strategy;
    return resumed ?? (ally === f ? plan.strategy : (ally.officerStrategy ?? 0));
  });
  if (!roster.candidates.some((candidate) => candidate.f === f)) return null;
  const team = s.commandTeam ?? 0;
  const threats = groupThreats(enemies);
  const guards = shareLines(s, roster, defenseLines(signals, owners), threats, owners);
  shareLabs(roster, labs, threats, team);
  shareAssets(s, roster, threats, team);
  coverCommander(s, roster, f, owners, enemies);
  return roster.responses.get(f) ?? guardDuty(guards, f);
}

/** One free officer stands between the commander and whoever has come too close to him. */
function coverCommander(
  s: BattleState,
  roster: DutyRoster,
  f: Formation,
  allies: readonly Formation[],
  enemies: readonly Actor[],
): void {
  const commander = allies.find(
    (ally) => ally.officerId === COMMANDER && ally.era === f.era && !ally.mergeInto && ally.officerIntent,
  );
  const aim = commander?.officerIntent?.goal;
  if (!commander || !aim) return;
  const center = centroid(s, commander);
  const threat = enemies.find((enemy) => squaredDistance(enemy, center) < COMMANDER_RADIUS ** 2);
  if (!threat) return;
  const [reserve] = freeFor(roster, threat, (c) => c.f !== commander && masters(c, 6, 2, 4, 5));
  if (!reserve) return;
  const objective = (commander.officerDefenseResponse && commander.goal) || aim;
  const side = (reserve.f.officerId ?? 0) % 2 === 1 ? COVER_DISTANCE : -COVER_DISTANCE;
  const goal = beside(threat, Math.atan2(objective.y - center.y, objective.x - center.x), side);
  assign(roster, reserve.f, { kind: 'commander', targetId: commander.id, goal });
}

function beside(p: Point, direction: number, side: number): Point {
  return { x: p.x - side * Math.sin(direction), y: p.y + side * Math.cos(direction) };
}

/** Who guards a quiet line waits in its middle. */
function guardDuty(guards: LineGuards, f: Formation): DefenseResponse | null {
  for (const [{ id, a, b }, guard] of guards) {
    if (guard.f !== f) continue;
    const goal = { x: (a.x + b.x) / 2, y: (a.y + b.y) / 2 };
    return { kind: 'front', lineId: id, targetId: null, goal };
  }
  return null;
}
