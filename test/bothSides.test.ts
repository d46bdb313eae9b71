/*
 * Lets two seated players fight and checks that neither side is served better than the other. A
 * test gives both the same orders, damage or losses, advances the session and then compares what
 * each has. `both` is the way to the sides: it runs a function on the view of each team and
 * answers the two results, the left one first.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { damageUnit } from '../src/battle/damage/damageUnit';
import { squaredDistanceToSegment } from '../src/battle/motion/barracksGround';
import { processPaths } from '../src/battle/motion/pathQueue';
import { planningClock } from '../src/battle/motion/planningClock';
import { sideFormations } from '../src/battle/players/playerOrders';
import { commandView } from '../src/battle/state/commandView';
import { centroid, livingMembers } from '../src/battle/state/forces';
import { openedRoom, type SeatedBattle } from '../src/direct/authority/testing/seatedBattle';
import type { Actor, BattleState, Point, Team } from '../src/records/battleTypes';
import { HEIGHT, WIDTH } from '../src/rules/battlefield/battlefieldLayout';
import { isWithin } from '../src/rules/distances';

// Two people fight each other and do the same, as in a mirror. The rules are written for the left side and serve the
// right one by way of a view: whatever one player gets, the other one gets too.

beforeEach(() => vi.spyOn(planningClock, 'now').mockReturnValue(0));
// The planning clock stands at 0 during a test, so plans do not depend on the speed of the
// machine; afterwards the real one is back.
afterEach(() => vi.restoreAllMocks());

/**
 * A team's number is also the index of its player in `PLAYERS`, so the two lists must keep the
 * same order.
 */
const TEAMS: readonly Team[] = [0, 1];
const PLAYERS = ['a', 'b'] as const;

function duel(): SeatedBattle {
  const [left, right] = PLAYERS;
  return openedRoom({ left, right, settings: { count: 3 } });
}

/** What both players have, each seen as if he had the left side. */
function both<T>({ s }: SeatedBattle, look: (side: BattleState) => T): T[] {
  // The views are made anew in each call but hold the battle's own actors. Callers may therefore
  // change these, and use them as keys of a map across calls.
  return TEAMS.map((team) => look(commandView(s, team, [...sideFormations(s, team)])));
}

/** Gives a player's regiments an order to a point, facing the enemy. */
function order(
  battle: SeatedBattle,
  side: BattleState,
  ids: string[],
  x: number,
  y: number,
  more = {},
): void {
  // A view without a team counts as the left side.
  const { commandTeam: team = 0 } = side;
  const manner = { command: 'advance', shape: '强盾', era: '1970', heading: team === 1 ? Math.PI : 0 };
  // `more` comes last, so that it can replace the usual manner, such as the shape.
  battle.command(PLAYERS[team], { type: 'battle.order', ids, x, y, ...manner, ...more });
}

/** Both players send each of their regiments so far towards the enemy. */
function sendAhead(battle: SeatedBattle, way: number, more = {}): void {
  both(battle, (side) => {
    for (const f of side.formations) {
      const { x, y } = centroid(side, f);
      // Coordinates in a view remain those of the map, so the right side subtracts. With a `way`
      // of 200 the regiments go 200 towards each other; with 0 each is ordered to where it stands.
      order(battle, side, [f.id], side.commandTeam === 1 ? x - way : x + way, y, more);
    }
  });
}

function callWaves({ s, session }: SeatedBattle): void {
  // Sets both clocks alike, so that the next advance brings a wave to each side at once.
  s.reinforcementClocks = [99.9, 99.9];
  session.advance(3);
}

function soldiersOf({ units }: BattleState): Actor[] {
  return units.filter((u) => u.type === 'infantry');
}

test('both players have the same army, and the same order of strength in it', () => {
  const [left, right] = both(duel(), ({ units }) => units.map((u) => [u.role, u.firepower, u.defense]));
  expect(right).toEqual(left);
});

test('whoever has a vehicle keeps it when another one is lost', () => {
  const battle = duel();
  const escorted = new Map(both(battle, soldiersOf).flatMap((men) => men.map((u) => [u, u.escortId])));
  // Far more damage than a unit can bear: the first one of each side is lost at once.
  both(battle, ({ units }) => damageUnit(battle.s, units[0], 1e9));
  const changed = both(
    battle,
    (side) => soldiersOf(side).filter((u) => u.escortId !== escorted.get(u)).length,
  );
  // Only five soldiers on each side change their escort; the others keep theirs.
  expect(changed).toEqual([5, 5]);
});

test('soldiers stand still once their regiment has arrived', () => {
  const battle = duel();
  sendAhead(battle, 200);
  battle.session.advance(30);
  battle.session.advance(20);
  // Copies the coordinates, because the actors themselves move on. The comparison after another 5
  // of battle time allows a drift of 5 units.
  const places = new Map(both(battle, soldiersOf).flatMap((men) => men.map((u) => [u, { x: u.x, y: u.y }])));
  battle.session.advance(5);
  const walking = both(battle, (side) => {
    return soldiersOf(side).filter((u) => !isWithin(u, places.get(u) ?? u, 5)).length;
  });
  expect(walking).toEqual([0, 0]);
});

test('squads that have nothing to do help in the fight', () => {
  const battle = duel();
  sendAhead(battle, 0);
  // Five rounds, at 0, 3, 6, 9 and 12, each with a scratch of 1 point in the other side's name,
  // keep the first unit of each side under fire.
  for (let time = 0; time < 15; time += 3) {
    both(battle, ({ units, commandTeam }) =>
      damageUnit(battle.s, units[0], 1, { sourceTeam: commandTeam === 1 ? 0 : 1 }),
    );
    battle.session.advance(3);
  }
  // All other vehicles of the regiment.
  const helpers = both(battle, ({ units }) => units.filter((u) => u.battleSupport).length);
  expect(helpers).toEqual([16, 16]);
});

test('a regiment that a wave fills up again has its number, and the next wave joins it', () => {
  const battle = duel();
  for (const lost of ['vehicle', 'infantry']) {
    both(battle, ({ units }) => {
      for (const u of units) if (u.type === lost) u.alive = false;
    });
    // A step between the two losses: the battle goes on once without vehicles before the infantry
    // dies too.
    battle.session.advance(1);
  }
  callWaves(battle);
  callWaves(battle);
  const strengths = both(battle, (side) =>
    side.formations.map((f) => [f.number, livingMembers(side, f).length]),
  );
  // One regiment on each side, with the number 1 and 240 living members. Had the second wave
  // formed its own, another pair would stand here.
  expect(strengths).toEqual([[[1, 240]], [[1, 240]]]);
});

test('the officers of a player who is away take over his waves', () => {
  const battle = duel();
  const personal = { tactics: {}, roster: {}, paint: null, hosted: true };
  sendAhead(battle, 0, { configureOnly: true, personal });
  battle.session.advance(2);
  callWaves(battle);
  const leaders = both(battle, ({ formations }) => formations.map((f) => f.officerId));
  // Six regiments under six different officers, in the same order for both players.
  expect(leaders).toEqual([
    [6, 1, 2, 3, 4, 5],
    [6, 1, 2, 3, 4, 5],
  ]);
});

test('a line of defence leaves each regiment on its own flank', () => {
  const battle = duel();
  both(battle, (side) => {
    const ids = side.formations.map((f) => f.id);
    // All regiments of a side get one joint order to the middle of the map; how they spread out is
    // left to the battle.
    order(battle, side, ids, WIDTH / 2, HEIGHT / 2, { joint: true });
  });
  const fromTheTop = both(battle, ({ formations }) =>
    formations.sort((a, b) => (a.goal?.y ?? 0) - (b.goal?.y ?? 0)).map((f) => f.number),
  );
  // Sorted by the `y` of their goals, from the smallest: regiment 2, then 1, then 3, for both
  // sides.
  expect(fromTheTop).toEqual([
    [2, 1, 3],
    [2, 1, 3],
  ]);
});

test('whoever shuns battle marches round the enemies that he knows', () => {
  const battle = duel();
  const { s } = battle;
  // One stands above the middle, and one below it.
  both(battle, ({ units: [scout], commandTeam }) => {
    // The scouts stand 800 apart at half the width of the map, the left side's at the smaller `y`.
    const y = HEIGHT / 2 + (commandTeam === 1 ? 400 : -400);
    Object.assign(scout, { x: WIDTH / 2, y, known: true, enemyKnown: true });
  });
  // The long way leads the regiments past the middle, where the other side's scout stands.
  sendAhead(battle, 2500, { shape: '避战' });
  s.elapsed++;
  // Works off the queue instead of advancing the battle, so the paths are looked at whole, before
  // anyone has walked.
  while (s.planQueue.length > 0) processPaths(s);
  const exposed = both(battle, ({ units, enemies }) => {
    // The first unit is left out, as it is the scout that was moved. The place of each other one
    // goes in front of its path, so that the first stretch is checked too.
    return units.slice(1).filter((u) => passes(enemies[0], 200, [u, ...u.path])).length;
  });
  expect(exposed).toEqual([0, 0]);
});

/** Whether a route leads past a place within a distance. */
function passes(place: Point, reach: number, route: readonly Point[]): boolean {
  // `slice(1)` shifts the index, so `route[i]` is the start of the stretch that ends at `end`:
  // points A, B, C give AB and BC. A route of a single point passes nothing. Distances are
  // compared as squares, hence `reach * reach`.
  return route.slice(1).some((end, i) => squaredDistanceToSegment(place, route[i], end) < reach * reach);
}
