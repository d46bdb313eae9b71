/*
 * Draws a flyover on a canvas that merely records calls, then counts the half turns and checks
 * that each has its save and restore.
 */
import { expect, test } from 'vitest';
import { updateFlyovers } from '../ai/flyovers/flyoverSchedule';
import type { BattleState } from '../records/battleTypes';
import { drawOverview, type PlaneCanvas } from './flyoverDrawing';

test('the overview shows the right side’s planes turned round', () => {
  const s = {
    phase: 'running',
    elapsed: 13,
    matchEnabled: true,
    faction: 'china',
    network: { team: 1 },
  } as BattleState;
  updateFlyovers(s);
  const calls: string[] = [];
  const note = (name: string) => (value?: number) =>
    calls.push(value === undefined ? name : `${name} ${value}`);
  // Any property read gives a recording function. The setter must answer true, since assigning a
  // colour or line width would otherwise throw in a module.
  const canvas = new Proxy({} as PlaneCanvas, { get: (_, name) => note(String(name)), set: () => true });
  drawOverview(canvas, s, 4000, 2000);
  expect(calls.filter((call) => call === `rotate ${Math.PI}`).length).toBe(3);
  expect(calls.filter((call) => call === 'save').length).toBe(3);
  expect(calls.filter((call) => call === 'restore').length).toBe(3);
});
