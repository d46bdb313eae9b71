import { renderOptions } from '../../page/renderOptions';
import type { Placement } from '../../records/battleTypes';
import { add } from './addPart';
import { liftOf } from './standing';
import type { Units } from './units';

/** A soft shadow on the ground, for those who do without the sun's real ones. */
export function drawGroundShadow(
  units: Units,
  { x, y, heading }: Placement,
  ground: number,
  length: number,
  width: number,
): void {
  if (renderOptions().shadows !== 'ground') return;
  add(units, 'groundShadow', x, y, ground + liftOf(length), length, width, 1, heading || 0, '#ffffff');
}
