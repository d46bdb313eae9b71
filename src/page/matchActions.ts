// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { BattlePage } from './pageState';

export function askMatchAction(page: BattlePage, action: 'new' | 'surrender'): void {}

export function leaveMatch(page: BattlePage): void {}
