/*
 * Resets a unit so that nothing from an earlier task interferes with a new order. Support is
 * cancelled first, then routes, reactions, hazards and attacks are cleared, and the timers start
 * from the present time of the battle.
 */
import { respectedZones } from '../../ai/danger/dangerZones';
import { hazard } from '../../ai/danger/hazards';
import { cancelSupport } from '../../ai/squadSupport/supportTick';
import type { Actor, BattleState } from '../../records/battleTypes';
import { recordOrder } from '../../rules/navigation/hazardOrderRules';

/** A unit drops whatever it was doing and waits for its new station. */
export function readyForOrder(s: BattleState, u: Actor): void {
  cancelSupport(u, s.elapsed);
  u.commandActive = true;
  u.commandRoute = true;
  u.explicitHazardOrder = !s.dangerRadius;
  // With a danger radius the flag above is false, and the order is recorded against the zones that
  // this unit respects.
  if (s.dangerRadius) recordOrder(s, u, respectedZones(s, u), hazard);
  u.path = [];
  u.pathIndex = 0;
  u.localSteering = null;
  u.machinePatrol = null;
  u.reaction = null;
  u.panicPending = null;
  u.hazardPending = null;
  u.hazardPassThrough = null;
  u.demolition = null;
  u.armorAssault = null;
  u.armorTargetId = null;
  u.bombRun = false;
  u.commandHazardWaiting = false;
  // Any finite distance measured later is smaller than this.
  u.physicsProgressDistance = Number.POSITIVE_INFINITY;
  u.orphanOrderAt = s.elapsed;
  u.machineRouteAt = 0;
  u.armorReadyAt = s.elapsed + 1;
}
