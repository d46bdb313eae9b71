// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { Formation, PersonalProfile } from '../../battle/state/battleTypes';
import type { BattlePage } from '../../page/pageState';

/** Puts the recall button beside the officer button and wires both. */
export function mountOfficerControls(page: BattlePage): void {}

export function applyPersonalCurrent(page: BattlePage, loadout: PersonalProfile): void {}

export function distributeOfficers(page: BattlePage): void {}

export function takeOverFormation(page: BattlePage, formation: Formation): boolean {
  return false;
}

export function clearOfficerEra(page: BattlePage): void {}

/** The era buttons that the marker bar holds; a second press selects all of the era. */
export function officerEraButtons(page: BattlePage): HTMLElement[] {
  return [];
}
