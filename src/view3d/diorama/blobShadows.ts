import { InstancedMesh, Matrix4, PlaneGeometry } from 'three';
import type { Visible } from '../../page/handles/visible';
import { fogOwn } from '../../page/presentation/fogViews';
import type { BattleState, Point } from '../../records/battleTypes';
import { attachObjectFog } from '../scene/objectFog';
import { releaseModel } from '../scene/release';
import type { Scene } from '../scene/scene';
import type { Footprint } from '../scene/sceneRecords';

const PROP_RADIUS = 28;
const BASE_RADIUS = 70;
const LAB_RADIUS = 48;
/** Above the ground. */
const LIFT = 1;

/** Soft dark spots under props and buildings, for those who do without the sun's real shadows. */
export function updateGroundShadows(scene: Scene, state: BattleState, observed: Visible): void {
  if (scene.suspended || !scene.ready) return;
  if (scene.shadowMode !== 'ground') {
    if (scene.groundShadows) scene.groundShadows.visible = false;
    return;
  }
  if (!scene.groundShadows || scene.shadowMapId !== state.mapId)
    scene.groundShadows = layShadows(scene, state);
  const shadows = scene.groundShadows;
  const facilities = [...state.bases, ...state.research];
  let count = 0;
  for (const footprint of scene.shadowFootprints) {
    if (footprint.facility) {
      const facility = facilities.find(({ id }) => id === footprint.facility);
      if (!facility || !(fogOwn(state, facility) || observed(facility))) continue;
    }
    shadows.setMatrixAt(count++, lyingOnSlope(footprint));
  }
  shadows.count = count;
  shadows.instanceMatrix.needsUpdate = true;
  shadows.visible = true;
}

function layShadows(scene: Scene, state: BattleState): InstancedMesh {
  if (scene.groundShadows) releaseModel(scene.groundShadows);
  scene.shadowMapId = state.mapId;
  scene.shadowFootprints = [
    ...scene.mapObjects.map((prop) => footprint(scene, prop, PROP_RADIUS * prop.scale)),
    ...state.bases.map((base) => footprint(scene, base, BASE_RADIUS, base.id)),
    ...state.research.map((lab) => footprint(scene, lab, LAB_RADIUS, lab.id)),
  ];
  // The same spots as under units; the fog takes a copy of their material.
  const material = scene.units?.batches.get('groundShadow')?.mesh.material;
  const shadows = new InstancedMesh(new PlaneGeometry(), material, scene.shadowFootprints.length);
  // Before crystals: what lies under them shows through.
  shadows.renderOrder = -1;
  shadows.frustumCulled = false;
  attachObjectFog(scene, shadows);
  scene.scene.add(shadows);
  return shadows;
}

function footprint({ T }: Scene, { x, y }: Point, r: number, facility?: string): Footprint {
  return {
    x,
    y,
    z: T.heightAt(x, y) + LIFT,
    r,
    dx: (T.heightAt(x + 4, y) - T.heightAt(x - 4, y)) / 8,
    dy: (T.heightAt(x, y + 4) - T.heightAt(x, y - 4)) / 8,
    facility,
  };
}

const matrix = new Matrix4();

/** A square of 2r by 1.6r, sheared so that it follows the ground. */
function lyingOnSlope({ x, y, z, r, dx, dy }: Footprint): Matrix4 {
  const width = 2 * r;
  const depth = 1.6 * r;
  // Row by row; the scene's y runs against the map's.
  return matrix.set(width, 0, 0, x, 0, depth, 0, -y, dx * width, -dy * depth, 1, z, 0, 0, 0, 1);
}
