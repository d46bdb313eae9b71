/*
 * Runs the once-a-second upkeep of a right side that players command, on a small scene with one
 * standing formation and one wave on its way to it. The scene builder sets the wave's distance and
 * unit types, and the tick helper runs one round and hands back the ids still on the side's list,
 * so a merge shows as a missing id. The last test starts a full network battle instead, to cover
 * formations made for officers.
 */
import { expect, test } from 'vitest';
import type { Actor, BattleState, Formation, RosterMember } from '../../records/battleTypes';
import { OrvaneRiVoDesignModel as M } from '../battleModel';
import { create } from '../state/createBattle';
import { emptyMatch, field } from '../testing/smallMatch';

/** A formation of the right side in the middle of the map, and a group on its way to it. */
function arrival(distance: number, types: Actor['type'][] = ['vehicle', 'infantry']) {
  const s = emptyMatch();
  // The upkeep returns at once while this is on, so the scene has to switch it off.
  s.aiEnabled = false;
  const [blank] = create().formations;
  const host: Formation = { ...blank, id: 'host', main: true, number: 1, goal: { x: 2500, y: 1200 } };
  const group: Formation = { ...blank, id: 'wave', main: false, number: null, incoming: true, goal: null };
  s.networkEnemyFormations = [host, group];
  // Placed before the wave, so this tank is the first of the enemies, which a later test relies on
  // to make the formation fall.
  field(s, 1, { type: 'vehicle', role: 'tank', x: 2500, y: 1200, formationId: 'host' });
  const members = types.map((type) =>
    field(s, 1, { type, x: 2500 + distance, y: 1200, formationId: 'wave', reinforcementJoining: true }),
  );
  return { s, host, group, members };
}

function tick(s: BattleState): string[] {
  M.network.tickEnemy(s);
  // The upkeep puts a new array in place of the list, so the ids must be read after the call.
  return s.networkEnemyFormations?.map((f) => f.id) ?? [];
}

test('a wave follows its formation and merges when it is near', () => {
  const { s, group, members } = arrival(300);
  expect(tick(s)).toEqual(['host', 'wave']);
  expect(group).toMatchObject({ reinforcementTargetId: 'host', goal: { x: 2500, y: 1200 } });
  // Now 150 from the tank instead of 300, which is near enough to merge.
  for (const u of members) u.x = 2650;
  expect(tick(s)).toEqual(['host']);
  expect(members.every((u) => u.formationId === 'host')).toBe(true);
});

test('a wave takes the place of a formation that falls meanwhile, though that has lost its number', () => {
  const { s, host } = arrival(300);
  host.number = null;
  // At 300 the wave would still be marching, as the test above shows. Only the loss of the tank
  // lets it in this early, and the old id stays.
  s.enemies[0].alive = false;
  expect(tick(s)).toEqual(['host']);
  expect(host.number).toBe(1);
});

test('a wave without vehicles waits, a lost one is struck off', () => {
  const { s, members } = arrival(50, ['infantry']);
  // With an officer it is no orphan that would dig in.
  if (s.networkEnemyFormations) s.networkEnemyFormations[1].officerId = 1;
  // A distance of 50 would do for a merge, so what holds the group back is its lack of vehicles.
  expect(tick(s)).toEqual(['host', 'wave']);
  for (const u of members) u.alive = false;
  expect(tick(s)).toEqual(['host']);
});

test("another player's wave looks for his own formation", () => {
  const { s, host, members } = arrival(50);
  host.networkOwner = 'a';
  for (const u of members) u.networkOwner = 'b';
  // Near enough and with a vehicle, but the owners differ.
  expect(tick(s)).toEqual(['host', 'wave']);
});

test('the computer looks after its own side', () => {
  const { s } = arrival(50);
  s.aiEnabled = true;
  expect(tick(s)).toEqual(['host', 'wave']);
});

test("the officers of a player who is away get formations that stay on his side's list", () => {
  const roster: RosterMember[] = [
    { player: 'a', team: 0, faction: 'china' },
    { player: 'b', team: 1, faction: 'usa' },
  ];
  const settings = { artillery: 0, rocket: 0, scouts: 0, modernWaves: 5 };
  const s = M.network.start(7, settings, roster, { factionOwnership: true });
  for (const f of s.networkEnemyFormations ?? []) f.networkOwner = 'b';
  M.applyPersonal(s, 1, 'b', { hosted: true });
  const ids = tick(s);
  const armor = s.enemies.filter((u) => u.type === 'vehicle');
  // Comparing ids with an empty list makes a failure name the vehicles whose formation is missing
  // from the list.
  expect(armor.filter((u) => !ids.includes(u.formationId ?? '')).map((u) => u.id)).toEqual([]);
  expect(s.networkEnemyFormations?.map((f) => f.officerId)).toContain(6);
});
