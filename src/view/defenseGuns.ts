import type { Base, BattleState, Lab, Point3, Projectile } from '../records/battleTypes';
import type { HeightMap } from '../rules/battlefield/groundHeight';
import { rules } from '../rules/settings/gameSettings';
import { pose } from '../rules/weapons/shotFlight';
import { shotStyle } from '../rules/weapons/shotStyles';
import { restingHeading } from './restingHeading';

type Site = Base | Lab;

export interface GunRound {
  from: Point3;
  to: Point3;
  width: number;
  color: string;
}

/** A gun on a barracks or on a finished laboratory, at one moment. Shared by all who show it: read only. */
export interface DefenseGun {
  /** Site and number of the gun. */
  id: string;
  base: Site;
  from: Point3;
  /** Where it last aimed. */
  aim: Point3 | null;
  active: boolean;
  /** Battle time at which it began to fire. */
  burst: number;
  angle: number;
  /** Negative when the barrel is raised. */
  tilt: number;
  rounds: GunRound[];
}

interface GunMemory {
  start: number;
  last: number;
  aim: Point3 | null;
}

export type DefenseSampler = (state: BattleState, terrain: HeightMap) => readonly DefenseGun[];

const GUN_HEIGHT = 52;
/** Up and down the map from the middle of a barracks. */
const GUN_OFFSET = 24;
const BARRACKS_RANGES = [625, 675];
const LABORATORY_RANGE = 300;
/** A gun goes on firing for so long after its last target. */
const LINGER = 0.5;
const ROUNDS_PER_SECOND = 15;
/** Seconds in which a round crosses the gun's whole range. */
const CROSSING = 0.55 / 2 / 1.5;
const RESTING_TILT = -0.5;

const { length: ROUND_LENGTH, width: ROUND_WIDTH } = shotStyle({ kind: 'crawler_round', era: '2030' });
const ROUND_COLOR = shotStyle({ kind: 'cannon', era: '1970' }).color;

/** The guns as the flat map, the 3D view and the sound share them: one computation per step of the battle. */
export const sample = createSampler();

export function createSampler(): DefenseSampler {
  let guns: DefenseGun[] = [];
  let memory = new Map<string, GunMemory[]>();
  let seen: Pick<BattleState, 'elapsed' | 'eventSequence' | 'projectiles'> | null = null;
  let battle: BattleState | null = null;

  return (state, terrain) => {
    const { elapsed, eventSequence, projectiles } = state;
    const known = battle === state ? seen : null;
    if (
      known?.elapsed === elapsed &&
      known.eventSequence === eventSequence &&
      known.projectiles === projectiles
    ) {
      return guns;
    }
    // A replay that jumps back starts without bursts.
    if (!known || elapsed < known.elapsed) memory = new Map();
    battle = state;
    seen = { elapsed, eventSequence, projectiles };

    const threats = incomingFire(state, terrain);
    const remembered = new Map<string, GunMemory[]>();
    guns = [];
    for (const site of defendedSites(state)) {
      const sited = memory.get(site.id) ?? newMemory(site);
      remembered.set(site.id, sited);
      sited.forEach((gun, i) => {
        guns.push(aimGun(site, i, gun, threats.get(site.id) ?? [], elapsed, terrain));
      });
    }
    memory = remembered;
    return guns;
  };
}

function defendedSites(state: BattleState): Site[] {
  const finished = state.research.filter(
    (lab) => lab.health > 0 && lab.status === 'researching' && lab.research >= rules.researchSeconds,
  );
  return [...state.bases, ...finished];
}

function isBarracks(site: Site): site is Base {
  return 'captureRadius' in site;
}

function newMemory(site: Site): GunMemory[] {
  const fresh = (): GunMemory => ({ start: 0, last: Number.NEGATIVE_INFINITY, aim: null });
  return isBarracks(site) ? [fresh(), fresh()] : [fresh()];
}

/** By site: where the shots are that it is about to shoot down. */
function incomingFire(state: BattleState, terrain: HeightMap): Map<string, Point3[]> {
  const threats = new Map<string, Point3[]>();
  for (const shot of state.projectiles) {
    if (!shot.defenseBaseId || shot.impacted || state.elapsed < shot.start) continue;
    const at = placeOnWay(shot, state.elapsed, terrain);
    const others = threats.get(shot.defenseBaseId);
    if (others) others.push(at);
    else threats.set(shot.defenseBaseId, [at]);
  }
  return threats;
}

function placeOnWay(shot: Projectile, time: number, terrain: HeightMap): Point3 {
  const flown = (time - shot.start) / shot.duration;
  const { x, y, z } = pose(shot, Math.min(shot.interceptFraction ?? 1, flown), terrain);
  return { x, y, z };
}

function aimGun(
  site: Site,
  index: number,
  memory: GunMemory,
  threats: readonly Point3[],
  now: number,
  terrain: HeightMap,
): DefenseGun {
  const barracks = isBarracks(site);
  const from = {
    x: site.x,
    y: barracks ? site.y + (index === 0 ? -GUN_OFFSET : GUN_OFFSET) : site.y,
    z: terrain.heightAt(site.x, site.y) + GUN_HEIGHT,
  };
  const range = barracks ? BARRACKS_RANGES[index] : LABORATORY_RANGE;
  const reached = threats.filter(
    (at) => Math.hypot(at.x - from.x, at.y - from.y, barracks ? at.z - from.z : 0) <= range,
  );
  if (reached.length > 0) {
    if (now - memory.last > LINGER) memory.start = now;
    memory.last = now;
    memory.aim = reached[index % reached.length];
  }
  const { aim, start } = memory;
  const active = aim !== null && now >= start && now - memory.last <= LINGER;
  return {
    id: `${site.id}:${index}`,
    base: site,
    from,
    aim,
    active,
    burst: start,
    angle: aim ? Math.atan2(aim.y - from.y, aim.x - from.x) : restingHeading(site),
    tilt: aim ? -Math.atan2(aim.z - from.z, Math.hypot(aim.x - from.x, aim.y - from.y)) : RESTING_TILT,
    rounds: active ? roundsInFlight(from, aim, range, now - start) : [],
  };
}

function roundsInFlight(from: Point3, aim: Point3, range: number, firing: number): GunRound[] {
  const distance = Math.max(1, Math.hypot(aim.x - from.x, aim.y - from.y, aim.z - from.z));
  const reach = Math.min(range, distance);
  const newest = Math.floor(firing * ROUNDS_PER_SECOND);
  const rounds: GunRound[] = [];
  for (let number = newest; number >= Math.max(0, newest - 3); number--) {
    const travelled = (firing - number / ROUNDS_PER_SECOND) * (range / CROSSING);
    if (travelled < 0 || travelled >= reach) continue;
    rounds.push({
      from: between(from, aim, travelled / distance),
      to: between(from, aim, Math.min(distance, travelled + ROUND_LENGTH) / distance),
      width: ROUND_WIDTH,
      color: ROUND_COLOR,
    });
  }
  return rounds;
}

function between(from: Point3, to: Point3, share: number): Point3 {
  return {
    x: from.x + (to.x - from.x) * share,
    y: from.y + (to.y - from.y) * share,
    z: from.z + (to.z - from.z) * share,
  };
}
