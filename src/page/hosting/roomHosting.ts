// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { BattlePage } from '../pageState';

export function returnHosted(page: BattlePage): boolean {
  return false;
}

export function saveHostedSolo(page: BattlePage): void {}

export function onHostMatchAction(page: BattlePage): void {}
