// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { BattlePage } from '../../page/pageState';

export function jumpEvent(page: BattlePage): void {}

export function cameraEvents(page: BattlePage): void {}
