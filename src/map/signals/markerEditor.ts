import { isScreenClean } from '../../page/cleanScreen';
import { element, findElement } from '../../page/pageElements';
import type { BattlePage } from '../../page/pageState';
import type { MarkerEntry } from '../../page/state/signalState';
import type { Point } from '../../records/battleTypes';
import { HEIGHT, WIDTH } from '../../rules/battlefield/battlefieldLayout';
import { isCommanded } from '../../rules/commandedBattle';
import { definitions } from '../../rules/markers/mapMarkers';
import { hit } from '../../rules/markers/pickMarker';
import { hasMapPointSelection } from '../cleanScreen/commandCleanScreen';
import { returnPalette, showPalette } from './markerPalette';
import { isOwnMarker, markerTeam } from './ownMarkers';

/** World units around a marker's end within which a press takes it. */
const END_REACH = 120;
/** ms */
const OPEN_TIME = 2000;
/** Pixels between the press and the controls, between the controls, and to the edge of the map. */
const OFFSET = 12;
const GAP = 6;
const MARGIN = 8;

/** Markers can be changed on the flat map, while nothing else waits for a point there. */
export function canEditMapSignals(page: BattlePage): boolean {
  const { state, camera } = page;
  const bar = findElement('battleSignals');
  return (
    !camera.is3D &&
    bar !== null &&
    !bar.hidden &&
    !bar.inert &&
    !isScreenClean() &&
    isCommanded(state) &&
    !hasMapPointSelection(page)
  );
}

/** The newest of the player's own markers at a place of the map. */
export function ownMarkerAt(page: BattlePage, { x, y }: Point): MarkerEntry | null {
  let newest: MarkerEntry | null = null;
  for (const entry of page.mapSignals.values()) {
    if (!definitions[entry.kind].persistent || !isOwnMarker(page, entry)) continue;
    const end = { x: entry.endX ?? entry.x, y: entry.endY ?? entry.y };
    const marker = { ...entry, angle: entry.angle ?? 0, team: markerTeam(page, entry) };
    if (Math.hypot(x - end.x, y - end.y) <= END_REACH || hit(marker, x, y, WIDTH, HEIGHT)) newest = entry;
  }
  return newest;
}

/** Opens the controls of a marker beside a point of the map shell, for a moment. */
export function editMapSignal(page: BattlePage, entry: MarkerEntry, point?: Point): void {
  const { minimum, persistent } = definitions[entry.kind];
  if (!persistent || !isOwnMarker(page, entry) || !canEditMapSignals(page)) return;
  hideMarkerEditor(page);
  page.editingMarker = entry.key;
  // Its controls reach over the pins beside it.
  entry.element.style.zIndex = '1';
  const remove = removeControl(entry);
  if (remove) remove.hidden = false;
  if (minimum !== undefined) showPalette(entry.element);
  positionMarkerEditor(entry, point);
  scheduleMarkerEditorFade(page, entry);
}

/** Lays the controls in a row beside the point, or else the foot of the pin, and inside the map shell. */
export function positionMarkerEditor(entry: MarkerEntry, point?: Point): void {
  const pin = entry.element;
  const controls = [pin.querySelector<HTMLElement>('.marker-colors'), removeControl(entry)]
    .filter((control) => control !== null)
    .filter(({ hidden }) => !hidden);
  const shell = element('mapShell').getBoundingClientRect();
  const box = pin.getBoundingClientRect();
  const origin = { x: box.left - shell.left + pin.clientLeft, y: box.top - shell.top + pin.clientTop };
  const anchor = point ?? { x: box.left - shell.left + box.width / 2, y: box.bottom - shell.top };
  const sizes = controls.map(({ offsetWidth, offsetHeight }) => ({ w: offsetWidth, h: offsetHeight }));
  const width = sizes.reduce((sum, { w }) => sum + w, GAP * (sizes.length - 1));
  const height = Math.max(0, ...sizes.map(({ h }) => h));
  let left = inside(anchor.x + OFFSET, shell.width - width) - origin.x;
  const top = inside(anchor.y + OFFSET, shell.height - height) - origin.y;
  controls.forEach((control, i) => {
    control.style.left = `${left}px`;
    control.style.top = `${top + (height - sizes[i].h) / 2}px`;
    left += sizes[i].w + GAP;
  });
}

export function removeControl({ element }: MarkerEntry): HTMLButtonElement | null {
  return element.querySelector<HTMLButtonElement>('.marker-remove');
}

export function hideMarkerEditor(page: BattlePage): void {
  clearTimeout(page.markerEditFadeTimer);
  if (page.editingMarker === null) return;
  const entry = page.mapSignals.get(page.editingMarker);
  const remove = entry && removeControl(entry);
  if (remove) remove.hidden = true;
  if (entry) entry.element.style.zIndex = '';
  returnPalette();
  page.editingMarker = null;
}

function scheduleMarkerEditorFade(page: BattlePage, { key }: MarkerEntry): void {
  clearTimeout(page.markerEditFadeTimer);
  page.markerEditFadeTimer = setTimeout(() => {
    if (page.editingMarker === key) hideMarkerEditor(page);
  }, OPEN_TIME);
}

function inside(start: number, limit: number): number {
  return Math.max(MARGIN, Math.min(start, limit - MARGIN));
}
