import { careerRanks } from '../career/careerTables';

export function percent(value: number): string {
  return `${value.toFixed(1)}%`;
}

/** Without a battle there is nothing to compare, and some limits of the ladder are none. */
export function ratio(value: number): string {
  return Number.isFinite(value) ? value.toFixed(2) : '—';
}

/** Minutes and seconds. */
export function duration(seconds: number): string {
  if (!Number.isFinite(seconds)) return '—';
  return `${Math.floor(seconds / 60)}:${String(Math.floor(seconds % 60)).padStart(2, '0')}`;
}

/** Of ms since 1970, as people write it where the player is. */
export function dateTime(at: number): string {
  return new Date(at).toLocaleString();
}

export function rankName(level: number): string {
  return careerRanks[level][0];
}
