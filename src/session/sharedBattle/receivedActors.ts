import { actorRecord } from '../../battle/state/actorRecord';
import { MINES } from '../../battle/state/battleTables';
import type { Actor, BattleState } from '../../records/battleTypes';
import { copyFields } from './copyFields';

/** A record of the kind that battles have: it is read much faster than one that was parsed. */
export function receiveActor(received: Actor): Actor {
  const actor = actorRecord(received, received.faction ?? null, received);
  copyFields(actor, received);
  return actor;
}

/** Engineers are in none of the lists, and of a foreign laboratory nobody tells the name, which every page knows. */
export function completeLabs({ research, actorIndex }: BattleState): void {
  for (const lab of research) {
    if (lab.engineer) actorIndex.set(lab.engineer.id, lab.engineer);
    lab.label ??= MINES.find(({ id }) => id === lab.id)?.label ?? '';
  }
}
