import type { TacticalUIMountOptions } from '../../page/handles/panelHandles';
import type { TacticKind, TacticPosition, TacticRegiment } from '../../rules/loadout/tacticTables';
import type { TerminalAccount } from '../account/terminalAccount';

/** Whose tactics the panel shows. It stays for the life of the page. */
export interface TacticsSelection {
  regiment: TacticRegiment;
  kind: TacticKind;
  position: TacticPosition;
  /** 1 to 6; null while a regiment is shown. */
  officer: number | null;
}

/** What the panel lends to what it shows of a regiment or an officer. */
export interface TacticsScreen {
  readonly account: TerminalAccount;
  readonly model: TacticalUIMountOptions['model'];
  readonly selection: TacticsSelection;
  /** After a change that the account has taken: the battle follows it, and the panel shows it. */
  accept(): void;
  redraw(): void;
}
