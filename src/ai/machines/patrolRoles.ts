/*
 * Runs one pass of a machine's stay at the place it went out to. The handler picked by role reads
 * and updates the job, which carries the progress from pass to pass: angle, mark, shots and the
 * next times. Balls, motos and helicopters are only steered here and dogs just wait, while frogs
 * and crawlers also shoot. Each handler ends the stay by setting the job's stage to 'return'.
 */
import type { BattleState, MachinePatrol, MachineRole, Point } from '../../records/battleTypes';
import { offset } from '../../rules/bearings';
import { isWithin } from '../../rules/distances';
import { due } from '../../rules/dueTime';
import type { ShotTarget } from '../battleServices';
import { MACHINE_GUNS, type Machine, spec } from './machineCatalogue';
import { fire, RELOAD } from './machineFire';
import type { MachinePass } from './machinePass';
import { route } from './machineRoutes';
import { chosenTargets, firstTarget, isTriggered, type MachineTargets, nearTargets } from './machineTargets';

type PatrolRole = (
  s: BattleState,
  machine: Machine,
  job: MachinePatrol,
  pass: MachinePass,
  /** Where the machine looked round at the beginning of its turn. */
  from: Point,
) => void;

/** What each type of machine does where its way out ended, until it turns back. */
export const PATROL_ROLES: Partial<Record<MachineRole, PatrolRole>> = {
  ball: rollRound,
  moto: roam,
  helicopter: circle,
  frog: markAndFire,
  crawler: fireBurst,
  dog: lookAround,
};

/** One loop, wider than deep; neighbours roll in opposite directions. */
function rollRound(s: BattleState, ball: Machine, job: MachinePatrol, { api, dt }: MachinePass): void {
  // The angle grows by 34/70 of the speed per second: at speed 1 that is about 0.49 radians, so a
  // loop takes some 13 seconds. It isn't wrapped, because reaching a full turn is what ends the
  // patrol.
  const angle = (job.angle ?? 0) + (dt * job.speed * 34) / 70;
  job.angle = angle;
  // The sign flips only the sine term, which reverses the direction; a ball without a slot counts
  // as even.
  const width = (ball.escortSlot ?? 0) % 2 === 1 ? 65 : -65;
  const point = offset(job.target, job.heading, 28 * Math.cos(angle), width * Math.sin(angle));
  route(s, ball, point, api);
  if (angle >= 2 * Math.PI) job.stage = 'return';
}

function roam(s: BattleState, moto: Machine, job: MachinePatrol, { api }: MachinePass): void {
  if (due(s.elapsed, job.waypointAt)) {
    job.waypointAt = s.elapsed + 0.6;
    const x = job.target.x + (api.random(s) - 0.5) * 80;
    const y = job.target.y + (api.random(s) - 0.5) * 80;
    route(s, moto, { x, y }, api);
  }
  if (timeOnPatrol(s, job) > 4) job.stage = 'return';
}

function circle(s: BattleState, helicopter: Machine, job: MachinePatrol, { api }: MachinePass): void {
  const time = timeOnPatrol(s, job);
  // Two radians a second on a circle of radius 35: four seconds make 8 radians, about one and a
  // quarter turns.
  route(s, helicopter, offset(job.target, 2 * time, 35), api);
  if (time > 4) job.stage = 'return';
}

function lookAround(s: BattleState, _dog: Machine, job: MachinePatrol): void {
  if (timeOnPatrol(s, job) >= 2) job.stage = 'return';
}

/** Seconds between a frog's marks and its missiles. */
const MARKING = 2;

function markAndFire(
  s: BattleState,
  frog: Machine,
  job: MachinePatrol,
  pass: MachinePass,
  from: Point,
): void {
  if (!job.mark && !job.marked && due(s.elapsed, frog.machineReloadAt)) mark(s, frog, job, pass, from);
  if (job.mark && !job.marked && s.elapsed - job.mark.start >= MARKING) {
    // Set before firing, so the missiles go out once at most, even if no marked target is left.
    job.marked = true;
    fireMissiles(s, frog, job.mark.ids, pass);
  }
  // A frog that has marked may stay past the limit: marking 1.5 seconds after arrival, it fires at
  // 3.5. Without a mark it gives up after 2.
  if (job.marked || (!job.mark && timeOnPatrol(s, job) >= MARKING)) job.stage = 'return';
}

function mark(
  s: BattleState,
  frog: Machine,
  job: MachinePatrol,
  { targets }: MachinePass,
  from: Point,
): void {
  if (!isTriggered(frog, from, targets)) return;
  const marked = nearTargets(frog, from, targets);
  // No mark is set in this case, so the next pass tries again as long as the frog stays.
  if (marked.length === 0) return;
  const start = s.elapsed;
  job.mark = { ids: marked.map((target) => target.id), start };
  s.targetBeams ??= [];
  for (const target of marked) {
    target.frogMarkedAt = start;
    s.targetBeams.push({
      sourceId: frog.id,
      targetId: target.id,
      from: { x: frog.x, y: frog.y },
      target: { x: target.x, y: target.y },
      start,
      duration: MARKING,
    });
  }
}

/** Five missiles, shared out among the marked targets that are still there. */
function fireMissiles(
  s: BattleState,
  frog: Machine,
  ids: readonly string[],
  { api, targets }: MachinePass,
): void {
  const marked = chosenTargets(frog, ids, targets);
  if (marked.length === 0) return;
  for (let round = 0; round < 5; round++) {
    // Three marked targets are served in the order 0, 1, 2, 0, 1.
    fire(s, frog, marked[round % marked.length], 'micro_missile', api);
  }
  frog.machineReloadAt = s.elapsed + RELOAD;
}

/** Fifteen rounds a second at one target, until the magazine is empty. */
function fireBurst(
  s: BattleState,
  crawler: Machine,
  job: MachinePatrol,
  { api, targets }: MachinePass,
): void {
  const target = burstTarget(s, crawler, job, targets);
  if (!target) {
    job.stage = 'return';
    return;
  }
  const magazine = MACHINE_GUNS.crawler?.magazine ?? 0;
  while (due(s.elapsed, job.nextShot) && (job.shots ?? 0) < magazine) {
    // A refused shot leaves count and time as they are, so the next pass asks again.
    if (!fire(s, crawler, target, 'crawler_round', api)) break;
    job.shots = (job.shots ?? 0) + 1;
    // Counted from the planned time, not from now, so a long pass catches up: with a shot planned
    // at 10 and the clock at 10.15, three rounds go out and the next is planned for 10.2.
    job.nextShot = (job.nextShot ?? s.elapsed) + 1 / 15;
    crawler.weaponRaised = { until: s.elapsed + 0.12 };
  }
  if ((job.shots ?? 0) >= magazine || timeOnPatrol(s, job) >= 5) job.stage = 'return';
}

/** Keeps to an actor as long as it lives and stays near; anything else counts as lost at once. */
function burstTarget(
  s: BattleState,
  crawler: Machine,
  job: MachinePatrol,
  targets: MachineTargets,
): ShotTarget | null {
  const current = job.targetId ? s.actorIndex.get(job.targetId) : undefined;
  if (current && current.alive !== false && isWithin(current, crawler, 700)) return current;
  // Losing a target costs at least 0.3 seconds; the first choice costs nothing, as no id is set
  // yet. The maximum keeps a later shot from being brought forward.
  if (job.targetId) job.nextShot = Math.max(job.nextShot ?? 0, s.elapsed + 0.3);
  const next = firstTarget(crawler, targets, spec(crawler).range, true);
  job.targetId = next?.id;
  return next;
}

/**
 * Zero until the arrival is noted, so no time limit can run out before that.
 */
function timeOnPatrol(s: BattleState, job: MachinePatrol): number {
  return s.elapsed - (job.arrived ?? s.elapsed);
}
