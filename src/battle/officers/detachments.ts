/*
 * Builds an officer's or the player's new formation as a copy of the first one in the muster,
 * replacing identity, ownership and officer state.
 */
import type { BattleState, Formation, Officer } from '../../records/battleTypes';
import { copiedFormation } from '../../rules/formations/copiedFormation';
import type { Muster } from './muster';

/** Adds an empty formation for an officer, or for the player himself. */
export function addDetachment(
  s: BattleState,
  { all, formations: [template], owner, era }: Muster,
  officer: Officer | null,
): Formation {
  const detachment = copiedFormation(template, {
    id: `detachment_${s.actorSequence++}`,
    era,
    baseGroups: [2],
    formationVersion: 0,
    networkOwner: owner,
    main: false,
    officerAI: false,
    mixedEra: false,
    placedMarch: false,
    number: null,
    reinforcementTargetId: null,
    officerTactics: null,
    officerSignal: null,
    lastContact: null,
    stationOrigin: null,
    officerId: officer?.id ?? null,
    officerLevel: officer?.level,
  });
  // Goes into the whole side's list; the muster's own `formations` is a filtered array and doesn't
  // gain it.
  all.push(detachment);
  return detachment;
}
