/*
 * Draws the map's annotations on the page's canvas: reconnaissance dots, player markers, ordered
 * positions, strongpoints, fire zones and capture bars. The drawing functions read the page state
 * afresh at each call and work in map coordinates. Those that set canvas styles here do so between
 * save and restore, so no alpha, colour or dash leaks into the next layer. Dots that have faded
 * out are also removed from the page here.
 */
import { FIRE_ZONES } from '../../battle/orders/markFireZones';
import { canvasColor } from '../../page/canvasTools';
import type { BattlePage } from '../../page/pageState';
import type { MarkerEntry } from '../../page/state/signalState';
import type { Actor, Area, Formation, Point } from '../../records/battleTypes';
import { colors } from '../../rules/markers/mapMarkers';
import { rocketMarkerOpacity } from '../orders/rocketAreaMarks';
import { reconDotOpacity } from '../signals/reconClickDots';
import type { DrawnFrame } from './drawnFrame';
import { drawFireArea } from './fireAreas';

/** Where reconnaissance was sent. In 3D a pin of the page shows it instead. */
export function drawReconDots(page: BattlePage, { now }: DrawnFrame, shown: boolean): void {
  // Faded dots are dropped even when the layer is not shown, so the list does not grow in 3D. A
  // new array is made only if one has run out.
  if (page.reconClickDots.some((dot) => reconDotOpacity(dot, now) === 0)) {
    page.reconClickDots = page.reconClickDots.filter((dot) => reconDotOpacity(dot, now) > 0);
  }
  if (!shown) return;
  const { ctx } = page;
  ctx.save();
  ctx.fillStyle = '#4f9dff';
  for (const dot of page.reconClickDots) {
    ctx.globalAlpha = reconDotOpacity(dot, now);
    ctx.beginPath();
    ctx.arc(dot.x, dot.y, 90, 0, 2 * Math.PI);
    ctx.fill();
  }
  ctx.restore();
}

/** The arrows and front lines of the players. Targets and signals are pins of the page. */
export function drawMapMarkers(page: BattlePage): void {
  const { ctx } = page;
  for (const marker of page.mapSignals.values()) {
    // Markers without geometry have no outline to fill.
    if (!marker.geometry || marker.kind === 'target') continue;
    ctx.save();
    if (marker.kind === 'front') ctx.globalAlpha = 0.6;
    ctx.fillStyle = markerFill(page, marker);
    ctx.beginPath();
    // All polygons go into one path with a single fill, so the alpha of a front is not applied
    // twice where they overlap.
    for (const polygon of marker.geometry.polygons) {
      polygon.forEach(({ x, y }, i) => {
        if (i === 0) ctx.moveTo(x, y);
        else ctx.lineTo(x, y);
      });
      ctx.closePath();
    }
    ctx.fill();
    ctx.restore();
  }
}

function markerFill({ ctx }: BattlePage, marker: MarkerEntry): string | CanvasGradient {
  // The colour must be written as # and six digits, because two alpha digits are appended to it
  // below.
  const color = colors[marker.color];
  const { x, y, endX, endY } = marker;
  // Without an end point there is no line for a gradient to run along.
  if (endX === undefined || endY === undefined) return color;
  const gradient = ctx.createLinearGradient(x, y, endX, endY);
  if (marker.kind === 'front') {
    // a8 is 168 of 255, about 0.66; with the front's alpha of 0.6 its ends come out near 0.4 and
    // its middle at 0.6.
    gradient.addColorStop(0, canvasColor(`${color}a8`));
    gradient.addColorStop(0.5, color);
    gradient.addColorStop(1, canvasColor(`${color}a8`));
  } else {
    // The tail starts fully transparent and reaches the full colour at 85 percent of the way, so
    // the head is solid.
    gradient.addColorStop(0, canvasColor(`${color}00`));
    gradient.addColorStop(0.85, color);
  }
  return gradient;
}

/** The places to which the player has ordered his regiments, man by man. */
export function drawStrategicAreas(page: BattlePage, alpha: number): void {
  if (alpha === 0) return;
  const { ctx, projection, state } = page;
  // Before a shared battle regiments stand as the battle has put them; their own targets come with the first taps.
  if (state.networkOpening) return;
  // Sizes are divided by the scale to balance the zoom: at scale 0.5 the radius is 1.8 map units,
  // at scale 2 it is 0.45.
  const radius = 0.9 / projection.scale;
  ctx.save();
  ctx.globalAlpha = alpha;
  ctx.lineWidth = 0.3 / projection.scale;
  for (const formation of state.formations) {
    if (!formation.explicit) continue;
    ctx.beginPath();
    addStations(ctx, formation, state.units, radius);
    addStations(ctx, formation, state.autonomous, radius);
    ctx.fillStyle = formation.main ? '#ffe484' : '#a2efff';
    ctx.strokeStyle = formation.main ? '#8a7431' : '#3f7a88';
    ctx.fill();
    ctx.stroke();
  }
  ctx.restore();
}

function addStations(
  ctx: CanvasRenderingContext2D,
  formation: Formation,
  actors: readonly Actor[],
  radius: number,
): void {
  for (const actor of actors) {
    if (actor.formationId !== formation.id || actor.alive === false) continue;
    // The joint position counts only while the regiment has a joint sector; after it come the
    // man's station in the formation and then his own goal. A man with none of them is left out.
    const home = formation.jointSector ? actor.jointHome : null;
    const station: Point | null | undefined = home ?? actor.formationStation ?? actor.goal;
    if (!station) continue;
    // Starting at the circle's rightmost point opens a new subpath; without it the arc would be
    // joined to the previous circle by a line.
    ctx.moveTo(station.x + radius, station.y);
    ctx.arc(station.x, station.y, radius, 0, 2 * Math.PI);
  }
}

/** The known strongpoints of the test ground. */
export function drawContacts(page: BattlePage): void {
  const { ctx, projection, state } = page;
  for (const { active, known, x, y, radius } of state.contacts) {
    if (!known || !active) continue;
    ctx.save();
    ctx.strokeStyle = canvasColor('#bf8e7960');
    ctx.lineWidth = 1.3 / projection.scale;
    ctx.setLineDash([8, 10]);
    ctx.beginPath();
    ctx.arc(x, y, radius, 0, 2 * Math.PI);
    ctx.stroke();
    // Back to a solid line for the diamond, which would otherwise be dashed like the circle.
    ctx.setLineDash([]);
    ctx.strokeStyle = '#e0ab95';
    ctx.lineWidth = 2;
    ctx.beginPath();
    ctx.moveTo(x, y - 20);
    ctx.lineTo(x + 20, y);
    ctx.lineTo(x, y + 20);
    ctx.lineTo(x - 20, y);
    ctx.closePath();
    ctx.stroke();
    ctx.restore();
  }
}

export function drawArtilleryAreas(page: BattlePage, { now }: DrawnFrame): void {
  for (const point of artilleryPoints(page)) {
    // A zone that was not numbered has no mark here and is still drawn.
    const mark = page.fireNumberMarks.get(`${point.x}:${point.y}`);
    drawFireArea(page, point, mark, 'artillery', now);
  }
}

/** Zones under fire, points being chosen and those just chosen; a place counts once. */
function artilleryPoints({ fireNumberMarks, state }: BattlePage): Area[] {
  const points: Area[] = [];
  const add = (point: Area): void => {
    // Places are compared by exact coordinates and the first one added wins, so a mission's zone
    // is kept over a mark at the same spot.
    if (!points.some(({ x, y }) => x === point.x && y === point.y)) points.push(point);
  };
  for (const mission of Object.values(state.fires)) if (mission.enabled) mission.zones.forEach(add);
  if (state.inputMode.kind === 'fire') state.inputMode.points.forEach(add);
  // The marks add places only when the set is full: the last point may have ended the fire mode,
  // and the marks then keep the chosen zones in view.
  if (fireNumberMarks.size === FIRE_ZONES) for (const mark of fireNumberMarks.values()) add(mark.point);
  return points;
}

export function drawRocketAreas(page: BattlePage, { now }: DrawnFrame): void {
  for (const [id, mark] of page.rocketMarkers) {
    // Marks stay in the map after they have faded, so the invisible ones are passed over here.
    if (rocketMarkerOpacity(page, id) > 0) drawFireArea(page, mark.point, mark, 'rocket', now);
  }
}

/**
 * Indexed by the number of the base's team.
 */
const CAPTURE_FILLS = ['#d58a78', '#c0d4a4'];

export function drawCaptureBars({ ctx, state }: BattlePage, alpha: number): void {
  if (alpha === 0) return;
  ctx.save();
  ctx.globalAlpha = alpha;
  for (const { x, y, team, captureProgress, captureSeconds, captureState } of state.bases) {
    // Written as a negation so that a missing or NaN progress is skipped along with zero.
    if (!(captureProgress > 0)) continue;
    ctx.fillStyle = '#382e2b';
    ctx.fillRect(x - 45, y - 48, 90, 7);
    ctx.fillStyle = captureState === 'contested' ? '#e7c782' : CAPTURE_FILLS[team];
    // The dark bar is 90 wide and centred on the base; a progress of 15 out of 60 seconds fills
    // 22.5 of it from the left.
    ctx.fillRect(x - 45, y - 48, (90 * captureProgress) / captureSeconds, 7);
  }
  ctx.restore();
}
