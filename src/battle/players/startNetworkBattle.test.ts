/*
 * Starts network battles from a roster and checks what each side is given: factions, owners,
 * names, formations and a computer commander where nobody sits. The later tests change a battle
 * that is already running, by handing over a gun or by replacing the roster. Both of them start
 * with faction ownership, because a roster change is ignored without the state which that option
 * creates.
 */
import { expect, test } from 'vitest';
import type { Actor, RosterMember } from '../../records/battleTypes';
import { OrvaneRiVoDesignModel as M } from '../battleModel';
import { field } from '../testing/smallMatch';

const SETTINGS = { artillery: 4, rocket: 2, scouts: 0.3, modernWaves: 5, count: 3 };
/**
 * Two players on the left and one on the right, so that sharing within a side and sole ownership
 * are both covered.
 */
const ROSTER: RosterMember[] = [
  { player: 'a', team: 0, faction: 'india', name: '甲' },
  { player: 'b', team: 0, faction: 'soviet', name: '乙' },
  { player: 'c', team: 1, faction: 'europe', name: '丙' },
];

const ownerOf = (a: Actor) => a.networkOwner;

test('players on both sides share a running battle, each with units of his faction', () => {
  const s = M.network.start(7, SETTINGS, ROSTER, { factionOwnership: true });
  expect(s).toMatchObject({
    phase: 'running',
    elapsed: 0,
    aiEnabled: false,
    faction: 'india',
    enemyFaction: 'europe',
    playerName: '甲 / 乙',
    opponentPlayerName: '丙',
    deploymentLimits: { artillery: 4, rocket: 2, scouts: 0.3, modernWaves: 5 },
  });
  // Owners are handed out from a copy, but the finished battle holds the very array that was
  // passed in.
  expect(s.networkRoster).toBe(ROSTER);
  const vehicles = s.units.filter((u) => u.type === 'vehicle');
  expect(vehicles.slice(0, 4).map(ownerOf)).toEqual(['a', 'b', 'a', 'b']);
  for (const u of s.units) {
    expect(u.faction).toBe(u.networkOwner === 'a' ? 'india' : 'soviet');
    // Escorts get their owners in a second pass, after the vehicles that they look up.
    if (u.escortId) expect(u.networkOwner).toBe(s.actorIndex.get(u.escortId)?.networkOwner);
  }
  expect(s.enemies.length).toBeGreaterThanOrEqual(300);
  expect(new Set(s.enemies.map(ownerOf))).toEqual(new Set(['c']));
  expect(s.networkEnemyFormations).toHaveLength(5);
  for (const f of s.networkEnemyFormations ?? []) {
    expect(f).toMatchObject({ task: 'advance', shape: expect.any(String) });
    expect(f.stationSlots).toHaveLength(60);
  }
});

test('the computer takes the sides that nobody has taken', () => {
  const settings = { ...SETTINGS, enemyFaction: 'soviet', persona: '疯子' } as const;
  // With an empty roster the left faction comes from the options and the right one from the
  // settings.
  const s = M.network.start(7, settings, [], { aiFaction: 'usa' });
  expect(s).toMatchObject({
    phase: 'running',
    aiEnabled: true,
    faction: 'usa',
    enemyFaction: 'soviet',
    playerName: '电脑',
    opponentPlayerName: '电脑',
    opponentPersona: '疯子',
    delegated: { level: 6 },
  });
  expect(() => M.network.start(7, { ...SETTINGS, count: 9 }, ROSTER)).toThrow('Invalid formation count');
});

test('a gun that changes hands is equipped anew and keeps its damage', () => {
  const s = M.network.start(7, SETTINGS, ROSTER, { factionOwnership: true });
  const gun = field(s, 0, { type: 'artillery', networkOwner: 'a' });
  Object.assign(gun, { hp: gun.maxHp / 2, nextShotAt: 99 });
  M.network.reassignSupport(s, gun, 'c');
  // The gun stands on the left and c plays on the right, so the first call must change nothing.
  expect(gun.networkOwner).toBe('a');
  M.network.reassignSupport(s, gun, 'b');
  expect(gun).toMatchObject({ networkOwner: 'b', faction: 'soviet', nextShotAt: 99, alive: true });
  // The full strength is read again after the change, so this checks that the damaged share is
  // kept, whatever the new maximum.
  expect(gun.hp).toBeCloseTo(gun.maxHp / 2);
});

test('a new roster brings the factions of its first players', () => {
  const s = M.network.start(7, SETTINGS, ROSTER, { factionOwnership: true });
  const roster = ROSTER.slice(1);
  M.network.setRoster(s, roster);
  expect(s).toMatchObject({ faction: 'soviet', enemyFaction: 'europe', networkRoster: roster });
  // Unlike the start of a battle, a change of roster stores a copy.
  expect(s.networkRoster).not.toBe(roster);
});
