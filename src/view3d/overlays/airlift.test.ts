/*
 * Runs real airdrops through the battle rules and checks what the overlay puts into the scene.
 * Each test gets a new battle, scene and overlay; fly() moves the battle on and then draws once.
 * The tests cover the course of a flight with its cleanup, drawing again after a reset, and the
 * fit of cords to canopy in two styles.
 */
import { Matrix4, Scene, Vector3 } from 'three';
import { beforeEach, expect, test, vi } from 'vitest';
import { callAirDrop, updateFlights } from '../../battle/recon/airDrops';
import { create } from '../../battle/state/createBattle';
import type { BattleState } from '../../records/battleTypes';
import { OrvaneRiVoTerrain as T } from '../../rules/battlefield/terrainModule';
import { parachutePose } from '../../view/airlift';
import { heldBy } from '../testing/releases';
import { Airlift } from './airlift';

let s: BattleState;
let root: Scene;
let airlift: Airlift;

beforeEach(() => {
  s = create();
  s.phase = 'running';
  root = new Scene();
  airlift = new Airlift(root, T);
});

function fly(seconds: number): void {
  // Steps of 0.05 seconds, so fly(4) makes 80. Only the last moment is drawn.
  for (let i = 0; i < Math.round(seconds * 20); i++) {
    s.elapsed += 0.05;
    updateFlights(s, 0.05);
  }
  airlift.update(s);
}

test('an airdrop shows its aircraft, then its scouts, and leaves nothing behind', () => {
  callAirDrop(s, { x: 2000, y: 1000 });
  fly(4);
  const [flight] = s.flights;
  const [plane] = airlift.transports.values();
  expect(plane.position.x).toBeCloseTo(flight.x);
  // The scene's y runs against the battle's, so 1000 becomes -1000.
  expect(plane.position.y).toBe(-1000);
  expect(airlift.batches).toBeNull();
  // Taken while the plane is still there, because the last checks ask it after the plane has gone.
  const held = heldBy(plane);

  fly(5);
  const jumped = s.airborneTeams.filter((scout) => parachutePose(scout, s.elapsed, T).visible);
  expect(jumped.length).toBeGreaterThan(10);
  expect(airlift.activeParachutes).toBe(jumped.length);
  expect(airlift.batches?.cord.count).toBe(8 * jumped.length);

  fly(20);
  expect([airlift.transports.size, airlift.activeParachutes, held()]).toEqual([0, 0, 0]);
  // The batches stay in the scene for the next drop, only with nothing to draw. They are the four
  // children left below.
  expect(Object.values(airlift.batches ?? {}).every(({ count }) => count === 0)).toBe(true);
  expect(root.children).toHaveLength(4);
});

test('a reset takes everything away, and the same moment can be drawn again', () => {
  callAirDrop(s, { x: 2000, y: 1000 });
  fly(9);
  const drawn = airlift.activeParachutes;
  airlift.reset();
  expect([airlift.transports.size, airlift.activeParachutes, airlift.batches?.body.count]).toEqual([0, 0, 0]);
  // Neither the battle nor its time has changed; without the reset this update would return at
  // once.
  airlift.update(s);
  expect([airlift.transports.size, airlift.activeParachutes]).toEqual([1, drawn]);
});

test.each([
  ['low', 1],
  ['basic', 0.4],
])('in the style %s the cords end at the rim of the canopy', (detail, scale) => {
  vi.stubGlobal('OrvaneRiVoRenderOptions', { detail });
  callAirDrop(s, { x: 2000, y: 1000 });
  fly(10);
  const { canopy, cord } = airlift.batches ?? {};
  const canopyPlace = new Matrix4();
  const cordPlace = new Matrix4();
  canopy?.getMatrixAt(0, canopyPlace);
  cord?.getMatrixAt(0, cordPlace);
  // The canopy has radius 1 before it is placed, so (1, 0, 0) lies on its rim, where cord 0 ends.
  // The cord is 1 long about its middle, so its end is at y = 0.5.
  const rim = new Vector3(1, 0, 0).applyMatrix4(canopyPlace);
  expect(new Vector3(0, 0.5, 0).applyMatrix4(cordPlace).distanceTo(rim)).toBeLessThan(0.01);
  expect(new Vector3().setFromMatrixScale(canopyPlace).x).toBeCloseTo(14 * scale, 3);
});
