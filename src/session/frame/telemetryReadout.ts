import { cameraReadouts } from '../../map/view/cameraReadouts';
import { element } from '../../page/pageElements';
import type { BattlePage } from '../../page/pageState';
import { telemetryActive } from '../../page/telemetryActive';
import { setText } from '../../page/writeChanges';
import type { Point } from '../../records/battleTypes';
import type { Camera } from '../../view/camera/camera';
import { adaptResolution, warnOfStutter } from './adaptiveQuality';
import { liveEffects, visibleUnits } from './visibleCounts';

/** Runs once a second, when the meter has new values. */
export function updateTelemetry(page: BattlePage): void {
  if (!telemetryActive()) return;
  const now = performance.now();
  warnOfStutter(page, now);
  adaptResolution(page, now);
  for (const [id, text] of Object.entries(readouts(page))) setText(element(id), text);
  cameraReadouts(page);
}

/** Listens for the readouts being switched on or off. */
export function installTelemetrySwitch(page: BattlePage): void {
  window.addEventListener('orv-telemetry-toggle', (event) => {
    const enabled = (event as CustomEvent<boolean>).detail;
    document.body.classList.toggle('telemetry-disabled', enabled === false);
    if (enabled === false) {
      page.telemetry.disposeGPU();
    } else {
      page.telemetry.restart();
      updateTelemetry(page);
    }
  });
}

/** Where the camera is on the map. On the flat one nothing puts the lens in its place: it hangs over the middle. */
function eye(camera: Camera): Point {
  camera.matrix();
  const { x, y } = camera.lens.position;
  return camera.overview ? camera : { x, y: -y };
}

function readouts(page: BattlePage): Record<string, string> {
  const { camera, telemetry, audio } = page;
  const { fps, cpuMs, gpuMs } = telemetry.value;
  const gpu = gpuMs === null ? '计时不可用' : `${gpuMs.toFixed(1)}ms`;
  const { x, y } = eye(camera);
  return {
    fpsValue: `FPS ${fps}`,
    cpuValue: `CPU ${cpuMs.toFixed(1)}ms`,
    gpuValue: `GPU ${camera.is3D ? gpu : '—'}`,
    visibleUnits: `可见单位 ${visibleUnits(page)}`,
    visibleEffects: `实时特效 ${liveEffects(page)}`,
    soundEvents: `声音事件 ${audio?.activeCount() ?? 0}`,
    coordinateMetrics: `坐标 ${Math.round(x)},${Math.round(y)}`,
  };
}
