import type { Actor, Area, BattleState, Point } from '../../records/battleTypes';
import { squaredDistance } from '../../rules/distances';
import { due } from '../../rules/dueTime';
import type { OpponentApi } from '../battleServices';

interface FireStyle {
  /** Seconds between two fire plans. */
  period: number;
  /** Seconds for which the guns then fire. */
  duration: number;
  /** Fires where the enemy stands densest, not at the nearest and at chance targets. */
  concentrated?: boolean;
  /** Waits for a crowd, or for somebody on the march in it. */
  patient?: boolean;
  /** Lays its zones side by side across the way to the enemy's barracks. */
  barrage?: boolean;
}

/** By the computer's level, from 1. */
const STYLES: readonly FireStyle[] = [
  { period: 70, duration: 4 },
  { period: 55, duration: 6 },
  { period: 40, duration: 8 },
  { period: 18, duration: 12, concentrated: true, patient: true },
  { period: 8, duration: 16, concentrated: true, barrage: true },
];

const ZONES = 3;
const CELL = 300;
const CROWD = 5;
/** Distance between neighbouring zones of a barrage, in radii. */
const ZONE_GAP = 1.3;
/** A barrage falls by turns on the crowd and so far behind it, changing after so many seconds. */
const DEPTH = 180;
const DEPTH_PERIOD = 24;

/** How densely one cell of the battlefield is held. */
interface Crowd {
  x: number;
  y: number;
  count: number;
  moving: number;
}

/** Sets the zones of the artillery for the next while, and lets the rocket launchers fire. */
export function planFire(s: BattleState, level: number, spotted: readonly Actor[], api: OpponentApi): void {
  const style = STYLES[level - 1];
  const now = s.elapsed;
  const targets = spotted.filter(({ type }) => type !== 'aircraft');
  const crowd = densestCrowd(targets);
  const mission = s.enemyFireMission;
  s.nextEnemyFirePlan = now + style.period;
  mission.expiresAt = now + style.duration;
  mission.enabled = crowd !== null && (!style.patient || crowd.count >= CROWD || crowd.moving > 0);
  if (!crowd || !mission.enabled) return;

  const center = style.concentrated
    ? { x: crowd.x / crowd.count, y: crowd.y / crowd.count }
    : nearestTo(api.BASES[1], targets);
  mission.zones = style.barrage ? barrage(center, now, api) : sameZones(center, api);
  fireRockets(s, api, () => {
    return style.concentrated ? center : targets[Math.floor(api.random(s) * targets.length)];
  });
}

/** Of cells that are held equally, the one met first. */
function densestCrowd(targets: readonly Actor[]): Crowd | null {
  const cells = new Map<number, Crowd>();
  for (const { x, y, commandActive } of targets) {
    const key = Math.floor(x / CELL) * 4096 + Math.floor(y / CELL);
    let cell = cells.get(key);
    if (!cell) {
      cell = { x: 0, y: 0, count: 0, moving: 0 };
      cells.set(key, cell);
    }
    cell.x += x;
    cell.y += y;
    cell.count++;
    if (commandActive) cell.moving++;
  }
  let densest: Crowd | null = null;
  for (const cell of cells.values()) if (!densest || cell.count > densest.count) densest = cell;
  return densest;
}

/** Of targets equally far away, the last one. */
function nearestTo(base: Point, targets: readonly Actor[]): Point {
  let nearest = targets[0];
  for (const target of targets) {
    if (squaredDistance(target, base) <= squaredDistance(nearest, base)) nearest = target;
  }
  return nearest;
}

function sameZones({ x, y }: Point, { ARTILLERY_RADIUS }: OpponentApi): Area[] {
  return Array.from({ length: ZONES }, () => ({ x, y, radius: ARTILLERY_RADIUS }));
}

function barrage(center: Point, now: number, { BASES, ARTILLERY_RADIUS }: OpponentApi): Area[] {
  const axis = Math.atan2(BASES[0].y - BASES[1].y, BASES[0].x - BASES[1].x);
  const ahead = { x: Math.cos(axis), y: Math.sin(axis) };
  const behind = Math.floor(now / DEPTH_PERIOD) % 2 === 1 ? DEPTH : 0;
  return Array.from({ length: ZONES }, (_, i) => {
    const side = (i - 1) * ZONE_GAP * ARTILLERY_RADIUS;
    return {
      x: center.x + behind * ahead.x - side * ahead.y,
      y: center.y + behind * ahead.y + side * ahead.x,
      radius: ARTILLERY_RADIUS,
    };
  });
}

/** A launcher that refuses is asked again by the next plan. */
function fireRockets(s: BattleState, api: OpponentApi, chooseAim: () => Point): void {
  for (const launcher of s.enemies) {
    if (launcher.type !== 'rocket' || launcher.supportStage !== 'ready') continue;
    if (launcher.reaction || !due(s.elapsed, launcher.readyAt)) continue;
    const { x, y } = chooseAim();
    api.startRocketSalvo(s, launcher, { x, y, radius: api.ROCKET_RADIUS });
  }
}
