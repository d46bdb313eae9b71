/*
 * Tests that blasts from a pause are not felt later and that a decided battle is cleared once.
 * Each test gets a fresh running battle and a hand-made scene whose airlift has spies for methods.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { OrvaneRiVoDesignModel as M } from '../../battle/battleModel';
import { emit } from '../../battle/events/eventLog';
import type { BattleEvents } from '../../records/battleEvents';
import type { BattleState } from '../../records/battleTypes';
import { Camera } from '../../view/camera/camera';
import { updateEffects } from './effectBookkeeping';
import type { Scene } from './scene';

let state: BattleState;
let scene: Scene;

beforeEach(() => {
  // `updateEffects` reads `document.hidden`, and a hidden page would silence the shake.
  vi.stubGlobal('document', { hidden: false });
  state = M.create();
  state.phase = 'running';
  const camera = new Camera(M.WIDTH, M.HEIGHT);
  camera.focus({ x: 1000, y: 1000, projection: 'perspective' }, 2);
  scene = {
    ready: true,
    suspended: false,
    camera,
    T: M.terrain,
    reducedMotion: { matches: false },
    effectTime: null,
    effectCursor: 0,
    nextImpulseAt: 0,
    shake: 0,
    flyovers: [],
    terminalState: null,
    airlift: { update: vi.fn(), reset: vi.fn() },
    units: null,
    cinematic: null,
  } as unknown as Scene;
});

function blast(): void {
  emit(state, 'impact', { kind: 'cannon', position: { x: 1000, y: 1000 } } as BattleEvents['impact']);
}

test('a blast near the focus shakes the view once, and none that fell during a pause does later', () => {
  blast();
  // The paused call moves the cursor past the blast, so the next call finds nothing new.
  updateEffects(scene, state, true);
  expect(scene.shake).toBe(0);
  updateEffects(scene, state, false);
  expect(scene.shake).toBe(0);
  blast();
  updateEffects(scene, state, false);
  // The blast lies right where the camera looks: nearness 1 × strength 1 × 0.75.
  expect(scene.shake).toBeCloseTo(0.75);
});

test('a decided battle loses its effects once', () => {
  state.phase = 'victory';
  updateEffects(scene, state, false);
  updateEffects(scene, state, false);
  expect(scene.airlift?.reset).toHaveBeenCalledTimes(1);
  expect(scene.airlift?.update).not.toHaveBeenCalled();
  // Battles are told apart by identity, so a copy counts as another decided battle and is cleared
  // again.
  state = { ...state };
  updateEffects(scene, state, false);
  expect(scene.airlift?.reset).toHaveBeenCalledTimes(2);
});
