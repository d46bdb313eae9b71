/** The noise of the ground, in [0, 1): surface patches, props and map art are scattered by it. */
export function sineNoise(n: number): number {
  const value = Math.sin(n * 127.1 + 311.7) * 43758.5453;
  return value - Math.floor(value);
}
