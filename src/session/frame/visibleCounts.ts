/*
 * Counts the units and effects that the readouts show. Units are projected and compared with the
 * view's rectangle, while effects are not. In 3D the effects come from the instance counts of the
 * scene, on the flat map from the lists of the battle, filtered by what the player observes.
 */
import { livingActors } from '../../battle/state/forces';
import { renderVisibility } from '../../map/fog/renderVisibility';
import type { BattlePage } from '../../page/pageState';
import { heightAt } from '../../rules/battlefield/groundHeight';

const EFFECT_BATCHES = ['tracer', 'flash', 'smoke', 'debris'];

/** Living actors that the player sees inside the view; of the enemy's aircraft nobody tells. */
export function visibleUnits(page: BattlePage): number {
  const { camera, state } = page;
  const observed = renderVisibility(page);
  const project = camera.projector();
  const { x: left, y: top, w, h } = camera.rect;
  let count = 0;
  for (const actor of livingActors(state)) {
    // Team 0 counts without a look at the fog, but must still lie inside the view.
    const shown = actor.team === 0 || (!actor.airborne && actor.type !== 'aircraft' && observed(actor));
    if (!shown) continue;
    const height = Number.isFinite(actor.z) ? actor.z : heightAt(actor.x, actor.y);
    const { x, y, visible } = project(actor.x, actor.y, 0, height);
    if (visible && x >= left && x <= left + w && y >= top && y <= top + h) count++;
  }
  return count;
}

export function liveEffects(page: BattlePage): number {
  // As long as the 3D scene has no units, the lists of the battle serve there too.
  return page.camera.is3D && page.scene?.units ? sceneEffects(page) : mapEffects(page);
}

function sceneEffects({ scene }: BattlePage): number {
  let count = 0;
  for (const kind of EFFECT_BATCHES) count += scene?.units?.batches.get(kind)?.count ?? 0;
  if (!scene?.cinematic?.effects.visible) return count;
  // The count of a layer itself is the room that it has.
  for (const layer of scene.cinematic.layers) count += layer.mesh.count;
  return count;
}

function mapEffects(page: BattlePage): number {
  const { elapsed, hitEffects, projectiles } = page.state;
  const observed = renderVisibility(page);
  let count = 0;
  for (const { start, duration, sourceKnown, target } of projectiles) {
    // With start 10 and duration 2, a projectile counts until just before 12, even if it stays in
    // the list longer.
    if (elapsed < start + duration && (sourceKnown || observed(target))) count++;
  }
  for (const effect of hitEffects) {
    // Without a finite place there is nothing to test against the fog, so the effect counts.
    if (!Number.isFinite(effect.x) || observed(effect)) count++;
  }
  return count;
}
