/*
 * Holds ready lists of parts for figures and walking machines, looked up by kind. A row names a
 * shape, its centre, its size and the atlas tile that covers it. Here x points forward, y sideways
 * and z up from the ground, but the legs of walkers count from the hip and so lie below zero.
 */
import type { PartRow, Tint } from './modelTypes';
import { SIDES } from './partRows';

type Part = PartRow<Tint>;

/**
 * These numbers follow the order of the tiles in the atlas. They must stand above FIGURES, which
 * reads them while the module loads.
 */
const CLOTH = 10;
const SKIN = 11;
const HELMET = 12;
const METAL = 13;
const CASING = 14;
const GLASS = 15;

/** Figures that the miniatures show in one piece, and the walking machines; null for other kinds. */
export function figureParts(kind: string): readonly Part[] | null {
  // Own rows only, so a kind such as constructor gives null and not an inherited function.
  return Object.hasOwn(FIGURES, kind) ? FIGURES[kind] : null;
}

/**
 * The head is 3 long, so its front lies 1.5 beyond headX; the eyes, at 2 with a radius of 0.65,
 * stand out of it.
 */
function walkerBody(length: number, headX: number): Part[] {
  return [
    ['brick', 0, 0, 6, length, 6, 4, CASING],
    ['brick', headX, 0, 7, 3, 5, 3, CASING],
    ...SIDES.map((s): Part => ['sphere', headX + 2, 1.5 * s, 8, 0.65, 0.65, 0.65, GLASS]),
  ];
}

/** From the hip. */
function walkerLeg(upper: number): Part[] {
  return [
    ['brick', 0, 0, -1.5, upper, 2, 4, CASING, 0, -0.35],
    ['brick', 1, 0, -3.5, 1.5, 2, 3, METAL, 0, 0.35],
  ];
}

const FIGURES: Readonly<Record<string, readonly Part[]>> = {
  prone: [
    ['brick', 0, 0, 2.6, 4.8, 3.6, 2.6, CLOTH],
    ['box', -0.2, 0, 4.1, 3.2, 2.8, 1.1, CLOTH],
    ...SIDES.flatMap((s): Part[] => [
      ['box', -4.3, 1.15 * s, 1.5, 4.6, 1.35, 1.3, CLOTH],
      ['box', -6.5, 1.15 * s, 1.8, 1.1, 1.4, 1.9, METAL],
      ['box', 2.6, 2 * s, 2, 3.7, 1.15, 1.15, CLOTH],
      ['joint', 4.3, 1.65 * s, 2.2, 0.52, 0.52, 0.58, SKIN],
    ]),
  ],
  crouched: [
    ['brick', 0, 0, 5, 2.6, 3.6, 4.8, CLOTH],
    ['box', -1.7, 0, 5, 1.1, 2.8, 3.5, CLOTH],
    ...SIDES.flatMap((s): Part[] => [
      ['brick', 1, 1.4 * s, 2.5, 3.7, 1.4, 1.5, CLOTH],
      ['box', 0, 1.4 * s, 1, 2.2, 1.4, 1.1, METAL],
      ['box', 1.6, 2.1 * s, 5.8, 3.1, 1.1, 1.1, CLOTH],
      ['joint', 3.1, 1.68 * s, 6, 0.52, 0.52, 0.58, SKIN],
    ]),
  ],
  personFar: [
    ['box', 0, 0, 7, 2.6, 3.6, 4.8, CLOTH],
    ...SIDES.map((s): Part => ['box', 0, 1.3 * s, 2.5, 1.35, 1.4, 5, CLOTH]),
    ['dome', 0, 0, 11, 1.5, 1.55, 1.5, HELMET],
  ],
  dogBody: walkerBody(12, 6),
  frogBody: walkerBody(8, 3),
  dogLeg: walkerLeg(1.5),
  frogLeg: [...walkerLeg(4), ['disc', 0, 0, -4, 3, 2, 1, METAL]],
};
