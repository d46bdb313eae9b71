import type { PersonalProfile } from '../../records/battleTypes';
import type { Packet } from '../../records/orderPackets';
import { fieldsOf } from '../../rules/outsideRecord';

/** What may still change during a battle. */
export const CHANGING = ['tactics', 'paint', 'factionIcon', 'officers', 'signals'] as const;

/** First targets bring the player's whole loadout along, orders what may still change of it. */
export function withLoadout(
  command: Packet,
  current: () => PersonalProfile | undefined,
  changing: readonly string[] = CHANGING,
): Packet {
  const isOrder = command.type === 'battle.order';
  if (!isOrder && command.type !== 'battle.deploy') return command;
  const personal = command.personal ?? current();
  if (!personal) return command;
  return { ...command, personal: isOrder ? partOf(fieldsOf(personal), changing) : personal };
}

function partOf(
  personal: Readonly<Record<string, unknown>>,
  names: readonly string[],
): Record<string, unknown> {
  return Object.fromEntries(names.filter((name) => name in personal).map((name) => [name, personal[name]]));
}
