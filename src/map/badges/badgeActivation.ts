// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.

import type { BattlePage } from '../../page/pageState';
import type { BadgeChoice } from '../gestures/gestureState';

export function activateBadge(page: BattlePage, selection: BadgeChoice): void {}
