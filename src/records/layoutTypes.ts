import type { Point } from './geometryTypes';

/** The part of a formation that its layout reads. */
export interface FormationInput {
  readonly shape: string;
  /** Offsets kept from an earlier order, by member id; the shape "保持" repeats them. */
  readonly heldOffsets?: Readonly<Record<string, Readonly<Partial<Point>>>> | null;
  /** The frame in which "保持" reads the members' present positions. */
  readonly stationOrigin?: { readonly heading?: number } | null;
  readonly pocketScale?: number | null;
}

export interface FormationMember extends Readonly<Point> {
  readonly id: string;
  readonly type: string;
  readonly role?: string;
  /** The vehicle that an infantry member walks with. */
  readonly escortId?: string | null;
}

/** A member's place in the formation's own frame: x ahead of the centre, y to the right of the facing. */
export interface FormationOffset extends Point {
  /** Added to the formation's facing, gives the direction that the member watches. */
  sector: number;
  role: string;
  pace: number;
}
