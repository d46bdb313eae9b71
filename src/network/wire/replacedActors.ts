import type { BattleFrame } from './battlePackets';

/** Forgets what was kept of actors whom the frame takes away or brings whole. */
export function forgetReplaced(
  kept: Map<string, unknown>,
  { removed, added, changed }: Pick<BattleFrame, 'removed' | 'added' | 'changed'>,
): void {
  for (const id of removed) kept.delete(id);
  for (const { actor } of added) kept.delete(actor.id);
  for (const [id] of changed) kept.delete(id);
}
