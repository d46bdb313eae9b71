/*
 * Gives a commander's formation its map signal and, at most once per period, calls support for its
 * goal. A known enemy near the goal leads to guns and rockets, and without one an aircraft is
 * requested. Enemies and own units are read from the view of the formation's side, while missions,
 * charges and flights are changed through the records handed in. Those records are altered in
 * place, so the caller sees the result there.
 */
import type {
  Actor,
  BattleState,
  Era,
  FireMission,
  Formation,
  MapSignal,
  MovementCommand,
  Point,
  ReconSupport,
  Team,
} from '../../records/battleTypes';
import { COMMANDER } from '../../rules/commander';
import { squaredDistance } from '../../rules/distances';
import { due } from '../../rules/dueTime';
import { sameOwner } from '../../rules/ownership';
import { knownTo } from '../fire/combatTargets';
import { callAirDrop } from '../recon/airDrops';
import { ARTILLERY_RADIUS, ROCKET_RADIUS } from '../state/battleTables';
import { battleUnder } from '../state/battleView';
import { commandView } from '../state/commandView';
import { centroid } from '../state/forces';
import { supportFor } from '../state/livingSupport';
import { offTheEdge } from '../stations/stationPlacement';
import { requestRocketFire } from '../support/rocketLauncher';

/** Seconds between two support calls. */
const PERIOD = 15;
const SIGNAL_HALF_WIDTH = 225;
const HOSTILE_RADIUS = 650;
/** Nothing is shelled that is this close to a unit of the side. */
const SAFETY_RADIUS = 350;

/** The commander marks on the map what he is about, and calls guns, rockets and aircraft to his goal. */
export function commanderSupport(
  s: BattleState,
  f: Formation,
  team: Team,
  fire: Partial<Record<Era, FireMission>>,
  recon: ReconSupport,
  reconPool: ReconSupport = recon,
): void {
  const intent = f.officerIntent;
  // Until planning has set an intent there is no goal to support, and a formation about to merge
  // gets no support of its own.
  if (f.officerId !== COMMANDER || f.number || !intent || f.mergeInto || s.finale) return;
  if (!due(s.elapsed, f.officerSupportAt)) return;
  // Booked before anything is called, so a turn that finds nothing to do also costs the full 15
  // seconds.
  f.officerSupportAt = s.elapsed + PERIOD;
  const responds = Boolean(f.officerDefenseResponse && f.goal);
  // A defence duty goes before the plan: its goal is supported, and the order task instead of the
  // intent's command decides how it is marked.
  const goal = (responds && f.goal) || intent.goal;
  // Only read: what the calls write goes to the record that was handed in.
  const side = s.commandTeam === team ? s : commandView(s, team);
  markIntent(f, centroid(side, f), goal, responds ? f.orderTask : intent.command);
  // Takes the first match in list order, which need not be the enemy nearest to the goal.
  const hostile = side.enemies.find((enemy) => {
    return enemy.alive && knownTo(enemy, team) && squaredDistance(enemy, goal) < HOSTILE_RADIUS ** 2;
  });
  // An enemy too close to own units gets neither shells nor an aircraft; the commander then waits
  // for his next turn.
  if (!hostile) callRecon(s, f, team, goal, recon, reconPool);
  else if (!isCovered(side.units, hostile)) shell(s, f, team, hostile, fire[f.era]);
}

/** The other officers read this signal as if the player had drawn it. */
function markIntent(f: Formation, center: Point, goal: Point, command: MovementCommand): void {
  const signal = command === 'defend' ? frontAcross(center, goal) : arrowTo(center, goal);
  if (signal) f.officerSignal = signal;
  else f.officerSignal = undefined;
}

function frontAcross(center: Point, goal: Point): MapSignal | null {
  const approach = Math.atan2(goal.y - center.y, goal.x - center.x);
  // The offset is at right angles to the approach. Coming along positive x, dx is 0 and dy is 225,
  // so the line runs from 225 above the goal to 225 below it.
  const dx = -Math.sin(approach) * SIGNAL_HALF_WIDTH;
  const dy = Math.cos(approach) * SIGNAL_HALF_WIDTH;
  const start = offTheEdge(goal.x - dx, goal.y - dy);
  const end = offTheEdge(goal.x + dx, goal.y + dy);
  // Moving the ends off the map edge can bring them together. A line of 30 or less is not drawn,
  // and the caller then clears the old signal.
  if (squaredDistance(start, end) <= 30 * 30) return null;
  return { kind: 'front', ...start, endX: end.x, endY: end.y };
}

function arrowTo(center: Point, goal: Point): MapSignal | null {
  // Within 100 of the goal the arrow disappears.
  if (squaredDistance(center, goal) <= 100 * 100) return null;
  return { kind: 'arrow', x: center.x, y: center.y, endX: goal.x, endY: goal.y };
}

function isCovered(own: readonly Actor[], hostile: Point): boolean {
  return own.some((u) => u.alive && squaredDistance(u, hostile) < SAFETY_RADIUS ** 2);
}

function shell(
  s: BattleState,
  f: Formation,
  team: Team,
  { x, y }: Point,
  mission: FireMission | undefined,
): void {
  const support = supportFor(battleUnder(s), team).filter((u) => sameOwner(u.networkOwner, f.networkOwner));
  const hasGuns = support.some((u) => u.type === 'artillery');
  // Only an idle mission without zones is taken, so fire that is already laid on is neither moved
  // nor extended.
  if (hasGuns && mission && !mission.enabled && mission.zones.length === 0) {
    mission.zones.push({ x, y, radius: ARTILLERY_RADIUS });
    mission.enabled = true;
    mission.cursor = 0;
  }
  // Independent of the guns: one call can start both, but it uses at most one launcher.
  const launcher = support.find((u) => {
    return u.type === 'rocket' && u.supportStage === 'ready' && !u.salvo && !u.pendingFireArea;
  });
  if (launcher) requestRocketFire(s, launcher, { x, y, radius: ROCKET_RADIUS });
}

function callRecon(
  s: BattleState,
  f: Formation,
  team: Team,
  goal: Point,
  recon: ReconSupport,
  pool: ReconSupport,
): void {
  if (recon.charges < 1 || pool.charges < 1) return;
  if (recon === pool) {
    callAirDrop(s, goal, team, recon, f.networkOwner);
    return;
  }
  // An owner's share of the side's calls: only the pool recharges.
  const share = { ...recon, rechargeAt: null };
  // A refused flight leaves share and pool untouched. After a successful one only the charges are
  // copied back, and a recharge time written to the copy is dropped.
  if (!callAirDrop(s, goal, team, share, f.networkOwner)) return;
  recon.charges = share.charges;
  pool.charges--;
  // A recharge that is already running keeps its time, so further calls don't postpone it.
  pool.rechargeAt ??= s.elapsed + pool.rechargeSeconds;
}
