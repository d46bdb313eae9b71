import type { Packet } from '../../page/handles/sessionHandles';
import type { PersonalProfile } from '../../records/battleTypes';
import { fieldsOf } from '../../rules/loadout/outsideRecord';

/** What may still change during a battle. */
const CHANGING = ['tactics', 'paint', 'factionIcon', 'officers', 'signals'] as const;

/** First targets bring the player's whole loadout along, orders what may still change of it. */
export function withLoadout(command: Packet, current: () => PersonalProfile | undefined): Packet {
  const isOrder = command.type === 'battle.order';
  if (!isOrder && command.type !== 'battle.deploy') return command;
  const personal = command.personal ?? current();
  if (!personal) return command;
  return { ...command, personal: isOrder ? changingPart(fieldsOf(personal)) : personal };
}

function changingPart(personal: Readonly<Record<string, unknown>>): Record<string, unknown> {
  return Object.fromEntries(
    CHANGING.filter((name) => name in personal).map((name) => [name, personal[name]]),
  );
}
