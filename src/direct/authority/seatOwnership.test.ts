/*
 * Checks that fighting units stand only in formations of their own player: at the start, after
 * reinforcements, and after groups have been mixed on purpose. The tests change the battle
 * directly, then advance the session so that it can put ownership right, and let strays list what
 * is still wrong. An empty list means that all is in order.
 */
import { expect, test } from 'vitest';
import { OrvaneRiVoDesignModel as M } from '../../battle/battleModel';
import { reinforce } from '../../battle/reinforcement/waveClocks';
import { opponentApi } from '../../battle/serviceTables';
import type { Actor, BattleState, Formation } from '../../records/battleTypes';
import { openedRoom, seatedBattle } from './testing/seatedBattle';

/** Units that stand with a formation of somebody else, or with none that a player can command. */
function strays(s: BattleState): string[] {
  // Maps each formation of both sides to its owner. A repeated id ends the check at once, because
  // the second entry would overwrite the first and hide whose units are whose.
  const owners = new Map<string, Formation['networkOwner']>();
  for (const f of [...s.formations, ...(s.networkEnemyFormations ?? [])]) {
    if (owners.has(f.id)) return [`two formations are called ${f.id}`];
    owners.set(f.id, f.networkOwner);
  }
  // Other types of actor are left out of the comparison.
  const fights = (a: Actor) => a.type === 'vehicle' || a.type === 'infantry';
  return [...s.units, ...s.enemies]
    .filter((a) => fights(a) && owners.get(a.formationId ?? '') !== a.networkOwner)
    .map((a) => `${a.id} of ${a.networkOwner} is in ${a.formationId} of ${owners.get(a.formationId ?? '')}`);
}

test('every player begins with formations of his own, and his units stand in no others', () => {
  // Three players against two: each must still get formations numbered 1 to 3, counted for himself
  // and not for his side.
  const { s } = seatedBattle({ left: 'abe', right: 'cd', settings: { count: 3 } });
  expect(strays(s)).toEqual([]);
  const numbers = (formations: readonly Formation[] | undefined, player: string) =>
    formations?.filter((f) => f.networkOwner === player).map(({ number }) => number);
  for (const player of 'abe') expect(numbers(s.formations, player)).toEqual([1, 2, 3]);
  for (const player of 'cd') expect(numbers(s.networkEnemyFormations, player)).toEqual([1, 2, 3]);
});

test('waves of either side go to the players of their units, wave after wave', () => {
  const battle = openedRoom();
  const { s } = battle;
  // The check runs after each wave, so a unit misplaced by the first cannot be hidden by a later
  // one. Both sides are reinforced by hand before the session takes its step.
  for (let wave = 0; wave < 3; wave++) {
    reinforce(s);
    M.opponent.reinforce(s, opponentApi);
    battle.session.advance(1);
    expect(strays(s)).toEqual([]);
  }
  // Empties the mail from the waves, so that the first message read below comes from the short
  // step.
  for (const player of 'abcd') battle.mail(player);
  battle.session.advance(0.1);
  for (const player of 'abcd') {
    const [frame] = battle.mail(player);
    const incoming = frame.type === 'battle.frame' && frame.display.formations.filter((f) => f.incoming);
    expect(incoming).not.toEqual([]);
  }
});

test('a group that holds units of two players is divided among them, whatever its parts were called before', () => {
  const battle = openedRoom({ settings: { count: 1 } });
  const { s } = battle;
  // Moves everybody else's units into the formation of the player's first unit, which leaves one
  // group with several owners.
  const mix = (units: Actor[], player: string) => {
    const mine = units.find((u) => u.networkOwner === player);
    for (const u of units) if (u.networkOwner !== player) u.formationId = mine?.formationId;
  };
  mix(s.enemies, 'c');
  battle.session.advance(0.05);
  // Mixed a second time, when the groups may already bear names from the first division. Dividing
  // them again must still give each formation an id of its own, which strays checks as well.
  mix(s.enemies, 'c');
  battle.session.advance(0.05);
  expect(strays(s)).toEqual([]);
  const names = s.networkEnemyFormations?.map(({ id }) => id);
  // Both endings must occur among the names; other formations may stand beside them.
  expect(names).toEqual(
    expect.arrayContaining([expect.stringMatching(/_owner_0$/), expect.stringMatching(/_owner_1$/)]),
  );
});
