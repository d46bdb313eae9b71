/*
 * Picks from the battle state the zones that matter at the present `elapsed`. `respectedZones`
 * turns an actor's era into a yes or no for warnings, and `dangerousZones` then joins
 * `dangerZones` with `launchWarnings`. Reading removes nothing; `dropExpiredZones` does that.
 */
import type { Actor, BattleState, DangerZone } from '../../records/battleTypes';

/** The zones that an actor has to respect. Only the machines and crews of 2030 hear of launches. */
export function respectedZones(s: BattleState, u?: Actor | null): DangerZone[] {
  return dangerousZones(s, u?.era === '2030');
}

export function dangerousZones(s: BattleState, warned: boolean): DangerZone[] {
  const now = s.elapsed;
  const dangerous: DangerZone[] = [];
  for (const zone of s.dangerZones ?? []) {
    if (now < zone.expiresAt && isDangerous(zone, now)) dangerous.push(zone);
  }
  if (!warned || !s.launchWarnings?.length) return dangerous;
  // Only the zones found so far are compared, so a warning yields to a dangerous zone of the same
  // id, but not to one still inactive.
  const hit = dangerous.length;
  for (const warning of s.launchWarnings) {
    if (now < warning.expiresAt && !hasZone(dangerous, hit, warning.id)) dangerous.push(warning);
  }
  return dangerous;
}

export function dropExpiredZones(s: BattleState): void {
  const now = s.elapsed;
  const expired = (zone: DangerZone) => zone.expiresAt <= now;
  // Without an expired zone the list stays the same array.
  if (s.dangerZones?.some(expired)) s.dangerZones = s.dangerZones.filter((zone) => !expired(zone));
  if (s.launchWarnings?.some(expired)) s.launchWarnings = s.launchWarnings.filter((zone) => !expired(zone));
}

function isDangerous({ active, kind, activatesAt }: DangerZone, now: number): boolean {
  return active || (kind === 'artillery' && activatesAt !== undefined && now >= activatesAt);
}

function hasZone(list: readonly DangerZone[], count: number, id: string): boolean {
  for (let i = 0; i < count; i++) if (list[i].id === id) return true;
  return false;
}
