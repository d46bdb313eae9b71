import type { GroundPoint, Point, Point3 } from '../../records/battleTypes';
import type { HeightMap } from '../battlefield/groundHeight';
import { type ProjectileStyle, type ShotKind, shotStyle } from './shotStyles';

/** A shot as far as its flight is concerned. */
export interface Shot extends ShotKind {
  from: GroundPoint;
  muzzle?: GroundPoint | null;
  target: GroundPoint;
  /** Height of the start above the ground, for a shot without a muzzle. */
  sourceHeight?: number;
  /** Where and when (as a fraction of the flight) a defended site shoots it down. */
  defensePoint?: GroundPoint | null;
  interceptFraction?: number;
}

/** Place and rate of change of a shot per unit of its flight. */
export interface FlightPose extends Point3 {
  dx: number;
  dy: number;
  dz: number;
  style: ProjectileStyle;
}

/** Where a shot is at the fraction `t` of its flight; beyond 0 and 1 the curve goes on. */
export function pose(p: Shot, t: number, terrain: HeightMap): FlightPose {
  const style = shotStyle(p);
  if (p.fuse) {
    const { x, y, z = terrain.heightAt(x, y) + 8 } = p.target;
    return { x, y, z, dx: 1, dy: 0, dz: 0, style };
  }
  const start = p.muzzle ?? p.from;
  const end = p.defensePoint ?? p.target;
  const fraction = p.defensePoint ? (p.interceptFraction ?? 1) : 1;
  const u = t / fraction;
  const low = start.z ?? terrain.heightAt(start.x, start.y) + (p.sourceHeight ?? 12);
  const rise = (end.z ?? terrain.heightAt(end.x, end.y) + 4) - low;
  const runX = end.x - start.x;
  const runY = end.y - start.y;
  return {
    x: start.x + runX * u,
    y: start.y + runY * u,
    z: low + rise * u + 4 * style.arc * u * (1 - u),
    dx: runX / fraction,
    dy: runY / fraction,
    dz: (rise + 4 * style.arc * (1 - 2 * u)) / fraction,
    style,
  };
}

interface DefendedShot extends Shot {
  id: number | string;
  defenseBaseId?: string;
}

/**
 * Lets a site shoot the projectile down on its way through the protected circle. Place and height follow
 * from the projectile's id alone, so that every device sees the same interception.
 */
export function defend(
  p: DefendedShot,
  site: Point & { id: string },
  terrain: HeightMap,
  noise: (id: string, salt: number) => number,
  radius = 200,
): void {
  const id = String(p.id);
  const entry = circleEntry(p.from, p.target, site, radius);
  const fraction = entry + (1 - entry) * (0.35 + 0.35 * noise(id, 413));
  const x = p.from.x + (p.target.x - p.from.x) * fraction;
  const y = p.from.y + (p.target.y - p.from.y) * fraction;
  p.defenseBaseId = site.id;
  p.interceptFraction = fraction;
  p.defensePoint = { x, y, z: terrain.heightAt(x, y) + 150 + 150 * noise(id, 412) };
}

/** The fraction of the straight path at which it enters the circle; 0 when it starts inside. */
function circleEntry(from: Point, target: Point, center: Point, radius: number): number {
  const dx = target.x - from.x;
  const dy = target.y - from.y;
  const ox = from.x - center.x;
  const oy = from.y - center.y;
  const a = dx * dx + dy * dy;
  const b = 2 * (ox * dx + oy * dy);
  const c = ox * ox + oy * oy - radius * radius;
  if (c <= 0 || a === 0) return 0;
  const entry = (-b - Math.sqrt(Math.max(0, b * b - 4 * a * c))) / (2 * a);
  return Math.max(0, Math.min(1, entry));
}

/** A target that a frog machine marked pulses up over one second and down over the next. */
export function markStrength(a: { frogMarkedAt?: number }, time: number): number {
  const age = time - (a.frogMarkedAt ?? Number.NaN);
  if (!(age >= 0 && age < 2)) return 0;
  return age < 1 ? age : 2 - age;
}
