import type { Actor } from './actorTypes';
import type { Era, GroundPoint, Point, Team } from './geometryTypes';
import type { WeaponKind } from './projectileTypes';

/** A laboratory site as the map gives it. */
export interface ResearchSite extends Point {
  id: string;
  label: string;
  team: Team;
}

export type LabStatus =
  'waiting' | 'travelling' | 'building' | 'researching' | 'engineer_waiting' | 'engineer_lost' | 'destroyed';

/** What soldiers with demolition charges keep on a laboratory or a barracks. */
export interface DemolitionObjective extends Point {
  id: string;
  team: Team;
  assaultSquad?: string[];
  assaultCompleted?: string[];
  breachAt?: number;
}

/** The gun of a researching laboratory: a shooter, not an actor. Its clock is `nextShot`. */
export interface LabBattery extends GroundPoint {
  id: string;
  type: 'lab_battery';
  role: 'autocannon';
  team: Team;
  era: Era;
  damageMultiplier: number;
  nextShot: number;
  magazineShots: number;
  reloadUntil: number;
  personnelRound: number;
  personnelHitSlot: number;
  labUpgraded: boolean;
  burstUntil?: number | null;
  targetId?: string | null;
  acquireAt?: number;
  aimHeading?: number;
  aimPoint?: GroundPoint;
  aimKind?: WeaponKind;
  forcedHit?: boolean;
}

export interface Lab extends ResearchSite, DemolitionObjective {
  status: LabStatus;
  owner: Team | null;
  /** Seconds of construction, 0 to 30. */
  build: number;
  /** Seconds of research; kept when the laboratory is knocked out. */
  research: number;
  health: number;
  maxHealth: number;
  hold: number;
  engineer: Actor;
  engineerRespawnAt?: number | null;
  batteries?: LabBattery[];
  known?: boolean;
  enemyKnown?: boolean;
  lastHitAt?: number;
  /** Only on its copies in lists of targets, whose `id` is another. */
  labId?: string;
  active?: boolean;
}

export type CaptureState = 'idle' | 'contested' | 'capturing' | 'demolition' | 'captured';

/** A barracks. */
export interface Base extends DemolitionObjective {
  type: 'base';
  health: number;
  maxHealth: number;
  captureRadius: number;
  captureSeconds: number;
  /** Seconds of capture accumulated; never decays. */
  captureProgress: number;
  captureState: CaptureState;
  attackers: number;
  defenders: number;
  staffBlocked?: boolean;
  capturedBy: Team | null;
  active: boolean;
  known: boolean;
  enemyKnown: boolean;
  lastHitAt?: number;
}

/** A fixed enemy strongpoint of the test ground. It has no team and counts as the right side's. */
export interface Contact extends Point {
  id: string;
  radius: number;
  active: boolean;
  known: boolean;
  health: number;
  nextShotAt?: number;
  team?: Team;
}
