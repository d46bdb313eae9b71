/*
 * Checks how loud a sound is and from which side it comes, for three ways of hearing: the flat
 * map, a wide 3D view and a close-up. The hearings are built once from a real camera and the view
 * analysis, and the cases only read them. Gains are compared as shares of the kind's own gain, so
 * retuning `MIX` does not break them.
 */
import { expect, test } from 'vitest';
import type { Actor } from '../records/battleTypes';
import { Camera } from '../view/camera/camera';
import { type Hearing, mix } from './mixingLaw';
import { MIX, type SoundKind } from './soundKinds';
import { analyseView } from './viewAnalysis';

/** Looks north at the middle of the map, through a lens or on the flat map. */
function hearing(pitch: number | null, actors: Actor[] = []): Hearing {
  const camera = new Camera(4000, 2000);
  camera.layout({ x: 0, y: 0, w: 1000, h: 500 });
  // A step in the ground: 50 high south of `HILL`, 0 elsewhere. It puts the soldier's feet at his
  // `z` of 50.
  camera.surface = { heightAt: (_, y) => (y > HILL ? 50 : 0) };
  // Without a pitch the camera is never focused, and stays on the flat map.
  if (pitch !== null) camera.focus({ x: 2000, y: 1000, projection: 'perspective', yaw: 0, pitch }, 12);
  return { camera, disabledKinds: new Set(['rocket']), airLevel: 1, ...analyseView(camera, actors) };
}

/** South of it the ground is high. */
const HILL = 1250;
/** On the hill, right in front of a lens that looks over it. */
const SOLDIER = { id: 'a', team: 0, type: 'infantry', alive: true, x: 2000, y: 1312, z: 50 } as Actor;

const FLAT = hearing(null);
const FIELD = hearing(60);
/**
 * The second actor stands farther north on low ground, to show that only the near one becomes a
 * subject.
 */
const FACE = hearing(10, [SOLDIER, { ...SOLDIER, id: 'b', y: 900, z: 0 }]);
const HERE = { x: 2000, y: 1000 };
const AWAY = { x: 100, y: 1000 };

// The last column is the expected share: 0 is unheard, 1 is full gain. Out of view a rifle
// vanishes, while a cannon keeps 0.3.
test.each<[string, Hearing, SoundKind, { x: number; y: number; id?: string }, number]>([
  ['a shot on the flat map', FLAT, 'rifle', HERE, 0],
  ['a cannon on the flat map', FLAT, 'cannon', AWAY, 0.2],
  ['a shot in view', FIELD, 'rifle', HERE, 1],
  ['a shot out of view', FIELD, 'rifle', AWAY, 0],
  ['a cannon in view', FIELD, 'cannon', HERE, 1],
  ['a cannon out of view', FIELD, 'cannon', AWAY, 0.3],
  ['a muted kind', FIELD, 'rocket', HERE, 0],
  ['the drum', FLAT, 'startCue', AWAY, 1],
  ['a jet', FLAT, 'jet1970', AWAY, 1],
  ['steps of whom the view does not show close up', FIELD, 'detailSteps', { ...HERE, id: 'a' }, 0],
])('%s', (_, from, kind, place, share) => {
  expect(mix(from, kind, place).gain).toBeCloseTo(share * MIX[kind as keyof typeof MIX].gain);
});

test('beside somebody in close-up one hears him, and the battle steps back', () => {
  expect([...FACE.subjects.keys()]).toEqual(['a']);
  expect(mix(FACE, 'detailSteps', SOLDIER).gain).toBeGreaterThan(0.6 * MIX.detailSteps.gain);
  expect(mix(FACE, 'cannon', HERE).gain).toBeCloseTo(0.3 * MIX.cannon.gain);
});

test.each([
  ['the flat map', FLAT],
  ['3D', FIELD],
])('sounds come from their side of %s', (_, from) => {
  // Two places 100 units either side of the middle must give opposite pans of equal size.
  const [left, middle, right] = [1900, 2000, 2100].map((x) => mix(from, 'cannon', { x, y: 1000 }).pan);
  expect(left).toBeLessThan(-0.01);
  expect(middle).toBeCloseTo(0);
  expect(right).toBeCloseTo(-left);
});
