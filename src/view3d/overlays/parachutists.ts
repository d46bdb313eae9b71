/*
 * Draws parachutists as instances of four shared meshes: canopy, body, head and cord. The batches
 * are made once and start empty; each call of drawParachutist() appends one scout to all four by
 * raising their counts. The caller therefore sets the counts to 0 before a new picture, stops at
 * the limit, and marks the matrices for upload afterwards. Vectors and matrices at module level
 * are reused for each part, so their values last only until the next one.
 */
import {
  BoxGeometry,
  type BufferGeometry,
  Color,
  CylinderGeometry,
  DoubleSide,
  DynamicDrawUsage,
  Float32BufferAttribute,
  InstancedMesh,
  type Material,
  Matrix4,
  MeshBasicMaterial,
  MeshLambertMaterial,
  Object3D,
  Quaternion,
  Sphere,
  SphereGeometry,
  Vector3,
} from 'three';
import type { ParachutePose } from '../../view/airlift';

/** More are not drawn at once. */
export const MOST_PARACHUTISTS = 80;

const CORDS = 8;
const GORES = 12;
const GORE_COLORS = ['#e4dfc6', '#a8b393'].map((color) => new Color(color));

/** Where a parachutist hangs in his cords. */
const HARNESS = new Vector3(0, 0, 3);

export type ParachuteBatches = ReturnType<typeof makeParachuteBatches>;

/** All parachutists together are four draws. */
export function makeParachuteBatches(root: Object3D) {
  // The canopy is open below, so its inside must be drawn as well.
  const cloth = new MeshLambertMaterial({ vertexColors: true, side: DoubleSide });
  const suit = new MeshLambertMaterial({ color: '#536448' });
  const helmet = new MeshLambertMaterial({ color: '#929579' });
  // One unit long along y, so an instance's y scale is the cord's length.
  const cord = new CylinderGeometry(0.22, 0.22, 1, 3);
  const batches = {
    canopy: batch(canopyShape(), cloth),
    body: batch(new BoxGeometry(1, 1, 1), suit, 3 * MOST_PARACHUTISTS),
    head: batch(new SphereGeometry(1, 8, 6), helmet),
    cord: batch(cord, new MeshBasicMaterial({ color: '#eee9cf' }), CORDS * MOST_PARACHUTISTS),
  };
  root.add(...Object.values(batches));
  return batches;
}

function batch(geometry: BufferGeometry, material: Material, capacity = MOST_PARACHUTISTS): InstancedMesh {
  const mesh = new InstancedMesh(geometry, material, capacity);
  mesh.instanceMatrix.setUsage(DynamicDrawUsage);
  mesh.count = 0;
  mesh.frustumCulled = false;
  // Else the renderer works it out from the instances that it happens to meet first.
  mesh.boundingSphere = new Sphere();
  return mesh;
}

/** The upper half of a ball in gores of two colours. */
function canopyShape(): BufferGeometry {
  // The half ball opens around y; the turn points its dome to +z, which is up here.
  const half = new SphereGeometry(1, GORES, 6, 0, 2 * Math.PI, 0, Math.PI / 2).rotateX(Math.PI / 2);
  // Triangles must not share corners, or the colours would run into each other where two gores
  // meet.
  const shape = half.toNonIndexed();
  half.dispose();
  const { position } = shape.attributes;
  const colors: number[] = [];
  for (let corner = 0; corner < position.count; corner += 3) {
    let x = 0;
    let y = 0;
    for (let i = corner; i < corner + 3; i++) {
      x += position.getX(i);
      y += position.getY(i);
    }
    // The sum of the corners points the same way as the triangle's middle, so no division is
    // needed. At 45 degrees: (0.785 + 3.142) / 6.283 * 12 = 7.5, so gore 7 and the second colour.
    const gore = Math.floor(((Math.atan2(y, x) + Math.PI) / (2 * Math.PI)) * GORES);
    const { r, g, b } = GORE_COLORS[gore % 2];
    colors.push(r, g, b, r, g, b, r, g, b);
  }
  shape.setAttribute('color', new Float32BufferAttribute(colors, 3));
  return shape;
}

const rig = new Object3D();
const placed = new Matrix4();
const centre = new Vector3();
const size = new Vector3();
const turn = new Quaternion();
const rim = new Vector3();
const line = new Vector3();
const CORD_AXIS = new Vector3(0, 1, 0);

/** Adds one scout under his canopy. */
export function drawParachutist(batches: ParachuteBatches, pose: ParachutePose, scale: number): void {
  const { canopy, body, head, cord } = batches;
  rig.position.set(pose.x, -pose.y, pose.z);
  rig.rotation.set(pose.sway, -0.7 * pose.sway, 0);
  rig.scale.setScalar(scale);
  rig.updateMatrix();
  // The last cord of the scout before left its own direction here.
  turn.identity();
  instance(body, centre.set(0, 0, 0), size.set(4, 5, 8));
  instance(head, centre.set(0, 0, 6), size.setScalar(2.8));
  for (const side of SIDES) instance(body, centre.set(0, 1.6 * side, -6), size.set(2, 2, 7));
  // An unopened canopy is still a speck.
  const open = Math.max(0.04, pose.open);
  instance(canopy, centre.set(0, 0, 26 * open), size.set(14 * open, 14 * open, 9 * open));
  for (let i = 0; i < CORDS; i++) {
    const angle = (2 * Math.PI * i) / CORDS;
    // The same 14 and 26 as the canopy above, so that cords meet its rim. Fully open, cord 0 ends
    // at (14, 0, 26) and is the root of 14² + 23², about 26.9, long.
    rim.set(14 * open * Math.cos(angle), 14 * open * Math.sin(angle), 26 * open);
    const length = line.subVectors(rim, HARNESS).length();
    turn.setFromUnitVectors(CORD_AXIS, line.divideScalar(length));
    // A cylinder is placed by its middle, hence halfway between harness and rim.
    instance(cord, centre.addVectors(HARNESS, rim).multiplyScalar(0.5), size.set(1, length, 1));
  }
}

const SIDES = [-1, 1];

function instance(mesh: InstancedMesh, at: Vector3, scale: Vector3): void {
  // First the part's place on the scout, then the scout's place in the scene.
  placed.compose(at, turn, scale).premultiply(rig.matrix);
  // The count is both the next free slot and the number drawn. Nothing here checks the capacity.
  mesh.setMatrixAt(mesh.count++, placed);
}
