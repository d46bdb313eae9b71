/*
 * Times the route planner on six kinds of journey, with and without zones to avoid. Small
 * functions turn a number into a start or a goal, and race makes all journeys from them before it
 * lets measure call plan on one after another. The points come from sineNoise of that number
 * instead of a random generator, so races with the same functions get the same journeys and can be
 * compared.
 */
import type { Point } from '../src/records/battleTypes';
import type { MovementType } from '../src/records/navigatorTypes';
import { buildings, HEIGHT, WIDTH } from '../src/rules/battlefield/battlefieldLayout';
import { navigator, plan } from '../src/rules/battlefield/routePlanner';
import { sineNoise } from '../src/rules/battlefield/sineNoise';
import { footprint, type Zone } from '../src/rules/battlefield/zoneFootprints';
import { measure } from './measure';

export const long = true;

/** More journeys than a search graph remembers routes, so that every search really runs. */
const JOURNEYS = 1009;
const SECONDS = 1;

const zones: Zone[] = [
  { id: 'south', x: 1500, y: 1500, radius: 260 },
  { id: 'middle', x: 2250, y: 1000, radius: 300 },
  { id: 'north', x: 3000, y: 700, radius: 220 },
];
const barracks: Zone = { x: 500, y: 1030, radius: 205 };

export function bench(): void {
  const somewhere = (i: number): Point => ({
    x: 300 + sineNoise(i) * (WIDTH - 600),
    y: 350 + sineNoise(i + 5000) * (HEIGHT - 700),
  });
  // Moves the start by up to 200 each way if the noise stays between 0 and 1: 0.5 leaves it in
  // place, 0.75 adds 400 × 0.25 = 100.
  const nearby = (i: number): Point => {
    const from = somewhere(i);
    return { x: from.x + 400 * (sineNoise(i + 7000) - 0.5), y: from.y + 400 * (sineNoise(i + 8000) - 0.5) };
  };
  // Mirrors the start through the middle of the map, so a start close to the middle still gives a
  // short journey.
  const acrossTheMap = (i: number): Point => {
    const from = somewhere(i);
    return { x: WIDTH - from.x, y: HEIGHT - from.y };
  };
  const insideABuilding = (i: number): Point => {
    const building = buildings[i % buildings.length];
    return { x: building.x + building.w / 2, y: building.y + building.h / 2 };
  };
  const avoid = [...zones.map((zone) => footprint(zone)), barracks];

  race('near goals', somewhere, nearby, 'vehicle', []);
  race('far goals', somewhere, acrossTheMap, 'vehicle', []);
  race('goals blocked by a building', somewhere, insideABuilding, 'vehicle', []);
  race('near goals, danger zones', somewhere, nearby, 'vehicle', avoid);
  race('far goals, danger zones', somewhere, acrossTheMap, 'vehicle', avoid);
  // Differs from the race before only in the movement type.
  race('far goals, danger zones, no collisions', somewhere, acrossTheMap, 'ghost', avoid);
}

function race(
  name: string,
  start: (i: number) => Point,
  goal: (i: number) => Point,
  type: MovementType,
  avoid: readonly Zone[],
): void {
  const journeys = Array.from({ length: JOURNEYS }, (_, i) => ({ from: start(i), to: goal(i) }));
  const nav = navigator();
  let next = 0;
  const { runs } = measure(
    name,
    () => {
      // Starts again at journey 0 after number 1008. The warm-up in measure uses the same counter,
      // so the timed calls begin wherever it stopped.
      const { from, to } = journeys[next++ % JOURNEYS];
      plan(nav, from, to, type, avoid);
    },
    SECONDS,
  );
  console.log(`${''.padEnd(44)} ${Math.round(runs / SECONDS)} plans per second`);
}
