// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { BattleState } from '../state/battleTypes';
import type { BattleEvent, BattleEvents, BattleEventType } from './battleEvents';

export function emit<K extends BattleEventType>(s: BattleState, type: K, payload?: BattleEvents[K]): void {}

export function observeEvents(observer?: ((s: BattleState, event: BattleEvent) => void) | null): void {}
