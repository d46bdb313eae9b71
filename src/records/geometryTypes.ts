/** World units: x to the right, y downward on the map, z upward. */
export interface Point {
  x: number;
  y: number;
}

export interface Point3 extends Point {
  z: number;
}

/** A point whose height may be unknown, for example the impact point of a shot at open ground. */
export interface GroundPoint extends Point {
  z?: number;
}

/** A circular target area. */
export interface Area extends Point {
  radius: number;
}

/** A position with a facing in radians, measured from +x toward +y. */
export interface Placement extends Point {
  heading: number;
}

/** 0 is the left side (the player of a local battle), 1 the right side. */
export type Team = 0 | 1;
export type Era = '1970' | '2030';
export type FactionId = 'china' | 'soviet' | 'india' | 'usa' | 'europe' | 'middle_east';
export type OwnerId = string | null | undefined;

/** One value per team. */
export type PerTeam<T> = [T, T];
export type PerEra<T> = Record<Era, T>;
