import type { Era, FactionId } from '../../records/battleTypes';

/** The outline by which an aircraft is drawn. */
export type JetShape = 'delta' | 'swept' | 'canard' | 'stealth' | 'twin';

/** The aircraft of a faction by era, and its outline. */
export const FLEET: Readonly<Record<FactionId, Readonly<Record<Era, readonly [string, JetShape]>>>> = {
  china: { 1970: ['J-7', 'delta'], 2030: ['J-20', 'canard'] },
  soviet: { 1970: ['MiG-21', 'delta'], 2030: ['Su-57', 'stealth'] },
  india: { 1970: ['MiG-21', 'delta'], 2030: ['Rafale', 'canard'] },
  usa: { 1970: ['F-4E', 'swept'], 2030: ['F-22', 'stealth'] },
  europe: { 1970: ['Mirage F1', 'swept'], 2030: ['Typhoon', 'canard'] },
  middle_east: { 1970: ['F-5E', 'swept'], 2030: ['F-15SA', 'twin'] },
};
