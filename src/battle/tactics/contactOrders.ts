import type { BattleState, Formation, Point } from '../../records/battleTypes';
import { formationMembers } from '../state/forces';
import { assignFormation } from '../stations/formationStations';

/** Sends a formation off on a contact tactic; with `wings` its squads go to two points. */
export function personalMove(
  s: BattleState,
  f: Formation,
  target: Point,
  wings?: readonly Point[] | null,
  hold = false,
): void {
  f.stage = hold ? 'defend_hold' : f.orderTask === 'rush' ? 'rush' : 'advance';
  f.lastContact = null;
  for (const u of formationMembers(s, f)) {
    u.battleSupport = null;
    u.defenseBehavior = null;
  }
  assignFormation(s, f, target, false, wings);
}

/** Ends a contact tactic: the formation takes up its own order again. */
export function restorePersonal(s: BattleState, f: Formation): void {
  if (f.task !== 'defend') f.stage = f.task;
  else f.stage = f.hold ? 'defend_hold' : 'defend_move';
  f.shape = f.orderShape;
  f.lastContact = null;
  f.personalControl = false;
  assignFormation(s, f);
}
