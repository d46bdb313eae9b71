import type { Actor, Losses, WeaponKind } from '../../records/battleTypes';
import { hasAutocannon } from './vehicleRoles';

export interface DamageResult {
  /** Hit points that the blow really took. */
  applied: number;
  killed: boolean;
  losses: Losses;
}

/** Takes the amount off as it stands: cover, shields and immunities have been weighed before. */
export function damage(a: Actor, amount: number): DamageResult {
  const losses = emptyLosses();
  if (a.alive === false || !Number.isFinite(amount) || amount <= 0)
    return { applied: 0, killed: false, losses };
  const before = a.hp;
  a.hp = Math.max(0, before - amount);
  a.alive = a.hp > 0;
  if (a.type === 'scout') losses.scoutPeople = loseMembers(a);
  if (!a.alive) countDeath(a, losses);
  return { applied: before - a.hp, killed: !a.alive, losses };
}

export function emptyLosses(): Losses {
  return {
    infantry: 0,
    vehicles: 0,
    scoutPeople: 0,
    engineers: 0,
    artillery: 0,
    rockets: 0,
    aircraft: 0,
    robots: 0,
    drones: 0,
  };
}

/** The weapon that a unit fires at what it aims at. */
export function directWeapon(a: { type: string; role?: string; modernRole?: string }): WeaponKind {
  if (a.modernRole === 'dog' || a.modernRole === 'combat_drone') return 'machine_sniper';
  if (a.modernRole === 'crawler') return 'crawler_round';
  if (a.type === 'vehicle') return hasAutocannon(a.role) ? 'vehicle_mg' : 'cannon';
  if (a.type === 'scout') return 'sniper';
  if (a.type === 'drone' || (a.type === 'infantry' && a.role === 'antitank')) return 'antitank';
  return 'direct';
}

/** A scout team shrinks with its hit points; answers how many fell. */
function loseMembers(a: Actor): number {
  const before = a.members ?? 0;
  a.members = Math.max(0, Math.ceil(a.hp / (a.maxHp / (a.initialMembers || 1))));
  return Math.max(0, before - a.members);
}

const LOSS_OF_TYPE: Partial<Record<Actor['type'], keyof Losses>> = {
  vehicle: 'vehicles',
  infantry: 'infantry',
  engineer: 'engineers',
  artillery: 'artillery',
  rocket: 'rockets',
  aircraft: 'aircraft',
  robot: 'robots',
  drone: 'drones',
};

function countDeath(a: Actor, losses: Losses): void {
  const machine = a.modernRole && a.modernRole !== 'moto';
  const kind = machine ? (a.flying ? 'drones' : 'robots') : LOSS_OF_TYPE[a.type];
  if (kind) losses[kind]++;
  if (a.type === 'aircraft' && !a.dropped) {
    losses.scoutPeople += a.passengers ?? 0;
    a.passengers = 0;
  }
}
