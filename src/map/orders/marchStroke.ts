import { wake } from '../../page/pageActivity';
import type { BattlePage } from '../../page/pageState';
import type { Point } from '../../records/battleTypes';
import { inside } from '../../rules/battlefield/battlefieldOutline';
import { positionQuickDefend } from '../badges/quickButtonPlacement';
import { smoothMarch } from '../placement/marchSmoothing';
import { localPoint } from '../view/mapPoint';
import { dropMarch } from './dropChoices';

/** Pixels between two samples. */
const SPACING = 4;
const MOST_SAMPLES = 4096;
/** ms for which the accepted route stays in sight. */
const TRAIL = 2000;

/** Whether a drag over the map draws a route instead of moving the view. */
export function marchEnabled(page: BattlePage): boolean {
  const { state } = page;
  const { kind } = state.inputMode;
  return (
    (kind === 'formation' || kind === 'formations') &&
    state.phase === 'running' &&
    !state.isReplay &&
    !state.delegated &&
    !state.networkOpening &&
    !page.networkSignal &&
    !page.quickDefense.pending &&
    !page.orderPlacement.draft &&
    page.camera.pitch !== 0
  );
}

/** A press starts a stroke; `sampleMarch` continues it. */
export function startMarch(page: BattlePage, point: Point): void {
  const { inputMode: mode, activeEra: era } = page.state;
  page.stroke = { mode, era, samples: [], active: false, dirty: false, nextDraw: 0, path: [] };
  sampleMarch(page, point);
}

/** Adds a point of the map shell. The last one counts however close it lies. */
export function sampleMarch(page: BattlePage, { x, y }: Point, last = false): void {
  const { stroke } = page;
  if (!stroke) return;
  const previous = stroke.samples.at(-1);
  if (!last && previous && Math.hypot(x - previous.x, y - previous.y) < SPACING) return;
  const world = page.camera.world(x, y);
  if (!world || !inside(world.x, world.y)) return;
  if (stroke.samples.length >= MOST_SAMPLES) {
    const newest = stroke.samples.length - 1;
    stroke.samples = stroke.samples.filter((_, i) => i % 2 === 1 || i === 0 || i === newest);
  }
  stroke.samples.push({ x, y, world });
  stroke.dirty = true;
}

/** The pointer is up, or lost. A whole stroke sends the regiments that waited for a target along it. */
export function finishMarch(page: BattlePage, event: PointerEvent): void {
  const { stroke, state } = page;
  if (!stroke) return;
  // An order or a command given meanwhile has put another mode in the place of the one that was drawn for.
  const holds = stroke.active && state.inputMode === stroke.mode && state.activeEra === stroke.era;
  if (event.type === 'pointerup' && holds && marchEnabled(page)) {
    sampleMarch(page, localPoint(event), true);
    march(page, smoothMarch(stroke.samples));
  }
  dropMarch(page);
  wake(page);
}

function march(page: BattlePage, route: Point[]): void {
  const end = route.at(-1);
  if (!end || route.length < 2 || !page.orderPlacement.begin(end, true, route)) return;
  page.trail = { path: route, until: performance.now() + TRAIL };
  page.badgeOrderSelected = false;
  positionQuickDefend(page);
}
