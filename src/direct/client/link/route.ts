/*
 * Reads from a connection's statistics whether its traffic goes through a relay.
 */
import type { Fields } from '../../../rules/outsideRecord';
export type Route = 'relay' | 'direct' | 'unknown';

/** Whether what is said takes the straight way to the other device. */
export function routeOf(report: RTCStatsReport): Route {
  // Statistics refer to each other by id, hence the map.
  const records = new Map<unknown, Fields>();
  report.forEach((record: Fields) => void records.set(record.id, record));
  const all = [...records.values()];
  const chosen = all.findLast(
    ({ type, selectedCandidatePairId }) => type === 'transport' && selectedCandidatePairId,
  );
  // Without a transport that names its pair, the last nominated pair that succeeded counts.
  const pair =
    records.get(chosen?.selectedCandidatePairId) ??
    all.findLast(
      ({ type, state, nominated }) => type === 'candidate-pair' && state === 'succeeded' && nominated,
    );
  const ends = [pair?.localCandidateId, pair?.remoteCandidateId].map((id) => records.get(id)?.candidateType);
  if (!ends.every(Boolean)) return 'unknown';
  // One relayed end is enough to make the whole way relayed.
  return ends.includes('relay') ? 'relay' : 'direct';
}
