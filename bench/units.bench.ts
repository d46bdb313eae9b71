import { Scene } from 'three';
import { OrvaneRiVoDesignModel as M } from '../src/battle/battleModel';
import { livingActors } from '../src/battle/state/forces';
import { visibilityQuery } from '../src/page/presentation/fogViews';
import { createRenderOptions } from '../src/page/renderOptions';
import type { BattleState } from '../src/records/battleTypes';
import { OrvaneRiVoTerrain } from '../src/rules/battlefield/terrainModule';
import { Camera } from '../src/view/camera/camera';
import { Units } from '../src/view3d/units/units';
import { summarise } from './measure';
import { openedWar } from './war';

/** Regiments on either side, and about how many living actors that makes. */
const SIZES = [2, 5, 16];
const ERAS = [
  { name: '1970', modern: false },
  { name: '2030', modern: true },
];
const MARCH_SECONDS = 35;
const FRAMES = 200;

/** What the 3D view computes for its units in a frame, while two armies fight; without the drawing itself. */
export function bench(): void {
  globalThis.document = { createElement: blankCanvas } as unknown as Document;
  const storage = { getItem: () => null, setItem() {} };
  globalThis.OrvaneRiVoRenderOptions = createRenderOptions(
    {},
    { detail: 'low', material: 'efficient' },
    storage,
  );
  for (const { name, modern } of ERAS) {
    for (const regiments of SIZES) {
      const s = openedWar(regiments, modern, 5);
      for (let t = 0; t < MARCH_SECONDS; t += 0.05) M.step(s, 0.05);
      measureFrames(name, s);
    }
  }
}

function measureFrames(era: string, s: BattleState): void {
  const units = new Units(new Scene(), OrvaneRiVoTerrain);
  const camera = new Camera(M.WIDTH, M.HEIGHT);
  camera.surface = OrvaneRiVoTerrain;
  camera.layout({ x: 0, y: 0, w: 1920, h: 1080 });
  camera.focus({ x: M.WIDTH / 2, y: M.HEIGHT / 2, yaw: 0, pitch: 40, projection: 'perspective' }, 2);
  const still: number[] = [];
  const moving: number[] = [];
  const near: number[] = [];
  const timed = (times: number[], seen?: Camera) => {
    const observed = visibilityQuery(s, M);
    const start = performance.now();
    units.update(s, observed, seen);
    times.push(performance.now() - start);
  };
  for (let i = 0; i < FRAMES; i++) {
    M.step(s, 0.05);
    timed(still, camera);
    camera.yaw += 0.1;
    timed(moving, camera);
    timed(near);
  }
  const living = `${era}, ${livingActors(s).length} living`;
  const parts = [...units.batches.values()].reduce((sum, { count }) => sum + count, 0);
  summarise(`${living}: after a step`, still);
  summarise(`${living}: the camera moves`, moving);
  summarise(`${living}: all of them near`, near, `${parts} parts`);
}

/** Takes every call of a drawing and shows nothing. */
const surface: object = new Proxy({}, { get: () => () => surface });

function blankCanvas(): object {
  return { getContext: () => surface };
}
