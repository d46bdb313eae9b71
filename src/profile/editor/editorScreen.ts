import type { BattleModel } from '../../battle/battleModel';
import type { TerminalAccount } from '../account/terminalAccount';

/** What the editor's dialog lends to the view in it. */
export interface EditorScreen {
  readonly account: TerminalAccount;
  readonly model: Pick<BattleModel, 'FACTIONS' | 'combat'>;
  readonly body: HTMLElement;
  readonly confirm: HTMLButtonElement;
  /** Empty text clears the status line. */
  say(text: string): void;
  /** What the confirm button does; false when the account refused it. */
  save(): boolean;
  /** Ends a picture's upload, which nobody could finish behind a closed dialog. */
  cancel(): void;
}

export const REFUSED = '金币不足或终端保存失败';
