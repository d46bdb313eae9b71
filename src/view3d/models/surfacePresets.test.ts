/*
 * Checks styleMesh on one see-through material taken through metal, glass and back to "efficient",
 * with the same mesh throughout, so each step depends on the one before.
 */
import { Mesh, MeshLambertMaterial, MeshStandardMaterial, Texture } from 'three';
import { expect, test, vi } from 'vitest';
import { patchMaterial } from '../scene/shaderPatches';
import { styleMesh } from './surfacePresets';

test('a surface changes back and forth without leaving a trace, and keeps the changes of its program', () => {
  const room = new Texture();
  const first = new MeshLambertMaterial({
    color: '#336699',
    transparent: true,
    opacity: 0.65,
    depthWrite: false,
  });
  // The key given here must come out again at the end, after three replaced materials.
  patchMaterial(first, 'fog-v1', () => {});
  const freed = vi.fn();
  first.addEventListener('dispose', freed);
  const mesh = new Mesh(undefined, first as MeshLambertMaterial | MeshStandardMaterial);

  styleMesh(mesh, 'metal', room);
  expect(mesh.material).toBeInstanceOf(MeshStandardMaterial);
  expect(mesh.material).toMatchObject({ metalness: 0.82, roughness: 0.28, envMap: room, opacity: 0.65 });
  // The replaced material has to be freed, and only once.
  expect(freed).toHaveBeenCalledOnce();
  styleMesh(mesh, 'glass', room);
  // Glass keeps depthWrite off because the original was transparent.
  expect(mesh.material).toMatchObject({ metalness: 1, roughness: 0.1, transparent: true, depthWrite: false });

  styleMesh(mesh, 'efficient', room);
  const last = mesh.material;
  expect(last).toBeInstanceOf(MeshLambertMaterial);
  expect(last).toMatchObject({ envMap: null, transparent: true, opacity: 0.65 });
  expect(last.color.getHexString()).toBe('336699');
  expect(last.customProgramCacheKey()).toBe('fog-v1');
  // Asking for the surface already worn must not build another material.
  styleMesh(mesh, 'efficient', room);
  expect(mesh.material).toBe(last);
});
