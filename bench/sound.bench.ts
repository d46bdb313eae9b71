import { OrvaneRiVoDesignModel as M } from '../src/battle/battleModel';
import { AudioEngine } from '../src/sound/audioEngine';
import { silentDevice } from '../src/sound/testing/silentOutput';
import { Camera } from '../src/view/camera/camera';
import { summarise } from './measure';
import { openedWar } from './war';

const TICK = 0.05;
const TICKS = 600;
/** Regiments on either side: 600 units. */
const REGIMENTS = 5;
/** Seconds until the armies have met. */
const MARCH = 20;

/** What the sound of a fight costs, twenty times a second. */
export async function bench(): Promise<void> {
  await listen('a tick, heard from above', 1);
  await listen('a tick, heard from beside a regiment', 4);
}

async function listen(name: string, zoom: number): Promise<void> {
  const war = openedWar(REGIMENTS, false, 3);
  while (war.elapsed < MARCH) M.step(war, TICK);
  const output = silentDevice();
  const camera = new Camera(M.WIDTH, M.HEIGHT);
  camera.layout({ x: 0, y: 0, w: 1920, h: 1080 });
  const { x, y } = war.units[0];
  if (zoom > 1) camera.focus({ x, y, projection: 'perspective', yaw: 0, pitch: 30 }, zoom);
  const engine = new AudioEngine(camera, () => war);
  await engine.unlock();
  clearInterval(engine.audioTimer);

  const times: number[] = [];
  const units = war.actorIndex.size;
  for (let tick = 0; tick < TICKS; tick++) {
    M.step(war, TICK);
    output.play(TICK);
    // The page's clock hardly moves in here, and these two go by it.
    if (tick % 4 === 0) engine.nextViewAt = 0;
    if (tick % 2 === 0) engine.nextSpatialAt = 0;
    const start = performance.now();
    engine.pump();
    times.push(performance.now() - start);
  }
  const { played, peakVoices } = engine.stats;
  summarise(name, times, `${units} units, ${played} sounds, ${peakVoices} voices at most`);
}
