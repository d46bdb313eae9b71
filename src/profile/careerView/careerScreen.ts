import type { TacticRegiment } from '../../rules/loadout/tacticTables';
import type { TerminalAccount } from '../account/terminalAccount';
import type { EmblemKind } from '../career/careerTables';

export type CareerTab = 'rank' | 'medal' | 'shop' | 'topup' | 'merit';
export type ShopProduct = 'decoration' | 'preset' | 'slot';

/** Where the player was: he finds it again when he opens the dialog the next time. */
export interface CareerChoices {
  tab: CareerTab;
  product: ShopProduct;
  kind: EmblemKind;
  /** Of the decorations. */
  direction: string;
  regiment: TacticRegiment;
}

/** What the career dialog lends to each of its pages. */
export interface CareerScreen {
  readonly account: TerminalAccount;
  readonly chosen: CareerChoices;
  /** Empty text clears the status line. */
  say(text: string): void;
  redraw(): void;
}

export function careerChoices(): CareerChoices {
  return { tab: 'rank', product: 'decoration', kind: 'rank', direction: 'top', regiment: 1 };
}
