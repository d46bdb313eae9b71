// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { BattlePage } from '../../page/pageState';

export function onCommandsClick(page: BattlePage, event: MouseEvent): void {}

export function onEscape(page: BattlePage, event: KeyboardEvent): void {}

/** The prompt's cancel button: every pending input of the map ends. */
export function cancelTargets(page: BattlePage): void {}
