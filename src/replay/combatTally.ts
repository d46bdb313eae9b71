import type { BattleEvent } from '../records/battleEvents';
import type { BattleState, Team } from '../records/battleTypes';
import type { RecordingMeta } from './recordingTypes';

/** Counts an event, and what it adds to the score of the side that caused it. */
export function tally(meta: RecordingMeta, s: BattleState, event: BattleEvent): void {
  meta.counts[event.type] = (meta.counts[event.type] ?? 0) + 1;
  // Of such a battle the recorder hears no shots: a score of zeros would be wrong.
  if (s.network) return;
  meta.combat ??= [
    { shots: 0, damage: 0, kills: 0 },
    { shots: 0, damage: 0, kills: 0 },
  ];
  const side = sideOf(s, event);
  if (side !== 0 && side !== 1) return;
  const own = meta.combat[side];
  if (event.type === 'weapon_fired') own.shots++;
  else if (event.type === 'unit_damaged' && event.targetTeam !== side) {
    own.damage += Math.max(0, event.applied ?? 0);
  } else if (event.type === 'unit_destroyed' && event.targetTeam !== side) own.kills++;
}

function sideOf(s: BattleState, event: BattleEvent): Team | undefined {
  if ('sourceTeam' in event && event.sourceTeam !== undefined) return event.sourceTeam;
  return 'unitId' in event ? s.actorIndex?.get(event.unitId)?.team : undefined;
}
