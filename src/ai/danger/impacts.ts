import type { Area, BattleState, DangerZone, Projectile } from '../../records/battleTypes';
import type { TacticalApi } from '../battleServices';
import { spreadPanic } from './panic';
import { shielded } from './shelter';

/** Seconds for which ground stays dangerous after a shell, and after a salvo that doesn't tell its end. */
const SHELL_DANGER = 8;
const ROCKET_DANGER = 5;
/** So many impacts make ground dangerous at once. */
const SHELLS = 2;
const ROCKETS = 10;
/** A single shell makes it dangerous after these seconds. */
const SINGLE_SHELL_DELAY = 4;

/** A shot at an area, not at somebody. */
interface AreaShot extends Projectile {
  area: Area;
  kind: DangerZone['kind'];
}

/** Announces where a salvo will come down. */
export function warnOfLaunch(s: BattleState, p: Projectile): void {
  if (!isAreaShot(p) || p.automatic || shielded(s, p.target)) return;
  const id = zoneKey(p);
  const landing = s.elapsed + p.duration;
  const expiresAt = p.kind === 'rocket' ? (p.hazardUntil ?? landing + ROCKET_DANGER) : landing + SHELL_DANGER;
  s.launchWarnings ??= [];
  const known = s.launchWarnings.find((warning) => warning.id === id);
  if (known) {
    known.expiresAt = Math.max(known.expiresAt, expiresAt);
    return;
  }
  const { kind, team } = p;
  s.launchWarnings.push({
    ...p.area,
    id,
    kind,
    team,
    hits: 0,
    active: true,
    launchWarning: true,
    expiresAt,
  });
}

/** Counts a hit of its danger zone. The first shell of all may start a panic. */
export function countImpact(s: BattleState, p: Projectile, api: TacticalApi): void {
  if (!isAreaShot(p) || (p.automatic && p.kind === 'artillery')) return;
  const now = s.elapsed;
  const rocket = p.kind === 'rocket';
  const zone = zoneOf(s, p);
  zone.hits++;
  zone.lastImpact = now;
  zone.expiresAt = rocket ? (p.hazardUntil ?? now + ROCKET_DANGER) : now + SHELL_DANGER;
  if (!rocket && zone.hits === 1) spreadPanic(s, zone, api);
  zone.active = zone.hits >= (rocket ? ROCKETS : SHELLS);
  if (!rocket && zone.active) zone.activatesAt = now;
}

function isAreaShot(p: Projectile): p is AreaShot {
  return Boolean(p.area) && (p.kind === 'artillery' || p.kind === 'rocket');
}

/** All shells of one fire area make one zone, and so do all rockets of one salvo. */
function zoneKey({ kind, team, area, salvoId }: AreaShot): string {
  const salvo = kind === 'rocket' ? (salvoId ?? '') : '';
  return [kind, team, Math.round(area.x), Math.round(area.y), salvo].join(':');
}

function zoneOf(s: BattleState, p: AreaShot): DangerZone {
  const now = s.elapsed;
  const id = zoneKey(p);
  s.dangerZones ??= [];
  const known = s.dangerZones.find((zone) => zone.id === id && now < zone.expiresAt);
  if (known) return known;
  const { kind, team } = p;
  const zone: DangerZone = {
    ...p.area,
    id,
    kind,
    team,
    hits: 0,
    active: false,
    activatesAt: kind === 'artillery' ? now + SINGLE_SHELL_DELAY : now,
    expiresAt: now + (kind === 'artillery' ? SHELL_DANGER : ROCKET_DANGER),
  };
  s.dangerZones.push(zone);
  return zone;
}
