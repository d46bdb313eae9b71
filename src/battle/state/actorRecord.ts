import { heightAt } from '../../rules/battlefield/groundHeight';
import { vitals } from '../../rules/combat/unitVitals';
import { noise } from '../../rules/formations/stableNoise';
import type { Actor, ActorData, FactionId, Point } from './battleTypes';

/**
 * The record of a new actor at full strength. A battle reads actors millions of times a second, which is only
 * quick while they all have the same fields in the same order. So whatever most units come to hold in their
 * life has its place here from the start; the fields of rarer kinds are added at the end. Keep the list well
 * below 128 fields: beyond that the engine turns a record into a slow look-up table.
 */
export function actorRecord(data: ActorData, faction: FactionId | null, { x, y }: Point): Actor {
  const strength = vitals({ ...data, faction });
  const soldier = data.type === 'infantry';
  const a: Actor = {
    id: data.id,
    type: data.type,
    role: data.role,
    team: data.team,
    era: data.era ?? '1970',
    faction,

    hp: strength.hp,
    maxHp: strength.maxHp,
    alive: true,
    attackRange: strength.attackRange,
    visionRange: strength.visionRange,
    reloadSeconds: strength.reloadSeconds,
    reloadFactor: 0.9 + noise(data.id, 104) * 0.2,
    damageMultiplier: strength.damageMultiplier,
    mobilityFactor: strength.mobilityFactor,
    accuracy: strength.accuracy,
    aimFactor: strength.aimFactor,
    resolve: strength.resolve,
    exoskeleton: strength.exoskeleton,
    pointDefenseRange: strength.pointDefenseRange,
    initialMembers: strength.initialMembers,
    firepower: data.firepower ?? 1,
    defense: data.defense ?? 1,
    grenades: soldier ? 6 : 0,
    charges: soldier ? 2 : 0,

    x,
    y,
    z: heightAt(x, y),
    heading: 0,
    pitch: 0,
    goal: { x, y },
    path: [],
    pathIndex: 0,
    needsPath: false,
    blocked: false,
    speedFactor: 1,
    moveSpeed: undefined,
    currentSpeed: undefined,
    pace: undefined,
    avoidVision: undefined,
    commandRoute: undefined,
    tacticalRoute: undefined,
    leftBarracks: undefined,
    localSteering: undefined,
    physicsProgressAt: undefined,
    physicsProgressDistance: undefined,

    baseGroup: undefined,
    originalBaseGroup: undefined,
    formationId: undefined,
    formationStation: undefined,
    commandActive: undefined,
    tacticalRole: undefined,
    defenseHeading: undefined,
    defenseBehavior: undefined,
    combatBehavior: undefined,
    coverKind: undefined,
    stage: undefined,
    escortId: undefined,
    escortSlot: undefined,
    escortRejoin: undefined,
    coverVehicleId: undefined,
    reinforcementJoining: undefined,
    joiningNeedsSlot: undefined,
    orphan: undefined,
    patrolJob: undefined,
    patrolUnitId: undefined,
    patrolTurn: undefined,
    nextPatrolAt: undefined,
    battleSupport: undefined,

    known: undefined,
    enemyKnown: undefined,
    aimHeading: null,
    aimPitch: undefined,
    aimPoint: undefined,
    aimTargetKey: undefined,
    aimKind: undefined,
    aimStableAt: undefined,
    aimUpdatedAt: undefined,
    targetId: null,
    armorTargetId: undefined,
    targetReactAt: undefined,
    nextShotAt: 0,
    shotsFired: undefined,
    burstUntil: undefined,
    lastCombatAt: undefined,
    lastCombatContact: undefined,
    lastContact: undefined,
    combatUntil: undefined,
    demolition: undefined,
    armorAssault: undefined,
    armorReadyAt: undefined,
    grenadeReadyAt: undefined,
    nextGrenadeScan: undefined,

    hit: undefined,
    posture: undefined,
    coverState: undefined,
    reaction: undefined,
    nextEvadeAt: undefined,
    panicPending: undefined,
    hazardPending: undefined,
    hazardPassThrough: undefined,
    explicitHazardOrder: undefined,
    testHazardOrder: undefined,
    commandHazardWaiting: undefined,
    orphanOrderAt: undefined,
    jointHome: undefined,
    reserveSupport: undefined,
    driveTarget: undefined,
    driveDirection: undefined,
    routeReadyAt: undefined,
    nextHazardRoute: undefined,
    nextHazardPlan: undefined,

    modernRole: undefined,
    modernSlot: undefined,
    machinePatrol: undefined,
    machineRouteAt: undefined,
    jumpHeight: undefined,
    bombRun: undefined,
    shieldActive: undefined,
    machineAmmo: undefined,
    machineReloadAt: undefined,
    frogMarkedAt: undefined,
    supportIdleSince: undefined,
    supportOrderAt: undefined,
    paint: undefined,
    flying: strength.flying,
  };
  addRest(a, data);
  return a;
}

/** What has a value already follows from the rules, and the maker's data don't change it. */
function addRest(a: Actor, data: ActorData): void {
  const record = a as unknown as Record<string, unknown>;
  for (const [name, value] of Object.entries(data)) if (record[name] === undefined) record[name] = value;
}
