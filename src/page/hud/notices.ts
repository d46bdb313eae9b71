// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { BattlePage } from '../pageState';

export type NoticeCategory = 'info' | 'warning' | 'supply' | 'presence' | 'battle' | 'order';

export function showBattleNotice(page: BattlePage, text: string, category?: NoticeCategory): void {}

export function clearBattleNotices(): void {}

/** Listens for the prompts being switched off. */
export function installPromptSwitch(page: BattlePage): void {}

export function showCleanupCue(page: BattlePage): void {}

export function hideCleanupCue(page: BattlePage): void {}
