import { Scene } from 'three';
import { OrvaneRiVoDesignModel as M } from '../src/battle/battleModel';
import { livingActors } from '../src/battle/state/forces';
import { visibilityQuery } from '../src/page/presentation/fogViews';
import { createRenderOptions } from '../src/page/renderOptions';
import type { BattleState } from '../src/records/battleTypes';
import { OrvaneRiVoTerrain } from '../src/rules/battlefield/terrainModule';
import { Camera } from '../src/view/camera/camera';
import type { Batch } from '../src/view3d/units/instancedBatch';
import { Units } from '../src/view3d/units/units';
import { summarise } from './measure';
import { openedWar } from './war';

/** Regiments on either side. */
const WARS = [
  { era: '1970', regiments: 2 },
  { era: '1970', regiments: 5 },
  { era: '1970', regiments: 16 },
  { era: '2030', regiments: 16 },
];
/** Until they fight. */
const MARCH_SECONDS = 35;
const FRAMES = 300;

/** What the 3D view computes for its units in a frame, without the drawing itself. */
export function bench(): void {
  globalThis.document = { createElement: blankCanvas } as unknown as Document;
  const storage = { getItem: () => null, setItem() {} };
  globalThis.OrvaneRiVoRenderOptions = createRenderOptions(
    {},
    { detail: 'low', material: 'efficient' },
    storage,
  );
  for (const { era, regiments } of WARS) {
    const s = openedWar(regiments, era === '2030', 5);
    // About 700 steps of 0.05 s, none of them timed.
    for (let t = 0; t < MARCH_SECONDS; t += 0.05) M.step(s, 0.05);
    measureFrames(`${era}, ${livingActors(s).length} living`, s);
  }
}

function measureFrames(name: string, s: BattleState): void {
  const units = new Units(new Scene(), OrvaneRiVoTerrain);
  const camera = new Camera(M.WIDTH, M.HEIGHT);
  camera.surface = OrvaneRiVoTerrain;
  camera.layout({ x: 0, y: 0, w: 1920, h: 1080 });
  camera.focus({ x: M.WIDTH / 2, y: M.HEIGHT / 2, yaw: 0, pitch: 40, projection: 'perspective' }, 2);
  const still: number[] = [];
  const moving: number[] = [];
  const near: number[] = [];
  const update = (times: number[], seenBy?: Camera) => {
    // What can be seen is worked out before the clock starts, so its cost stays out of the times.
    const observed = visibilityQuery(s, M);
    const start = performance.now();
    units.update(s, observed, seenBy);
    times.push(performance.now() - start);
  };
  // The first update of a frame is the one that meets the new step. The other two see the same
  // battle, so what they take comes from the changed view.
  for (let i = 0; i < FRAMES; i++) {
    M.step(s, 0.05);
    update(still, camera);
    camera.rotate(0.2);
    update(moving, camera);
    // Without a camera all are in view, with all that belongs to them.
    update(near);
  }
  summarise(`${name}: the camera stands`, still);
  summarise(`${name}: the camera moves`, moving);
  // The batches are counted as the last update left them. That one had no camera, so the figures
  // stand for everybody in view.
  summarise(`${name}: all of them near`, near, drawn(units));
}

function drawn({ batches }: Units): string {
  const full = [...batches.values()].filter(({ count }) => count > 0);
  const triangles = full.reduce((sum, batch) => sum + batch.count * trianglesOf(batch), 0);
  return `${full.length} draws, ${triangles} triangles`;
}

function trianglesOf({ mesh: { geometry } }: Batch): number {
  // Three indices make a triangle, or three positions where there is no index: 36 indices are 12
  // triangles, and 100 instances of them 1200.
  return (geometry.index ?? geometry.attributes.position).count / 3;
}

/** Takes every call of a drawing and shows nothing. */
const surface: object = new Proxy({}, { get: () => () => surface });

/**
 * Any property of the surface is a function that returns the surface again, so chained calls on a
 * context go on working.
 */
function blankCanvas(): object {
  return { getContext: () => surface };
}
