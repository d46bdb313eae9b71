import { cancelTactic } from '../../ai/strategy/contactTactics';
import type { Actor, BattleState, Formation } from '../../records/battleTypes';
import { keepNumbered } from '../reinforcement/joinFormation';
import { holdHere } from '../state/holdHere';
import { assignFormation } from '../stations/formationStations';
import { updateFormationMerges } from './formationMerges';
import { livingByFormation } from './livingByFormation';

/**
 * Formations without a vehicle dig in where they are, until they merge into others; those that have one can be called by
 * their number; empty ones are dropped.
 */
export function updateOrphans(s: BattleState): void {
  const groups = livingByFormation(s.units);
  // Digging in and merging never change the list, they only mark its entries.
  for (const f of s.formations) {
    const members = groups.get(f.id) ?? [];
    const wasOrphan = f.orphan === true;
    f.orphan = members.length > 0 && !members.some((u) => u.type === 'vehicle');
    for (const u of members) u.orphan = f.orphan;
    if (!f.orphan) {
      if (members.length > 0) keepNumbered(s, f);
      continue;
    }
    f.orphanActivityAt ??= s.elapsed;
    if (!wasOrphan && !f.officerId) digIn(s, f, members);
  }
  updateFormationMerges(s, groups);
  // The main formation stays even when it is empty: the next wave joins it.
  s.formations = s.formations.filter((f) => !f.merged && (f.main || groups.has(f.id)));
}

function digIn(s: BattleState, f: Formation, members: readonly Actor[]): void {
  cancelTactic(f);
  holdHere(s, f);
  f.officerTactics = null;
  f.number = null;
  f.incoming = false;
  f.orphanActivityAt = s.elapsed;
  f.orderTask = 'defend';
  f.explicit = false;
  for (const u of members) {
    u.commandActive = false;
    u.machinePatrol = null;
    u.reinforcementJoining = false;
    u.joiningNeedsSlot = false;
  }
  assignFormation(s, f, f.goal);
}
