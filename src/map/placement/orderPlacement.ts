import { MOST_FORMATIONS } from '../../battle/players/checkOrder';
import { centroid } from '../../battle/state/forces';
import { setInputMode, setMovementOrder } from '../../battle/state/selection';
import type { PlacementContext } from '../../page/presentation/placementContext';
import type { SeenBattle } from '../../page/seenBattle';
import { setAttr } from '../../page/writeChanges';
import type { Era, LayoutShape, MapClickPlacement, MovementCommand, Point } from '../../records/battleTypes';
import { bearing } from '../../rules/bearings';
import { clamp } from '../../rules/clamp';
import { distance, middleOf } from '../../rules/distances';
import type { Camera } from '../../view/camera/camera';
import { smoothMarch } from './marchSmoothing';
import { drawOrderPreview, menuAlpha, previewAlpha } from './orderPreviewDrawing';

/** An order between its first tap and its confirmation. Page times in ms. */
export interface OrderDraft {
  point: Point;
  route: Point[] | null;
  orderId: number;
  /** Lays the joint line of the era. */
  joint: boolean;
  ids: string[];
  era: Era;
  command: MovementCommand;
  shape: LayoutShape;
  /** Radians in the map's frame. */
  heading: number;
  /** The heading that it has until somebody turns it. */
  ahead: number;
  pocketScale: number;
  /** Since when the pointer has been far from the point, and how fast the preview fades meanwhile. */
  awayAt: number | null;
  fadeMs: number;
  facingAt: number | null;
  optionChosen: boolean;
  menuNear: boolean;
  menuAwayAt: number | null;
  closeAt: number | null;
  menuUntil: number;

  // Kept by the page's own rules of confirmation
  applied?: { command: MovementCommand; heading: number };
  submitted?: boolean;
  idleAt?: number;
  controlAlpha?: number;
  autoMenu?: boolean;
}

export type CommitOrder = (point: Point, placement: MapClickPlacement) => boolean | undefined;

/** World units from the order's point. */
export const SAME_PLACE = 12;
const NEAR = 200;
const FAR = 400;
const WIDENS_BEYOND = 300;

/** ms */
const PHONE_MENU = 3000;
const SLOW_FADE = 1500;
const FAST_FADE = 450;
const CLOSES_AFTER_CHOICE = 500;

/**
 * An order in two taps: the first sends the regiments off, the second turns them at their goal. The page wraps
 * these operations with rules of its own, so they always reach each other through `this`.
 */
export class OrderPlacement {
  draft: OrderDraft | null = null;
  /** Where everybody will stand. */
  points: (Point & { id: string })[] = [];
  sequence = 0;
  readonly mobile = globalThis.OrvaneRiVoMobile?.enabled ?? false;
  readonly canvas = document.createElement('canvas');
  readonly ctx: CanvasRenderingContext2D;
  readonly menu = document.createElement('div');
  private readonly choices = [this.choice('推进', 'advance'), this.choice('冲击', 'rush')];

  static smoothMarch = smoothMarch;

  constructor(
    shell: HTMLElement,
    readonly camera: Camera,
    readonly model: PlacementContext,
    readonly getState: () => SeenBattle,
    readonly commit: CommitOrder,
  ) {
    const context = this.canvas.getContext('2d');
    if (!context) throw new Error('This browser can not draw an order');
    this.ctx = context;
    this.canvas.id = 'orderPreview';
    this.canvas.setAttribute('aria-hidden', 'true');
    this.menu.id = 'orderChoice';
    this.menu.hidden = true;
    this.menu.append(...this.choices);
    this.menu.addEventListener('pointerdown', (event) => event.stopPropagation());
    this.menu.addEventListener('pointermove', (event) => {
      // On the map below the same move would turn the order towards the menu.
      event.stopPropagation();
      this.stayNear();
    });
    shell.append(this.canvas, this.menu);
  }

  /** Opens a draft for the regiments that wait for a target. False leaves the tap to a plain order. */
  begin(point: Point, _offerChoice = true, route: Point[] | null = null): boolean {
    const state = this.getState();
    const ids = waitingFormations(state);
    if (!state.formations.some((formation) => formation.id === ids[0])) return false;
    const ahead = towardsEnemy(state, ids, route ?? [point], this.model.BASES[1]);
    this.draft = {
      point,
      route,
      orderId: ++this.sequence,
      joint: state.inputMode.kind === 'joint_defense',
      ids,
      era: state.activeEra,
      command: 'rush',
      shape: state.marchShape,
      heading: ahead,
      ahead,
      pocketScale: 1,
      awayAt: null,
      fadeMs: SLOW_FADE,
      facingAt: null,
      optionChosen: false,
      menuNear: false,
      menuAwayAt: null,
      closeAt: null,
      menuUntil: this.mobile ? performance.now() + PHONE_MENU : Number.POSITIVE_INFINITY,
    };
    this.applyDraft();
    this.refresh();
    return true;
  }

  /** The pointer hovers over a place of the map, or has left it. */
  move(point: Point | null): void {
    const { draft } = this;
    if (!draft || this.mobile) return;
    const distance = point ? distanceTo(draft, point) : Number.POSITIVE_INFINITY;
    if (draft.facingAt !== null) {
      keepMenu(draft, distance <= NEAR);
      return;
    }
    if (distance > NEAR) {
      draft.awayAt ??= performance.now();
      draft.fadeMs = distance > FAR ? FAST_FADE : SLOW_FADE;
    } else {
      draft.awayAt = null;
    }
    if (!point || distance <= SAME_PLACE) return;
    draft.heading = bearing(draft.point, point);
    draft.pocketScale = Math.min(2.5, 1 + Math.max(0, distance - WIDENS_BEYOND) / 750);
    this.refresh();
  }

  refresh(): void {
    const { draft, model } = this;
    if (!draft) return;
    const state = this.getState();
    const { point, heading, shape, pocketScale, orderId, command } = draft;
    for (const button of this.choices) setAttr(button, 'aria-pressed', button.dataset.choice === command);
    this.points = draft.joint
      ? model.jointPreview(state, point, heading, pocketScale)
      : draft.ids.flatMap((id) =>
          model.formationPreview(state, id, point, heading, shape, pocketScale, orderId),
        );
  }

  /** True: the tap was the facing of the draft. */
  click(point: Point): boolean {
    const { draft } = this;
    if (!draft) return false;
    if (draft.facingAt !== null) {
      this.cancel();
      return false;
    }
    if (this.mobile) {
      draft.heading = bearing(draft.point, point);
      draft.pocketScale = 1;
      this.refresh();
    } else {
      this.move(point);
    }
    draft.facingAt = performance.now();
    draft.menuNear = false;
    draft.menuAwayAt = null;
    draft.awayAt = null;
    this.applyDraft();
    if (this.mobile) this.cancel();
    else if (draft.optionChosen) draft.closeAt = draft.facingAt + CLOSES_AFTER_CHOICE;
    return true;
  }

  /** Gives the order as it stands; every change of the draft gives it again. */
  applyDraft(): void {
    const { draft } = this;
    if (!draft) return;
    const state = this.getState();
    draft.ids = presentFormations(state, draft.ids);
    if (!isOpen(draft, state) || draft.ids.length === 0) {
      this.cancel();
      return;
    }
    const { point, ids, command, shape, heading, pocketScale, orderId, joint, route } = draft;
    setMovementOrder(state, command, shape);
    // Where another player's battle can't be reached, they go on waiting for a point.
    setInputMode(state, { kind: 'formations', ids: [...ids] });
    const placement: MapClickPlacement = { ids, command, shape, heading, pocketScale, orderId, joint };
    if (route) placement.route = route;
    if (this.commit(point, placement) === false) this.cancel();
  }

  finish(): void {
    if (this.draft && this.mobile) this.draft.heading = this.draft.ahead;
    this.applyDraft();
    this.cancel();
  }

  cancel(): void {
    this.draft = null;
    this.points = [];
    this.menu.hidden = true;
    this.ctx.clearRect(0, 0, this.canvas.width, this.canvas.height);
  }

  /** Runs in every frame; the size is that of the map shell. */
  draw(now: number, width: number, height: number): void {
    const { draft, canvas, ctx, mobile } = this;
    if (!draft) return;
    if (canvas.width !== width) canvas.width = width;
    if (canvas.height !== height) canvas.height = height;
    ctx.clearRect(0, 0, width, height);

    if (!isOpen(draft, this.getState()) || (draft.closeAt !== null && now >= draft.closeAt)) {
      this.cancel();
      return;
    }
    const preview = previewAlpha(draft, now, mobile);
    const menu = menuAlpha(draft, now, preview);
    if (draft.facingAt === null) {
      if (preview === 0 || (mobile && now >= draft.menuUntil)) {
        this.finish();
        return;
      }
    } else if (menu === 0 && !draft.optionChosen) {
      this.cancel();
      return;
    }
    this.placeMenu(draft, now, menu, width, height);
    drawOrderPreview(ctx, this.camera, draft, this.points, preview);
  }

  /** Shows a facing without a draft. The page puts it here when it wraps the overlay. */
  showFacing(_point: Point, _heading: number, _era: Era, _expires?: number): void {}

  private placeMenu(draft: OrderDraft, now: number, alpha: number, width: number, height: number): void {
    const { menu } = this;
    const { x, y } = this.camera.screen(draft.point.x, draft.point.y);
    menu.hidden = draft.optionChosen || now >= draft.menuUntil;
    menu.style.opacity = String(alpha);
    menu.style.left = `${clamp(x, 70, width - 70)}px`;
    menu.style.top = `${clamp(y - 60, 40, height - 80)}px`;
  }

  private choice(text: string, command: MovementCommand): HTMLButtonElement {
    const button = document.createElement('button');
    button.type = 'button';
    button.textContent = text;
    button.setAttribute('aria-label', `${text}到此处`);
    button.dataset.choice = command;
    button.addEventListener('click', () => this.choose(command));
    return button;
  }

  private choose(command: MovementCommand): void {
    const { draft } = this;
    if (!draft) return;
    draft.command = command;
    draft.optionChosen = true;
    draft.awayAt = null;
    this.menu.hidden = true;
    this.applyDraft();
    this.refresh();
    if (this.draft && draft.facingAt !== null) draft.closeAt = performance.now() + CLOSES_AFTER_CHOICE;
  }

  private stayNear(): void {
    const { draft } = this;
    if (!draft) return;
    draft.menuNear = true;
    draft.awayAt = null;
    draft.menuAwayAt = null;
  }
}

function waitingFormations({ phase, inputMode, formations, activeEra }: SeenBattle): string[] {
  if (phase !== 'running') return [];
  if (inputMode.kind === 'formation') return [inputMode.id];
  if (inputMode.kind === 'formations') return [...inputMode.ids];
  if (inputMode.kind !== 'joint_defense') return [];
  return formations.filter(({ era }) => era === activeEra).map(({ id }) => id);
}

/** In the middle of his barracks the way there gives the direction. */
function towardsEnemy(
  state: SeenBattle,
  ids: readonly string[],
  route: readonly Point[],
  barracks: Point,
): number {
  const goal = route[route.length - 1];
  if (distance(goal, barracks) > SAME_PLACE) return bearing(goal, barracks);
  const marching = state.formations.filter(({ id }) => ids.includes(id));
  const from = route.at(-2) ?? middleOf(marching.map((formation) => centroid(state, formation)));
  return from ? bearing(from, goal) : 0;
}

/** Regiments can merge while the draft is open. */
function presentFormations({ formations }: SeenBattle, ids: readonly string[]): string[] {
  return ids.filter((id) => formations.some((formation) => formation.id === id)).slice(0, MOST_FORMATIONS);
}

function isOpen(draft: OrderDraft, { phase, activeEra }: SeenBattle): boolean {
  return phase === 'running' && activeEra === draft.era;
}

/** After the facing the choice stays only while the pointer is near it. */
function keepMenu(draft: OrderDraft, near: boolean): void {
  if (near) draft.menuAwayAt = null;
  else if (draft.menuNear) draft.menuAwayAt ??= performance.now();
  draft.menuNear = near;
}

export function distanceTo({ point }: OrderDraft, { x, y }: Point): number {
  return Math.hypot(x - point.x, y - point.y);
}
