// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { BattlePage } from '../../page/pageState';

export function raiseInteraction(page: BattlePage, target: EventTarget | null): void {}

export function clearFrontInteraction(page: BattlePage): void {}
