// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { CommandId, CommandOption } from '../../battle/state/battleTypes';
import type { BattlePage } from '../../page/pageState';

export function chooseCount(page: BattlePage, count: number): void {}

export function selectFormation(page: BattlePage, id: string): void {}

export function runCommand(page: BattlePage, command: CommandId, option: CommandOption): void {}

export function commandClick(page: BattlePage, command: CommandId): void {}
