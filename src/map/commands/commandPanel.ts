// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { CommandId, CommandOption } from '../../battle/state/battleTypes';
import type { BattlePage } from '../../page/pageState';

export function drawCommands(page: BattlePage): void {}

export function formationUI(page: BattlePage): void {}

export function commandView(page: BattlePage, command: CommandId, option: CommandOption): void {}
