import type { ManeuverKind, ManeuverState, Point } from '../../records/battleTypes';
import { MANEUVER_LIFE, type ManeuverStep, maneuverStep } from './maneuvers';
import type { PlanBrief } from './planRequest';
import type { Proposal } from './proposals';
import { isCloser, isGun, isRipe, type Situation } from './situation';

/** Officers below this level walk straight to their goals. */
const FIRST_LEVEL = 5;
/** From this level on an officer knows every manoeuvre. */
const MASTER_LEVEL = 6;
const CONTACT = 400;
/** Seconds after which a master turns to another manoeuvre. */
const CHANGE = 90;

/** The next step of the manoeuvre that serves a plan, if there is one. `shared` is the leader's. */
export function walkManeuver(
  plan: Proposal,
  focus: Point,
  shared: ManeuverState | null | undefined,
  brief: PlanBrief,
  situation: Situation,
): ManeuverStep | null {
  if (!mayManeuver(plan, brief, situation)) return null;
  const { center, enemies, now, number, cooperation } = brief;
  const previous = brief.previous?.maneuver;
  const kind = begunKind(plan, shared, previous, brief) ?? chooseKind(plan, brief, situation);
  if (!kind) return null;
  return maneuverStep({
    kind,
    previous: shared ?? previous,
    center,
    focus,
    direction: situation.direction,
    now,
    strategy: plan.strategy,
    slot: (number - 1) % cooperation,
    cooperation,
    contact: enemies.some((enemy) => isCloser(enemy, center, CONTACT)),
  });
}

function mayManeuver({ strategy, command }: Proposal, { level }: PlanBrief, situation: Situation): boolean {
  if (level < FIRST_LEVEL || strategy >= 6 || strategy === 4) return false;
  if (situation.arrow || situation.marked) return false;
  return !situation.threatened || command === 'defend';
}

/** What has been begun is carried on, even when it would not be chosen now. */
function begunKind(
  { strategy }: Proposal,
  shared: ManeuverState | null | undefined,
  previous: ManeuverState | null | undefined,
  { level, now }: PlanBrief,
): ManeuverKind | null {
  const masters = (maneuver: ManeuverState) => level >= MASTER_LEVEL || maneuver.kind === 'cutoff';
  if (shared && shared.strategy === strategy && masters(shared)) return shared.kind;
  if (!previous || previous.strategy !== strategy || !masters(previous)) return null;
  return now - previous.startedAt < MANEUVER_LIFE ? previous.kind : null;
}

function chooseKind(plan: Proposal, brief: PlanBrief, situation: Situation): ManeuverKind | null {
  const { level, cooperation, members, now } = brief;
  const { near, pressure, health, objective, victim } = situation;
  const defends = plan.command === 'defend';
  if (level < MASTER_LEVEL) return defends ? null : 'cutoff';
  if (defends) {
    const strong = near > 0 && health > 0.7 && pressure < 1.25;
    return cooperation > 1 && strong ? 'empty-fort' : null;
  }
  const turn = Math.floor(now / CHANGE) % 3;
  if (plan.strategy === 5) return pressure > 0.75 ? 'lure' : turn === 2 ? 'carousel' : 'feint';
  if (cooperation > 1 && isRipe(objective)) return 'relief';
  if (cooperation > 1 && near >= Math.max(4, 0.7 * members.length)) return 'encircle';
  if (victim && isGun(victim)) return 'cutoff';
  return TURNS[turn];
}

const TURNS: readonly ManeuverKind[] = ['snake', 'feint', 'cutoff'];
