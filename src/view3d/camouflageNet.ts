// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.

export function camouflageCanvas(): HTMLCanvasElement | null {
  return null;
}
