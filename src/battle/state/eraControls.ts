import type { BattleState, EraControls, PerEra } from '../../records/battleTypes';
import { COMMANDS } from './battleTables';

export function createEraControls(): PerEra<EraControls> {
  return { '1970': openingControls(), '2030': openingControls() };
}

/** Lets a battle, or a view of one, show the controls of its active era as fields of its own. */
export function defineControlFields(s: BattleState): void {
  Object.defineProperties(s, SHOWN_CONTROLS);
}

/** Their values live in `eraControls`. */
export const CONTROL_FIELDS: readonly (keyof EraControls)[] = [
  'command',
  'option',
  'commandOptions',
  'movementOrder',
  'jointDefense',
  'marchShape',
];

/** The same functions for every battle, so that all battles are records of one kind. */
const SHOWN_CONTROLS: PropertyDescriptorMap = Object.fromEntries(
  CONTROL_FIELDS.map((key) => [key, controlField(key)]),
);

function controlField<K extends keyof EraControls>(key: K): PropertyDescriptor {
  return {
    configurable: true,
    enumerable: true,
    get(this: BattleState): EraControls[K] {
      return this.eraControls[this.activeEra][key];
    },
    set(this: BattleState, value: EraControls[K]) {
      this.eraControls[this.activeEra][key] = value;
    },
  };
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
