/*
 * Works out how a shot looks and climbs from its kind, era, source and upgrades. `shotStyle` looks
 * for a finished record by kind and variant, and on a miss has `makeStyle` build one from the
 * kind's tracer. Tracers hold the base sizes and colours and are spread from one another, so a
 * change to an early one reaches those derived from it. The flight takes its arc from the same
 * record, which ties the look of a shot to its path.
 */
import { plainHash } from '../battlefield/plainHash';
import { hasAutocannon } from '../combat/vehicleRoles';

/** How a shot looks and how high it climbs. */
export interface ProjectileStyle {
  /** Length of the dark streak behind the round, in lengths of the round. */
  tail: number;
  length: number;
  width: number;
  color: string;
  /** Share of these shots that trail smoke. */
  smoke: number;
  smokeSize: number;
  smokeColor: string;
  /** Height of the flight above its chord, half way. */
  arc: number;
}

/** What the look of a shot follows from. */
export interface ShotKind {
  kind: string;
  era?: string;
  sourceRole?: string;
  labUpgraded?: boolean;
  fuse?: boolean;
}

/**
 * By kind, then by the variant number from 0 to 15; a list has gaps where a variant hasn't been
 * asked for.
 */
const styles = new Map<string, ProjectileStyle[]>();

/** The style of a shot. Shots that look alike share one frozen record. */
export function shotStyle(p: ShotKind): ProjectileStyle {
  let variants = styles.get(p.kind);
  if (!variants) {
    variants = [];
    styles.set(p.kind, variants);
  }
  // One bit for each trait that `makeStyle` reads besides the kind. A 2030 shot from an upgraded
  // laboratory is 1 | 2 = 3. A further trait would need a bit of its own, or the first shot of a
  // variant would set the look for the others.
  const variant =
    (p.era === '2030' ? 1 : 0) | (p.labUpgraded ? 2 : 0) | (p.fuse ? 4 : 0) | (isAutocannon(p) ? 8 : 0);
  // Frozen because many shots hold the same record, and a change through one of them would show on
  // the rest.
  variants[variant] ??= Object.freeze(makeStyle(p));
  return variants[variant];
}

/** The same shots trail smoke on every device. */
export function smoky(p: ShotKind & { id: number | string }): boolean {
  const { smoke } = shotStyle(p);
  // The hash of the id takes the place of a random draw, so the answer for a shot stays the same
  // however often it is asked.
  return smoke > 0 && plainHash(String(p.id)) / 2 ** 32 < smoke;
}

const LARGE = { length: 18 * 1.2 * 1.3, width: 1.2 };
/**
 * Comes to 6.084 by 0.468, a machine gun's round enlarged by 1.2.
 */
const AUTOCANNON = { length: 3 * 1.3 * 1.3 * 1.2, width: 0.3 * 1.3 * 1.2 };
const MACHINE_GUN = { length: 3 * 1.3 * 1.3, width: 0.3 * 1.3 };
const BULLET = { length: 3, width: 0.3 };
const SHELL = { length: 18, width: 1 };

/**
 * The base of a style. Tail, length and width are missing because `makeStyle` derives them.
 */
type Tracer = Omit<ProjectileStyle, 'tail' | 'length' | 'width'> & {
  size: { length: number; width: number };
  /**
   * Replaces `color` for shots of 2030; without it the colour stays.
   */
  color2030?: string;
};

const PALE = '#fff0b0';
const DARK_SMOKE = '#25282b';

/**
 * Root of the other tracers, and the one that stands in for a kind without an entry, such as
 * 'cannon'.
 */
const SHELL_TRACER: Tracer = {
  size: SHELL,
  color: PALE,
  smoke: 0.1,
  smokeSize: 1.8,
  smokeColor: DARK_SMOKE,
  arc: 8,
};
const ARTILLERY_TRACER: Tracer = { ...SHELL_TRACER, size: LARGE, color2030: '#ffa58b', smoke: 0.3, arc: 130 };
const ROCKET_TRACER: Tracer = {
  ...ARTILLERY_TRACER,
  color2030: '#dcb0ff',
  smokeSize: 5,
  smokeColor: '#eef2f2',
};
const BULLET_TRACER: Tracer = { ...SHELL_TRACER, size: BULLET, smoke: 0, smokeSize: 0.7, arc: 2 };
const MACHINE_GUN_TRACER: Tracer = { ...BULLET_TRACER, size: MACHINE_GUN, color: '#c4ffe0', smoke: 0.1 };
const AUTOCANNON_TRACER: Tracer = { ...MACHINE_GUN_TRACER, size: AUTOCANNON, color: '#bcf0ff' };

/**
 * 'vehicle_mg' stands here with its machine gun; `makeStyle` deals with autocannons before it
 * looks here.
 */
const TRACERS = new Map<string, Tracer>([
  ['artillery', ARTILLERY_TRACER],
  ['rocket', ROCKET_TRACER],
  ['direct', BULLET_TRACER],
  ['sniper', BULLET_TRACER],
  ['vehicle_mg', MACHINE_GUN_TRACER],
  ['machine_sniper', AUTOCANNON_TRACER],
  ['lab_cannon', { ...AUTOCANNON_TRACER, color: '#fff9d9' }],
  ['crawler_round', { ...AUTOCANNON_TRACER, color: '#b2ff8b', smoke: 0 }],
  ['grenade', { ...SHELL_TRACER, arc: 65 }],
  ['drone_bomb', { ...SHELL_TRACER, arc: 0 }],
  ['sticky', { ...SHELL_TRACER, smoke: 0 }],
]);

function isAutocannon(p: ShotKind): boolean {
  return p.kind === 'vehicle_mg' && hasAutocannon(p.sourceRole);
}

function makeStyle(p: ShotKind): ProjectileStyle {
  const tracer = isAutocannon(p) ? AUTOCANNON_TRACER : (TRACERS.get(p.kind) ?? SHELL_TRACER);
  const modern = p.era === '2030';
  const upgraded = p.kind === 'lab_cannon' && !!p.labUpgraded;
  // Growth in 2030: artillery keeps its size, rockets gain half, the rest 1.3. A rocket's length
  // is then 28.08 · 1.5 · 1.2 = 50.544.
  const growth = !modern || p.kind === 'artillery' ? 1 : p.kind === 'rocket' ? 1.5 : 1.3;
  const longer = p.kind === 'crawler_round' ? 5 : p.kind === 'lab_cannon' ? 2 : 1;
  const wider = p.kind === 'crawler_round' ? 1.3 : 1;
  return {
    tail: upgraded ? 3 : 0,
    length: p.fuse ? 5 : tracer.size.length * growth * longer * 1.2,
    width: p.fuse ? 3 : tracer.size.width * 1.8 * growth * wider,
    color: upgraded ? '#08090b' : (modern && tracer.color2030) || tracer.color,
    smoke: tracer.smoke,
    smokeSize: tracer.smokeSize,
    smokeColor: tracer.smokeColor,
    arc: p.fuse ? 0 : tracer.arc,
  };
}
