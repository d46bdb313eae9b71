import type { BattleState } from '../records/battleTypes';

/**
 * The battle on display as the page has it: to look at. The functions of `battle` take it as it is, and change it.
 * Whoever else really has to asks for a `BattleState`.
 */
export type SeenBattle = Seen<BattleState>;

type Seen<Value> = Value extends unknown[]
  ? number extends Value['length']
    ? Seen<Value[number]>[]
    : Value
  : Value extends readonly unknown[] | Map<unknown, unknown> | Set<unknown> | ((...given: never) => unknown)
    ? Value
    : Value extends object
      ? { readonly [Name in keyof Value]: Seen<Value[Name]> }
      : Value;
