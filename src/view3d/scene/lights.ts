import { DirectionalLight, HemisphereLight } from 'three';
import type { Terrain } from '../../rules/battlefield/terrainModule';

/** The sun stands this far to the west of the battlefield's middle, 30 degrees above the ground. */
const SUN_DISTANCE = 3500;

/** The classroom's ceiling, and the sun in its window. */
export function createLights({ WIDTH, HEIGHT }: Pick<Terrain, 'WIDTH' | 'HEIGHT'>): {
  hemisphere: HemisphereLight;
  sun: DirectionalLight;
} {
  const hemisphere = new HemisphereLight('#fff9e9', '#62655b', 2);
  // The scene's sky is along z.
  hemisphere.position.set(0, 0, 1);
  const sun = new DirectionalLight('#fff1d1', 2);
  const height = SUN_DISTANCE * Math.tan(Math.PI / 6);
  sun.position.set(WIDTH / 2 - SUN_DISTANCE, -HEIGHT / 2, height);
  sun.target.position.set(WIDTH / 2, -HEIGHT / 2, 0);
  sun.castShadow = true;
  Object.assign(sun.shadow, { bias: -0.0004, normalBias: 2, radius: 1 });
  Object.assign(sun.shadow.camera, {
    left: -3200,
    right: 3200,
    top: 2300,
    bottom: -2300,
    near: 100,
    far: 6500,
  });
  sun.shadow.camera.updateProjectionMatrix();
  const texels = globalThis.OrvaneRiVoMobile?.enabled ? 512 : 1024;
  sun.shadow.mapSize.set(texels, texels);
  return { hemisphere, sun };
}
