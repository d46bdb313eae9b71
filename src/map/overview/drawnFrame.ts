import { fullyVisible, markerOpacity } from '../../page/fullView';
import type { Visible } from '../../page/handles/visible';
import type { BattlePage } from '../../page/pageState';
import { fogOwn } from '../../page/presentation/fogViews';
import type { Actor, Team } from '../../records/battleTypes';

/** What all layers of one drawing share. */
export interface DrawnFrame {
  observed: Visible;
  /** Of the annotations, 0 to 1. */
  alpha: number;
  /** Page time in ms. */
  now: number;
  /** The player sees the whole field. */
  lit: boolean;
}

export function drawnFrame(page: BattlePage, observed: Visible, alpha: number): DrawnFrame {
  return { observed, alpha, now: performance.now(), lit: fullyVisible(page) };
}

/** How strongly orders, circles and names show: they fade after a while, and a clean screen has none. */
export function annotationAlpha(page: BattlePage): number {
  return page.cleanView ? 0 : markerOpacity(page);
}

/** The 3D view draws units and effects itself; this canvas then carries the annotations alone. */
export function sceneDrawsUnits({ camera, scene }: BattlePage): boolean {
  return camera.is3D && scene?.ready === true && scene.units !== null;
}

export function isShown(page: BattlePage, frame: DrawnFrame, actor: Actor): boolean {
  const { state } = page;
  if (frame.lit || fogOwn(state, actor)) return true;
  return (state.isReplay || actor.known === true) && frame.observed(actor);
}

/** Something on the viewer's side, or in his sight. */
export function isOwnOrObserved(
  { state }: BattlePage,
  frame: DrawnFrame,
  thing: { x: number; y: number; team?: Team },
): boolean {
  return fogOwn(state, thing) || frame.observed(thing);
}
