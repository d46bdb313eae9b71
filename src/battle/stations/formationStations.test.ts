/*
 * Runs whole orders on an opened battle and looks at the stations that come out, since shape,
 * facing, cover and distance only show their combined effect there. Most tests change a formation
 * by hand, call `assignFormation` and read `stationSlots`, which each call that opens stations
 * fills anew. The last groups try the placing helpers alone and compare the preview of an order
 * with its outcome.
 */
import { describe, expect, test } from 'vitest';
import type { Point } from '../../records/battleTypes';
import { HEIGHT, WIDTH } from '../../rules/battlefield/battlefieldLayout';
import { mapClick } from '../orders/mapClick';
import { formation, membersOf, openedBattle } from '../testing/openedBattle';
import { assignFormation } from './formationStations';
import { formationPreview, selectFormation } from './orderPreviews';
import { commandCenter, coverPosition, fitShield } from './stationPlacement';

/**
 * Throws for a member without a station, so that a missing one fails the test by name and not as a
 * strange coordinate.
 */
function stationOf(u: { formationStation?: Point | null }): Point {
  if (!u.formationStation) throw new Error('no station');
  return u.formationStation;
}

describe('stations', () => {
  test('units keep their slots through the bends of a route, and deal them anew after a loss', () => {
    const s = openedBattle();
    const f = formation(s, 'main_1');
    const route = [
      { x: 1900, y: 1100 },
      { x: 2100, y: 1300 },
    ];
    // Measured from the goal and rounded, slots can be compared between two points of the route.
    const slots = (goal: Point) =>
      new Map(f.stationSlots.map(({ unitId, x, y }) => [unitId, [x - goal.x, y - goal.y].map(Math.round)]));
    s.inputMode = { kind: 'formation', id: f.id };
    mapClick(s, 2100, 1300, { command: 'advance', shape: '尖刺', route });
    const before = slots(f.goal ?? route[0]);

    const vehicles = membersOf(s, f).filter((u) => u.type === 'vehicle');
    // The points are copied before the loop, which overwrites the vehicles one by one. Trading
    // places would upset any deal that goes by where the vehicles stand now.
    const places = vehicles.map(({ x, y }) => ({ x, y })).reverse();
    vehicles.forEach((u, i) => {
      Object.assign(u, places[i]);
    });
    f.goal = commandCenter(route[1]);
    assignFormation(s, f);
    expect(slots(f.goal)).toEqual(before);

    vehicles[0].alive = false;
    // Without his entry, the comparison below is about the slots of the survivors and not about
    // the missing name.
    before.delete(vehicles[0].id);
    assignFormation(s, f);
    expect(slots(f.goal)).not.toEqual(before);
  });

  test('defenders keep their distance, even when they all come to one point', () => {
    const s = openedBattle();
    const f = formation(s, 'main_1');
    const members = membersOf(s, f);
    // No offsets at all: everybody wants the same point, and the distances come from the placing
    // of defenders alone.
    f.heldOffsets = Object.fromEntries(members.map((u) => [u.id, { x: 0, y: 0 }]));
    Object.assign(f, { shape: '保持', stage: 'defend_hold', openingOrder: false, hold: true });
    assignFormation(s, f, { x: 1800, y: 1200 });
    const { stationSlots: slots } = f;
    for (let i = 0; i < slots.length; i++) {
      for (let j = 0; j < i; j++) {
        // Radii of 18 and 5 with a gap of 3: two vehicles stand at least 39 apart, a vehicle and a
        // soldier 26, two soldiers 13.
        const room = (slots[i].type === 'vehicle' ? 18 : 5) + (slots[j].type === 'vehicle' ? 18 : 5) + 3;
        expect(Math.hypot(slots[i].x - slots[j].x, slots[i].y - slots[j].y)).toBeGreaterThanOrEqual(room);
      }
    }
    // The stations have spread beyond the shape's own size, and the area must have grown with
    // them.
    const reach = Math.max(...slots.map((slot) => Math.abs(slot.y - 1200)));
    expect(Math.max(f.area?.rx ?? 0, f.area?.ry ?? 0)).toBeGreaterThan(reach);
  });

  test('a formation that is put back on its stations keeps every place, turned with its facing', () => {
    const s = openedBattle();
    const f = formation(s, 'main_1');
    // In this stage nobody seeks cover, which would pull places off the shape before they are
    // recorded. With the opening order off, the facing set here can take effect.
    Object.assign(f, { shape: '口袋', stage: 'defend_fire', openingOrder: false, defenseFacing: 0 });
    assignFormation(s, f, { x: 1800, y: 1200 });
    // Copied, so that the later assignment can't alter what it is compared with.
    const before = f.stationSlots.map((slot) => ({ ...slot }));
    f.defenseFacing = Math.PI / 2;
    assignFormation(s, f, { x: 2000, y: 1200 }, true);
    let kept = 0;
    f.stationSlots.forEach((slot, i) => {
      expect(slot.unitId).toBe(before[i].unitId);
      // A quarter turn takes an offset (x, y) to (-y, x) around the new centre: a slot at (1840,
      // 1200) belongs at (2000, 1240).
      const x = 2000 - (before[i].y - 1200);
      const y = 1200 + (before[i].x - 1800);
      if (Math.hypot(slot.x - x, slot.y - y) < 0.01) kept++;
      expect((slot.defenseHeading ?? 0) - (before[i].defenseHeading ?? 0)).toBeCloseTo(Math.PI / 2);
    });
    // A few may miss their place, because even a kept one is moved when it is crowded or
    // impassable on the new ground.
    expect(kept).toBeGreaterThan(f.stationSlots.length * 0.95);
  });

  test('two wings take whole squads in turn', () => {
    const s = openedBattle();
    const f = formation(s, 'main_1');
    const wings = [
      { x: 1800, y: 800 },
      { x: 1800, y: 1600 },
    ];
    // The goal lies halfway between the wings, so y 1200 tells below which wing a member got.
    assignFormation(s, f, { x: 1800, y: 1200 }, false, wings);
    const side = new Map(membersOf(s, f).map((u) => [u.id, stationOf(u).y < 1200]));
    const vehicles = membersOf(s, f).filter((u) => u.type === 'vehicle');
    const north = vehicles.filter((u) => side.get(u.id)).length;
    // Seven vehicles may split into four and three: 2 * 4 - 7 is 1.
    expect(Math.abs(2 * north - vehicles.length)).toBeLessThanOrEqual(1);
    for (const u of membersOf(s, f)) {
      // Soldiers whose vehicle isn't among the members form squads of their own and are passed
      // over.
      if (u.escortId && side.has(u.escortId)) expect(side.get(u.id)).toBe(side.get(u.escortId));
    }
  });

  test('an empty formation gets no stations and no error', () => {
    const s = openedBattle();
    const f = formation(s, 'main_1');
    for (const u of membersOf(s, f)) u.alive = false;
    assignFormation(s, f);
    expect(f.stationSlots).toEqual([]);
  });
});

describe('placing a shape', () => {
  // Two opposite corners are enough to give a shape its extent, here twice `half` each way.
  const box = (half: number) => [
    { x: half, y: half, sector: 0, role: '', pace: 1 },
    { x: -half, y: -half, sector: 0, role: '', pace: 1 },
  ];

  test('a shield is moved off the edge, and shrunk only when it is larger than the map', () => {
    // A half width of 200 and a margin of 35 put the centre at 235; y has room and stays.
    expect(fitShield({ x: 50, y: 1000 }, 0, box(200))).toEqual({ x: 235, y: 1000, scale: 1 });
    const huge = fitShield({ x: 50, y: 50 }, 0, box(HEIGHT));
    // The margin of 35 counts on both sides, hence 70, and the shape spans twice the height. With
    // no room to spare, its centre ends in the middle.
    expect(huge.scale).toBeCloseTo((HEIGHT - 70) / (2 * HEIGHT));
    expect(huge.y).toBeCloseTo(HEIGHT / 2);
    // Without offsets there is no extent to divide by, and the scale stays 1.
    expect(fitShield({ x: WIDTH, y: 900 }, 0, []).scale).toBe(1);
  });

  test('cover is natural beside a building and dug in the open', () => {
    // Rests on the map's layout: a building has to stand near this point, and none near the next.
    expect(coverPosition({ x: 1060, y: 700 }, 'infantry').natural).toBe(true);
    const open = coverPosition({ x: 800, y: 1800 }, 'infantry');
    expect(open).toMatchObject({ natural: false });
  });
});

describe('selecting and previewing', () => {
  test('the preview shows the stations that the order gives', () => {
    const s = openedBattle();
    const f = formation(s, 'wing_2');
    for (const shape of ['强盾', '保持', '口袋'] as const) {
      // So close to the left edge, a shield has to be moved inwards, and the preview must move it
      // by as much as the order does.
      const preview = formationPreview(s, f.id, { x: 120, y: 2300 }, 1, shape, 1.2, 7);
      s.inputMode = { kind: 'formation', id: f.id };
      mapClick(s, 120, 2300, { command: 'advance', heading: 1, shape, pocketScale: 1.2 });
      // Matched by unit, since the preview needn't list members in the order of the slots.
      const stations = new Map(f.stationSlots.map((slot) => [slot.unitId, slot]));
      expect(preview).toHaveLength(stations.size);
      for (const { id, x, y } of preview) {
        expect(stations.get(id)?.x).toBeCloseTo(x);
        expect(stations.get(id)?.y).toBeCloseTo(y);
      }
    }
    expect(formationPreview(s, 'nobody', { x: 0, y: 0 }, 0, '保持')).toEqual([]);
  });

  test('a selected formation gets the next tap; an officer keeps his', () => {
    const s = openedBattle();
    const f = formation(s, 'wing_2');
    expect(() => selectFormation(s, 'nobody')).toThrow('Unknown formation');
    expect(selectFormation(s, f.id)).toBe(true);
    expect(s.inputMode).toEqual({ kind: 'formation', id: f.id });
    f.officerId = 2;
    // An officer's formation is refused with false, whereas an unknown id is an error.
    expect(selectFormation(s, f.id)).toBe(false);
  });
});
