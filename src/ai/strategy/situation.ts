import type { Formation, MapSignal, Point } from '../../records/battleTypes';
import { bearing, offset } from '../../rules/bearings';
import { distance, nearestTo } from '../../rules/distances';
import type { KnownEnemy, KnownLab, PlanBrief } from './planRequest';

/** Enemies closer than this are upon a formation. */
const NEAR = 650;
const ARROW_REACH = 260;
/** Seconds of research from which a hostile laboratory is worth a raid. */
const RIPE_RESEARCH = 240;

/** How things stand around a formation. */
export interface Situation {
  /** From the side's own barracks towards the opposing ones. */
  direction: number;
  /** Share of the members' strength that is left. */
  health: number;
  /** Number of enemies nearby, and how many of them there are for each member. */
  near: number;
  pressure: number;
  /** Where to fall back to, and where to defend. */
  fallback: Point;
  defense: Point;
  /** A place that is held and has enemies near it. */
  threatened: Point | null;
  victim: KnownEnemy | null;
  /** The hostile laboratory that has got furthest. */
  objective: KnownLab | null;
  /** What to attack when nothing is marked. */
  target: Point;
  arrow: MapSignal | undefined;
  marked: MapSignal | undefined;
  routeStage: number;
  /** The next point of the arrow, until it has been walked. */
  routePoint: Point | null;
}

export function assess(brief: PlanBrief): Situation {
  const { center, members, enemies, labs, signals, bases, number } = brief;
  const direction = bearing(bases[0], bases[1]);
  const near = enemies.filter((enemy) => isCloser(enemy, center, NEAR)).length;
  const fallback = offset(rearOf(brief), direction, 130);
  const holders = brief.allies.filter((ally) => !ally.officerId && ally.hold && ally.defenseAnchor);
  const victim = easiestVictim(enemies, center);
  const objective = furthestResearch(labs);
  const arrows = signals.filter((signal) => signal.kind === 'arrow');
  const arrow = arrows[(number - 1) % arrows.length];
  const routeStage = arrow ? followArrow(arrow, center, brief.routeStage) : brief.routeStage;
  return {
    direction,
    health: healthOf(members),
    near,
    pressure: near / Math.max(1, members.length),
    fallback,
    defense: defensePoint(signals, holders, center) ?? fallback,
    threatened: threatenedAnchor(holders, enemies),
    victim,
    objective,
    target: victim ?? objective ?? offset(bases[1], direction, -240),
    arrow,
    marked: signals.find((signal) => signal.kind === 'target'),
    routeStage,
    routePoint: arrow ? routePoint(arrow, routeStage) : null,
  };
}

/** The end of an arrow or of a front line. */
function endOf({ x, y, endX = x, endY = y }: MapSignal): Point {
  return { x: endX, y: endY };
}

/** Most enemies are too far away in one direction alone, and need no root. */
export function isCloser(enemy: Point, place: Point, reach: number): boolean {
  return Math.abs(enemy.x - place.x) < reach && distance(enemy, place) < reach;
}

function healthOf(members: PlanBrief['members']): number {
  let left = 0;
  let full = 0;
  for (const { hp, maxHp } of members) {
    left += hp;
    full += maxHp;
  }
  return left / Math.max(1, full);
}

/** The own laboratory that lies furthest ahead, else the barracks. */
function rearOf({ labs, bases }: PlanBrief): Point {
  const middle = { x: (bases[0].x + bases[1].x) / 2, y: (bases[0].y + bases[1].y) / 2 };
  const standing = labs.filter((lab) => lab.friendly && lab.health > 0);
  return nearestTo(standing, middle) ?? bases[0];
}

function defensePoint(
  signals: readonly MapSignal[],
  holders: readonly Formation[],
  center: Point,
): Point | undefined {
  const front = signals.find((signal) => signal.kind === 'front');
  if (!front) return nearestTo(anchorsOf(holders), center);
  const end = endOf(front);
  return { x: (front.x + end.x) / 2, y: (front.y + end.y) / 2 };
}

function threatenedAnchor(holders: readonly Formation[], enemies: readonly KnownEnemy[]): Point | null {
  const isThreatened = (anchor: Point) => enemies.some((enemy) => isCloser(enemy, anchor, NEAR));
  return anchorsOf(holders).find(isThreatened) ?? null;
}

function anchorsOf(holders: readonly Formation[]): Point[] {
  return holders.flatMap(({ defenseAnchor }) => defenseAnchor ?? []);
}

/** Guns above all, then who is hurt and close. */
function easiestVictim(enemies: readonly KnownEnemy[], center: Point): KnownEnemy | null {
  let victim: KnownEnemy | null = null;
  let best = Number.NEGATIVE_INFINITY;
  for (const enemy of enemies) {
    const wounds = 1 - enemy.hp / Math.max(1, enemy.maxHp);
    const worth = (isGun(enemy) ? 500 : 0) + 200 * wounds;
    if (worth <= best) continue;
    const score = worth - 0.12 * distance(enemy, center);
    if (score <= best) continue;
    victim = enemy;
    best = score;
  }
  return victim;
}

export function isGun(enemy: KnownEnemy): boolean {
  return enemy.type === 'rocket' || enemy.type === 'artillery';
}

export function isRipe(objective: KnownLab | null): boolean {
  return objective !== null && objective.research >= RIPE_RESEARCH;
}

function furthestResearch(labs: readonly KnownLab[]): KnownLab | null {
  let objective: KnownLab | null = null;
  for (const lab of labs) {
    if (lab.friendly || lab.health <= 0) continue;
    if (!objective || lab.research > objective.research) objective = lab;
  }
  return objective;
}

function followArrow(arrow: MapSignal, center: Point, reached: number): number {
  let stage = reached;
  if (stage === 0 && distance(center, arrow) < ARROW_REACH) stage = 1;
  if (stage === 1 && distance(center, endOf(arrow)) < ARROW_REACH) stage = 2;
  return stage;
}

function routePoint(arrow: MapSignal, stage: number): Point | null {
  if (stage === 0) return arrow;
  return stage === 1 ? endOf(arrow) : null;
}
