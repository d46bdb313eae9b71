// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { PersonalProfile } from '../battle/state/battleTypes';
import type { BattlePage } from './pageState';

export function currentPersonal(page: BattlePage, loadout: PersonalProfile): PersonalProfile {
  return loadout;
}

export function syncOfficerSignals(page: BattlePage): void {}
