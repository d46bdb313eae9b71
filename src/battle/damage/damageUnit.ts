import { shielded } from '../../ai/danger/shelter';
import type { Actor, BattleState, DamageContext, DamageResult, HitMotion } from '../../records/battleTypes';
import { damage, emptyLosses } from '../../rules/combat/combatDamage';
import { noise } from '../../rules/formations/stableNoise';
import { emit } from '../events/eventLog';
import { isPerson } from '../fire/combatTargets';
import { replenishPatrol } from '../recon/scoutPatrols';
import { random } from '../state/battleRandom';
import { buryActor, pairEscortsAgain } from './actorDeath';
import { evade, stationaryTankRetreat } from './evade';
import { tallyLosses } from './lossTallies';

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
  recordHit(s, a, result, context);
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

/** What the renderers need to show the blow. */
function recordHit(s: BattleState, a: Actor, result: DamageResult, context: DamageContext): void {
  const impact = context.impact ?? a;
  const dx = a.x - impact.x;
  const dy = a.y - impact.y;
  const light = a.type === 'infantry' || a.type === 'scout';
  const tilt = light ? 2 * Math.PI : 0.32;
  const hit: HitMotion = {
    time: s.elapsed,
    angle: dx * dx + dy * dy > 1 ? Math.atan2(dy, dx) : 2 * Math.PI * noise(a.id, s.eventSequence),
    push: light ? 13 : 7,
    tilt: noise(a.id, 19) > 0.5 ? tilt : -tilt,
  };
  a.hit = hit;
  const { id, type, x, y, heading } = a;
  s.hitEffects.push({ id, type, x, y, heading, ...hit, killed: result.killed });
}
