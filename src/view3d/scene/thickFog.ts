/** The density of the thick fog, which never hides what the camera looks at. `distance` to its focus in world units. */
export function fogDensity(distance: number): number {
  return Math.min(0.00016, 0.6 / Math.max(1, distance));
}
