/*
 * Builds one regiment on the right side and appends it to s.enemies. Vehicles are enlisted first
 * because soldiers take their position and escortId from them. Both go through enlist, which draws
 * ids from the shared s.actorSequence.
 */
import type {
  Actor,
  ActorData,
  BattleState,
  EnemyGroup,
  InfantryRole,
  Point,
  VehicleRole,
} from '../../records/battleTypes';
import { EXPANSION, WIDTH } from '../../rules/battlefield/battlefieldLayout';
import { SOLDIERS, SQUAD, STRENGTH, VEHICLES } from '../../rules/combat/regimentMakeup';
import type { OpponentApi } from '../battleServices';

/** Its loadout number when a regiment arrives for no numbered group. */
const USUAL_BASE_GROUP = 2;

/** Fields a regiment of ten vehicles and fifty soldiers: in its opening place, or where the wave arrived. */
export function regiment(
  s: BattleState,
  group: Pick<EnemyGroup, 'id' | 'number'>,
  api: OpponentApi,
  arrival: boolean,
): void {
  // An arrival without a spawn origin also falls back to the opening place.
  const origin = (arrival && s.spawnOrigins?.[1]) || openingPlace(group);
  const era = api.era(s, 1);
  // The computer's groups form up in the order in which they came.
  const isPlayers = s.networkRoster?.some(({ team }) => team === 1);
  // For the computer this is undefined, and spreading undefined adds no fields.
  const strengthOf = (role: VehicleRole | InfantryRole) => (isPlayers ? STRENGTH[role] : undefined);
  const enlist = (
    index: number,
    data: Pick<Actor, 'type' | 'role' | 'moveSpeed'> & Point & Partial<Actor>,
  ) => {
    const identity: ActorData = {
      id: `enemy_${s.actorSequence++}`,
      team: 1,
      era,
      faction: s.enemyFaction,
      formationId: group.id,
      ...data,
    };
    // Must be filled in before api.actor, which receives the finished identity.
    if (s.personalProfiles) {
      identity.personalBaseGroup = group.number ?? USUAL_BASE_GROUP;
      identity.personalIndex = index;
    }
    const a = api.actor(s, identity);
    a.heading = Math.PI;
    s.enemies.push(a);
    return a;
  };

  // Two columns of five: vehicle 7 stands 105 behind the origin and 2 * 43 = 86 below it.
  const vehicles = VEHICLES.map((role, i) => {
    const x = origin.x - 105 * Math.floor(i / 5);
    const y = origin.y + 43 * (i % 5);
    return enlist(i, { type: 'vehicle', role, ...strengthOf(role), moveSpeed: 27, x, y });
  });
  // Soldier 13 belongs to vehicle 2 in slot 3, which starts the second file: 27 + 14 = 41 ahead in
  // x and 11 up.
  for (let j = 0; j < SOLDIERS.length; j++) {
    const vehicle = vehicles[Math.floor(j / SQUAD)];
    const escortSlot = j % SQUAD;
    enlist(VEHICLES.length + j, {
      type: 'infantry',
      role: SOLDIERS[j],
      ...strengthOf(SOLDIERS[j]),
      moveSpeed: 34,
      x: vehicle.x + 27 + 14 * Math.floor(escortSlot / 3),
      y: vehicle.y + 11 * ((escortSlot % 3) - 1),
      escortId: vehicle.id,
      escortSlot,
    });
  }
}

/**
 * Groups stand 160 * EXPANSION apart; one without a number takes the place of group 0.
 */
function openingPlace({ number }: Pick<EnemyGroup, 'number'>): Point {
  return { x: WIDTH - 350 * EXPANSION, y: (145 + 160 * (number ?? 0)) * EXPANSION };
}
