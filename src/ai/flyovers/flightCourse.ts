import type { BattleState, FlyoverWave, Point, Team } from '../../records/battleTypes';
import { isWithin } from '../../rules/distances';
import { worldTeam } from '../../rules/worldTeam';
import { FLEET, type JetShape } from './fleet';

/** Seconds after its start at which a wave begins to climb, and is gone. */
const CLIMB = 7;
const GONE = 11;

/** How far a wave lights the ground, and for how many seconds each place stays lit. */
const LIGHT = 380;
const AFTERGLOW = 10;

export interface FlightPose extends Point {
  /** Height above the ground. */
  z: number;
  /** 0 in level flight, 1 when the wave is gone. */
  climb: number;
  opacity: number;
}

export interface SkyTrailPoint extends FlightPose {
  visionRange: number;
}

export interface FlyoverPlane extends FlyoverWave, FlightPose {
  roll: number;
  model: string;
  shape: JetShape;
}

/** Where the leader of a wave is: it crosses seven eighths of the map, then climbs away. */
export function flightPose(
  wave: Pick<FlyoverWave, 'direction' | 'latitude'>,
  age: number,
  width: number,
  height: number,
): FlightPose {
  const time = Math.max(0, age);
  const climb = Math.max(0, Math.min(1, (time - CLIMB) / (GONE - CLIMB)));
  const way = -230 + (Math.min(time, CLIMB) / 8) * (width + 460) + 80 * climb;
  const entry = wave.latitude * height;
  return {
    x: wave.direction > 0 ? way : width - way,
    y: entry + (height / 2 - entry) * Math.min(1, time / CLIMB),
    z: 150 + 2400 * climb ** 2,
    climb,
    opacity: 1 - climb ** 2,
  };
}

interface LitTrails {
  time: number;
  waves: readonly FlyoverWave[];
  count: number;
  width: number;
  height: number;
  byTeam: [SkyTrailPoint[] | null, SkyTrailPoint[] | null];
}

const NO_TRAILS: readonly SkyTrailPoint[] = [];
const lit = new WeakMap<BattleState, LitTrails>();

/** The places from which the side's flyovers light the ground now; the list serves all who ask at this time. */
export function skyTrails(
  s: BattleState,
  width: number,
  height: number,
  team: Team = 0,
): readonly SkyTrailPoint[] {
  const waves = s.airshow?.waves;
  if (!waves?.length) return NO_TRAILS;
  let known = lit.get(s);
  if (
    known?.time !== s.elapsed ||
    known.waves !== waves ||
    known.count !== waves.length ||
    known.width !== width ||
    known.height !== height
  ) {
    known = { time: s.elapsed, waves, count: waves.length, width, height, byTeam: [null, null] };
    lit.set(s, known);
  }
  known.byTeam[team] ??= findTrails(waves, s.elapsed, width, height, team);
  return known.byTeam[team];
}

/** A place of the course every quarter of a second. */
function findTrails(
  waves: readonly FlyoverWave[],
  now: number,
  width: number,
  height: number,
  team: Team,
): SkyTrailPoint[] {
  const points: SkyTrailPoint[] = [];
  for (const wave of waves) {
    const age = now - wave.start;
    if ((wave.team ?? 0) !== team || age < 0 || age > CLIMB + AFTERGLOW) continue;
    const last = Math.min(4 * CLIMB, Math.floor(4 * age));
    for (let i = Math.max(0, Math.ceil(4 * (age - AFTERGLOW))); i <= last; i++) {
      const { x, y, z, climb, opacity } = flightPose(wave, i / 4, width, height);
      points.push({ x, y, z, climb, opacity, visionRange: LIGHT });
    }
  }
  return points;
}

export function illuminated(
  s: BattleState,
  point: Point | null | undefined,
  width: number,
  height: number,
  team: Team = 0,
): boolean {
  if (!point) return false;
  for (const place of skyTrails(s, width, height, team)) {
    if (isWithin(place, point, place.visionRange)) return true;
  }
  return false;
}

/** Whether this viewer sees and hears a wave: one of his own side, a spectator those of both. */
export function isWitnessed(s: BattleState, wave: FlyoverWave): boolean {
  return s.network?.spectator || (wave.team ?? 0) === worldTeam(s);
}

/** The aircraft that this viewer sees now, three to a wave. */
export function planes(s: BattleState, width: number, height: number): FlyoverPlane[] {
  const seen: FlyoverPlane[] = [];
  for (const wave of s.airshow?.waves ?? []) {
    const age = s.elapsed - wave.start;
    if (age < 0 || age >= GONE || !isWitnessed(s, wave)) continue;
    const pose = flightPose(wave, age, width, height);
    const [model, shape] = FLEET[wave.faction][wave.era];
    for (const index of [0, 1, 2]) {
      seen.push({
        ...wave,
        ...pose,
        id: `${wave.id}-${index}`,
        x: index === 0 ? pose.x : pose.x - 115 * wave.direction,
        y: pose.y + [0, -100, 100][index],
        z: pose.z + 16 * index,
        roll: roll(wave, age, index),
        model,
        shape,
      });
    }
  }
  return seen;
}

/** The left wingman of some waves shows off with a full roll. */
function roll({ latitude }: FlyoverWave, age: number, index: number): number {
  if (index !== 1 || Math.sin(latitude * 931) <= 0) return Math.sin(1.8 * age + index) * 0.18;
  return 2 * Math.PI * Math.max(0, Math.min(1, (age - 2) / 2));
}
