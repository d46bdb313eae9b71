/*
 * Turns the player's marks into a plan for one formation, or null if they ask nothing of it. A
 * danger or probe within reach comes first and is stored on the formation as f.urgentOrder, which
 * keeps applying after the signal has gone, until it expires or is carried out. After that come
 * the shared targets. All directives pass through planOf, which puts the goal on usable ground and
 * turns the command into "defend" on arrival.
 */
import type {
  BattleState,
  Formation,
  MapSignal,
  MovementCommand,
  Officer,
  OfficerPlan,
  Point,
} from '../../records/battleTypes';
import { HEIGHT, WIDTH } from '../../rules/battlefield/battlefieldLayout';
import { clamp } from '../../rules/clamp';
import { squaredDistance } from '../../rules/distances';
import { centroid, formationMembers } from '../state/forces';
import { openGround } from '../stations/stationPlacement';
import { isPresent } from './defenseThreats';
import type { Overview } from './officerOverview';

/** Danger and probe signals reach formations this far away. */
const URGENT_REACH = 1200;
/** How far beyond a danger a formation withdraws. */
const WITHDRAWAL = 1450;
/** Seconds for which an urgent order outlives its signal. */
const URGENT_LIFE = 24;
/**
 * Serves two checks: it ends a pending urgent order, and it makes a formation this close to its
 * goal hold.
 */
const ARRIVED = 130;

interface Directive {
  goal: Point;
  command: MovementCommand;
  strategy: number;
  /** The tactic under the command "advance". */
  tactic: string;
}

/** What the player's marks on the map tell an officer to do, if they tell him anything. */
export function signalOrder(
  s: BattleState,
  f: Formation,
  { allies, signals }: Pick<Overview, 'allies' | 'signals'>,
  officers: readonly Officer[],
): OfficerPlan | null {
  if (signals.length === 0 && !f.urgentOrder) return null;
  const center = centroid(s, f);
  // With several urgent signals in reach, the last in the list counts.
  const urgent = signals.findLast(
    (signal) =>
      (signal.kind === 'danger' || signal.kind === 'probe') &&
      squaredDistance(signal, center) <= URGENT_REACH ** 2,
  );
  if (urgent) {
    const plan = planOf(urgentDirective(s, urgent, center), center);
    // The time starts anew whenever the signal is still there, so the 24 seconds run from its last
    // sighting.
    f.urgentOrder = { plan, until: s.elapsed + URGENT_LIFE };
    return plan;
  }
  const pending = f.urgentOrder;
  // Returns the stored plan itself, so the goal stays fixed while the formation moves.
  if (pending && s.elapsed < pending.until && squaredDistance(pending.plan.goal, center) > ARRIVED ** 2) {
    return pending.plan;
  }
  f.urgentOrder = null;
  const target = ownTarget(s, f, allies, signals, officers);
  return target && planOf({ goal: target, command: 'rush', strategy: 3, tactic: 'breakthrough' }, center);
}

function urgentDirective(s: BattleState, signal: MapSignal, center: Point): Directive {
  if (signal.kind === 'probe') return { goal: signal, command: 'advance', strategy: 1, tactic: 'hold' };
  let dx = center.x - signal.x;
  let dy = center.y - signal.y;
  // Exactly on the danger there is no direction to flee in and the division below would be by
  // zero. Team 1 then goes right, others left.
  if (dx === 0 && dy === 0) dx = s.commandTeam === 1 ? 1 : -1;
  // Stretches the line from the danger to the formation to 1450: a formation 1100 to the left of
  // it ends up 1450 to the left, 350 further on.
  const part = WITHDRAWAL / Math.hypot(dx, dy);
  dx *= part;
  dy *= part;
  const goal = { x: signal.x + dx, y: signal.y + dy };
  return { goal, command: 'advance', strategy: 4, tactic: 'retreat' };
}

function planOf({ goal, command, strategy, tactic }: Directive, center: Point): OfficerPlan {
  // Clamped first, because a withdrawal near the edge can point off the map.
  const point = openGround({ x: clamp(goal.x, 0, WIDTH), y: clamp(goal.y, 0, HEIGHT) });
  return {
    goal: point,
    focus: { ...point },
    command: squaredDistance(point, center) < ARRIVED ** 2 ? 'defend' : command,
    strategy,
    routeStage: 0,
    tactics: { advance: { id: tactic }, defend: { id: 'hold' }, rush: { id: 'breakthrough' } },
  };
}

/** The marked targets are shared out evenly among the formations whose officers may attack. */
function ownTarget(
  s: BattleState,
  f: Formation,
  allies: readonly Formation[],
  signals: readonly MapSignal[],
  officers: readonly Officer[],
): MapSignal | null {
  const loads = signals.filter(({ kind }) => kind === 'target').map((target) => ({ target, size: 0 }));
  if (loads.length === 0) return null;
  // Largest first, and equal sizes by officer number. Each formation works out the whole division
  // for itself, so the order must come out the same for all of them.
  const groups = allies
    .filter((ally) => isPresent(ally) && attacks(ally, officers))
    .map((ally) => ({ ally, size: formationMembers(s, ally).length }))
    .sort((a, b) => b.size - a.size || (a.ally.officerId ?? 0) - (b.ally.officerId ?? 0));
  for (const { ally, size } of groups) {
    // The least loaded target, the earlier one if equal. Sizes 12, 8 and 6 on two targets give 12
    // against 8 + 6 = 14.
    const load = loads.reduce((least, other) => (other.size < least.size ? other : least));
    if (ally === f) return load.target;
    load.size += size;
  }
  // The formation itself is absent or may not attack, so it gets no target.
  return null;
}

/**
 * Any one of these three flags is enough. No officer, or an unknown one, means no attack.
 */
function attacks({ officerId }: Formation, officers: readonly Officer[]): boolean {
  const enabled = officerId ? officers[officerId - 1]?.strategies : undefined;
  return Boolean(enabled && (enabled[0] || enabled[2] || enabled[4]));
}
