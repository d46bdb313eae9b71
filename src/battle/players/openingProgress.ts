import type { OpeningProgress, Point } from '../../records/battleTypes';

/** How far a player's choice of his first targets has come, as his page reads it. */
export function openingProgress(
  remainingMs: number,
  required: number,
  targets: readonly Point[],
): OpeningProgress {
  return {
    remainingMs,
    protocol: 2,
    required,
    submitted: targets.length,
    selected: targets.length >= required,
    target: targets[0] ?? null,
    targets: [...targets],
  };
}
