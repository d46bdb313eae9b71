import type { AddPart, Appearance } from './modelTypes';
import { SIDES } from './partRows';

/** How high each kind of armour wears its accessory. */
const HEIGHTS: Readonly<Record<string, number>> = { heavy: 19, tank: 18, ifv: 16, antitank_vehicle: 17 };

/** What a player put on the hulls of his armour. */
export function buildAccessory(kind: string, look: Appearance, part: AddPart): void {
  if ((kind !== 'vehicle' && kind !== 'hull') || !Object.hasOwn(HEIGHTS, look.role)) return;
  const z = HEIGHTS[look.role];
  const [, light, dark] = look.paint;
  switch (look.accessory) {
    case 'ears':
      for (const s of SIDES) part('brick', -5, 3.6 * s, z, 1.6, 2.6, 8, light, -0.15);
      break;
    case 'pennant':
      part('disc', -8, 5, z, 0.4, 0.4, 10, dark);
      part('brick', -5, 5, z + 3, 6, 0.5, 3, light);
      break;
    case 'antenna':
      for (const s of SIDES) part('disc', -9, 5 * s, z, 0.35, 0.35, 12, dark);
      break;
  }
}
