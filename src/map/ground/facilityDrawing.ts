// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { Visible } from '../../page/handles/visible';
import type { BattlePage } from '../../page/pageState';

export function drawFacilities(page: BattlePage, observed: Visible): void {}
