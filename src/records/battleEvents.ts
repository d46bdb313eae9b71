/*
 * Defines the battle's event vocabulary as one table from event name to payload, and derives the
 * other two types from it. A name added to the table joins the union of names and the union of log
 * entries without further edits. A log entry is the payload's fields laid flat beside id, time and
 * type, so testing type tells the compiler which other fields exist. No payload may therefore use
 * those three names for something else.
 */
import type { ActorRole, ActorType, MachineRole } from './actorTypes';
import type { CaptureState } from './facilityTypes';
import type { CommandId, CommandOption, LayoutShape, MovementCommand } from './formationTypes';
import type { Area, Era, FactionId, GroundPoint, Point, Point3, Team } from './geometryTypes';
import type { WeaponKind } from './projectileTypes';
import type { BattleResult, EndReason } from './resultTypes';

/** Payload of every event a battle announces. Records in a payload may be the battle's own: read only. */
export interface BattleEvents {
  formation_count: { count: number; era: Era };
  deployment_started: { faction: FactionId | null; count: number };
  deployment_target: { remaining: number };
  battle_started: {
    formations: number;
    vehicles: number;
    infantry: number;
    faction: FactionId | null;
    scoutGroups: number;
  };
  formation_goal: { near: boolean; command: MovementCommand; option: LayoutShape };
  command: { command: CommandId; option: CommandOption; sequence: number; replace: boolean };
  /**
   * The era may be absent, one era or "all", so a reader has three cases to handle, not two.
   */
  artillery_zones_set: { count: number; era?: Era | 'all' };
  /**
   * An empty payload: the log entry holds just id, time and type.
   */
  artillery_ceasefire: Record<never, never>;
  forces_redistributed: { mode: string; era: Era; count?: number; assigned?: number };
  formation_arrived: Record<never, never>;
  joint_defense_deployed: { x: number; formations: number; era: Era };
  formation_merged: { formationId: string };
  scout_dispatched: { unitId: string; sector: string; team: Team };
  scout_relief_complete: { unitId: string; replacement: string; sector: string };
  recon_aircraft_requested: { groups: number; members: number; era: Era };
  scouts_dropped: { groups: number; members: number; descentSeconds: number };
  scouts_landed: { unitId: string; members: number };
  support_deployed: { position: Point; team: Team };
  rocket_relocating: { from: Point; target: Point };
  rocket_relocated: { position: Point };
  rocket_retargeted: { area: Area };
  rocket_order_queued: { readyAt: number };
  rocket_salvo_started: { rounds: number; duration: number };
  rocket_salvo_complete: { rounds: number };
  /**
   * Has a single reason today. A second one would widen this literal, and code that switches on it
   * would need a new case.
   */
  rocket_salvo_interrupted: { rounds: number; reason: 'destroyed' };
  reinforcement_arrived: {
    batch: number;
    vehicles: number;
    infantry: number;
    artillery: number;
    rockets: number;
    formationId: string;
    era: Era;
  };
  reinforcement_merged: { formationId: string };
  reinforcement_promoted: { number: number };
  /**
   * Literal eras tie the direction to the event name: unlocking leads to 2030 and reverting to
   * 1970, so neither can be announced with the other's era.
   */
  era_unlocked: { team: Team; era: '2030' };
  era_supply_reverted: { team: Team; era: '1970' };
  support_upgraded: { unitId: string; team: Team };
  engineer_arrived: { labId: string };
  research_occupied: { labId: string };
  research_interrupted: { labId: string };
  research_destroyed: { labId: string };
  weapon_fired: {
    sourceTeam: Team;
    projectileId: number;
    unitId: string;
    /**
     * A lab battery can fire too, although it is no ActorType, so code that looks up sourceType in
     * a table of actor types needs an extra case.
     */
    sourceType?: ActorType | 'lab_battery';
    sourceRole?: ActorRole;
    labUpgraded?: boolean;
    modernRole?: MachineRole;
    era?: Era;
    kind: WeaponKind;
    /**
     * Separate from the entry's own time, so the two may differ.
     */
    scheduledAt: number;
    position: Point;
    muzzle: Point3;
    aimPitch?: number;
    aimHeading?: number | null;
    /**
     * Required but nullable: a shot without an area must say null, whereas aimHeading may be null
     * or left out.
     */
    area: Area | null;
    target: GroundPoint;
  };
  impact: {
    /**
     * Wider than the number in weapon_fired, and optional. Code that pairs an impact with its shot
     * must cope with a string id or none.
     */
    projectileId?: number | string;
    kind: WeaponKind;
    era?: Era;
    position: GroundPoint;
    material?: 'armor' | 'ground';
  };
  shield_impact: { projectileId: number; position: Point; kind: WeaponKind };
  armor_cover_intercepted: { unitId: string; vehicleId: string };
  missile_intercepted: {
    projectileId: number;
    kind: WeaponKind;
    baseId: string;
    position: Point;
    altitude: number;
    /** Players who share a battle aren't told. */
    from?: Point;
  };
  unit_damaged: {
    /**
     * May be absent, for instance when no team can be named. The required friendly flag spares
     * readers from comparing it with targetTeam.
     */
    sourceTeam?: Team;
    targetTeam: Team;
    unitId: string;
    damage: number;
    applied: number;
    hp: number;
    friendly: boolean;
    /**
     * Adds two causes that are no weapon. cover_saved accepts "crush" but not "unknown", and may
     * omit its kind altogether, so the two fields aren't interchangeable.
     */
    kind: WeaponKind | 'crush' | 'unknown';
  };
  unit_destroyed: {
    sourceTeam?: Team;
    targetTeam: Team;
    unitId: string;
    unitType: ActorType;
    position: Point;
    era: Era;
    friendly: boolean;
  };
  cover_saved: { unitId: string; kind?: WeaponKind | 'crush'; prevented: number };
  unit_evading: { unitId: string; unknown: boolean; impact: Point };
  infantry_crushed: { unitId: string; tankId: string };
  /**
   * Both labId and position are optional here, while demolition_planted requires the lab. A reader
   * can't count on a lab until the charge is planted.
   */
  demolition_installing: { unitId: string; labId?: string; position?: Point };
  demolition_planted: { unitId: string; labId: string };
  armor_charge_planted: { unitId: string; targetId: string };
  lab_reload: { position: Point };
  capture_state: { baseId: string; state: CaptureState; progress: number };
  finale_started: { baseId: string; reason: EndReason; position: Point };
  /**
   * The result record is itself the payload, so its fields stand at the top level of the log
   * entry. A field named id, time or type added to BattleResult would collide with the entry's
   * own.
   */
  match_finished: BattleResult;
  officer_assigned: { officer: number; level: number };
  officer_relieved: { number: number | null };
  player_departed: { name: string; delegate: string };
  squad_support: { unitId: string; formationId: string; team: Team; mode: string; position: Point };
}

/**
 * Taken from the table's keys, so a misspelt event name fails to compile.
 */
export type BattleEventType = keyof BattleEvents;

/** An entry of a battle's log. Ids grow by one per event and are never reused. */
export type BattleEvent<K extends BattleEventType = BattleEventType> = {
  /**
   * Builds one entry type per name, then indexes by K to turn them into a union. For K =
   * 'lab_reload' this gives id, time, type 'lab_reload' and position. Intersecting with
   * BattleEvents[K] directly would lose the link between a type and its own payload when K covers
   * several names.
   */
  [T in K]: { id: number; time: number; type: T } & BattleEvents[T];
}[K];
