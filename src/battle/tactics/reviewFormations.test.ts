/*
 * Runs the formation reviews on a small match with one formation of eight members and checks what
 * stage, goal and stations come out. Most tests give an order, let the members arrive, move some
 * of them or place an enemy, and then step the clock second by second. The cases cover the cycle
 * of a fight, arrival with and without stragglers, flight from enemies and the moves of defenders.
 * The expected numbers follow from the thresholds of the tactics, so changing one of those shifts
 * them.
 */
import { beforeEach, describe, expect, test } from 'vitest';
import type { Actor, BattleState, Formation, Point } from '../../records/battleTypes';
import { issue } from '../orders/panelCommands';
import { commandView } from '../state/commandView';
import { centroid, setContacts } from '../state/forces';
import { assignFormation } from '../stations/formationStations';
import { arrive } from '../testing/openedBattle';
import { emptyMatch, field } from '../testing/smallMatch';
import { marchProgress } from './marchArrival';
import { tactics } from './reviewFormations';

const CENTER = { x: 1500, y: 1170 };

let s: BattleState;
let f: Formation;
let members: Actor[];

beforeEach(() => {
  s = emptyMatch();
  [f] = s.formations;
  s.formations = [f];
  // Eight members make the shares easy to follow: three quarters are 6, and nine tenths are 7.2,
  // which takes all 8.
  members = Array.from({ length: 8 }, (_, i) =>
    field(s, 0, {
      ...(i < 4 ? { type: 'vehicle', role: 'tank' } : {}),
      x: CENTER.x,
      y: CENTER.y + i * 20,
      formationId: f.id,
    }),
  );
  // Must follow the members, since the order hands out their stations.
  order({ stage: 'defend_hold', task: 'defend', hold: true });
  f.defenseAnchor = CENTER;
});

/** Gives the formation an order for the point where it stands, and lets everybody reach his station. */
function order(changes: Partial<Formation>, goal: Point = CENTER) {
  // `changes` comes last, so a test can override the default of `explicit`.
  Object.assign(f, { goal, explicit: false, ...changes });
  assignFormation(s, f);
  arrive(members);
}

/** Runs so many of the reviews that come once a second, and answers the stages after each. */
function review(seconds: number): string[] {
  return Array.from({ length: seconds }, () => {
    // The clock moves before the review. A stage of 2.5 seconds therefore shows in three reviews
    // and changes at the next, when 3 seconds have passed.
    s.elapsed++;
    tactics(s);
    return f.stage;
  });
}

const enemyAt = (x: number) => Object.assign(field(s, 1, { x, y: CENTER.y }), { known: true });

describe('a formation in contact', () => {
  test('fires, pulls back and probes in turn, and winds down when the enemy has gone', () => {
    const enemy = enemyAt(CENTER.x + 200);
    expect(review(10)).toEqual([
      ...['defend_fire', 'defend_fire', 'defend_fire', 'defend_reload', 'defend_reload', 'defend_reload'],
      ...['defend_probe', 'defend_probe', 'defend_probe', 'defend_fire'],
    ]);
    // An enemy that is no longer known is no contact, although it still stands there.
    enemy.known = false;
    // Fire has two reviews left, reload and probe take three each, so the hold begins with the
    // ninth of the twelve.
    const after = review(12);
    expect(after.filter((stage, i) => stage !== after[i - 1])).toEqual([
      'defend_fire',
      'defend_reload',
      'defend_probe',
      'defend_hold',
    ]);
  });

  test('marches on when a player sent it', () => {
    order({ stage: 'advance', task: 'advance', hold: false, explicit: true }, { x: 2500, y: 1170 });
    // The order has just let everybody arrive at the far goal; this puts them back near the enemy,
    // still with the march ahead.
    for (const a of members) a.x = CENTER.x;
    enemyAt(CENTER.x + 200);
    expect(review(3)).toEqual(['advance', 'advance', 'advance']);
  });

  test('stops on its own march, and goes on when the enemy has gone', () => {
    order({ stage: 'advance', task: 'advance', hold: false }, { x: 2500, y: 1170 });
    for (const a of members) a.x = CENTER.x;
    const enemy = enemyAt(CENTER.x + 200);
    expect(review(1)).toEqual(['defend_fire']);
    enemy.known = false;
    // Going on needs no stage to run out, unlike the winding down of a formation that holds.
    expect(review(1)).toEqual(['advance']);
    expect(f.defenseAnchor).toBeNull();
  });
});

test('the fixed strongpoints stop the left side, and not the right one whose they are', () => {
  setContacts(s, true);
  Object.assign(s.contacts[0], CENTER);
  const right = commandView(s, 1, [f]);
  right.units = s.units;
  // The right side has to come first: the review of the left one changes the stage of the same
  // formation.
  tactics(right);
  expect(f.stage).toBe('defend_hold');
  tactics(s);
  expect(f.stage).toBe('defend_fire');
});

test('a formation that has come to its goal holds there', () => {
  // The goal is the point where the formation already stands, so the first review finds it
  // fulfilled.
  order({ stage: 'advance', task: 'advance', orderTask: 'advance', hold: false, explicit: true });
  review(1);
  expect(f).toMatchObject({ task: 'defend', stage: 'defend_hold', hold: true, defenseAnchor: CENTER });
  expect(s.events.at(-1)?.type).toBe('formation_arrived');
});

// With `placedMarch` and the ordered shape, a centre close to the goal is not enough and the
// members must be at their stations. Those beyond the edge count as reached from the nearest place
// that can be entered.
test('a march to the edge of the field ends as near to it as its members can go', () => {
  const march = {
    stage: 'advance',
    task: 'advance',
    hold: false,
    explicit: true,
    placedMarch: true,
  } as const;
  order(march, { x: CENTER.x, y: 60 });
  review(1);
  expect(f.hold).toBe(true);
});

test.each(['hold', 'support'])(
  'a regiment that digs in on the march stays there with the tactic "%s"',
  (id) => {
    const tactics = { [`regiment:${f.number}:defend:primary`]: { id } };
    s.personalProfiles = { $local: { tactics, roster: {}, paint: null } };
    order({ stage: 'advance', task: 'advance', hold: false, explicit: true }, { x: 2500, y: 1170 });
    for (const a of members) a.x = CENTER.x;
    review(1);
    issue(s, 'defend', '口袋');
    // Taken before the reviews, so a formation that drifted on toward the old goal would fail the
    // comparison.
    const anchor = centroid(s, f);
    review(3);
    expect(f.stationOrigin).toMatchObject(anchor);
  },
);

test('a drawn march goes from bend to bend, and a few stragglers do not hold it up', () => {
  const points = [CENTER, { x: 2000, y: 1170 }, { x: 2000, y: 1700 }];
  order({ stage: 'advance', task: 'advance', hold: false, explicit: true, marchRoute: { points, index: 0 } });
  // Five of eight are near, one short of the 6 needed. The mean offset doesn't help either: 3 *
  // 400 / 8 = 150 is more than the 65 allowed at a bend.
  for (const a of members.slice(0, 3)) a.x -= 400;
  review(1);
  expect(f.marchRoute?.index).toBe(0);
  // The sixth member makes the three quarters, and two stragglers no longer count.
  arrive(members.slice(0, 1));
  review(1);
  expect(f.marchRoute?.index).toBe(1);
  // Some play is left because the goal is the command centre computed for the bend, not the drawn
  // point itself.
  expect(Math.hypot((f.goal?.x ?? 0) - 2000, (f.goal?.y ?? 0) - 1170)).toBeLessThan(20);
});

test('a march arrives also when soldiers stay behind with another vehicle on the way', () => {
  order({ stage: 'advance', task: 'advance', hold: false, explicit: true, placedMarch: true });
  const late = members.slice(6);
  for (const a of late) {
    a.x -= 400;
    // A goal at their own feet makes them idle rather than on the way, so no journey of their own
    // would bring them back.
    a.goal = { x: a.x, y: a.y };
  }
  review(1);
  expect(f.hold).toBe(false);
  arrive(late);
  review(1);
  expect(f.hold).toBe(true);
});

test('whoever is left behind by a regiment that digs in comes after it', () => {
  s.personalProfiles = { $local: { tactics: {}, roster: {}, paint: null } };
  f.explicit = true;
  review(1);
  const [a] = members;
  arrive(members);
  a.x -= 400;
  a.goal = { x: a.x, y: a.y };
  review(1);
  // Sending a member after the others also writes the goal of his route back as his station, hence
  // the two are equal.
  expect(a.goal).toEqual(a.formationStation);
});

test('a stranded member is sent after the column, but not every second', () => {
  order({ stage: 'advance', task: 'advance', hold: false, explicit: true });
  const [a] = members;
  a.x -= 400;
  const asked = [1, 2, 3, 4].map(() => {
    s.elapsed++;
    // Wipes the path each second, so a path found afterwards shows that a new route was requested
    // in this very call.
    Object.assign(a, { path: [], pathIndex: 0 });
    // Seven settled members are less than 7.2, so the march has not arrived.
    expect(marchProgress(s, f, members, true)).toBe(false);
    return a.path.length > 0;
  });
  // The first request goes out at once and sets the next one 3 seconds later, which is the fourth
  // call.
  expect(asked).toEqual([true, false, false, true]);
});

test('a formation that shuns battle flees from the nearest enemy in sight, and then returns', () => {
  order({ stage: 'defend_hold', task: 'defend', hold: true, shape: '避战', orderShape: '避战' });
  const enemy = enemyAt(CENTER.x + 300);
  // Farther away than the first enemy, so it doesn't turn the flight around, even though the
  // refuge lies on its side.
  enemyAt(CENTER.x - 900);
  review(1);
  expect(f).toMatchObject({ evading: true, stage: 'rush' });
  // A precision of -2 allows a difference of 50, as the refuge is moved to the nearest place open
  // to vehicles.
  expect(f.evasionGoal?.x).toBeCloseTo(CENTER.x - 600, -2);
  const { evasionGoal } = f;
  enemy.x += 20;
  review(1);
  // Compares identity: the small shift of the enemy must not even replace the goal object.
  expect(f.evasionGoal).toBe(evasionGoal);
  enemy.known = false;
  review(1);
  expect(f).toMatchObject({ evading: false, stage: 'defend_hold' });
});

test('defenders in motion keep trading places, each after 5 to 10 seconds', () => {
  order({ stage: 'defend_hold', task: 'defend', hold: true, shape: '运动', orderShape: '运动' });
  const moves = members.map(() => 0);
  for (let second = 0; second < 60; second++) {
    const before = members.map((a) => a.nextDefenseMove);
    // A new `nextDefenseMove` after the review stands for one move of that member.
    review(1);
    members.forEach((a, i) => {
      if (a.nextDefenseMove !== before[i]) moves[i]++;
    });
  }
  for (const count of moves) {
    // In 60 seconds, pauses of 10 give 6 moves and pauses of 5 give 12.
    expect(count).toBeGreaterThanOrEqual(6);
    expect(count).toBeLessThanOrEqual(12);
  }
});
