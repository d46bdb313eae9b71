import type { BattleModel } from '../../battle/battleModel';
import type { Actor } from '../../records/battleTypes';

/** How a faction's machines of 2030 are painted. */
export function futureColor(
  model: Pick<BattleModel, 'FUTURE_COLORS'>,
  actor: Pick<Actor, 'faction'>,
): string {
  const colors: Readonly<Record<string, string>> = model.FUTURE_COLORS;
  const faction = actor.faction ?? '';
  return Object.hasOwn(colors, faction) ? colors[faction] : '#44d9e6';
}
