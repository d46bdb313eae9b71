/*
 * Checks the course of a reinforcement wave on a fresh battle: when waves come, which formation
 * they follow, how they merge and take stations, and how numbers are given out. The tests don't
 * wait for units to march. They set positions, deaths and flags directly and then call the joining
 * or placing step once, so each result belongs to that step. Distances are chosen to fall just
 * inside or well outside the limits in the joining code.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import type { Actor, BattleState, Formation } from '../../records/battleTypes';
import { mapClick } from '../orders/mapClick';
import { updateOrphans } from '../squads/orphanFormations';
import { BASES } from '../state/battleTables';
import { create } from '../state/createBattle';
import { centroid, formationMembers, livingMembers } from '../state/forces';
import { assignFormation } from '../stations/formationStations';
import { selectFormation } from '../stations/orderPreviews';
import { formation } from '../testing/openedBattle';
import {
  claimFormationNumber,
  settleReinforcementJoining,
  updateReinforcementJoining,
} from './joinFormation';
import { fillReinforcementSlots } from './placeArrivals';
import { reinforce, updateReinforcementClocks } from './waveClocks';

let s: BattleState;

beforeEach(() => {
  s = create();
  s.phase = 'running';
  s.faction = 'china';
});

function arrivalGroups(): Formation[] {
  return s.formations.filter((f) => f.incoming);
}

/**
 * Moves the units only; their goals and stations stay as they were, which lets a test tear a unit
 * away from its place.
 */
function put(units: readonly Actor[], x: number, y: number): void {
  for (const u of units) Object.assign(u, { x, y });
}

function waveTimes(seconds: number): number[] {
  const times: number[] = [];
  for (let i = 0, batch = s.batchId; i < seconds * 10; i++) {
    s.elapsed += 0.1;
    updateReinforcementClocks(s, 0.1);
    // A wave shows as a rise of the batch number within one tick of 0.1 seconds. Rounding to
    // tenths removes the error that adding 0.1 builds up.
    if (s.batchId > batch) times.push(Math.round(s.elapsed * 10) / 10);
    batch = s.batchId;
  }
  return times;
}

describe('waves', () => {
  it('come every 100 seconds, in 2030 every 120, and keep their way when the era changes', () => {
    s.eraChoices = ['cross', 'cross'];
    expect(waveTimes(250)).toEqual([100, 200]);
    expect(s.nextReinforcement).toBeCloseTo(300);
    s.techUnlocked[0] = true;
    // At 250 seconds the third wave is half way through its 100 seconds. The remaining half now
    // counts as 60 of 120, which gives 310, and the next follows a full 120 later.
    expect(waveTimes(200)).toEqual([310, 430]);
    expect([s.batchId, s.modernBatches]).toEqual([4, [2, 0]]);
  });

  it('end when the supply is used up', () => {
    s.eraChoices = ['1970', '1970'];
    s.deploymentLimits.modernWaves = 1;
    expect(waveTimes(250)).toEqual([100]);
    expect(reinforce(s)).toBe(false);
  });
});

it('a wave that finds nobody left is the main formation, with a number again', () => {
  // The deaths come in two steps, with updateOrphans after each: first only the infantry of main_1
  // is left, then nobody. The formation is to survive this without a number.
  for (const u of s.units) u.alive = u.formationId === 'main_1' && u.type === 'infantry';
  updateOrphans(s);
  for (const u of s.units) u.alive = false;
  updateOrphans(s);
  expect(s.formations.map(({ number }) => number)).toEqual([null]);
  expect(reinforce(s)).toBe(true);
  updateOrphans(s);
  expect(s.formations.map(({ id, number }) => [id, number])).toEqual([['main_1', 1]]);
});

describe('a wave', () => {
  let group: Formation;
  let arrivals: Actor[];

  beforeEach(() => {
    expect(reinforce(s)).toBe(true);
    [group] = arrivalGroups();
    arrivals = livingMembers(s, group);
  });

  it('marches to the formation with the lowest number, and follows it', () => {
    expect(arrivals.map((u) => u.type).filter((type) => type === 'vehicle')).toHaveLength(20);
    // Two regiments of sixty make up one wave.
    expect(arrivals).toHaveLength(120);
    const recipient = formation(s, 'main_1');
    expect(group).toMatchObject({ reinforcementTargetId: 'main_1', number: null, incoming: true });
    // With all members on one point the centroid is exactly that point, so the goal can be
    // compared without tolerance.
    put(livingMembers(s, recipient), 2000, 900);
    updateReinforcementJoining(s);
    expect(group.goal).toEqual({ x: 2000, y: 900 });
  });

  it('of a player joins a formation of his, whoever has lower numbers beside him', () => {
    // Only wing_3 belongs to the wave's player, so the wave has to pass over main_1 in spite of
    // its lower number.
    for (const f of s.formations) f.networkOwner = f.id === 'wing_3' ? 'b' : 'a';
    group.networkOwner = 'b';
    updateReinforcementJoining(s);
    expect(group.goal).toEqual(centroid(s, formation(s, 'wing_3')));
    formation(s, 'wing_3').networkOwner = 'a';
    put(arrivals, group.goal?.x ?? 0, group.goal?.y ?? 0);
    updateReinforcementJoining(s);
    // The wave stands right at wing_3, yet its player has no formation left to receive it, so it
    // must not merge.
    expect(arrivalGroups()).toEqual([group]);
  });

  it('gives a number again to the main formation that lost it with its last vehicle', () => {
    const recipient = formation(s, 'main_1');
    const settled = s.units.filter((u) => !arrivals.includes(u));
    for (const u of settled) u.alive = u.formationId === 'main_1' && u.type === 'infantry';
    updateOrphans(s);
    expect(recipient.number).toBeNull();
    for (const u of settled) u.alive = false;
    updateOrphans(s);
    // The wave has not moved towards main_1; it merges at once because a recipient without living
    // members needs no approach.
    updateReinforcementJoining(s);
    updateOrphans(s);
    expect(livingMembers(s, recipient)).toHaveLength(120);
    expect(recipient.number).toBe(1);
  });

  it('merges when it has caught up, and fills the places of the fallen', () => {
    const recipient = formation(s, 'main_1');
    assignFormation(s, recipient, { x: 1500, y: 1100 });
    // Everybody is set on his goal, so the formation stands in its stations before the losses.
    for (const u of livingMembers(s, recipient)) put([u], u.goal.x, u.goal.y);
    const fallen = livingMembers(s, recipient)
      .filter((u) => u.type === 'vehicle')
      .slice(0, 3);
    const places = fallen.map((u) => u.formationStation ?? u);
    for (const u of fallen) u.alive = false;
    const { x, y } = centroid(s, recipient);
    // 150 from the centre is inside the merge distance of 200, so a single update is enough.
    put(arrivals, x - 150, y);
    updateReinforcementJoining(s);

    expect(arrivalGroups()).toEqual([]);
    expect(arrivals.every((u) => u.formationId === 'main_1' && u.formationStation)).toBe(true);
    const successors = arrivals.filter((u) => u.filledStationOf);
    // Equal sorted lists mean that each fallen vehicle has exactly one successor and that no other
    // arrival claims a station.
    expect(successors.map((u) => u.filledStationOf).sort()).toEqual(fallen.map((u) => u.id).sort());
    for (const place of places) {
      const nearest = Math.min(
        ...successors.map(({ goal }) => Math.hypot(goal.x - place.x, goal.y - place.y)),
      );
      // The search around a station ends at 8 times the root of 195, about 111.7.
      expect(nearest).toBeLessThan(112);
    }
    const vehicles = livingMembers(s, recipient).filter((u) => u.type === 'vehicle');
    for (const a of vehicles) {
      for (const b of vehicles) {
        const gap = Math.hypot(a.goal.x - b.goal.x, a.goal.y - b.goal.y);
        // Pairs of settled vehicles are left out, since their spacing comes from assignFormation
        // and not from the placing of arrivals.
        if (a !== b && arrivals.includes(a)) expect(gap).toBeGreaterThanOrEqual(38.9);
      }
    }
  });

  it('finds its places beside its barracks, where everybody can come to, and not in it', () => {
    const recipient = formation(s, 'main_1');
    // At 300 from the barracks, part of the formation's surroundings falls within the 220 where no
    // station may lie.
    assignFormation(s, recipient, { x: BASES[0].x + 300, y: BASES[0].y });
    for (const u of livingMembers(s, recipient)) put([u], u.goal.x, u.goal.y);
    const { x, y } = centroid(s, recipient);
    put(arrivals, x, y);
    updateReinforcementJoining(s);
    // A goal that differs from the station would mean that the route ends short of it and the
    // vehicle could never settle there.
    for (const u of arrivals) if (u.type === 'vehicle') expect(u.goal).toEqual(u.formationStation);
  });

  it('settles in one by one as its members reach their places', () => {
    const recipient = formation(s, 'main_1');
    const { x, y } = centroid(s, recipient);
    put(arrivals, x, y);
    updateReinforcementJoining(s);
    put(arrivals, BASES[0].x, BASES[0].y);
    // The update above may already have settled some of them, so all are put back on the way, far
    // from their stations.
    for (const u of arrivals) u.reinforcementJoining = true;
    const [first] = arrivals;
    const station = first.formationStation ?? first;
    // 50 is just inside the 55 at which a unit counts as having reached its station.
    put([first], station.x + 50, station.y);
    settleReinforcementJoining(s);
    expect(first.reinforcementJoining).toBe(false);
    expect(arrivals[1].reinforcementJoining).toBe(true);
    expect(formationMembers(s, recipient)).not.toContain(arrivals[1]);
  });

  it('is called to the new goal when its formation is sent on before it has caught up', () => {
    const { x, y } = centroid(s, formation(s, 'main_1'));
    put(arrivals, x, y);
    updateReinforcementJoining(s);
    put(arrivals, BASES[0].x, BASES[0].y);
    // They belong to main_1 by now but count as still on the way, the state in which the new order
    // has to reach them.
    for (const u of arrivals) u.reinforcementJoining = true;
    selectFormation(s, 'main_1');
    mapClick(s, 2600, 1100, { command: 'advance' });
    settleReinforcementJoining(s);
    for (const u of arrivals) expect(u.goal.x).toBeGreaterThan(1500);
  });

  it('takes part in the march that its formation is on, so that this can end', () => {
    const recipient = formation(s, 'main_1');
    Object.assign(recipient, { explicit: true, placedMarch: true, goal: { x: 2000, y: 1100 } });
    assignFormation(s, recipient);
    const { x, y } = centroid(s, recipient);
    put(arrivals, x, y);
    updateReinforcementJoining(s);
    const joined = arrivals.filter((u) => !u.reinforcementJoining);
    // Guards the loop below, which would pass without checking anything if nobody had settled.
    expect(joined.length).toBeGreaterThan(100);
    for (const u of joined) {
      expect(u.commandActive).toBe(true);
      // Once settled on a march, a soldier too is routed to his own station instead of following
      // his vehicle.
      expect(u.formationStation).toEqual(u.goal);
    }
  });

  it('without vehicles stays on its own', () => {
    for (const u of arrivals) if (u.type === 'vehicle') u.alive = false;
    const { x, y } = centroid(s, formation(s, 'main_1'));
    // Placed at the centre of main_1, so distance can't be what keeps them from merging.
    put(arrivals, x, y);
    updateReinforcementJoining(s);
    expect(arrivalGroups()).toEqual([group]);
  });

  it('becomes a formation of its own when the player selects it', () => {
    selectFormation(s, group.id);
    // The living formations beside it hold 1 to 5, so the lowest free number is 6, and both counts
    // rise with it.
    expect(group).toMatchObject({ incoming: false, number: 6 });
    expect(arrivals.some((u) => u.reinforcementJoining)).toBe(false);
    expect([s.count, s.eraGroups['1970'].count]).toEqual([6, 6]);
  });
});

it('joins a formation that has nobody left directly', () => {
  for (const u of s.units) u.alive = false;
  reinforce(s);
  expect(arrivalGroups()).toEqual([]);
  expect(livingMembers(s, formation(s, 'main_1'))).toHaveLength(120);
  // Nobody is left to catch up with, so the arrivals count as settled from the start.
  expect(s.units.some((u) => u.reinforcementJoining)).toBe(false);
});

it('gives out the lowest number that no living formation has', () => {
  const f = formation(s, 'wing_5');
  const emptied = formation(s, 'wing_2');
  for (const u of livingMembers(s, emptied)) u.alive = false;
  expect(claimFormationNumber(s, f)).toBe(2);
  // Number 1 is held by the living, number 2 only by the dead, who lose it so that no two
  // formations share a number.
  expect([f.number, emptied.number]).toEqual([2, null]);
});

it('keeps arrivals behind a joint line that was drawn aslant', () => {
  const f = formation(s, 'main_1');
  f.jointSector = { id: 'main_1', index: 0, lineX: 1500, startY: 800, endY: 1400, centerY: 1100 };
  f.jointTransform = { originX: 1500, originY: 1100, x: 2000, y: 1100, heading: Math.PI / 2, scale: 1 };
  f.stage = 'defend_hold';
  f.stationOrigin = { x: 2000, y: 1050, heading: 0 };
  const members = livingMembers(s, f);
  // Twelve present members serve as arrivals, since placing expects units that already carry the
  // formation's id.
  const arriving = members.splice(0, 12);
  fillReinforcementSlots(s, f, arriving);
  for (const u of arriving) {
    expect(u.jointHome).toEqual(u.formationStation);
    // In the line's frame x may reach 1485, 15 behind the line at 1500. Turned by a quarter about
    // (2000, 1100), that becomes y = 1085. The sector from 808 to 1392 becomes 292 to either side
    // of x = 2000. The thousandth allows for rounding.
    expect(u.formationStation?.y).toBeLessThanOrEqual(1085.001);
    expect(Math.abs((u.formationStation?.x ?? 0) - 2000)).toBeLessThanOrEqual(292.001);
  }
});
