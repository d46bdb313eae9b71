/*
 * Checks the shader patches against the installed three.js without a graphics card. `patched` runs
 * a material's `onBeforeCompile` on the library's own shader texts, and the tests look at what
 * comes out. Where a patch uses `insertCode`, an anchor that three.js no longer has throws and
 * fails that material's case.
 */
import {
  type Material,
  MeshBasicMaterial,
  MeshLambertMaterial,
  MeshStandardMaterial,
  ShaderLib,
  type WebGLRenderer,
} from 'three';
import { expect, test } from 'vitest';
import { OrvaneRiVoTerrain as T } from '../../rules/battlefield/terrainModule';
import { cloudMaterial } from '../sky/cloudMaterial';
import { fadeInstances, softenPuffs } from '../units/instanceAlpha';
import { veilGround, veilObject } from './fogOfWar';
import { copyMaterial, type ProgramParts, patchMaterial } from './shaderPatches';

const fog = { value: null };
const made = <Kind extends Material>(material: Kind, change: (material: Kind) => void): Kind => {
  change(material);
  return material;
};

/** The program as the renderer hands it over, after the material has changed it. */
function patched(material: Material): ProgramParts {
  // `ShaderLib` goes by other names than material types: a MeshStandardMaterial is drawn with the
  // entry `physical`.
  const kind = {
    MeshStandardMaterial: 'physical',
    MeshLambertMaterial: 'lambert',
    MeshBasicMaterial: 'basic',
  };
  const { vertexShader, fragmentShader } = ShaderLib[kind[material.type as keyof typeof kind] as 'physical'];
  const parts = { vertexShader, fragmentShader, uniforms: {} } as unknown as ProgramParts;
  // The hook that `setPatches` installs takes only the parts, so an empty object can stand in for
  // the renderer.
  material.onBeforeCompile(parts, {} as WebGLRenderer);
  return parts;
}

test.each([
  ['the ground', made(new MeshStandardMaterial(), (m) => veilGround(m, fog)), 'battleFog'],
  ['buildings', made(new MeshStandardMaterial(), (m) => veilObject(m, fog, T)), 'battleFog'],
  ['painted things', made(new MeshLambertMaterial(), (m) => veilObject(m, fog, T)), 'battleFog'],
  ['flat shadows', made(new MeshBasicMaterial(), (m) => veilObject(m, fog, T)), 'battleFog'],
  [
    'fading units',
    made(new MeshLambertMaterial(), (m) => fadeInstances(m, 'instanceAlpha')),
    'instanceAlpha',
  ],
  ['smoke', made(new MeshLambertMaterial(), (m) => softenPuffs(m, 'soft', 0.8)), 'vPuffNormal'],
  ['clouds', cloudMaterial(), 'cloudOpacity'],
])('the renderer still has the lines at which the program of %s is changed', (_kind, material, trace) => {
  // The trace may turn up in either stage, so both texts are searched as one.
  const { vertexShader, fragmentShader } = patched(material);
  expect(vertexShader + fragmentShader).toContain(trace);
});

test('a copy of a material keeps its changes, and only what has the same ones shares a program', () => {
  const units = made(new MeshLambertMaterial(), (m) => fadeInstances(m, 'instanceAlpha'));
  const copy = copyMaterial(units);
  expect(patched(copy)).toEqual(patched(units));
  expect(copy.customProgramCacheKey()).toBe(units.customProgramCacheKey());
  // This patch leaves the texts alone: its key by itself has to part the two programs, and adding
  // it to the copy must not touch the original's list.
  patchMaterial(copy, 'more', () => {});
  expect(copy.customProgramCacheKey()).not.toBe(units.customProgramCacheKey());
});
