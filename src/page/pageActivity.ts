// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { BattleState } from '../battle/state/battleTypes';
import type { BattlePage } from './pageState';

export function wake(page: BattlePage): void {}

export function resize(page: BattlePage): void {}

export function activateBattle(page: BattlePage): void {}

export function disposeState(page: BattlePage, battle: BattleState): void {}

export function finishRecording(page: BattlePage, battle: BattleState): void {}
