// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { BattlePage } from '../../page/pageState';

/** The listeners of the clean screen and of the touched group of controls. */
export function installCleanScreen(page: BattlePage): void {}

export function enterCommandCleanScreen(page: BattlePage): void {}

export function leaveCommandCleanScreen(page: BattlePage): void {}

export function markCommandPointComplete(page: BattlePage): void {}

export function hasMapPointSelection(page: BattlePage): boolean {
  return false;
}
