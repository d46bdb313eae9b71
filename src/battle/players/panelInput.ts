import type { BattleState, CommandId, FormationShape, InputMode, OwnerId } from '../../records/battleTypes';
import { isOwnedBy } from '../../rules/ownership';
import { COMMANDS } from '../state/battleTables';
import { commandedFormations } from '../state/forces';
import { chooseShape } from '../state/selection';

/**
 * What a button of the command panel means on another player's screen: it only prepares the next tap on the
 * map, and that is sent to the battle as an order. Answers whether the button did anything.
 */
export function input(s: BattleState, command: string, option: string, player?: OwnerId): boolean {
  if (s.phase !== 'running' || s.network?.spectator) return false;
  if (!isCommand(command)) throw new Error('无效指令选项');
  const choice = COMMANDS[command].options.find((offered) => offered === option);
  if (!choice) throw new Error('无效指令选项');
  s.command = command;
  s.option = choice;
  s.commandOptions[command] = choice;
  if (command === 'fire') {
    s.inputMode = fireMode(s, choice, player);
  } else if (command === 'reinforce') {
    s.inputMode = { kind: 'none' };
  } else {
    const shape = choice as FormationShape;
    chooseShape(s, shape);
    s.movementOrder = { command, option: shape };
    const ids = commandedFormations(s).map((f) => f.id);
    const selected = s.selectedFormation;
    s.inputMode = { kind: 'formations', ids: selected ? ids.filter((id) => id === selected) : ids };
  }
  return true;
}

function isCommand(command: string): command is CommandId {
  return Object.hasOwn(COMMANDS, command);
}

function fireMode(s: BattleState, option: string, player: OwnerId): InputMode {
  if (option === '火炮齐射') return { kind: 'fire', points: [] };
  if (option === '侦察') return { kind: 'recon' };
  if (option !== '火箭炮') return { kind: 'none' };
  const ids = s.supportUnits
    .filter((u) => u.type === 'rocket' && u.alive !== false)
    .filter((u) => !player || isOwnedBy(u, player))
    .map((u) => u.id);
  return ids.length > 0 ? { kind: 'rockets', ids, index: 0 } : { kind: 'none' };
}
