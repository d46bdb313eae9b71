import type { BattlePage } from '../../page/pageState';
import type { MarkerEntry } from '../../page/state/signalState';
import { hide } from '../../page/writeChanges';
import { definitions } from '../../rules/markers/mapMarkers';
import { removeMapSignal } from './mapSignals';
import { updateMarkerPoint } from './markerPlacement';
import { markersShown } from './markersShown';
import { syncMesh } from './signalMeshes';

/** ms for which a signal shows. */
const SIGNAL_TIME = 2000;
/** World units between the ground and the foot of a pin. */
const ABOVE_GROUND = 4;

/** Pixels that pins keep from each other, and from the edge of the map. */
const ACROSS = 34;
const DOWN = 38;
const EDGE = 20;
const MOST_MOVES = 18;

/** Where the pins of this frame stand: x and y in turn. */
const taken: number[] = [];
/** Where each pin was put last, and how its symbol was turned. */
const places = new WeakMap<MarkerEntry, string>();
const turns = new WeakMap<MarkerEntry, number>();

/** Runs in every frame: the pins and the ground marks follow the camera. */
export function drawMapSignals(page: BattlePage, now: number): void {
  updateMarkerPoint(page);
  taken.length = 0;
  for (const entry of page.mapSignals.values()) {
    if (!definitions[entry.kind].persistent && now - entry.at >= SIGNAL_TIME) {
      removeMapSignal(page, entry.key);
      continue;
    }
    placePin(page, entry);
    syncMesh(page, entry);
  }
}

function placePin(page: BattlePage, entry: MarkerEntry): void {
  const { camera, size } = page;
  const anchor = camera.screen(entry.x, entry.y, ABOVE_GROUND);
  const hidden = !markersShown(page) || !anchor.visible;
  hide(entry.element, hidden);
  if (hidden) return;
  if (definitions[entry.kind].persistent) standApart(anchor, size.w);
  const place = `translate(${tenths(anchor.x)}px, ${tenths(anchor.y)}px) translate(-50%, -100%)`;
  if (places.get(entry) !== place) {
    places.set(entry, place);
    entry.element.style.transform = place;
  }
  if (entry.kind === 'target') turnSymbol(entry);
}

function turnSymbol(entry: MarkerEntry): void {
  const angle = entry.angle ?? 0;
  const symbol = entry.element.firstElementChild;
  if (turns.get(entry) === angle || !(symbol instanceof SVGElement)) return;
  turns.set(entry, angle);
  symbol.style.transform = `rotate(${angle}rad)`;
}

/** Moves the anchor beside the pins that stand there already, and past the edge of the view one row up. */
export function standApart(anchor: { x: number; y: number }, width: number, others = taken): void {
  for (let moves = 1; moves <= MOST_MOVES && isTaken(anchor, others); moves++) {
    anchor.x += ACROSS;
    if (anchor.x <= width - EDGE) continue;
    anchor.x = Math.max(EDGE, anchor.x - ACROSS * moves);
    anchor.y -= DOWN;
  }
  others.push(anchor.x, anchor.y);
}

function isTaken({ x, y }: { x: number; y: number }, others: readonly number[]): boolean {
  for (let i = 0; i < others.length; i += 2) {
    if (Math.abs(x - others[i]) < ACROSS && Math.abs(y - others[i + 1]) < DOWN) return true;
  }
  return false;
}

function tenths(value: number): number {
  return Math.round(value * 10) / 10;
}
