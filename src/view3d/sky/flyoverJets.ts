import { type Material, Mesh, Vector3 } from 'three';
import type { FlyoverPlane } from '../../ai/flyovers/flightCourse';
import { clamp } from '../../rules/clamp';
import { drawPlane, type PlaneCanvas } from '../../view/flyoverDrawing';
import { releaseModel } from '../scene/release';
import type { Scene } from '../scene/scene';
import type { Flyover } from '../scene/sceneRecords';
import { terrainNormals } from '../scene/terrainNormals';
import { makeJet, makeJetShadow, SHADOW_OPACITY } from './jetModels';

const MOST = 12;
/** Radians by which a jet has raised its nose when it is gone. */
const STEEPEST = 0.48 * Math.PI;
/** Parts of the crossing between which the shadow fades away. */
const FADE = { from: 0.72, length: 0.18 };

const UP = new Vector3(0, 0, 1);
const slope = new Vector3();

/** A plane that finds no place now is added by a later update. */
export function addFlyover(scene: Pick<Scene, 'ready' | 'scene' | 'flyovers'>, plane: FlyoverPlane): void {
  if (!scene.ready || scene.flyovers.length >= MOST) return;
  const flyover = { ...plane, mesh: makeJet(plane.shape, plane.era), shadow: makeJetShadow() };
  scene.scene.add(flyover.mesh, flyover.shadow);
  scene.flyovers.push(flyover);
}

/** Takes over what the plane does now. */
export function poseFlyover(
  scene: Pick<Scene, 'T' | 'sun'>,
  flyover: Flyover,
  plane: Readonly<FlyoverPlane>,
): void {
  Object.assign(flyover, plane);
  const { mesh, x, y, z, roll, climb, direction, opacity } = flyover;
  mesh.position.set(x, -y, scene.T.heightAt(x, y) + z);
  mesh.rotation.set(roll, -STEEPEST * climb * direction, direction < 0 ? Math.PI : 0);
  mesh.traverse((part) => {
    if (part instanceof Mesh) (part.material as Material).opacity = opacity;
  });
  poseShadow(scene, flyover);
}

/** Takes it out of the scene and its list, with everything it was made of. */
export function removeFlyover(scene: Pick<Scene, 'flyovers'>, flyover: Flyover): void {
  const { mesh, shadow } = flyover;
  for (const part of [mesh, shadow]) releaseModel(part);
  scene.flyovers = scene.flyovers.filter((other) => other !== flyover);
}

/** On a flat map at its full extent, in world units. */
export function drawFlyovers(scene: Pick<Scene, 'camera' | 'flyovers'>, context: PlaneCanvas): void {
  if (scene.camera.zoom !== 1) return;
  for (const flyover of scene.flyovers) drawPlane(context, flyover);
}

/** Where the sun throws it, lying on the slope. */
function poseShadow({ T, sun }: Pick<Scene, 'T' | 'sun'>, flyover: Flyover): void {
  const { shadow, direction, climb, opacity, z } = flyover;
  const from = sun.position;
  const to = sun.target.position;
  const height = Math.max(1, from.z - to.z);
  const x = flyover.x - (z * (from.x - to.x)) / height;
  const y = flyover.y + (z * (from.y - to.y)) / height;
  shadow.visible = climb === 0 && T.inside(x, y);
  if (!shadow.visible) return;
  shadow.position.set(x, -y, T.heightAt(x, y) + 3);
  shadow.quaternion.setFromUnitVectors(UP, slope.fromArray(terrainNormals([x, -y, 0], T)));
  if (direction < 0) shadow.rotateZ(Math.PI);
  const crossed = direction > 0 ? flyover.x / T.WIDTH : 1 - flyover.x / T.WIDTH;
  const fade = 1 - clamp((crossed - FADE.from) / FADE.length, 0, 1);
  shadow.material.opacity = SHADOW_OPACITY * opacity * fade;
}
