import { describe, expect, test } from 'vitest';
import type { MovementType } from '../battlefield/navigatorTypes';
import { navigator, plan } from '../battlefield/routePlanner';
import { contains, footprint, segmentClear, type Zone } from '../battlefield/zoneFootprints';
import { safePlan } from './safeRoutes';

const from = { x: 800, y: 1000 };
const goal = { x: 2000, y: 1000 };

function core(x: number, y: number, radius: number): Zone {
  return { ...footprint({ id: `${x}:${y}`, x, y, radius }), halfRadiusRule: true };
}

describe('a safe route', () => {
  test('is the ordinary one where no core is in its way', () => {
    const zone = { x: 1400, y: 1000, radius: 100 };
    for (const avoid of [[], [zone], [core(1400, 1900, 100)]]) {
      expect(safePlan(navigator(), from, goal, 'ghost', avoid)).toEqual(
        plan(navigator(), from, goal, 'ghost', avoid),
      );
    }
  });

  // From the top edge to the bottom one, a row of cores is cheaper to cross than to go round.
  const wall = [300, 560, 820, 1080, 1340].map((y) => core(1400, y, 150));

  test.each<MovementType>(['ghost', 'infantry'])('leads a %s round a row of cores', (type) => {
    const direct = plan(navigator(), from, goal, type, wall);
    const route = safePlan(navigator(), from, goal, type, wall);
    expect(route).toMatchObject({ reachable: true });
    let last = from;
    for (const point of route.points) {
      for (const zone of wall) expect(segmentClear(last, point, zone, 4)).toBe(true);
      last = point;
    }
    expect(Math.hypot(last.x - goal.x, last.y - goal.y)).toBeLessThan(17);
    expect(direct.reachable).toBe(true);
  });

  test('ends at once when a core holds the goal or closes every way', () => {
    const blocked = { points: [], end: from, reachable: false, blocked: true };
    expect(safePlan(navigator(), from, goal, 'ghost', [core(2000, 1010, 100)])).toEqual(blocked);
    const ring = Array.from({ length: 12 }, (_, i) => {
      const angle = (i * Math.PI) / 6;
      return core(goal.x + 300 * Math.cos(angle), goal.y + 300 * Math.sin(angle), 110);
    });
    expect(ring.some((zone) => contains(zone, goal, 4))).toBe(false);
    expect(safePlan(navigator(), from, goal, 'ghost', ring)).toEqual(blocked);
  });
});
