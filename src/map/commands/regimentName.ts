import type { Formation } from '../../records/battleTypes';
import { COMMANDER } from '../../rules/commander';

type Named = Pick<Formation, 'officerId' | 'incoming' | 'orphan' | 'number'>;

/** What a regiment is called on its badge. */
export function badgeIdentity({ officerId, incoming, orphan, number }: Named): string {
  if (officerId) return officerId === COMMANDER ? '军长' : `副官${officerId}`;
  if (incoming) return '待合并增援';
  return orphan ? '游兵×' : String(number ?? '');
}

/** What a launcher is called: those of the right side carry a word in their ids that would call the player's own an enemy. */
export function launcherName(id: string): string {
  return id.replace(/^enemy_/, '');
}

/** What a regiment is called in a sentence, also when it has no number. */
export function regimentName(formation: Named): string {
  return `${badgeIdentity(formation)}兵团`;
}
