import type { Area, Era, OwnerId, Point, Team } from './geometryTypes';

/** Artillery fire zones of one side (or of one player of a multiplayer battle). */
export interface FireMission {
  enabled: boolean;
  zones: Area[];
  cursor?: number;
  expiresAt?: number;
}

/** A gun or launcher that is due and has yet to be placed. */
export interface SupportOrder {
  id: string;
  type: 'artillery' | 'rocket';
  team: Team;
  era: Era;
  battery: number;
  networkOwner?: OwnerId;
  owner?: OwnerId;
}

export interface SupportCount {
  artillery: number;
  rocket: number;
}

export interface ReconSupport {
  charges: number;
  capacity: number;
  rechargeSeconds: number;
  rechargeAt: number | null;
}

/** One sector of the map that a scout team holds. */
export interface ScoutSlot extends Point {
  id: string;
  scoutId: string | null;
  needsReplacement?: boolean;
}

export interface ScoutPlan {
  radius: number;
  columns: number;
  rows: number;
  dx: number;
  dy: number;
  count: number;
}
