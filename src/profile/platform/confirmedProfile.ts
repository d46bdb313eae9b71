/*
 * Publishes the confirmed record of the player as a global, and leaves that alone when the answer
 * has no data or its revision, name and policy revision are those already published.
 */
import { cleanAccount } from '../account/accountRecord';
import { playerLoadout } from '../account/playerLoadout';
import type { AccountAnswer } from './accountAnswer';
import type { PlatformPolicy } from './platformPolicy';

/** Tells the rest of the page, and through it other players, how the platform sees this one. */
export function confirmProfile({ revision, name, data }: AccountAnswer, policy: PlatformPolicy): void {
  const known = globalThis.orvConfirmed;
  const isKnown =
    known?.revision === revision && known.name === name && known.policyRevision === policy.revision;
  if (!data || isKnown) return;
  const account = cleanAccount(data);
  const { competitive, escapes, rank, equipped } = account.career;
  // If either limit is missing, the warning stays off. With a minimum of 10 and a rate of 20, 3
  // escapes in 15 matches warn: 300 >= 300.
  const { escapeMinimum = Number.POSITIVE_INFINITY, escapeRate = Number.POSITIVE_INFINITY } = policy;
  globalThis.orvConfirmed = {
    policyRevision: policy.revision,
    warning: competitive >= escapeMinimum && escapes * 100 >= competitive * escapeRate,
    revision,
    name,
    rank,
    decorations: equipped,
    appearance: playerLoadout(account),
  };
}
