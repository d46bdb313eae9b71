import type { SeenBattle } from '../../page/seenBattle';
import type { CommandId, CommandOption } from '../../records/battleTypes';

/**
 * What the player commanded last. The battle notes every order of his army as the current one, those of his
 * officers too; his own marches and defences it keeps apart.
 */
export function lastCommand({ command, option, movementOrder }: SeenBattle): {
  command: CommandId;
  option: CommandOption;
} {
  return command === 'fire' || command === 'reinforce' ? { command, option } : movementOrder;
}
