// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { Point } from '../../battle/state/battleTypes';
import type { ScreenPoint } from '../../page/handles/cameraTypes';
import type { BattlePage } from '../../page/pageState';

export function badgePosition(page: BattlePage, point: Point): ScreenPoint {
  return page.camera.screen(point.x, point.y);
}
