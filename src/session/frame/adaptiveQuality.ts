import { showBattleNotice } from '../../page/notices';
import type { BattlePage } from '../../page/pageState';

/** Slower than this counts as stuttering: frames a second, and ms. */
const FEWEST_FRAMES = 24;
const SLOW_FRAME = 45;
const SLOW_GPU = 24;
/** Page ms. */
const STUTTER_BEFORE_WARNING = 2000;
const BETWEEN_CHANGES = 3000;
const CALM_BEFORE_SHARPER = 6000;

const COSTLY = 21;
const CHEAP = 12;
const COARSEST = 0.9;
const STEP = 0.05;

/** Once for each visit, when the game has run badly for a while and the player can do something about it. */
export function warnOfStutter(page: BattlePage, now: number): void {
  if (!page.performanceControls || !isSlow(page)) {
    page.localStutterSince = 0;
    return;
  }
  page.localStutterSince ||= now;
  if (page.performanceWarningIssued || now - page.localStutterSince < STUTTER_BEFORE_WARNING) return;
  page.performanceWarningIssued = true;
  page.performanceControls.setPerformanceWarning(true);
  showBattleNotice(page, '检测到本机运行卡顿，建议降低性能配置。', 'warning');
}

/** Draws the 3D view a little coarser while the graphics card can't keep up. */
export function adaptResolution(page: BattlePage, now: number): void {
  const { scene, camera, telemetry, pointers } = page;
  if (!scene || now - page.qualityChangedAt <= BETWEEN_CHANGES) return;
  const cost = telemetry.value.gpuMs ?? 0;
  const scale = scene.resolutionScale ?? 1;
  if (cost > COSTLY && camera.is3D) {
    scene.resolutionScale = Math.max(COARSEST, scale - STEP);
    page.qualityStableSince = 0;
    page.qualityChangedAt = now;
  } else if (cost < CHEAP && pointers.size === 0) {
    page.qualityStableSince ||= now;
    if (now - page.qualityStableSince <= CALM_BEFORE_SHARPER) return;
    scene.resolutionScale = Math.min(1, scale + STEP);
    page.qualityStableSince = now;
    page.qualityChangedAt = now;
  } else {
    page.qualityStableSince = 0;
  }
}

function isSlow({ camera, paused, state, telemetry }: BattlePage): boolean {
  const { fps, p95, gpuMs } = telemetry.value;
  // Where nothing moves the page draws few frames, or none, and has no need of more.
  if (paused || state.phase !== 'running' || fps === 0) return false;
  return fps < FEWEST_FRAMES || p95 > SLOW_FRAME || (camera.is3D && gpuMs !== null && gpuMs > SLOW_GPU);
}
