import { COMMANDS } from './battleTables';
import type { BattleState, EraControls, PerEra } from './battleTypes';

export function createEraControls(): PerEra<EraControls> {
  return { '1970': openingControls(), '2030': openingControls() };
}

/**
 * Lets a battle, or a view of one, show the controls of its active era as fields of its own. The fields read
 * the record they are defined on, never `this`: an officer's order runs on a view with another active era,
 * and still writes the controls of the record below.
 */
export function defineControlFields(s: BattleState): void {
  defineControl(s, 'command');
  defineControl(s, 'option');
  defineControl(s, 'commandOptions');
  defineControl(s, 'movementOrder');
  defineControl(s, 'jointDefense');
  defineControl(s, 'marchShape');
}

function defineControl<K extends keyof EraControls>(s: BattleState, key: K): void {
  Object.defineProperty(s, key, {
    configurable: true,
    enumerable: true,
    get: () => s.eraControls[s.activeEra][key],
    set(value: EraControls[K]) {
      s.eraControls[s.activeEra][key] = value;
    },
  });
}

function openingControls(): EraControls {
  return {
    command: 'advance',
    option: '强盾',
    commandOptions: {
      advance: COMMANDS.advance.default,
      defend: COMMANDS.defend.default,
      rush: COMMANDS.rush.default,
      reinforce: COMMANDS.reinforce.default,
      fire: COMMANDS.fire.default,
    },
    movementOrder: { command: 'advance', option: '强盾' },
    marchShape: '保持',
    jointDefense: null,
  };
}
