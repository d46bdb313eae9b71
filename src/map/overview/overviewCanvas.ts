// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { Visible } from '../../page/handles/visible';
import type { BattlePage } from '../../page/pageState';

export function drawCanvas(page: BattlePage, observed?: Visible, cameraChanged = false): void {}
