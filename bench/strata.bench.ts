import { HEIGHT, layStrata, WIDTH } from '../src/view3d/diorama/strataPixels';
import { measure } from './measure';

/** The page waits for the picture of the cut through the ground before it shows its first 3D view. */
export function bench(): void {
  const pixels = new Uint8ClampedArray(4 * WIDTH * HEIGHT);
  measure('the strata of the ground', () => layStrata(pixels), 1);
}
