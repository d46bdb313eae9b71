/*
 * Draws the clouds as one instanced mesh with an opacity for each puff, and their shadows as a
 * painted texture on the ground's geometry. Building comes first: it fills the scene's cloud
 * fields, which the shadow painting and the updates for each frame then read, and both return
 * early while theirs are absent. An update finds a target opacity for each cloud, moves the stored
 * value towards it and uploads the values only if one changed.
 */
import {
  CanvasTexture,
  DoubleSide,
  DynamicDrawUsage,
  InstancedBufferAttribute,
  InstancedMesh,
  Matrix4,
  Mesh,
  MeshBasicMaterial,
  NoBlending,
  NormalBlending,
  type PerspectiveCamera,
  SRGBColorSpace,
  Vector3,
} from 'three';
import { clamp } from '../../rules/clamp';
import type { Scene } from '../scene/scene';
import type { Cloud } from '../scene/sceneRecords';
import { cloudMaterial } from './cloudMaterial';
import { PUFFS, placeClouds, placePuff, puffShape } from './cloudPuffs';

const SHADOW_WIDTH = 768;

/** Once per scene, when its ground and its sun exist. */
export function makeClouds(scene: Scene): void {
  scene.clouds = placeClouds(scene.T);
  const count = scene.clouds.length * PUFFS;
  const shape = puffShape();
  // All puffs start opaque. The updates later give the puffs of one cloud a common value.
  const opacity = new InstancedBufferAttribute(new Float32Array(count).fill(1), 1);
  opacity.setUsage(DynamicDrawUsage);
  shape.setAttribute('cloudOpacity', opacity);
  const mesh = new InstancedMesh(shape, cloudMaterial(), count);
  const matrix = new Matrix4();
  for (const [i, cloud] of scene.clouds.entries()) {
    // The puffs of cloud i fill the places from i * PUFFS up to the next cloud's first. The
    // opacity updates count on this layout.
    for (let j = 0; j < PUFFS; j++) mesh.setMatrixAt(i * PUFFS + j, placePuff(matrix, cloud, i, j));
  }
  mesh.frustumCulled = false;
  mesh.computeBoundingSphere();
  scene.cloudOpacity = opacity;
  scene.cloudMesh = mesh;
  scene.cloudShadows = makeShadowLayer(scene);
  scene.scene.add(mesh, scene.cloudShadows);
  // Must follow the assignment of cloudShadows, because the painting takes its canvas from there.
  projectCloudShadows(scene);
}

/** The shadows lie on the ground's own surface. The first frame shows them. */
function makeShadowLayer({ T, ground }: Pick<Scene, 'T' | 'ground'>): NonNullable<Scene['cloudShadows']> {
  const canvas = document.createElement('canvas');
  canvas.width = SHADOW_WIDTH;
  // Keeps the map's proportions: a map twice as wide as high gets 768 by 384 pixels.
  canvas.height = Math.max(1, Math.round((SHADOW_WIDTH * T.HEIGHT) / T.WIDTH));
  const map = new CanvasTexture(canvas);
  map.colorSpace = SRGBColorSpace;
  const material = new MeshBasicMaterial({
    color: '#242424',
    map,
    transparent: true,
    opacity: 0.3,
    depthWrite: false,
    side: DoubleSide,
    forceSinglePass: true,
    polygonOffset: true,
    polygonOffsetFactor: -2,
    polygonOffsetUnits: -2,
  });
  const layer = new Mesh(ground.geometry, material);
  // Lifted a little, and helped by the polygon offset, so that it does not flicker against the
  // ground whose geometry it shares.
  layer.position.z = 1.5;
  layer.renderOrder = 1;
  layer.frustumCulled = false;
  layer.visible = false;
  return layer;
}

/** Paints them anew: each cloud is pushed along the light down to sea level. */
export function projectCloudShadows({
  T,
  sun,
  clouds,
  cloudShadows,
}: Pick<Scene, 'T' | 'sun' | 'clouds' | 'cloudShadows'>): void {
  const texture = cloudShadows?.material.map;
  const canvas = texture?.image as HTMLCanvasElement | undefined;
  const context = canvas?.getContext('2d');
  if (!texture || !canvas || !context) return;
  // Points from the ground towards the sun, with length 1.
  const light = sun.position.clone().sub(sun.target.position).normalize();
  // The floor of 0.1 keeps a low sun from throwing shadows endlessly far. With light (-0.6, 0,
  // 0.8), a cloud at height 800 has its shadow 600 further along x.
  const rise = Math.max(0.1, light.z);
  context.clearRect(0, 0, canvas.width, canvas.height);
  context.save();
  context.scale(canvas.width / T.WIDTH, canvas.height / T.HEIGHT);
  for (const { x, y, z, scale } of clouds) {
    const shadowX = x - (z * light.x) / rise;
    const shadowY = y - (z * light.y) / rise;
    context.save();
    // Scene y is the negative of map y, and the canvas is scaled to map units, so the sign turns
    // back here.
    context.translate(shadowX, -shadowY);
    // Stretches the unit circle of the soft spot to an ellipse with radii of 3 and 2 times the
    // cloud's scale.
    context.scale(3 * scale, 2 * scale);
    context.fillStyle = softSpot(context);
    context.fillRect(-1, -1, 2, 2);
    context.restore();
  }
  context.restore();
  texture.needsUpdate = true;
}

function softSpot(context: CanvasRenderingContext2D): CanvasGradient {
  const spot = context.createRadialGradient(0, 0, 0, 0, 0, 1);
  spot.addColorStop(0, 'rgba(255, 255, 255, 0.65)');
  spot.addColorStop(0.15, 'rgba(255, 255, 255, 0.65)');
  spot.addColorStop(1, 'rgba(255, 255, 255, 0)');
  return spot;
}

/**
 * Reused for each cloud to avoid allocation. `sight` is also an input of cloudTarget: the update
 * must set it before the loop.
 */
const centre = new Vector3();
const offset = new Vector3();
const sight = new Vector3();
const projected = new Vector3();

/** Clouds fade where they would hide what the player looks at. `now` in page ms. */
export function updateCloudOpacity(scene: Scene, lens: PerspectiveCamera, now: number): void {
  const { T, camera, clouds, cloudMesh, cloudOpacity, cloudShadows, shadowMode } = scene;
  if (!cloudMesh || !cloudOpacity || !cloudShadows) return;
  cloudShadows.visible = shadowMode !== 'none';
  // Seconds since the last update, at most 0.1, so after a pause of 5 s the clouds fade on
  // smoothly instead of jumping.
  const dt = clamp((now - (scene.cloudFadeAt ?? now)) / 1000, 0, 0.1);
  scene.cloudFadeAt = now;
  sight.set(camera.x, -camera.y, T.heightAt(camera.x, camera.y)).sub(lens.position);
  // Take the length before normalizing, which would make it 1.
  const reach = sight.length();
  sight.normalize();
  // The exponential makes the pace independent of the frame rate. At 0.1 s the step is about 0.5,
  // so a cloud going from 1 to 0.05 reaches about 0.52.
  const step = 1 - Math.exp(-7 * dt);
  const values = cloudOpacity.array;
  let animating = false;
  let changed = false;
  let faded = false;
  for (let i = 0; i < clouds.length; i++) {
    const target = cloudTarget(clouds[i], lens, reach);
    const value = values[i * PUFFS];
    const gap = target - value;
    // The last small gap is closed at once, since the exponential approach alone would take very
    // long to end.
    const next = Math.abs(gap) < 0.002 ? target : value + gap * step;
    if (Math.abs(next - target) > 0.002) animating = true;
    if (next < 0.999) faded = true;
    // The tolerance also absorbs the rounding of 32-bit storage, so a resting cloud causes no
    // upload.
    if (Math.abs(next - value) <= 0.0001) continue;
    values.fill(next, i * PUFFS, (i + 1) * PUFFS);
    changed = true;
  }
  scene.cloudAnimating = animating;
  if (changed) cloudOpacity.needsUpdate = true;
  // One material serves all clouds: a single faded one switches blending on and depth writing off
  // for the lot.
  cloudMesh.material.blending = faded ? NormalBlending : NoBlending;
  cloudMesh.material.depthWrite = !faded;
}

/** The least of what three rules allow: near the lens, in the middle of the picture, before the focus. */
function cloudTarget({ x, y, z, scale }: Cloud, lens: PerspectiveCamera, reach: number): number {
  centre.set(x, y, z);
  offset.copy(centre).sub(lens.position);
  const distance = offset.length();
  // Rises from 0.05 at 100 units or less to 0.2 just short of 650, then jumps to 1. At 375 it is
  // 0.125.
  const near = distance < 650 ? 0.05 + 0.15 * Math.max(0, (distance - 100) / 550) : 1;
  const along = offset.dot(sight);
  // Distance from the line of sight, by Pythagoras. Rounding could make the difference slightly
  // negative, hence the floor.
  const beside = Math.sqrt(Math.max(0, distance * distance - along * along));
  // Applies only between the lens and the focus. A cloud of scale 100 counts as in the way within
  // 300 units of the line.
  const inSight = along > 0 && along < reach && beside < 2.4 * scale + 60 ? 0.05 : 1;
  return Math.min(near, inSight, middleLimit(projected.copy(centre).project(lens)));
}

function middleLimit({ x, y, z }: Vector3): number {
  // Outside the near and far planes, which includes all that lies behind the lens, the position in
  // the picture means nothing.
  if (Math.abs(z) > 1) return 1;
  const r = Math.hypot(x, y);
  if (r <= 0.7) return 0.05 + (0.13 * r) / 0.7;
  // Joins the inner slope at 0.18 and reaches 1 at radius 1; radius 0.85 gives 0.59.
  return r < 1 ? 0.18 + (0.82 * (r - 0.7)) / 0.3 : 1;
}
