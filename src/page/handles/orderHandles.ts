import type { BattleState, Era, LayoutShape, Point } from '../../records/battleTypes';

/** The overlay in which an order is given: it opens with a tap on the map and is confirmed by a second one. */
export interface OrderOverlay {
  /** Null while no order is being given. */
  readonly draft: object | null;
  /** False leaves the tap to a plain order. */
  begin(point: Point, offerChoice?: boolean, route?: Point[] | null): boolean;
  /** True: the tap belonged to the order. */
  click(point: Point): boolean;
  /** The pointer hovers over a place of the map, or has left it. */
  move(point: Point | null): void;
  cancel(): void;
  /** Runs in every frame; the size is that of the map shell. */
  draw(now: number, width: number, height: number): void;
  /** Shows a facing without a draft. */
  showFacing(point: Point, heading: number, era: Era, expires?: number): void;
}

/** A regiment told to dig in where it stands; a tap within a second turns it. */
export interface PendingDefense {
  state: BattleState;
  id: string;
  era: Era;
  point: Point;
  /** Radians in the map's frame. */
  heading: number;
  shape: LayoutShape;
  expires: number;
  /** The tap that turns it has come; the following ones only end in it. */
  confirmed: boolean;
}

export interface QuickDefenseHandle {
  readonly pending: PendingDefense | null;
  start(id: string): boolean;
  /** True: the tap belongs to the gesture. */
  orient(point: Point): boolean;
  cancel(): void;
}
