// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { BattlePage } from './pageState';

/** Makes the resume button and opens the store. */
export function openLocalSave(page: BattlePage): void {}

export function writeSolo(page: BattlePage, clear = false): void {}

export function restoreSolo(page: BattlePage, fromRoom: boolean): void {}

export function showResume(page: BattlePage): void {}

export function saveError(page: BattlePage, error?: unknown): void {}
