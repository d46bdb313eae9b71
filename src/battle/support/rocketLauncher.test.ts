/*
 * Drives one launcher through its orders without the rest of the battle: each test gives an order,
 * lets `pass` advance the clock, and looks at the rockets, the stage and the events. The clock
 * runs on between calls of `pass` within a test, so later calls continue the same salvo or
 * journey.
 */
import { beforeEach, expect, it } from 'vitest';
import type { Actor, BattleState } from '../../records/battleTypes';
import { move } from '../motion/actorMotion';
import { actor } from '../state/actorFactory';
import { create } from '../state/createBattle';
import { ordnanceStatus } from './ordnanceStatus';
import {
  reloadLauncher,
  requestRocketFire,
  startRocketSalvo,
  stopRocketFire,
  tickRocket,
} from './rocketLauncher';

const area = { x: 1500, y: 900, radius: 390 };
let s: BattleState;
let launcher: Actor;

beforeEach(() => {
  s = create();
  s.phase = 'running';
  s.elapsed = 100;
  launcher = actor(s, { id: 'R1', type: 'rocket', team: 0, x: 900, y: 700, supportStage: 'ready' });
  s.supportUnits.push(launcher);
});

/** Answers the times of the rockets fired, counted from now. */
function pass(seconds: number): number[] {
  const start = s.elapsed;
  const fired: number[] = [];
  for (let i = 0; i < Math.round(seconds * 20); i++) {
    s.elapsed += 0.05;
    const before = s.projectiles.length;
    tickRocket(s, launcher);
    // `tickRocket` only plans the route, so the test has to move the launcher itself, or it would
    // never arrive.
    if (launcher.supportStage === 'relocating') move(s, launcher, 0.05);
    for (let shot = before; shot < s.projectiles.length; shot++) fired.push(s.elapsed - start);
  }
  return fired;
}

function events(): string[] {
  return s.events.map((event) => event.type).filter((type) => type.startsWith('rocket_'));
}

it('fires a full salvo in fifteen seconds, and moves away', () => {
  requestRocketFire(s, launcher, area);
  // The crew prepares for 1.6 seconds, so nothing may fly in the first 1.5.
  expect(pass(1.5)).toEqual([]);
  const fired = pass(19);
  expect(fired).toHaveLength(50);
  // Fifty rockets have 49 gaps between them, and the fifteen seconds are spread over those gaps.
  expect(fired[49] - fired[0]).toBeCloseTo(15, 1);
  expect(launcher).toMatchObject({ salvosCompleted: 1, supportStage: 'relocating', salvo: null });
  expect(Math.hypot(launcher.goal.x - 900, launcher.goal.y - 700)).toBeGreaterThanOrEqual(180);
  expect(events()).toEqual([
    'rocket_order_queued',
    'rocket_salvo_started',
    'rocket_salvo_complete',
    'rocket_relocating',
  ]);
  pass(120);
  expect(launcher.supportStage).toBe('ready');
});

it('fires the whole rounds that it holds', () => {
  // The 12.4 rounds are floored to a salvo of 12. Stamping the reload time with the present keeps
  // the launcher from gaining rounds for time gone by.
  launcher.ammunition = 12.4;
  launcher.ammoUpdatedAt = s.elapsed;
  expect(startRocketSalvo(s, launcher, area)).toBe(true);
  expect(startRocketSalvo(s, launcher, area)).toBe(false);
  expect(pass(10)).toHaveLength(12);
});

it('waits with an order until a round is loaded', () => {
  launcher.ammunition = 0;
  launcher.ammoUpdatedAt = s.elapsed;
  requestRocketFire(s, launcher, area);
  // Preparation is over after 1.6 seconds, but the first round takes two, so the order stays
  // pending. The salvo then counts one round, and the launcher drives off after it.
  expect(pass(1.9)).toEqual([]);
  expect(launcher.supportStage).toBe('preparing');
  expect(pass(3)).toHaveLength(1);
});

it('turns a running salvo to a new area without counting anew', () => {
  requestRocketFire(s, launcher, area);
  const first = pass(8);
  requestRocketFire(s, launcher, { x: 900, y: 1700, radius: 390 });
  const second = pass(13);
  // Retargeting keeps the count of rockets sent, so both parts add up to one full salvo, and the
  // last rocket, at index 49, goes to the new area.
  expect(first.length + second.length).toBe(50);
  expect(s.projectiles[49].area).toEqual({ x: 900, y: 1700, radius: 390 });
});

it('holds its fire when it is stopped', () => {
  requestRocketFire(s, launcher, area);
  stopRocketFire(launcher);
  expect(pass(5)).toEqual([]);
  launcher.alive = false;
  expect(stopRocketFire(launcher)).toBe(false);
});

it('reports how long a launcher reloads', () => {
  // The 30 missing rounds take 60 seconds, two for each.
  launcher.ammunition = 20;
  launcher.ammoUpdatedAt = s.elapsed;
  reloadLauncher(s, launcher);
  expect(ordnanceStatus(s, 'rocket')).toMatchObject({
    count: 1,
    ready: 1,
    nextReload: 60,
    lastReload: 60,
    units: [{ id: 'R1', seconds: 60, ammunition: 20, mode: 'idle' }],
  });
  expect(ordnanceStatus(s, 'artillery')).toMatchObject({ count: 0, nextReload: 0, lastReload: 0 });
});
