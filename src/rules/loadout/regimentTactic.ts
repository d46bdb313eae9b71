import type { PersonalProfile, TacticChoice } from '../../records/battleTypes';
import type { TacticKind, TacticPosition, TacticRegiment } from './tacticTables';
import { defaults, slotKey } from './tacticTables';

/**
 * The tactic that a regiment follows; null for a conditional tactic that the player has switched off.
 * The answer is the stored record itself: copy it before changing it.
 */
export function regimentTactic(
  profile: Pick<PersonalProfile, 'tactics'> | null | undefined,
  regiment: TacticRegiment,
  kind: TacticKind,
  position: TacticPosition,
): Readonly<TacticChoice> | null {
  const tactics = profile?.tactics;
  const own = tactics?.[slotKey(regiment, kind, position)];
  if (own) return own;
  if (position === 'conditional') {
    const primary = tactics?.[slotKey(regiment, kind, 'primary')];
    if (primary && !primary.useDefaultCondition) return null;
  }
  return defaults[kind][position];
}
