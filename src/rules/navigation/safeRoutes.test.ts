import { describe, expect, test } from 'vitest';
import type { Point } from '../../battle/state/battleTypes';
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

  test.each<MovementType>(['ghost', 'infantry'])(
    'leads a %s round a core that its route would cut',
    (type) => {
      const start = { x: 1656, y: 1664 };
      // So close to the core that the planner's last cells lie in it.
      const target = { x: 1013, y: 1273 };
      const cores = [core(1160, 1038, 114), core(1101, 1305, 83)];
      const isClear = (points: Point[]) =>
        points.every((point, i) => cores.every((zone) => segmentClear(points[i - 1] ?? start, point, zone)));
      expect(isClear(plan(navigator(), start, target, type, cores).points)).toBe(false);

      const route = safePlan(navigator(), start, target, type, cores);
      expect(route).toMatchObject({ end: target, reachable: true, blocked: false });
      expect(isClear(route.points)).toBe(true);
    },
  );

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
