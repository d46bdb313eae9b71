import type { Formation } from '../../records/battleTypes';

/** Whether the members are carrying out an explicit order, and not yet holding. */
export function carriesOrder(f: Formation): boolean {
  return f.explicit && !f.incoming && (!f.hold || f.personalControl === true);
}

export function isHurried(f: Formation): boolean {
  return f.task === 'rush' || f.stage === 'defend_move';
}
