/*
 * Fills the batches of the drawn units anew from the battle state, unless the key of what is drawn
 * equals the last one. Past that check the counts of the batches go to zero, each drawing function
 * appends its instances, and the upload comes last. An actor passes two tests on the way, the view
 * of the camera and the fog, before his shadow, plate and model are written.
 */
import { isMotor } from '../../battle/motion/movementKinds';
import type { Visible } from '../../page/handles/visible';
import { fogOwn } from '../../page/presentation/fogViews';
import type { Actor, BattleState, Team } from '../../records/battleTypes';
import type { Camera } from '../../view/camera/camera';
import { drawDefenseGuns } from './defenseGunModels';
import { drawActor } from './drawActor';
import { drawEffects } from './effectEvents';
import { drawFinaleCharges } from './finaleCharges';
import { drawGroundShadow } from './groundShadow';
import { uploadBatch } from './instancedBatch';
import { drawShots } from './shots';
import { rememberShots } from './shotTimes';
import { drawPlate } from './sidePlates';
import { depthOf, isInView, lookThrough, NARROW_MARGIN } from './sight';
import { heightFor } from './standing';
import { drawTargetBeams } from './targetBeams';
import type { Units } from './units';
import { hasChanged } from './updateKey';
import { drawWrecks } from './wrecks';

/** Writes all batches anew, unless they would come out the same. */
export function updateUnits(units: Units, s: BattleState, observed: Visible, camera?: Camera | null): void {
  // The check stores the new key while it compares, so it may run only once per update: a second
  // call would find nothing changed.
  if (!hasChanged(units, s, camera)) return;
  lookThrough(units, camera);
  // Only the counts go back. New instances overwrite the old ones from the start of each array.
  for (const batch of units.batches.values()) batch.count = 0;
  rememberShots(units, s);
  for (const list of [s.units, s.enemies, s.supportUnits, s.autonomous, s.scouts]) {
    // Only an explicit false leaves an actor out; one without the field is drawn.
    for (const a of list) if (a.alive !== false) drawSeen(units, a, a, s, observed);
  }
  drawFinaleCharges(units, s);
  for (const lab of s.research) {
    if (lab.status !== 'travelling' && lab.status !== 'building') continue;
    // The laboratory is handed over as the side, so its team decides whether the fog hides the
    // engineer.
    drawSeen(units, lab.engineer, lab, s, observed);
  }
  drawWrecks(units, s, observed);
  drawEffects(units, s, observed);
  drawShots(units, s, observed, camera);
  drawTargetBeams(units, s, observed, camera);
  drawDefenseGuns(units, s, observed, camera);
  // Comes after all drawing, which may still add batches to the map, as a first hulk of its kind
  // does.
  for (const batch of units.batches.values()) uploadBatch(batch);
}

/** Draws who is in view, and either of the viewer's side or seen by it. `side` tells whose he is. */
function drawSeen(units: Units, a: Actor, side: { team?: Team }, s: BattleState, observed: Visible): void {
  if (!isInView(units, a, NARROW_MARGIN) || !(fogOwn(s, side) || observed(a))) return;
  const depth = depthOf(units, a);
  // At twice `nearDepth` a pixel covers 2 world units, and the actor is drawn without detail.
  drawFeet(units, a, depth / units.nearDepth);
  drawActor(units, a, s, depth < units.nearDepth);
}

/** His shadow and the plate that he stands on. `pixel`: the size of one there, in world units. */
function drawFeet(units: Units, a: Actor, pixel: number): void {
  // The shadow of a flyer falls on the terrain below him.
  const ground = a.flying ? units.T.heightAt(a.x, a.y) : heightFor(units, a);
  if (isMotor(a)) drawGroundShadow(units, a, ground, 34, 24);
  else drawGroundShadow(units, a, ground, 12, 9);
  drawPlate(units, a, ground, pixel);
}
