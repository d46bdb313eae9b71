// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { Base, Point } from '../battle/state/battleTypes';
import type { BattlePage } from './pageState';

/**
 * The pair belongs to the battle on display at the moment of the call; ask again once page.state
 * has been replaced.
 */
export function localBases(page: BattlePage): [Base, Base] {
  return page.presentation.bases(page.state, page.M);
}

export function enemyFacingYaw(page: BattlePage): number {
  return -90;
}

export function clearCampView(page: BattlePage): void {}

export function rotateView(page: BattlePage, degrees: number): void {}

export function tiltView(page: BattlePage, pitch: number): void {}

export function fullMap(page: BattlePage): void {}

/**
 * Client coordinates count from the viewport's top left corner: clientX 120 and clientY 80 give {
 * x: 120, y: 80 }.
 */
export function localPoint(event: { clientX: number; clientY: number }): Point {
  return { x: event.clientX, y: event.clientY };
}

export function pointerOnTerrain(page: BattlePage, event: PointerEvent): boolean {
  return true;
}
