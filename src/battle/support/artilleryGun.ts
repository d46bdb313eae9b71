import type { Actor, Area, BattleState, Era, FireMission } from '../../records/battleTypes';
import { ERAS } from '../../rules/eras';
import { noise } from '../../rules/formations/stableNoise';
import { aimReady } from '../fire/aiming';
import { armored } from '../fire/combatTargets';
import { launch } from '../fire/launchProjectile';
import { isTravelling } from '../motion/journey';
import { random } from '../state/battleRandom';

/** Shells at a moving enemy fall this close around him. */
const DEFENSE_RADIUS = 40;

/** Stages of every gun, and how it defends itself: the part of a step before the salvos. */
export function artilleryStages(s: BattleState, support: readonly Actor[]): void {
  for (const u of support) {
    if (u.type !== 'artillery' || !u.alive || u.reaction) continue;
    takeStage(s, u);
    if (u.supportStage !== 'ready' || s.elapsed < (u.readyAt ?? 0)) continue;
    if (u.defenseTargetId) defendItself(s, u, u.defenseTargetId);
    else u.fireMode = missionOf(s, u).enabled ? 'bombardment' : 'idle';
  }
}

/** The guns that needn't defend themselves shell the fire zones, which they share out in turn. */
export function artillerySalvos(s: BattleState, support: readonly Actor[]): void {
  for (const team of [0, 1] as const) {
    const zones = team === 0 ? enabledZones(s.fires) : zonesOf(s.enemyFireMission);
    if (zones.length === 0 && !s.networkRoster) continue;
    for (const u of support) {
      if (u.type !== 'artillery' || u.team !== team || !u.alive) continue;
      if (u.defenseTargetId || u.reaction || !hasArrived(u) || s.elapsed < (u.readyAt ?? 0)) continue;
      shellZones(s, u, u.networkFire ? enabledZones(u.networkFire) : zones);
    }
  }
}

function takeStage(s: BattleState, u: Actor): void {
  if ((u.supportStage === 'deploying' || u.supportStage === 'relocating') && hasArrived(u)) {
    u.supportStage = 'reloading';
  }
  if (u.supportStage === 'reloading' && s.elapsed >= (u.readyAt ?? 0)) u.supportStage = 'ready';
}

function hasArrived(u: Actor): boolean {
  return !u.blocked && !isTravelling(u);
}

/** Strongpoints and barracks keep a gun busy, but it doesn't fire at them. */
function defendItself(s: BattleState, u: Actor, targetId: string): void {
  const target = s.actorIndex.get(targetId);
  if (!target) return;
  const direct = Math.hypot(target.x - u.x, target.y - u.y) <= (u.pointDefenseRange ?? 0);
  u.fireMode = direct && armored(target) ? 'point_defense' : 'defense_bombardment';
  if (!aimReady(s, u, target)) return;
  if (direct) launch(s, u, target, 'defense_cannon');
  else launch(s, u, { id: target.id, x: target.x, y: target.y, radius: DEFENSE_RADIUS }, 'artillery');
  reload(s, u, 0.97);
}

function shellZones(s: BattleState, u: Actor, zones: readonly Area[]): void {
  if (zones.length === 0) return;
  const zone = reserveZone(s, u, zones);
  if (!aimReady(s, u, { id: `battery-${zones.indexOf(zone)}`, x: zone.x, y: zone.y })) return;
  launch(s, u, zone, 'artillery');
  u.reservedFirePoint = null;
  u.fireMode = 'bombardment';
  reload(s, u, 0.9 + noise(u.id, 91) * 0.14);
}

/** A gun keeps its zone until it has fired; one cursor for all guns of a team spreads them over the zones. */
function reserveZone(s: BattleState, u: Actor, zones: readonly Area[]): Area {
  const reserved = u.reservedFirePoint;
  if (reserved && zones.includes(reserved)) return reserved;
  s.batteryCursor ??= [0, 0];
  const zone = zones[s.batteryCursor[u.team] % zones.length];
  s.batteryCursor[u.team]++;
  u.reservedFirePoint = zone;
  return zone;
}

function reload(s: BattleState, u: Actor, factor: number): void {
  u.readyAt = s.elapsed + u.reloadSeconds * u.reloadFactor * (factor + 0.06 * random(s));
}

function missionOf(s: BattleState, u: Actor): FireMission {
  return u.team === 0 ? s.fires[u.era] : s.enemyFireMission;
}

function enabledZones(missions: Partial<Record<Era, FireMission>>): readonly Area[] {
  const zones: Area[] = [];
  for (const era of ERAS) zones.push(...zonesOf(missions[era]));
  return zones;
}

function zonesOf(mission: FireMission | undefined): readonly Area[] {
  return mission?.enabled ? mission.zones : [];
}
