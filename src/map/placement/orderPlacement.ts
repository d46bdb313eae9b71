// @ts-nocheck Skeleton: the members are agreed, the code is being written.
import type {
  BattleState,
  Era,
  LayoutShape,
  MapClickPlacement,
  MovementCommand,
  Point,
} from '../../battle/state/battleTypes';
import type { Camera } from '../../page/handles/cameraTypes';
import type { PlacementContext } from '../../page/handles/presentationTypes';
import type { StrokeSample } from '../orders/orderState';

/** An order between its first tap and its confirmation. Page times in ms. */
export interface OrderDraft {
  point: Point;
  route?: Point[] | null;
  orderId: number;
  joint: boolean;
  ids: string[];
  era: Era;
  command: MovementCommand;
  shape: LayoutShape;
  heading: number;
  pocketScale: number;
  awayAt: number | null;
  fadeMs: number;
  facingAt: number | null;
  optionChosen: boolean;
  menuNear: boolean;
  menuAwayAt: number | null;
  closeAt: number | null;
  menuUntil: number;
  applied?: { command: MovementCommand; heading: number };
  submitted?: boolean;
  idleAt?: number;
  controlAlpha?: number;
  autoMenu?: boolean;
}

export type CommitOrder = (point: Point, placement: MapClickPlacement) => boolean | undefined;

export class OrderPlacement {
  draft: OrderDraft | null = null;
  points: (Point & { id: string })[] = [];
  sequence = 0;
  mobile = globalThis.OrvaneRiVoMobile?.enabled ?? false;
  canvas: HTMLCanvasElement;
  ctx: CanvasRenderingContext2D;
  menu: HTMLElement;
  constructor(
    readonly shell: HTMLElement,
    readonly camera: Camera,
    readonly model: PlacementContext,
    readonly getState: () => BattleState,
    readonly commit: CommitOrder,
  ) {
    this.canvas = document.createElement('canvas');
    this.ctx = this.canvas.getContext('2d');
    this.menu = document.createElement('div');
  }
  begin(point: Point, offerChoice?: boolean, route?: Point[]): boolean {
    return false;
  }
  move(point: Point | null): void {}
  refresh(): void {}
  click(point: Point): boolean {
    return false;
  }
  applyDraft(): void {}
  finish(): void {}
  cancel(): void {}
  draw(now: number, width: number, height: number): void {}
  /** Put there by the wrapper that shows the facing of a quick defence. */
  showFacing(point: Point, heading: number, era: Era, expires?: number): void {}
  static smoothMarch(samples: readonly StrokeSample[], final = true): Point[] {
    return [];
  }
}
