import { formationPace } from '../../ai/machines/formationPace';
import type { Actor, BattleState } from '../../records/battleTypes';
import { easeOf, type Facing, type Ground } from '../../rules/battlefield/groundHeight';
import { movementProfile } from '../../rules/battlefield/movementProfile';
import { isMotor, isPersonnel } from './movementKinds';

/** How fast the actor would go over this ground with this facing, in world units a second. */
export function marchRate(s: BattleState, a: Actor, ground: Ground, facing: Facing): number {
  a.speedFactor = easeOf(ground, facing);
  const machinePace = a.modernRole ? formationPace(s, a) : 0;
  const pace = machinePace || ownSpeed(a) * (a.mobilityFactor ?? 1) * (a.pace ?? 1);
  const haste = a.modernRole === 'dog' ? dogHaste(s, a) : 1;
  return pace * haste * a.speedFactor * postureFactor(a);
}

/** Whoever reacts to fire runs. */
function ownSpeed(a: Actor): number {
  const speed = a.moveSpeed ?? 27;
  return a.reaction ? Math.max(speed, movementProfile(a) === 'infantry' ? 42 : 50) : speed;
}

/** Robot dogs dash at their prey and back. */
function dogHaste(s: BattleState, a: Actor): number {
  if (a.demolition || a.armorAssault) return 10;
  return a.chargeReturnUntil !== undefined && s.elapsed < a.chargeReturnUntil ? 3 : 1;
}

function postureFactor(a: Actor): number {
  if (isMotor(a)) return 1;
  const prone = a.posture === 'prone';
  if (prone && isPersonnel(a)) return 1 / 3;
  return a.coverState || (prone && a.reaction?.hazard) ? 0.45 : 1;
}
