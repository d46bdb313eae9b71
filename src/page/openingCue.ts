// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { BattlePage } from './pageState';

export function showDeploymentCue(page: BattlePage, text: string, english: string, duration?: number): void {}

export function hideDeploymentCue(page: BattlePage): void {}

export function renderNetworkOpening(page: BattlePage): void {}

export function drawOpeningPreview(page: BattlePage): void {}
