import { shielded } from '../../ai/danger/shelter';
import type { Actor, BattleState, DamageContext, DamageResult } from '../../records/battleTypes';
import { damage, emptyLosses } from '../../rules/combat/combatDamage';
import { emit } from '../events/eventLog';
import { isPerson } from '../fire/combatTargets';
import { replenishPatrol } from '../recon/scoutPatrols';
import { random } from '../state/battleRandom';
import { buryActor, pairEscortsAgain } from './actorDeath';
import { evade, stationaryTankRetreat } from './evade';
import { tallyLosses } from './lossTallies';
import { recordHit } from './recordHit';

/** A raised shield lets this share of a blow through. */
const THROUGH_SHIELD = 0.03;
/** Seconds that a soldier stays in cover after the last hit. */
const COVER = 6;
const COVER_CHANCE = 0.7;

/** Every harm to an actor goes through here, `amount` being the hit points that the blow is worth. */
export function damageUnit(
  s: BattleState,
  a: Actor,
  amount: number,
  context: DamageContext = {},
): DamageResult {
  const shelled = context.kind === 'artillery' || context.kind === 'rocket';
  if (isHidden(s, a) || (shelled && shielded(s, a))) return unharmed();
  const blow = a.modernRole === 'shield' && a.shieldActive ? amount * THROUGH_SHIELD : amount;
  if (shelled) a.bombardedAt = s.elapsed;
  if (a.airborne || a.type === 'aircraft') return unharmed();
  if (context.allowCover && a.alive && isPerson(a) && takesCover(s, a, blow, context)) {
    return unharmed(true);
  }

  const result = damage(a, blow);
  if (result.applied === 0) return result;
  if (context.sourceTeam !== undefined && context.sourceTeam !== a.team) a.lastCombatAt = s.elapsed;
  recordHit(s, a, result.killed, context.impact);
  tallyLosses(s, a, result, context);
  emit(s, 'unit_damaged', {
    sourceTeam: context.sourceTeam,
    targetTeam: a.team,
    unitId: a.id,
    damage: blow,
    applied: result.applied,
    hp: a.hp,
    friendly: context.sourceTeam === a.team,
    kind: context.kind ?? 'unknown',
  });
  if (result.killed) buryActor(s, a, context);
  else if (!stationaryTankRetreat(s, a, context)) dodge(s, a, context);
  if (a.type === 'scout' && (result.killed || result.losses.scoutPeople > 0)) replenishPatrol(s, a);
  if (result.killed && a.type === 'vehicle') pairEscortsAgain(s, a);
  return result;
}

function unharmed(covered?: boolean): DamageResult {
  return { applied: 0, killed: false, losses: emptyLosses(), covered };
}

/** A stealth machine can only be hit after it has shown itself. */
function isHidden(s: BattleState, a: Actor): boolean {
  return a.modernRole === 'helicopter' && s.elapsed >= (a.revealedUntil ?? 0);
}

/** The soldier throws himself down and crawls off; most of the time that saves him. */
function takesCover(s: BattleState, a: Actor, blow: number, context: DamageContext): boolean {
  a.coverState = { until: s.elapsed + COVER };
  a.posture = 'prone';
  dodge(s, a, context);
  if (random(s) >= COVER_CHANCE) return false;
  emit(s, 'cover_saved', { unitId: a.id, kind: context.kind, prevented: blow });
  return true;
}

function dodge(s: BattleState, a: Actor, context: DamageContext): void {
  evade(s, a, context.impact ?? a, context.sourceKnown !== true);
}
