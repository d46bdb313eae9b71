// @ts-nocheck Skeleton: the members are agreed, the code is being written.
import type { BattleState, Era, Formation, LayoutShape, Point } from '../../battle/state/battleTypes';

/** A regiment told to dig in where it stands; a tap within a second turns it. */
export interface PendingDefense {
  state: BattleState;
  id: string;
  era: Era;
  point: Point;
  heading: number;
  shape: LayoutShape;
  expires: number;
  confirmed: boolean;
}

export class QuickDefense {
  pending: PendingDefense | null = null;
  constructor(
    readonly getState: () => BattleState,
    readonly center: (state: BattleState, formation: Formation) => Point,
    readonly enemy: () => Point,
    /** Only exactly false is a refusal. */
    readonly commit: (pending: PendingDefense, heading: number) => boolean | undefined,
    readonly clock?: () => number,
  ) {}
  start(id: string): boolean {
    return false;
  }
  /** True: the tap belongs to the gesture. */
  orient(point: Point): boolean {
    return false;
  }
  cancel(): void {
    this.pending = null;
  }
}
