// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { BattlePage } from '../../page/pageState';

export function resetBattleView(page: BattlePage): void {}
