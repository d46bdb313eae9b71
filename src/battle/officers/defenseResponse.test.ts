/*
 * Asks each officer in turn for his defence duty in small hand-built situations. As each works out
 * the whole distribution for himself, the answers must fit together, and the tests therefore
 * compare them side by side. The helpers fill the shared lists, which are emptied before each
 * test, and `responses` answers in the order in which formations were added.
 */
import { beforeEach, expect, test } from 'vitest';
import type {
  Actor,
  BattleState,
  Formation,
  MapSignal,
  OfficerIntent,
  OfficerPlan,
  Point,
} from '../../records/battleTypes';
import { cleanOfficers } from '../../rules/loadout/cleanLoadout';
import { officerDefenseResponse } from './defenseResponse';
import type { KnownSite } from './officerOverview';

/**
 * All five have the top level and every strategy, so that the differences between them come from
 * place, strength and the strategy they follow.
 */
const officers = cleanOfficers(
  Array.from({ length: 5 }, () => ({ level: 6, unlocked: 6, strategies: Array(6).fill(true) })),
);
const front: MapSignal = { kind: 'front', x: 1000, y: 1000, endX: 1000, endY: 2000 };
const lab = { id: 'west_1', x: 1000, y: 1000, friendly: true, owner: 0, health: 100 } as KnownSite;

let s: BattleState;
let allies: Formation[];
let enemies: Actor[];

beforeEach(() => {
  s = { units: [], enemies: [], supportUnits: [], bases: [] } as unknown as BattleState;
  allies = [];
  enemies = [];
});

/** An officer's formation, attacking unless told otherwise. */
function formation(officerId: number, at: Point, size: number, data: Partial<Formation> = {}): Formation {
  const f = { id: `f${officerId}`, officerId, officerStrategy: 3, task: 'rush', hold: false, ...data };
  // All members stand on one point, which is therefore also the centre of the formation.
  for (let i = 0; i < size; i++) s.units.push({ ...at, formationId: f.id, alive: true } as Actor);
  allies.push(f as Formation);
  return f as Formation;
}

function threat(id: string, at: Point, size: number, data: Partial<Actor> = {}): void {
  // Ids are the group's name and a counter, so the first enemy of "wolves" is wolves0, the one
  // that the duties name as target.
  for (let i = 0; i < size; i++) enemies.push({ id: `${id}${i}`, formationId: id, ...at, ...data } as Actor);
}

/** What each officer answers when he is asked, in the order of the formations. */
function responses(signals: MapSignal[] = [], labs: KnownSite[] = []) {
  return allies.map((f) => {
    // Only the strategy is filled in, because it is all that the tested function reads from a
    // plan.
    const plan = { strategy: f.officerStrategy } as OfficerPlan;
    return officerDefenseResponse(s, f, plan, { allies, enemies, labs, signals }, officers);
  });
}

test('an officer guards the middle of a quiet front line', () => {
  formation(1, { x: 500, y: 1500 }, 5);
  // Without a drawn line there is nothing to guard; with it, the officer waits halfway between y
  // 1000 and 2000, without a target.
  expect(responses()).toEqual([null]);
  expect(responses([front])).toEqual([
    { kind: 'front', lineId: 'front:1000:1000:1000:2000', targetId: null, goal: { x: 1000, y: 1500 } },
  ]);
});

test('a pressed front line calls officers in until they are as many as the attackers', () => {
  formation(1, { x: 900, y: 1500 }, 6);
  formation(2, { x: 300, y: 1200 }, 4);
  formation(3, { x: 500, y: 1200 }, 4);
  formation(4, { x: 100, y: 1200 }, 4);
  threat('wolves', { x: 1300, y: 1200 }, 12);
  const duty = { kind: 'front', targetId: 'wolves0', goal: { x: 1000, y: 1200 } };
  // Against 12 attackers the first two officers bring 6 and 4, which is not enough. The third
  // makes it 14, so the fourth keeps to his plan. They meet the attack on the line itself, level
  // with the enemy.
  expect(responses([front])).toMatchObject([duty, duty, duty, null]);
});

test('a position that is held keeps its holder and gets one officer for each further attacker', () => {
  const anchor = { x: 1000, y: 1000 };
  // The held position acts as a line of its own, named after the holder's formation.
  formation(1, anchor, 5, { officerStrategy: 2, hold: true, task: 'defend', defenseAnchor: anchor });
  formation(2, { x: 2000, y: 1000 }, 5);
  formation(3, { x: 2200, y: 1000 }, 5);
  formation(4, { x: 2400, y: 1000 }, 5);
  ['a', 'b', 'c'].forEach((id, i) => {
    threat(id, { x: 1100 + i * 100, y: 1000 }, 1);
  });
  const [holder, second, third, fourth] = responses();
  // The holder faces the first attacker under his own plan and so gets no extra duty; b and c take
  // one helper each, and nobody is left for the fourth.
  expect([holder, fourth]).toEqual([null, null]);
  expect(second).toEqual({ kind: 'front', lineId: 'anchor:f1', targetId: 'b0', goal: anchor });
  expect(third).toMatchObject({ targetId: 'c0' });

  // On arrival the helper still has his duty.
  const resume = { strategy: 3 } as OfficerPlan;
  // While on duty an officer is judged by the strategy he will resume. Standing on the anchor with
  // a defend task, he must get the same answer again, or he would leave as soon as he arrived.
  Object.assign(allies[1], { officerDefenseResponse: { ...second, resume }, task: 'defend' });
  for (const u of s.units) if (u.formationId === 'f2') Object.assign(u, anchor);
  expect(responses()[1]).toEqual(second);
});

test('a laboratory gets the nearest officers that are strong enough together, the lower number first', () => {
  formation(3, { x: 1500, y: 1000 }, 4);
  formation(2, { x: 500, y: 1000 }, 3);
  formation(1, { x: 3000, y: 1000 }, 9);
  // The nearest and strongest by far, but with strategy 0 he is not called.
  formation(4, { x: 1100, y: 1000 }, 9, { officerStrategy: 0 });
  threat('raiders', { x: 1000, y: 1100 }, 5);
  const duty = { kind: 'lab', labId: 'west_1', targetId: 'raiders0', goal: { x: 1000, y: 1100 } };
  // Officers 2 and 3 are equally far from the raiders. Either alone, with 3 or 4 units, is too
  // weak against 5, so both go; officer 1 would be strong enough but is much further away.
  expect(responses([], [lab])).toMatchObject([duty, duty, null, null]);
  // That is 401 from the laboratory instead of 100, and the raiders no longer call anybody.
  for (const enemy of enemies) enemy.y = 1401;
  expect(responses([], [lab])).toEqual([null, null, null, null]);
});

test('barracks and guns are defended against fighters only', () => {
  s.bases = [
    { id: 'base_0', team: 0, x: 500, y: 1000, active: true, capturedBy: null },
  ] as BattleState['bases'];
  s.supportUnits = [{ id: 'A1', type: 'artillery', x: 600, y: 1000, alive: true } as Actor];
  formation(1, { x: 2000, y: 1000 }, 5);
  threat('riders', { x: 1000, y: 1000 }, 2, { role: 'recon_vehicle' });
  expect(responses()).toEqual([null]);
  // These join the same group, which now has two fighters besides its two reconnaissance vehicles,
  // and that makes it count as a threat.
  threat('riders', { x: 1000, y: 1000 }, 2);
  // The gun is 400 from the enemy and the barracks 500; the duty names the gun.
  expect(responses()).toMatchObject([{ kind: 'asset', assetId: 'A1', assetType: 'artillery' }]);
});

test('a free officer covers the commander on the side of his number', () => {
  const intent = { goal: { x: 3000, y: 1000 }, command: 'rush' } as OfficerIntent;
  formation(6, { x: 1000, y: 1000 }, 5, { officerIntent: intent });
  formation(3, { x: 1400, y: 1000 }, 5);
  threat('ambush', { x: 1300, y: 1000 }, 5);
  // The enemy is 300 from the commander, within the 450 that call for cover. The commander heads
  // along x, and number 3 is odd, so the goal lies 180 to the positive side, at y 1180; an even
  // number would give 820.
  expect(responses()).toEqual([null, { kind: 'commander', targetId: 'f6', goal: { x: 1300, y: 1180 } }]);
});
