import { COMMANDS } from '../../battle/state/battleTables';
import type { SeenBattle } from '../../page/seenBattle';
import type { Era, Formation, PersonalProfile } from '../../records/battleTypes';
import type { Packet } from '../../records/orderPackets';

// What officers are told in a shared battle travels as an order to one regiment, to where it is going anyway.
// Null: there is no regiment to tell.

type OfficerPacket = Packet | null;

export function distributionOrder(
  state: SeenBattle,
  personal: PersonalProfile,
  officerEra: Era | null,
): OfficerPacket {
  const formation = state.formations.find(
    (candidate) => (!officerEra || candidate.era === officerEra) && hasLivingUnit(state, candidate),
  );
  const order = { era: state.activeEra, shape: '强盾', personal, officerAction: 'balance' };
  return officerOrder(formation, officerEra ? { ...order, officerEra } : order);
}

/** The commander keeps what he leads. */
export function recallOrder({ formations }: SeenBattle): OfficerPacket {
  const led = formations.find(({ officerId, incoming }) => officerId && officerId <= 5 && !incoming);
  return officerOrder(led, { officerAction: 'recall' });
}

/** Gives the regiment to an officer, or takes it back from the one that it has. */
export function assignmentOrder(formation: Formation, personal: PersonalProfile): OfficerPacket {
  return officerOrder(formation, { personal, officerAction: formation.officerId ? 'takeover' : 'assign' });
}

export function takeoverOrder(formation: Formation): OfficerPacket {
  return officerOrder(formation, { officerAction: 'takeover' });
}

/** Brings a changed loadout to the battle and moves nobody. */
export function loadoutOrder({ formations }: SeenBattle, personal: PersonalProfile): OfficerPacket {
  const formation = formations.find(({ incoming, orphan }) => !incoming && !orphan) ?? formations[0];
  if (!formation) return null;
  const { orderTask, task, orderShape: shape } = formation;
  return officerOrder(formation, { command: orderTask || task, shape, personal, configureOnly: true });
}

export function hasLivingUnit({ units }: SeenBattle, { id }: Formation): boolean {
  return units.some((unit) => unit.formationId === id && unit.alive !== false);
}

function officerOrder(formation: Formation | undefined, fields: Record<string, unknown>): OfficerPacket {
  if (!formation?.goal) return null;
  return {
    type: 'battle.order',
    ids: [formation.id],
    x: formation.goal.x,
    y: formation.goal.y,
    heading: formation.orderFacing ?? 0,
    era: formation.era,
    command: 'defend',
    shape: COMMANDS.defend.default,
    ...fields,
  };
}
