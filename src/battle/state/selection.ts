import type {
  BattleState,
  FormationShape,
  InputMode,
  LayoutShape,
  MovementCommand,
} from '../../records/battleTypes';
import { livingLaunchers } from './livingSupport';

/*
 * What a player has chosen in the panel and on the map. It decides whom his next command or tap is for; an order
 * itself never reads it.
 */

/** The next commands are for this formation; for all of the era when there is none. */
export function chooseFormation(s: BattleState, id: string | null): void {
  s.selectedFormation = id;
}

/** A formation can merge with another or be shared out among officers: commands to it would reach nobody. */
export function forgetLostFormation(s: BattleState): void {
  if (!s.formations.some((f) => f.id === s.selectedFormation)) s.selectedFormation = null;
}

/** What the next tap on the map means. */
export function setInputMode(s: BattleState, mode: InputMode): void {
  s.inputMode = mode;
}

/** The next tap means nothing, except while the deployment waits for its points. */
export function cancelInput(s: BattleState): void {
  if (s.phase !== 'targeting') s.inputMode = { kind: 'none' };
}

/** The movement that the panel shows as the era's last, and that the next chosen formation is offered. */
export function setMovementOrder(s: BattleState, command: MovementCommand, option: LayoutShape): void {
  s.movementOrder = { command, option };
}

/** Whatever regiments are sent to do next, they do it in this shape. */
export function chooseShape(s: BattleState, shape: FormationShape): void {
  s.marchShape = shape;
  s.commandOptions.advance = shape;
  s.commandOptions.rush = shape;
  s.commandOptions.defend = shape;
}

/** Passes over launchers that were lost since the command. False when the tap can't reach any. */
export function skipLostLaunchers(s: BattleState): boolean {
  const mode = s.inputMode;
  if (mode.kind !== 'rocket' && mode.kind !== 'rockets') return true;
  const launchers = livingLaunchers(s);
  if (mode.kind === 'rocket') return launchers.has(mode.id);
  while (mode.index < mode.ids.length && !launchers.has(mode.ids[mode.index])) mode.index++;
  return mode.index < mode.ids.length;
}
