/*
 * Compares `safePlan` with the ordinary planner: the same route where no core interferes, a detour
 * where one exists, and otherwise an empty plan that ends at the start. The cases for a blocked
 * goal reach that result by different ways through the search.
 */
import { describe, expect, test } from 'vitest';
import type { Point } from '../../records/battleTypes';
import type { MovementType } from '../../records/navigatorTypes';
import { navigator, plan } from '../battlefield/routePlanner';
import { contains, footprint, segmentClear, type Zone } from '../battlefield/zoneFootprints';
import { safePlan } from './safeRoutes';

const from = { x: 800, y: 1000 };
const goal = { x: 2000, y: 1000 };

/**
 * The flag alone makes a zone a core for `safePlan`; the radius given here is used whole, not
 * halved.
 */
function core(x: number, y: number, radius: number): Zone {
  return { ...footprint({ id: `${x}:${y}`, x, y, radius }), halfRadiusRule: true };
}

describe('a safe route', () => {
  test('is the ordinary one where no core is in its way', () => {
    const zone = { x: 1400, y: 1000, radius: 100 };
    // No zones, an unmarked zone right on the line, and a core 900 units to the side of it.
    for (const avoid of [[], [zone], [core(1400, 1900, 100)]]) {
      expect(safePlan(navigator(), from, goal, 'ghost', avoid)).toEqual(
        plan(navigator(), from, goal, 'ghost', avoid),
      );
    }
  });

  // From edge to edge, with gaps so narrow that the planner would rather cross a core.
  const wall = [400, 970, 1540, 2110].map((y) => core(1400, y, 250));

  // Centres 570 apart with radius 250 leave gaps of 70, or 62 after the pad of 4 on both sides.
  test.each<MovementType>(['ghost', 'infantry'])('leads a %s through a gap between cores', (type) => {
    const isClear = (points: Point[]) =>
      points.every((point, i) => wall.every((zone) => segmentClear(points[i - 1] ?? from, point, zone, 4)));
    // Without this the test could pass with no detour made at all.
    expect(isClear(plan(navigator(), from, goal, type, wall).points)).toBe(false);
    const route = safePlan(navigator(), from, goal, type, wall);
    expect(route).toMatchObject({ end: goal, reachable: true, blocked: false });
    expect(isClear(route.points)).toBe(true);
  });

  test('does not lead to a goal so close to a core that its cell lies in it', () => {
    // The goal is about 94 from the second centre, outside 83 + 4, so it is the planned last leg
    // that fails.
    const cores = [core(1160, 1038, 114), core(1101, 1305, 83)];
    const start = { x: 1656, y: 1664 };
    const route = safePlan(navigator(), start, { x: 1013, y: 1273 }, 'ghost', cores);
    expect(route).toEqual({ points: [], end: start, reachable: false, blocked: true });
  });

  test('ends at once when a core holds the goal or closes every way', () => {
    const blocked = { points: [], end: from, reachable: false, blocked: true };
    expect(safePlan(navigator(), from, goal, 'ghost', [core(2000, 1010, 100)])).toEqual(blocked);
    // Neighbours on the ring are about 155 apart, less than two radii of 110, so they overlap and
    // leave no gap.
    const ring = Array.from({ length: 12 }, (_, i) => {
      const angle = (i * Math.PI) / 6;
      return core(goal.x + 300 * Math.cos(angle), goal.y + 300 * Math.sin(angle), 110);
    });
    // Shows that the goal itself is free, so the refusal must come from the search for a detour.
    expect(ring.some((zone) => contains(zone, goal, 4))).toBe(false);
    expect(safePlan(navigator(), from, goal, 'ghost', ring)).toEqual(blocked);
  });
});
