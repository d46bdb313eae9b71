import type { BattleState, Era, OwnerId } from '../../records/battleTypes';
import { emit } from '../events/eventLog';
import { allocateAnchors, chooseAnchors } from './forceShares';
import { musterForces } from './muster';
import { settleShares } from './settleShares';
import { chooseRecipients } from './shareRecipients';

export interface BalanceOptions {
  /** Both eras when it is left out. */
  era?: Era;
  /** The player's formation that is to be shared out with those of the officers. */
  sourceId?: string;
  /** The player gives everything away. */
  handover?: boolean;
  /** The player is away: his officers take over everything. */
  hosted?: boolean;
}

/** Shares an owner's armour out among himself, the commander and his officers. */
export function balanceOfficers(s: BattleState, owner?: OwnerId, options: BalanceOptions = {}): boolean {
  if (s.phase !== 'running' || s.finale) return false;
  if (options.era) return balanceEra(s, owner, options.era, options);
  const old = balanceEra(s, owner, '1970', options);
  return balanceEra(s, owner, '2030', options) || old;
}

function balanceEra(
  s: BattleState,
  owner: OwnerId,
  era: Era,
  { sourceId, handover = false, hosted = false }: BalanceOptions,
): boolean {
  const muster = musterForces(s, owner, era, sourceId, handover);
  if (!muster) return false;
  const anchors = chooseAnchors(muster.pool);
  const recipients = chooseRecipients(s, muster, anchors.length, handover, hosted);
  const allocation = allocateAnchors(anchors, recipients.list);
  settleShares(s, muster, recipients, anchors, allocation);
  const { officers: count, assigned } = recipients;
  emit(s, 'forces_redistributed', { mode: 'officers', era, count, assigned });
  return true;
}
