import { LOG_LENGTH } from '../battle/events/eventLog';
import type { RecordedEvent, RecordedProjectile, RecordingChunk } from './recordingTypes';

const ENDS = new Set(['impact', 'shield_impact', 'missile_intercepted']);

/** What happened in some neighbouring chunks, in the order of time. */
export interface EventStretch {
  chunks: readonly (RecordingChunk | null)[];
  events: RecordedEvent[];
  /** When each projectile struck, by its id. */
  struck: Map<unknown, number>;
}

/** Answers the last stretch again while it is made of the same chunks. */
export function joinEvents(
  chunks: readonly (RecordingChunk | null)[],
  last: EventStretch | null,
): EventStretch {
  if (last && chunks.every((chunk, i) => chunk === last.chunks[i])) return last;
  const events = chunks.flatMap((chunk) => chunk?.events ?? []).sort((a, b) => a.time - b.time);
  const struck = new Map<unknown, number>();
  for (const { type, projectileId, time } of events) {
    if (ENDS.has(type) && !struck.has(projectileId)) struck.set(projectileId, time);
  }
  return { chunks, events, struck };
}

/** How many of the events have happened by the time `t`. */
export function happenedBy({ events }: EventStretch, t: number): number {
  let [low, high] = [0, events.length];
  while (low < high) {
    const middle = (low + high) >> 1;
    if (events[middle].time <= t) low = middle + 1;
    else high = middle;
  }
  return low;
}

export function lastEvents({ events }: EventStretch, happened: number): RecordedEvent[] {
  return events.slice(Math.max(0, happened - LOG_LENGTH), happened);
}

/**
 * The shots under way at the time `t`: those that were announced, and those that the sample before `t`
 * knows.
 */
export function projectilesInFlight(
  { events, struck }: EventStretch,
  happened: number,
  sampled: readonly RecordedProjectile[],
  t: number,
): RecordedProjectile[] {
  const flying = new Map<unknown, RecordedProjectile>();
  for (let i = 0; i < happened; i++) {
    const shot = events[i].projectile;
    if (shot && t <= shot.start + shot.duration) flying.set(shot.id, shot);
  }
  for (const shot of sampled) {
    if (shot.start <= t && t <= shot.start + shot.duration) flying.set(shot.id, shot);
  }
  return [...flying.values()].filter(({ id, impacted }) => {
    const struckAt = struck.get(id);
    return !impacted && (struckAt === undefined || t < struckAt);
  });
}
