// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { Lab } from '../../battle/state/battleTypes';
import type { BattlePage } from '../pageState';

export function updateLabRow(page: BattlePage, lab: Lab, compact: boolean): void {}
