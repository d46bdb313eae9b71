// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { Point } from '../battle/state/battleTypes';
import type { Terrain } from '../rules/battlefield/terrainModule';

export function mistSites(terrain: Terrain): (Point & { radius: number })[] {
  return [];
}

export function drawMist(
  context: CanvasRenderingContext2D,
  sites: readonly (Point & { radius: number })[],
  time: number,
  dense: boolean,
): void {}
