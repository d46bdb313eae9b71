/*
 * Turns a deployed state into a running battle. Engineers and scouts are sent out, the first era
 * is unlocked and, in a match, the second era and the computer's army follow. Formations without
 * an opening order get their stations here. The shape for orders is preset twice, and the steps
 * between the two presets depend on the first.
 */
import { fieldForces } from '../../ai/opponent/openingForces';
import type { BattleState, FormationShape } from '../../records/battleTypes';
import { ERAS } from '../../rules/eras';
import { emit } from '../events/eventLog';
import { routeTo } from '../motion/routeRequests';
import { dispatchPatrol } from '../recon/scoutPatrols';
import { reconnaissancePlan } from '../recon/sectorPlan';
import { unlockEra } from '../research/unlockEra';
import { opponentApi } from '../serviceTables';
import { updateVision } from '../sight/vision';
import { assignFormation } from '../stations/formationStations';

/** Sets the battle running: engineers and scouts leave, and the computer's army takes the field. */
export function beginBattle(s: BattleState): void {
  s.phase = 'running';
  // Formations that newGroups or restoredMain build take their shape from these controls, so those
  // made before the second preset start with 保持.
  presetShape(s, '保持');
  s.inputMode = { kind: 'none' };
  for (const lab of s.research) {
    lab.status = 'travelling';
    routeTo(s, lab.engineer, { x: lab.x, y: lab.y });
  }
  unlockEra(s, 0);
  sendScouts(s);
  if (s.matchEnabled) unlockEra(s, 1);
  if (s.matchEnabled) fieldForces(s, opponentApi);
  // Formations with an opening order got their stations when it was given, and assigning them
  // again would repeat that work.
  for (const f of s.formations) if (!f.openingOrder) assignFormation(s, f);
  presetShape(s, '强盾');
  for (const era of ERAS) s.eraControls[era].movementOrder.option = '强盾';
  updateVision(s);
  emit(s, 'battle_started', {
    formations: s.count,
    vehicles: 50,
    infantry: 250,
    faction: s.faction,
    scoutGroups: s.scoutSlots.length,
  });
}

/** The shape that the next orders take unless they name another. */
function presetShape(s: BattleState, shape: FormationShape): void {
  // Covers every era, so switching to another one later finds the same preset.
  for (const era of ERAS) {
    const controls = s.eraControls[era];
    controls.marchShape = shape;
    controls.commandOptions.advance = shape;
    controls.commandOptions.rush = shape;
    controls.commandOptions.defend = shape;
  }
}

/** Mans the share of the scout sectors that the battle allows, spread evenly over the map. */
function sendScouts(s: BattleState): void {
  const { slots, ...plan } = reconnaissancePlan();
  const total = slots.length;
  const manned = Math.round(total * s.deploymentLimits.scouts);
  // A slot is taken where the running share passes a whole number. With 10 slots and 4 to man, the
  // indices 2, 4, 7 and 9 are kept. A share of 0 keeps none, and a share of 1 keeps them all.
  s.scoutSlots = slots.filter(
    (_, i) => Math.floor(((i + 1) * manned) / total) > Math.floor((i * manned) / total),
  );
  s.scoutPlan = { ...plan, count: manned };
  for (const slot of s.scoutSlots) dispatchPatrol(s, slot);
}
