/*
 * Checks how soldiers bring charges to buildings and how they attack armour at close quarters.
 * Some cases run only unitFire, once or through a small clock of their own, so soldiers stay where
 * the test puts them and waits can be measured closely. The barracks case and the one with a
 * vehicle off the grid run the whole battle step instead, because there the soldiers have to walk
 * to their target.
 */
import { describe, expect, it, test } from 'vitest';
import type { Actor, BattleState, Lab } from '../../records/battleTypes';
import { step } from '../match/battleStep';
import { setNavigationProfile } from '../motion/navigationSwitches';
import { emptyMatch, field } from '../testing/smallMatch';
import { unitFire } from './unitFire';

/** A laboratory of the right side, and soldiers of the left who know it. */
function assault(distances: readonly number[]): { s: BattleState; lab: Lab; squad: Actor[] } {
  const s = emptyMatch();
  const lab = s.research[3];
  Object.assign(lab, { status: 'researching', known: true });
  const squad = distances.map((distance) => field(s, 0, { x: lab.x - distance, y: lab.y }));
  return { s, lab, squad };
}

function fight(s: BattleState, seconds: number): void {
  // The small allowance absorbs the rounding that many additions of 0.05 pile up; without it a
  // fight could run one step too long.
  for (const end = s.elapsed + seconds; s.elapsed < end - 1e-9; ) {
    s.elapsed += 0.05;
    unitFire(s);
  }
}

const chargesAt = (s: BattleState, id: string) =>
  s.projectiles.filter((p) => p.kind === 'demolition' && p.targetId === id).length;

describe('demolition', () => {
  it('calls the six nearest soldiers with charges', () => {
    // Index 1 has no charges and index 2 stands one past the call range of 1000, which leaves
    // exactly six, expected in order of distance and not of the list.
    const { s, lab, squad } = assault([900, 300, 1001, 400, 500, 600, 700, 800]);
    squad[1].charges = 0;
    unitFire(s);
    expect(lab.assaultSquad).toEqual([3, 4, 5, 6, 7, 0].map((i) => squad[i].id));
    expect(squad[3].demolition?.labId).toBe(lab.id);
    expect(squad[2].demolition).toBeUndefined();
  });

  it('waits for the squad at the wall, but no longer than eight seconds', () => {
    // The first man is within the 62 at which he can work; the second counts as able but stays at
    // 600, so one of the two needed has arrived.
    const { s, lab, squad } = assault([50, 600]);
    fight(s, 7.9);
    expect([lab.breachAt, chargesAt(s, lab.id)]).toEqual([undefined, 0]);
    fight(s, 0.3);
    // The signal is given just after eight seconds of waiting and lies two seconds ahead; zero
    // digits allow half a second for the steps in between.
    expect(lab.breachAt).toBeCloseTo(s.elapsed + 2, 0);
    fight(s, 2);
    expect(chargesAt(s, lab.id)).toBe(1);
    expect(lab.assaultCompleted).toEqual([squad[0].id]);
    expect(squad[0].reaction?.resumeGoal).toEqual({ x: lab.x - 50, y: lab.y });
  });

  it('begins two seconds after the last has arrived, and runs from the blast', () => {
    // Both count as arrived at once, since 50 and 60 are below 68, so the signal falls about two
    // seconds after the first step.
    const { s, lab, squad } = assault([50, 60]);
    const bystander = field(s, 0, { x: lab.x - 100, y: lab.y, charges: 0 });
    bystander.charges = 0;
    fight(s, 1.9);
    expect(chargesAt(s, lab.id)).toBe(0);
    fight(s, 0.3);
    expect(chargesAt(s, lab.id)).toBe(2);
    for (const a of [...squad, bystander]) {
      expect(a.reaction).toBeTruthy();
      // The run is aimed 170 from the centre; 150 leaves room for the search for a standing place.
      expect(Math.hypot(a.goal.x - lab.x, a.goal.y - lab.y)).toBeGreaterThan(150);
    }
  });

  it('is dropped by a soldier under fire, and by all when the building is out of sight', () => {
    const { s, lab, squad } = assault([300, 400]);
    fight(s, 0.1);
    const { x, y } = squad[1];
    // A reaction that lasts beyond the test makes the first soldier drop his job without being
    // sent home, while the second loses his through the lost sight and gets his old goal back.
    squad[0].reaction = { until: 99, resumeGoal: { x, y } };
    lab.known = false;
    fight(s, 0.1);
    expect(squad.map((a) => a.demolition)).toEqual([null, null]);
    expect(squad[1].goal).toEqual({ x, y });
  });
});

test.each([
  ['desktop', 'none'],
  ['desktop', 'spatial'],
  ['mobile-reserved', 'basic'],
  ['mobile-reserved', 'spatial'],
] as const)('soldiers and robot dogs blow up a barracks: %s, %s', (profile, mode) => {
  const s = emptyMatch();
  s.aiEnabled = false;
  setNavigationProfile(s, profile, mode);
  const [, base] = s.bases;
  const squad = [-90, 0, 90].map((aside) => field(s, 0, { x: base.x - 330, y: base.y + aside }));
  squad.push(field(s, 0, { x: base.x - 330, y: base.y + 150, era: '2030', escortSlot: 1, modernSlot: 1 }));
  // Makes sure that the fourth one really is a dog, or the test would pass with soldiers alone.
  expect(squad[3].modernRole).toBe('dog');
  // Somebody has to be left to win against.
  field(s, 1, { x: 300, y: 1100 });
  // Fewer than two charges left means that one has been planted.
  const hasPlanted = (a: Actor) => a.charges < 2;
  while (s.elapsed < 45 && !squad.every(hasPlanted)) step(s, 0.1);
  // Tells a squad that never got there within 45 seconds from one whose charges did nothing.
  expect(squad.every(hasPlanted)).toBe(true);
  // The last charge is still burning.
  for (const end = s.elapsed + 7; s.elapsed < end; ) step(s, 0.1);
  expect(base.health).toBeLessThan(base.maxHealth);
  expect(squad.every((a) => a.alive)).toBe(true);
});

describe('close assault on armour', () => {
  it.each<[slot: number, kind: string, reach: number]>([
    [1, 'grenade', 38],
    [3, 'demolition', 18],
  ])('by the soldier in slot %d is made with a %s from %d', (slot, kind, reach) => {
    const s = emptyMatch();
    const tank = field(s, 1, { type: 'vehicle', role: 'tank', x: 2100, y: 1200 });
    tank.known = true;
    // Two units outside the reach: in slot 1 he stands at 40 and the grenade needs 38. Moving him
    // by 4 below brings him to 36, just inside.
    const a = field(s, 0, { x: 2100 - reach - 2, y: 1200, escortSlot: slot });
    a.armorTargetId = tank.id;
    fight(s, 4);
    expect([s.projectiles.length, a.combatBehavior]).toEqual([0, 'approach_armor']);
    // Copied before the attack, because the assault that holds it is null afterwards.
    const home = { ...(a.armorAssault?.home ?? a) };
    a.x += 4;
    fight(s, 2.5);
    expect(s.projectiles.map((p) => [p.kind, p.targetId])).toEqual([[kind, tank.id]]);
    expect(a.armorAssault).toBeNull();
    // Afterwards he is either running away with his home as the goal to resume, or already on his
    // way there.
    expect(a.reaction?.resumeGoal ?? a.goal).toEqual(home);
  });

  it('brings a charge also to a vehicle between the cells of the route grid', () => {
    const s = emptyMatch();
    s.aiEnabled = false;
    field(s, 1, { type: 'vehicle', role: 'tank', x: 2120, y: 1500 }).nextShotAt = 99;
    // Without grenades only a charge is left to him, so the count of charges shows whether he got
    // there.
    const a = Object.assign(field(s, 0, { x: 2030, y: 1500 }), { grenades: 0 });
    while (s.elapsed < 8) step(s, 0.1);
    expect(a.charges).toBe(1);
  });

  it('is left to others by a soldier who has a target while his vehicle has none', () => {
    const s = emptyMatch();
    const tank = field(s, 1, { type: 'vehicle', role: 'tank', x: 2130, y: 1200 });
    const enemy = field(s, 1, { x: 2140, y: 1200 });
    tank.known = enemy.known = true;
    const a = field(s, 0, { x: 2000, y: 1200 });
    Object.assign(a, { armorTargetId: tank.id, targetId: enemy.id });
    unitFire(s);
    // Undefined and not null: the assault was never begun, rather than begun and dropped.
    expect(a.armorAssault).toBeUndefined();
    a.targetId = null;
    unitFire(s);
    expect(a.armorAssault?.targetId).toBe(tank.id);
  });
});
