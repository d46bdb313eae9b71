// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { BattleState, CommandId, CommandOption, Formation } from '../state/battleTypes';

export function issue(
  s: BattleState,
  command: CommandId,
  option?: CommandOption,
  replaceSequence = false,
): void {}

export function setMarchShape(s: BattleState, shape: string): boolean {
  return false;
}

export function cancelInput(s: BattleState): void {}

export function selected(s: BattleState): Formation[] {
  return [];
}
