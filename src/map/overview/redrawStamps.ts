import type { BattlePage } from '../../page/pageState';
import { rocketMarkerStamp } from '../orders/rocketAreaMarks';
import { fireAreaStamp } from './fireAreas';

/** All that the flat map's drawing depends on. What moves with the page's clock counts in steps. */
export function overviewStamp(page: BattlePage, alpha: number): string {
  const { markerDraft, renderOptions, renderSize, state } = page;
  const { inputMode } = state;
  const now = performance.now();
  const parts: unknown[] = [
    state.elapsed,
    state.sequence,
    state.networkOpening && state.elapsed === 0 ? 'opening' : state.network?.sequence,
    state.eventSequence,
    page.mapSignalRevision,
    markerDraft ? `${markerDraft.x}:${markerDraft.y}` : '',
    state.phase,
    Math.round(alpha * 32),
    fireAreaStamp(page),
    inputMode.kind,
    pointCount(inputMode),
    state.selectedFormation,
    flashing(page, now),
    renderSize.w,
    renderSize.h,
    smoothedMotion(page, now),
  ];
  for (const id of page.rocketMarkers.keys()) parts.push(rocketMarkerStamp(page, id));
  for (const dot of page.reconClickDots) parts.push(Math.floor((now - dot.at) / 50));
  let option: keyof typeof renderOptions;
  for (option in renderOptions) parts.push(renderOptions[option]);
  return parts.join('|');
}

/** All that the annotations depend on, where the 3D view draws the rest. */
export function annotationStamp(page: BattlePage, alpha: number): string {
  const { camera, renderSize, state } = page;
  return JSON.stringify([
    Math.round(alpha * 16),
    alpha > 0 ? Math.round(camera.zoom * 10) : 0,
    renderSize.w,
    renderSize.h,
    state.formations.map(({ id, goal, explicit, task, shape }) => [id, goal, explicit, task, shape]),
    state.sequence,
    state.units.length,
    state.autonomous.length,
    state.fires,
    fireAreaStamp(page),
    state.inputMode,
    Array.from(page.rocketMarkers, ([id, { point }]) => [id, point, rocketMarkerStamp(page, id)]),
    state.bases.map((base) => [base.captureProgress, base.captureState]),
    state.contacts.map(({ id, known, active }) => [id, known, active]),
  ]);
}

/** The regiment whose units wear white rings at the moment. */
function flashing({ flashFormation }: BattlePage, now: number): string {
  return flashFormation && now < flashFormation.until ? flashFormation.id : '';
}

function pointCount(mode: BattlePage['state']['inputMode']): number {
  return 'points' in mode ? (mode.points?.length ?? 0) : 0;
}

/** Actors of a battle that is computed elsewhere glide on between two of its frames. */
function smoothedMotion({ paused, state }: BattlePage, now: number): number {
  return state.network && !state.localSession && !paused ? Math.floor(now / 50) : 0;
}
