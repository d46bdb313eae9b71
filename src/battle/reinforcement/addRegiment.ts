/*
 * Builds one regiment and appends it to the battle's unit list, vehicles first and then their
 * soldiers. All positions derive from one origin, which is worked out before the list grows,
 * because for arrivals it depends on the list's length. Soldiers take their place, escort id and
 * owner from their vehicle, so the vehicles have to be enlisted before them.
 */
import type { Actor, ActorData, BattleState, Era, Point } from '../../records/battleTypes';
import { EXPANSION } from '../../rules/battlefield/battlefieldLayout';
import { SOLDIERS, SQUAD, STRENGTH, VEHICLES } from '../../rules/combat/regimentMakeup';
import { ensureEra } from '../opening/formationGroups';
import { supplyEra } from '../research/supplyEra';
import { actor } from '../state/actorFactory';
import { BASES } from '../state/battleTables';
import { nextOwner } from '../state/unitOwnership';

/** Adds a regiment of the left side: ten vehicles, each followed by five soldiers. */
export function addRegiment(
  s: BattleState,
  baseGroup: number,
  arrival: boolean,
  groupEra: Era = supplyEra(s, 0),
): void {
  ensureEra(s, groupEra);
  // Owners are drawn once per vehicle and before anyone is enlisted; soldiers look up their
  // vehicle's entry, which keeps a squad under one player.
  const owners = s.networkFactionState ? VEHICLES.map(() => nextOwner(s, 0, 'vehicle')) : null;
  const origin = arrival ? arrivalOrigin(s) : startingOrigin(baseGroup);
  const common = { baseGroup, originalBaseGroup: baseGroup, team: 0, era: groupEra } as const;
  const enlist = (index: number, vehicle: number, data: RecruitData) => {
    const identity: ActorData = { ...common, id: `unit_${s.actorSequence++}`, ...data };
    if (s.personalProfiles) identity.personalIndex = index;
    if (owners) identity.networkOwner = owners[vehicle];
    const a = actor(s, identity);
    s.units.push(a);
    return a;
  };

  const places = VEHICLES.map((_, i) => vehiclePlace(origin, i));
  const vehicles = VEHICLES.map((role, i) =>
    enlist(i, i, { type: 'vehicle', role, ...STRENGTH[role], ...places[i] }),
  );
  for (let j = 0; j < SOLDIERS.length; j++) {
    const vehicle = Math.floor(j / SQUAD);
    const slot = j % SQUAD;
    const role = SOLDIERS[j];
    enlist(VEHICLES.length + j, vehicle, {
      type: 'infantry',
      role,
      ...STRENGTH[role],
      ...escortPlace(places[vehicle], slot),
      modernSlot: slot,
      escortId: vehicles[vehicle].id,
      escortSlot: slot,
    });
  }
}

type RecruitData = Pick<Actor, 'type'> & Point & Partial<Actor>;

/** Two regiments arrive side by side; the second finds the first one's sixty units in the list. */
function arrivalOrigin(s: BattleState): Point {
  const { x, y } = s.spawnOrigins?.[0] ?? BASES[0];
  // With 300 units listed the remainder is 60, so this regiment goes to x + 60; the next finds
  // 360, remainder 0, and goes to x - 60.
  return { x: s.units.length % 120 < 60 ? x - 60 : x + 60, y: y - 70 };
}

function startingOrigin(baseGroup: number): Point {
  return { x: 350 * EXPANSION, y: (145 + 160 * baseGroup) * EXPANSION };
}

function vehiclePlace(origin: Point, i: number): Point {
  return { x: origin.x + Math.floor(i / 5) * 105, y: origin.y + (i % 5) * 43 };
}

function escortPlace(vehicle: Point, slot: number): Point {
  // Slots 0 to 2 stand 27 behind at -11, 0 and +11; slots 3 and 4 start a second row 41 behind.
  return { x: vehicle.x - 27 - Math.floor(slot / 3) * 14, y: vehicle.y + ((slot % 3) - 1) * 11 };
}
