/*
 * Turns battle events into calls to the audio engine, choosing for each the kind of sound, its
 * place and sometimes its level. A shot merges what the event says with what is known of the
 * actor, then goes either to the special weapons or to an ordered table of rules. An impact is
 * decided by weapon, material and ground. Nothing is stored here: the engine passed in holds all
 * state, and is also asked who is in close-up and for random numbers.
 */
import type { BattleEvent } from '../records/battleEvents';
import type {
  Actor,
  ActorRole,
  ActorType,
  BattleState,
  FactionId,
  Point,
  WeaponKind,
} from '../records/battleTypes';
import { type SurfaceKind, surfaceAt } from '../rules/battlefield/groundSurface';
import { hasAutocannon } from '../rules/combat/vehicleRoles';
import type { AudioEngine } from './audioEngine';
import type { SoundKind } from './soundKinds';

/**
 * The facts the rules in `SHOTS` may read, gathered once so that no rule needs the event or the
 * actor.
 */
interface Shot {
  kind: WeaponKind;
  type?: ActorType | 'lab_battery';
  role?: ActorRole;
  /**
   * True for the era `2030` alone; the other eras share the older sounds.
   */
  modern: boolean;
  labUpgraded: boolean;
  faction: FactionId;
}

/** Machines have these; they wait for their turn when too many fire. */
const SPECIAL_WEAPONS = new Map<WeaponKind, SoundKind>([
  ['machine_sniper', 'machineSniper'],
  ['crawler_round', 'crawlerGun'],
  ['sticky', 'stickyLaunch'],
  ['micro_missile', 'microLaunch'],
  ['small_missile', 'microLaunch'],
]);

/** The first row that fits a shot names its sound. */
const SHOTS: readonly [fits: (shot: Shot) => boolean, sound: (shot: Shot) => SoundKind][] = [
  [(shot) => shot.modern && isArtillery(shot), () => 'artillery2030'],
  [(shot) => shot.modern && isCannon(shot), ({ faction }) => `cannon2030_${faction}`],
  [({ kind }) => ['grenade', 'demolition', 'drone_bomb'].includes(kind), () => 'reload'],
  [({ kind }) => kind === 'lab_cannon', ({ labUpgraded }) => (labUpgraded ? 'labCiws' : 'labCannon')],
  [isSmallArm, ({ role }) => (role === 'machinegun' ? 'heavyGun' : 'rifle')],
  [({ kind }) => kind === 'rocket', () => 'rocket'],
  [isArtillery, () => 'artillery'],
  [({ type, role }) => type === 'vehicle' && hasAutocannon(role), () => 'autocannon'],
  [() => true, () => 'cannon'],
];

/** What a shot strikes the ground with; every other kind gives `earthBlast`. */
const BLAST_OF = new Map<WeaponKind, SoundKind>([
  ['rocket', 'barrage'],
  ['artillery', 'artilleryBlast'],
  ['demolition', 'demolition'],
]);
/**
 * On bare ground these sound like the surface they hit, and on armour they make no second sound.
 */
const BULLETS: readonly WeaponKind[] = ['direct', 'vehicle_mg', 'sniper'];
const GROUND_HIT: Record<SurfaceKind, SoundKind> = { water: 'water', stone: 'stone', wet: 'mud', dry: 'mud' };
/** These go on to explode after they have struck armour. */
const SHELLS: readonly WeaponKind[] = ['artillery', 'rocket'];
const MACHINERY: readonly ActorType[] = ['vehicle', 'artillery', 'rocket'];

/** The sounds of one thing that happened. Every type that is missing here is silent. */
export function event(engine: AudioEngine, e: BattleEvent, s: BattleState): void {
  // Undefined when the event names no unit, or one that the index does not hold. The code below
  // must cope with both.
  const actor = 'unitId' in e && e.unitId ? s.actorIndex.get(e.unitId) : undefined;
  // The event's own position wins over the actor's, since an impact can lie far from the unit it
  // belongs to. Null means that no place is known.
  const p = placeOf(e) ?? actor ?? null;
  switch (e.type) {
    case 'weapon_fired':
      soundShot(engine, e, actor, p);
      break;
    case 'impact':
      soundImpact(engine, e, p);
      break;
    case 'lab_reload':
      engine.play('labReload', p);
      break;
    case 'demolition_installing':
      if (actor) engine.play('detailPlant', actor);
      break;
    case 'shield_impact':
      engine.play('shieldMetal', p);
      break;
    case 'unit_destroyed':
      if (MACHINERY.includes(e.unitType)) engine.play('destruction', p);
      break;
    case 'armor_cover_intercepted':
      // The ricochet belongs to the vehicle that caught the shot, so its place comes before the
      // event's.
      engine.play('ricochet', s.actorIndex.get(e.vehicleId) ?? p, { level: 0.45 });
      break;
  }
}

function placeOf(e: BattleEvent): Point | undefined {
  return 'position' in e ? e.position : undefined;
}

function soundShot(
  engine: AudioEngine,
  e: BattleEvent<'weapon_fired'>,
  actor: Actor | undefined,
  p: Point | null,
): void {
  // What the event recorded at the moment of firing goes before what the actor is now. The actor
  // only fills the gaps.
  const role = e.sourceRole ?? actor?.role;
  const special = SPECIAL_WEAPONS.get(e.kind);
  if (special) {
    // These go through `playSpecial` instead of `play`, and skip the `SHOTS` table altogether.
    engine.playSpecial(special, p, { gainScale: actor?.faction === 'soviet' ? 0.4 : 1 });
  } else {
    const shot: Shot = {
      kind: e.kind,
      type: e.sourceType ?? actor?.type,
      role,
      modern: (e.era ?? actor?.era) === '2030',
      labUpgraded: e.labUpgraded === true,
      faction: actor?.faction ?? 'china',
    };
    engine.play(soundOf(shot), p);
  }
  // Handling is added to either sort of shot, but only for an actor that the view shows in
  // close-up.
  if (actor && engine.subjects.has(actor.id)) soundHandling(engine, e.kind, role, actor);
}

/**
 * Order matters: a 2030 howitzer firing `cannon` fits both modern rows, and gets `artillery2030`
 * because that row stands first. The last row fits everything, so the fallback here only satisfies
 * the type checker.
 */
function soundOf(shot: Shot): SoundKind {
  const row = SHOTS.find(([fits]) => fits(shot));
  return row ? row[1](shot) : 'cannon';
}

/**
 * The type alone is enough, so a howitzer that fires a `cannon` round still sounds like artillery.
 */
function isArtillery({ kind, type }: Shot): boolean {
  return kind === 'artillery' || type === 'artillery';
}

function isCannon({ kind }: Shot): boolean {
  return kind === 'cannon' || kind === 'antitank' || kind === 'defense_cannon';
}

/**
 * `vehicle_mg` is left out although it counts among `BULLETS`: its shot is chosen by the vehicle's
 * role further down the table.
 */
function isSmallArm({ kind }: Shot): boolean {
  return kind === 'direct' || kind === 'sniper';
}

/** What one hears of a weapon besides its shot when one stands beside it. */
function soundHandling(
  engine: AudioEngine,
  kind: WeaponKind,
  role: ActorRole | undefined,
  actor: Actor,
): void {
  if (kind === 'drone_bomb') {
    engine.play('detailRelease', actor);
    return;
  }
  const heavy = actor.type === 'vehicle';
  engine.play(heavy ? 'detailHeavyAction' : 'detailAction', actor);
  engine.play('detailBolt', actor, { delay: 0.12 });
  engine.play(heavy ? 'detailHeavyCasing' : 'detailCasing', actor, { delay: 0.26 });
  // Belt-fed weapons on foot are not reloaded after a shot; vehicles are heard reloading in any
  // case.
  const fromBelt = role === 'machinegun' || hasAutocannon(role);
  if (heavy || !fromBelt) {
    // Half the reload time, but at most one second: 1.2 s gives a delay of 0.6, 4 s gives 1, and
    // an unknown time gives 0.5.
    engine.play('reload', actor, { delay: Math.min(1, 0.5 * (actor.reloadSeconds ?? 1)) });
  }
}

function soundImpact(engine: AudioEngine, { kind, material }: BattleEvent<'impact'>, p: Point | null): void {
  const armor = material === 'armor';
  if (kind === 'lab_cannon') {
    engine.play(armor ? 'labMetal' : 'labEarth', p);
    return;
  }
  if (armor) engine.play(engine.random() < 0.5 ? 'ricochet' : 'metal', p, { level: 0.6 });
  // A bullet ends at the armour. Artillery and rockets go on to their blast, so they are heard
  // twice.
  if (armor && !SHELLS.includes(kind)) return;
  if (BULLETS.includes(kind)) {
    // Without a place the ground under the camera decides, while `play` still receives null.
    const { x, y } = p ?? engine.camera;
    engine.play(GROUND_HIT[surfaceAt(x, y)], p, { level: 0.35 });
  } else {
    engine.play(BLAST_OF.get(kind) ?? 'earthBlast', p);
  }
}
