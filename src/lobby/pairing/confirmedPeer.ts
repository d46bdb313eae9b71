/*
 * Turns what the platform says about the other player into one line of notice text. The record
 * comes as unknown data, so each field goes through a reader first, and missing counts show as 0.
 */
import { careerRanks, decorations } from '../../profile/career/careerTables';
import { countOf, fieldsOf, ownEntry } from '../../rules/outsideRecord';
import type { Lobby } from '../lobby';
import { show } from '../notice';
import { shortText } from '../outside/members';

/** Says whom the platform takes the other player for. */
export function confirmedPeer(lobby: Lobby, peer: unknown): void {
  if (peer) show(lobby, describePeer(peer));
}

export function describePeer(peer: unknown): string {
  const { warning, name, rank, battles, wins, equipped } = fieldsOf(peer);
  // Two levels are opened, since each entry of `equipped` is itself a record of ids.
  const worn = Object.values(fieldsOf(equipped)).flatMap((emblem) => Object.values(fieldsOf(emblem)));
  // An id that the table doesn't have gives an empty array, which flatMap drops.
  const names = worn.flatMap((id) => ownEntry(decorations, String(id))?.[1] ?? []);
  const parts = [
    '平台已核对',
    ...(warning === true ? ['⚠ 逃离率较高'] : []),
    shortText(name),
    careerRanks[countOf(rank)]?.[0] ?? String(countOf(rank)),
    `${countOf(battles)} 局 ${countOf(wins)} 胜`,
    ...(names.length > 0 ? [names.join('、')] : []),
  ];
  return parts.join(' · ');
}
