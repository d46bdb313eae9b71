/*
 * Keeps each team's guns and launchers up to a claim that grows with the waves. A wave compares
 * the claim with what lives or still waits, and turns the difference into orders with serial ids.
 * Each order is deployed at once: a free rear place is picked, the weapon is made at a spawn point
 * and routed there. An order that finds no place goes to `pendingSupport`, where it still counts,
 * so that later waves don't order it twice. Claims and serials live in the battle state, indexed
 * by team.
 */
import { spawnPoint } from '../../ai/danger/shelter';
import type {
  Actor,
  ActorData,
  BattleState,
  Era,
  Point,
  SupportCount,
  SupportOrder,
  Team,
} from '../../records/battleTypes';
import { HEIGHT, WIDTH } from '../../rules/battlefield/battlefieldLayout';
import { passable } from '../../rules/battlefield/passability';
import { squaredDistance } from '../../rules/distances';
import { noise } from '../../rules/formations/stableNoise';
import { setup } from '../../rules/settings/gameSettings';
import { emit } from '../events/eventLog';
import { routeTo } from '../motion/routeRequests';
import { ensureEra } from '../opening/formationGroups';
import { supplyEra } from '../research/supplyEra';
import { actor } from '../state/actorFactory';
import { random } from '../state/battleRandom';
import { BASES, MINES, ROCKET_ROUNDS, SUPPORT_SPACING } from '../state/battleTables';
import { activeFormations } from '../state/forces';
import { supportFor } from '../state/livingSupport';
import { nextOwner } from '../state/unitOwnership';

type SupportType = SupportOrder['type'];

/** What a team's claim grows by with every second wave, and what a wave replaces at most. */
const GROWTH: SupportCount = { artillery: 10, rocket: 2 };
const REPLACED: SupportCount = { artillery: 5, rocket: 1 };
/** No team ever has more weapons in the field. */
const MOST: SupportCount = { artillery: 20, rocket: 3 };

/** The rear area reaches this far into the map. */
const REAR_DEPTH = 0.24 * WIDTH;
const RANDOM_TRIES = 600;
/** Weapons stay clear of barracks and laboratories. */
const FACILITY_GAP = 90;

/** Supplies the guns and launchers that come with a wave, and answers how many those are. */
export function replenishSupport(s: BattleState, team: Team = 0): SupportCount {
  s.supportEntitlement ??= [
    { artillery: 0, rocket: 0 },
    { artillery: 0, rocket: 0 },
  ];
  const claim = s.supportEntitlement[team];
  // A copy, because `claim` is changed in place below, and both growth and losses are measured
  // from the old value.
  const before = { ...claim };
  const wave = team === 0 ? s.batchId : s.enemyBatchId;
  // The claim grows on even waves only; odd ones can still replace losses.
  if (wave % 2 === 0) {
    const limits = s.deploymentLimits ?? setup;
    claim.artillery = Math.min(limits.artillery, claim.artillery + GROWTH.artillery);
    claim.rocket = Math.min(limits.rocket, claim.rocket + GROWTH.rocket);
  }
  const supplied: SupportCount = { artillery: 0, rocket: 0 };
  for (const type of ['artillery', 'rocket'] as const) {
    const count = countSupport(s, type, team);
    // Counts above the old claim must not become negative losses, which would eat into the growth.
    const losses = Math.max(0, before[type] - count);
    // Growth comes in full, losses only up to the cap. With a claim going from 10 to 18 and 3 guns
    // left, 7 are lost and 8 + 5 = 13 are due; the 2 still missing count as losses at the next
    // wave.
    const due = claim[type] - before[type] + Math.min(losses, REPLACED[type]);
    // The outer bound matters when the limits have dropped below what is in the field: nothing is
    // supplied then, and nothing is taken away.
    supplied[type] = Math.max(0, Math.min(claim[type] - count, due));
    for (let i = 0; i < supplied[type]; i++) supply(s, type, team, wave);
  }
  return supplied;
}

/** Sends a weapon to the rear area. False while there is no place for it. */
export function deploySupport(s: BattleState, order: SupportOrder, team: Team = 0): boolean {
  // Answers true without a weapon, so that the caller does not queue an order that is over the
  // maximum. Only living weapons count here, not the waiting orders.
  if (countLiving(s, order.type, team) >= MOST[order.type]) return true;
  // Looked up again at deployment, since an order may have been written before the team's flag was
  // set.
  const weaponEra = s.supportModern?.[team] ? '2030' : order.era;
  const position = rearPosition(s, null, null, team);
  const spawn = position && spawnPoint(s, team, { BASES });
  // Leaves before a formation or weapon is added, so a failed order can be kept as it is.
  if (!position || !spawn) return false;
  // Comes before the weapon is made, because `createWeapon` looks for the main formation of that
  // era.
  if (team === 0) ensureEra(s, weaponEra);
  const weapon = createWeapon(s, { ...order, era: weaponEra }, team, spawn);
  (team === 0 ? s.supportUnits : s.enemies).push(weapon);
  routeTo(s, weapon, position);
  weapon.moveSpeed = 34;
  emit(s, 'support_deployed', { position, team });
  return true;
}

/** A free place in a team's rear area, away from the weapon `ignore` and from its `old` place. */
export function rearPosition(
  s: BattleState,
  ignore: string | null = null,
  old: Point | null = null,
  team: Team = 0,
): Point | null {
  // Only the own team's weapons keep their distance, and `ignore` lets a weapon that moves
  // disregard itself.
  const others = supportFor(s, team).filter((u) => u.id !== ignore);
  for (let i = 0; i < RANDOM_TRIES; i++) {
    const x = 70 + random(s) * (REAR_DEPTH - 70);
    const y = 80 + random(s) * (HEIGHT - 160);
    // Team 1 has its rear at the other end of the map, so x is mirrored: 70 becomes WIDTH - 70.
    const point = { x: team === 1 ? WIDTH - x : x, y };
    if (isFreeRear(point, others, old)) return point;
  }
  // When chance finds nothing, a fixed grid is searched column by column. Null therefore means
  // that neither the random tries nor a grid point gave a free place.
  for (let x = 70; x < REAR_DEPTH; x += SUPPORT_SPACING) {
    for (let y = 80; y < HEIGHT - 80; y += SUPPORT_SPACING) {
      const point = { x: team === 1 ? WIDTH - x : x, y };
      if (isFreeRear(point, others, old)) return point;
    }
  }
  return null;
}

function countSupport(s: BattleState, type: SupportType, team: Team): number {
  // An order without a team belongs to team 0.
  const pending = s.pendingSupport.filter((order) => order.type === type && (order.team ?? 0) === team);
  return countLiving(s, type, team) + pending.length;
}

function countLiving(s: BattleState, type: SupportType, team: Team): number {
  return supportFor(s, team).filter((u) => u.type === type).length;
}

function supply(s: BattleState, type: SupportType, team: Team, wave: number): void {
  s.supportSerial ??= [
    { artillery: 0, rocket: 0 },
    { artillery: 0, rocket: 0 },
  ];
  // Counted up before use, so the first gun is A1. The number is spent even if the order has to
  // wait, which keeps ids from being given twice.
  const serial = ++s.supportSerial[team][type];
  const order: SupportOrder = {
    id: `${team === 1 ? 'enemy_' : ''}${type === 'artillery' ? 'A' : 'R'}${serial}`,
    type,
    team,
    era: s.supportModern?.[team] ? '2030' : supplyEra(s, team),
    battery: Math.ceil(wave / 2),
  };
  const owner = team === 1 ? nextOwner(s, team, type) : null;
  if (owner) {
    order.networkOwner = owner;
    order.owner = owner;
  }
  // The queued order keeps its id, battery and owner.
  if (!deploySupport(s, order, team)) s.pendingSupport.push(order);
}

/**
 * Builds the weapon around the spawn point. Its scatter and the guns' first delay come from the id
 * and not from `random(s)`, so they don't shift the battle's random sequence.
 */
function createWeapon(s: BattleState, order: SupportOrder, team: Team, spawn: Point): Actor {
  const { id, type, era: weaponEra, battery } = order;
  const gun = type === 'artillery';
  const data: ActorData = {
    id,
    type,
    team,
    era: weaponEra,
    battery,
    faction: team === 1 ? s.enemyFaction : s.faction,
    x: spawn.x + (noise(id, 207) - 0.5) * 36,
    y: spawn.y + (noise(id, 208) - 0.5) * 36,
    readyAt: s.elapsed + (gun ? noise(id, 106) * 8 : 0),
    supportStage: 'deploying',
    shotsFired: 0,
    salvosCompleted: 0,
    ammoUpdatedAt: s.elapsed,
    formationId: team === 1 ? 'enemy_support' : mainFormation(s, weaponEra),
  };
  if (!gun) data.ammunition = ROCKET_ROUNDS;
  const owner = order.networkOwner ?? order.owner;
  if (owner) data.networkOwner = owner;
  const weapon = actor(s, data);
  if (weapon.networkOwner) weapon.owner = order.owner ?? weapon.networkOwner;
  return weapon;
}

function mainFormation(s: BattleState, groupEra: Era): string | undefined {
  return activeFormations(s, groupEra).find((f) => f.main)?.id;
}

/**
 * Tests a place against the old one, the facilities, the other weapons and the ground. A distance
 * of exactly FACILITY_GAP is refused, while one of exactly the weapon gap is accepted.
 */
function isFreeRear(point: Point, others: readonly Actor[], old: Point | null): boolean {
  if (old && squaredDistance(point, old) < 180 * 180) return false;
  for (const base of BASES) if (squaredDistance(point, base) <= FACILITY_GAP ** 2) return false;
  for (const site of MINES) if (squaredDistance(point, site) <= FACILITY_GAP ** 2) return false;
  const gap = SUPPORT_SPACING + 2;
  for (const u of others) {
    // A weapon on its way blocks both the spot where it is and the one it is heading for;
    // otherwise two could be sent to the same place.
    if (squaredDistance(point, u) < gap * gap || squaredDistance(point, u.goal) < gap * gap) return false;
  }
  return passable(point.x, point.y, 'vehicle');
}
