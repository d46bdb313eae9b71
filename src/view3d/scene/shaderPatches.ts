import type { Material, WebGLProgramParametersWithUniforms } from 'three';

/** The texts and parameters of a program that is about to be built. */
export type ProgramParts = WebGLProgramParametersWithUniforms;
export type ShaderStage = 'vertexShader' | 'fragmentShader';

interface ProgramPatch {
  key: string;
  apply(parts: ProgramParts): void;
}

const patches = new WeakMap<Material, readonly ProgramPatch[]>();

/**
 * Changes the program of a material, after the patches that it has already. Materials of one kind that have the same
 * keys in the same order share one program. A key that the material has already changes nothing.
 */
export function patchMaterial(material: Material, key: string, apply: ProgramPatch['apply']): void {
  const earlier = patches.get(material) ?? [];
  if (earlier.some((patch) => patch.key === key)) return;
  setPatches(material, [...earlier, { key, apply }]);
}

/** A copy with the same patches: the renderer's own `clone` loses them. */
export function copyMaterial<Kind extends Material>(material: Kind): Kind {
  const copy = material.clone();
  copyPatches(material, copy);
  return copy;
}

export function copyPatches(from: Material, to: Material): void {
  const patched = patches.get(from);
  if (patched) setPatches(to, patched);
}

/** Puts code in front of a line of the renderer's own program, or behind it. */
export function insertCode(
  parts: Pick<ProgramParts, ShaderStage>,
  stage: ShaderStage,
  where: 'before' | 'after',
  anchor: string,
  code: string,
): void {
  const text = parts[stage];
  const at = text.indexOf(anchor);
  if (at < 0) throw new Error(`The ${stage} has no "${anchor}"`);
  const cut = where === 'before' ? at : at + anchor.length;
  parts[stage] = `${text.slice(0, cut)}\n${code}\n${text.slice(cut)}`;
}

function setPatches(material: Material, list: readonly ProgramPatch[]): void {
  const name = list.map(({ key }) => key).join('|');
  patches.set(material, list);
  material.onBeforeCompile = (parts) => {
    for (const patch of list) patch.apply(parts);
  };
  material.customProgramCacheKey = () => name;
}
