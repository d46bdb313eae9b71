/*
 * Runs `dispose` on a nested tree of plain objects and records the name of each freed resource in
 * one spy.
 */
import { expect, test, vi } from 'vitest';
import { type DecorationNode, dispose } from './disposeDecorations';

test('a group of decorations frees everything under it and leaves its scene', () => {
  const freed = vi.fn();
  const part = (name: string) => ({ dispose: () => freed(name) });
  const mesh: DecorationNode = {
    children: [],
    geometry: part('geometry'),
    material: [part('bark'), part('leaves')],
    isInstancedMesh: true,
    dispose: () => freed('mesh'),
  };
  const remove = vi.fn();
  const group: DecorationNode = { children: [{ children: [mesh] }], parent: { remove } };
  dispose(group);
  // Sorted, so the order of release does not matter, while a resource missed or freed twice still
  // fails.
  expect(freed.mock.calls.flat().sort()).toEqual(['bark', 'geometry', 'leaves', 'mesh']);
  expect(remove).toHaveBeenCalledWith(group);
  expect(() => dispose(null)).not.toThrow();
});
