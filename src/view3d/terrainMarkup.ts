// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { Terrain } from '../rules/battlefield/terrainModule';

export function terrainMarkup(svg: SVGSVGElement, terrain: Terrain, groundOnly = false): string {
  return '';
}
