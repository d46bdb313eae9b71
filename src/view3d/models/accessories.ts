import type { AddPart, Appearance, PartRow } from './modelTypes';
import { placeParts, SIDES } from './partRows';

/** Which colour of the look's paint covers it. */
type Part = PartRow<1 | 2>;

/** How high each kind of armour wears its accessory. */
const HEIGHTS: Readonly<Record<string, number>> = { heavy: 19, tank: 18, ifv: 16, antitank_vehicle: 17 };

/** What a player put on the hulls of his armour. */
export function buildAccessory(kind: string, look: Appearance, part: AddPart): void {
  placeParts(accessory(kind, look), part, (color) => look.paint[color]);
}

/** The turret of a miniature is that much lower than one of plain boxes. */
const LOWERED = 4.7;
const DECK = 6.3;

/** The same on a miniature. It stands on the deck, so that it never hangs in the air when the turret turns. */
export function buildDeckAccessory(kind: string, look: Appearance, part: AddPart): void {
  const rows = accessory(kind, look).flatMap((row): Part[] => {
    const [shape, x, y, height, sx, sy, sz, color, lean] = row;
    const z = height - LOWERED;
    const worn: Part = [shape, x, y, z, sx, sy, sz, color, lean];
    if (sz === FLAG_HEIGHT) return [worn];
    const foot = z - sz / 2;
    return [worn, ['disc', x, y, (DECK + foot) / 2, 0.4, 0.4, foot - DECK + 0.6, color]];
  });
  placeParts(rows, part, (color) => look.paint[color]);
}

const FLAG_HEIGHT = 3;

function accessory(kind: string, look: Appearance): Part[] {
  if ((kind !== 'vehicle' && kind !== 'hull') || !Object.hasOwn(HEIGHTS, look.role)) return [];
  const z = HEIGHTS[look.role];
  switch (look.accessory) {
    case 'ears':
      return SIDES.map((s) => ['brick', -5, 3.6 * s, z, 1.6, 2.6, 8, 1, -0.15]);
    case 'pennant':
      return [
        ['disc', -8, 5, z, 0.4, 0.4, 10, 2],
        ['brick', -5, 5, z + 3, 6, 0.5, FLAG_HEIGHT, 1],
      ];
    case 'antenna':
      return SIDES.map((s) => ['disc', -9, 5 * s, z, 0.35, 0.35, 12, 2]);
    default:
      return [];
  }
}
