/*
 * Holds the tables that tell one tank from another: which design a faction fields in an era, what
 * it measures, and how its turret, gun and wheels look. A name is first checked against the
 * silhouettes, then tankShape merges the measures with the silhouette's gun into the record that
 * is drawn. The part builders read the remaining silhouette fields directly by design, so the two
 * tables have to agree, above all on the wheels.
 */
import type { Era, FactionId } from '../../records/battleTypes';
import type { TankShape } from './modelTypes';

/**
 * A new name needs a row in both SILHOUETTES and TANKS, since their types demand every design. It
 * also becomes part of a shape's name, "proto-" and the design, which the turret is drawn with.
 */
export type TankDesign =
  | 'type59'
  | 'type62'
  | 'type99'
  | 'type15'
  | 'm60'
  | 'm48'
  | 'abrams'
  | 't64'
  | 't62'
  | 't55'
  | 't90'
  | 't80'
  | 'chieftain'
  | 'leopard1'
  | 'leopard2'
  | 'leclerc'
  | 'vickers'
  | 'arjun';

/**
 * In the tank parts, leopard, russianWedge and chineseWedge bring cheeks beside the gun; the
 * others have none.
 */
export type TurretFamily =
  | 'sovietCast'
  | 'americanCast'
  | 'britishCast'
  | 'russianWedge'
  | 'chineseWedge'
  | 'box'
  | 'abrams'
  | 'leopard'
  | 'leclerc';

/**
 * Optional fields leave their part out when absent, except `hatch` and `wheels`, for which the
 * tank parts have defaults: -2.6 and even spacing.
 */
export interface Silhouette {
  /** Decides the turret's outline and its cheeks. */
  readonly family: TurretFamily;
  /** Half the turret's width at its front, at its rear, and the share of it that its roof covers. */
  readonly nose: number;
  readonly rear: number;
  readonly roof: number;
  /**
   * Length of the gun tube; sleeves and muzzle ring are placed by shares of it.
   */
  readonly barrel: number;
  /** Where the turret's two hatches lie along x. */
  readonly hatch?: number;
  /** Places of the road wheels in hull lengths, from the rear wheel on. */
  readonly wheels?: readonly number[];
  /**
   * Fixes the wheel radius at 1.3 instead of deriving it from the hull's length.
   */
  readonly smallWheels?: boolean;
  /**
   * Adds a raised drum with a dome over the hatch on the side of negative y.
   */
  readonly cupola?: boolean;
  /** Length of the box behind the turret, in turret lengths. */
  readonly bustle?: number;
  /**
   * The tank parts ask only whether this is set; both values bring the same sights.
   */
  readonly optics?: 'box' | 'scope';
  /** Carries reactive armour. */
  readonly era?: boolean;
}

/**
 * Uneven on purpose of the look: a wide gap of 0.26 after the rear wheel, then 0.18, 0.19 and 0.2.
 * The list needs as many entries as the tank has wheels a side.
 */
const FIVE_WHEELS = [0, 0.26, 0.44, 0.63, 0.83];

// biome-ignore format: one tank a row
export const SILHOUETTES: Readonly<Record<TankDesign, Silhouette>> = {
  type59:    { family: 'sovietCast', nose: 0.38, rear: 0.4, roof: 0.59, barrel: 19.4, hatch: -2, wheels: FIVE_WHEELS },
  type62:    { family: 'sovietCast', nose: 0.34, rear: 0.38, roof: 0.54, barrel: 17.5, hatch: -1.5, wheels: [0, 0.24, 0.44, 0.65, 0.86] },
  t55:       { family: 'sovietCast', nose: 0.36, rear: 0.41, roof: 0.59, barrel: 19.4, hatch: -2.3, wheels: FIVE_WHEELS },
  t62:       { family: 'sovietCast', nose: 0.39, rear: 0.45, roof: 0.65, barrel: 20.2, hatch: -1.7, wheels: [0, 0.2, 0.42, 0.65, 0.86] },
  t64:       { family: 'sovietCast', nose: 0.33, rear: 0.42, roof: 0.6, barrel: 21, hatch: -1.5, smallWheels: true },
  t80:       { family: 'sovietCast', nose: 0.34, rear: 0.44, roof: 0.6, barrel: 21.5, hatch: -1.4, era: true },
  t90:       { family: 'russianWedge', nose: 0.2, rear: 0.43, roof: 0.7, barrel: 21.5, hatch: -1.8, era: true },
  m48:       { family: 'americanCast', nose: 0.29, rear: 0.45, roof: 0.62, barrel: 18.5, cupola: true, bustle: 0.28 },
  m60:       { family: 'americanCast', nose: 0.22, rear: 0.4, roof: 0.62, barrel: 20, cupola: true, bustle: 0.4 },
  chieftain: { family: 'britishCast', nose: 0.18, rear: 0.41, roof: 0.62, barrel: 22.5, bustle: 0.3 },
  leopard1:  { family: 'britishCast', nose: 0.29, rear: 0.44, roof: 0.68, barrel: 21.2, bustle: 0.37 },
  vickers:   { family: 'box', nose: 0.4, rear: 0.44, roof: 0.8, barrel: 21, bustle: 0.23 },
  abrams:    { family: 'abrams', nose: 0.25, rear: 0.48, roof: 0.84, barrel: 20.8, bustle: 0.46, optics: 'box' },
  leopard2:  { family: 'leopard', nose: 0.14, rear: 0.46, roof: 0.81, barrel: 23.4, bustle: 0.4, optics: 'scope' },
  leclerc:   { family: 'leclerc', nose: 0.23, rear: 0.43, roof: 0.76, barrel: 22.2, bustle: 0.38, optics: 'box' },
  type99:    { family: 'chineseWedge', nose: 0.2, rear: 0.43, roof: 0.78, barrel: 22.3, bustle: 0.26, optics: 'scope', era: true },
  type15:    { family: 'chineseWedge', nose: 0.25, rear: 0.41, roof: 0.73, barrel: 20.1, bustle: 0.36, optics: 'box' },
  arjun:     { family: 'box', nose: 0.42, rear: 0.47, roof: 0.85, barrel: 22.5, bustle: 0.35, optics: 'box' },
};

/** The design of a faction's heavy tanks, and that of its lighter ones. */
export const FACTION_TANKS: Readonly<Record<FactionId, Record<Era, readonly [TankDesign, TankDesign]>>> = {
  china: { '1970': ['type59', 'type62'], '2030': ['type99', 'type15'] },
  usa: { '1970': ['m60', 'm48'], '2030': ['abrams', 'abrams'] },
  soviet: { '1970': ['t64', 't62'], '2030': ['t90', 't80'] },
  europe: { '1970': ['chieftain', 'leopard1'], '2030': ['leopard2', 'leclerc'] },
  middle_east: { '1970': ['m60', 't55'], '2030': ['abrams', 'leopard2'] },
  india: { '1970': ['vickers', 't55'], '2030': ['arjun', 't90'] },
};

/** What a tank measures before its silhouette says how its turret and gun are drawn. */
export interface TankDimensions {
  /**
   * The tank parts draw the body and the tracks from 0.84 of this width.
   */
  readonly hull: readonly [length: number, width: number];
  /**
   * A height given here is replaced by 4 in tankShape.
   */
  readonly turret: readonly [length: number, width: number, height?: number];
  /**
   * Road wheels on one side, at least two, as the spacing is divided by one less.
   */
  readonly wheels: number;
  /**
   * Side plates over the wheels; without them the tank gets flat fenders.
   */
  readonly skirts: boolean;
}

// biome-ignore format: one tank a row
export const TANKS: Readonly<Record<TankDesign, TankDimensions>> = {
  type59:    { hull: [26, 15], turret: [12, 11], wheels: 5, skirts: false },
  type62:    { hull: [24, 14], turret: [11, 10], wheels: 5, skirts: false },
  type99:    { hull: [29, 17], turret: [17, 13], wheels: 6, skirts: true },
  type15:    { hull: [26, 15], turret: [14, 11], wheels: 6, skirts: true },
  m60:       { hull: [28, 17], turret: [14, 11], wheels: 6, skirts: false },
  m48:       { hull: [27, 17], turret: [12, 12], wheels: 6, skirts: false },
  abrams:    { hull: [30, 18], turret: [20, 14], wheels: 7, skirts: true },
  t64:       { hull: [26, 15], turret: [12, 11], wheels: 6, skirts: false },
  t62:       { hull: [27, 16], turret: [13, 12], wheels: 5, skirts: false },
  t55:       { hull: [26, 15], turret: [12, 11], wheels: 5, skirts: false },
  t90:       { hull: [27, 16], turret: [14, 12], wheels: 6, skirts: true },
  t80:       { hull: [27, 16], turret: [13, 12], wheels: 6, skirts: true },
  chieftain: { hull: [29, 17], turret: [15, 11], wheels: 6, skirts: true },
  leopard1:  { hull: [28, 16], turret: [15, 11], wheels: 7, skirts: false },
  leopard2:  { hull: [30, 18], turret: [19, 14], wheels: 7, skirts: true },
  leclerc:   { hull: [28, 17], turret: [17, 12], wheels: 6, skirts: true },
  vickers:   { hull: [28, 16], turret: [14, 11], wheels: 6, skirts: false },
  arjun:     { hull: [31, 18], turret: [19, 14], wheels: 7, skirts: true },
};

/** A tank as it is drawn: its turret narrowed, with the gun of its silhouette. */
export function tankShape(design: TankDesign, existing: TankDimensions): TankShape {
  // Only length and width are taken over, so a given height is lost.
  const [length, width] = existing.turret;
  const { barrel } = SILHOUETTES[design];
  // The m60 turns from a turret of 14 by 11 into one of 14 by 9.46 by 4, with a barrel of 20.
  // Apply this once to each record: a second pass would narrow the turret again, to about 8.14.
  // The input itself is left unchanged.
  return { ...existing, turret: [length, width * 0.86, 4], barrel, gunHeight: 8.6 };
}

export function isTankDesign(name: string): name is TankDesign {
  // Looks at own keys only, so an inherited name such as "constructor" is no design.
  return Object.hasOwn(SILHOUETTES, name);
}
