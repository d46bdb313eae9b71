import type { Actor, Formation, MapSignal, Point } from '../../records/battleTypes';

/** Enemies that come together: a formation, an arriving regiment, or somebody on his own. */
export interface Threat {
  enemies: Actor[];
}

/** A threat to one place, seen from there. */
export interface Attacker {
  threat: Threat;
  /** The nearest of them. */
  enemy: Actor;
  distance: number;
  strength: number;
}

/** A place, or a line between two points, that enemies threaten once they are within its radius. */
export interface GuardedPlace {
  a: Point;
  b: Point;
  radius: number;
}

export interface DefenseLine extends GuardedPlace {
  id: string;
  /** Drawn by a player; other lines are the positions that formations hold. */
  drawn: boolean;
  attackers: Attacker[];
  /** Formations that stand in its defence. */
  defenders: Set<Formation>;
}

const FRONT_RADIUS = 400;
const ANCHOR_RADIUS = 650;

export function groupThreats(enemies: readonly Actor[]): Threat[] {
  const groups = new Map<string, Threat>();
  for (const enemy of enemies) {
    const { formationId, baseGroup, id } = enemy;
    const key = formationId || (baseGroup == null ? id : `base:${baseGroup}`);
    const group = groups.get(key);
    if (group) group.enemies.push(enemy);
    else groups.set(key, { enemies: [enemy] });
  }
  return [...groups.values()];
}

/** The front lines that are drawn on the map; without any, the positions that the allies defend. */
export function defenseLines(signals: readonly MapSignal[], allies: readonly Formation[]): DefenseLine[] {
  const lines: DefenseLine[] = [];
  for (const { kind, x, y, endX = x, endY = y } of signals) {
    if (kind !== 'front') continue;
    const ends = { a: { x, y }, b: { x: endX, y: endY } };
    lines.push(openLine(`front:${x}:${y}:${endX}:${endY}`, ends, FRONT_RADIUS, true));
  }
  if (lines.length > 0) return lines;
  for (const f of allies) {
    if (!isPresent(f) || !isDefending(f) || !f.defenseAnchor) continue;
    const { x, y } = f.defenseAnchor;
    lines.push(openLine(anchorLine(f), { a: { x, y }, b: { x, y } }, ANCHOR_RADIUS, false));
  }
  return lines;
}

export function anchorLine(f: Formation): string {
  return `anchor:${f.id}`;
}

/** Neither arriving nor on its way into another formation. */
export function isPresent(f: Formation): boolean {
  return !f.incoming && !f.mergeInto;
}

export function isDefending(f: Formation): boolean {
  return f.hold || f.task === 'defend' || f.officerIntent?.command === 'defend';
}

/** The place that comes first to be attacked by these enemies, if any is within reach. */
export function nearestAttack<T extends GuardedPlace>(
  threat: Threat,
  places: readonly T[],
  enemies: readonly Actor[] = threat.enemies,
): { place: T; attacker: Attacker } | null {
  let attack: { place: T; attacker: Attacker } | null = null;
  for (const enemy of enemies) {
    for (const place of places) {
      if (isOutOfReach(place, enemy)) continue;
      const distance = distanceTo(place, enemy);
      if (distance > place.radius || (attack && distance >= attack.attacker.distance)) continue;
      attack = { place, attacker: { threat, enemy, distance, strength: enemies.length } };
    }
  }
  return attack;
}

/** A look at the rectangle around a place spares nearly all distances; a unit more than its radius, for rounding. */
function isOutOfReach({ a, b, radius }: GuardedPlace, { x, y }: Point): boolean {
  const reach = radius + 1;
  if ((x < a.x - reach && x < b.x - reach) || (x > a.x + reach && x > b.x + reach)) return true;
  return (y < a.y - reach && y < b.y - reach) || (y > a.y + reach && y > b.y + reach);
}

export function distanceTo(place: GuardedPlace, p: Point): number {
  const { x, y } = nearestOn(place, p);
  return Math.hypot(p.x - x, p.y - y);
}

/** The point of a line that lies nearest to `p`. */
export function nearestOn({ a, b }: GuardedPlace, p: Point): Point {
  const dx = b.x - a.x;
  const dy = b.y - a.y;
  const length = dx * dx + dy * dy;
  if (length === 0) return { x: a.x, y: a.y };
  const part = Math.max(0, Math.min(1, ((p.x - a.x) * dx + (p.y - a.y) * dy) / length));
  return { x: a.x + dx * part, y: a.y + dy * part };
}

export function byDistance(a: Attacker, b: Attacker): number {
  return a.distance - b.distance || (a.enemy.id < b.enemy.id ? -1 : 1);
}

function openLine(id: string, ends: { a: Point; b: Point }, radius: number, drawn: boolean): DefenseLine {
  return { id, ...ends, radius, drawn, attackers: [], defenders: new Set() };
}
