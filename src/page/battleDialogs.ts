// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { BattlePage } from './pageState';

export function launchDialog(page: BattlePage): void {}

export function deploymentDialog(page: BattlePage): void {}

export function quickStart(page: BattlePage): void {}

export function resumeLocalBattle(page: BattlePage): void {}

export function returnToLaunch(page: BattlePage): void {}

export function closeDialogs(...ids: string[]): void {}
