import type { BattleState, Projectile, Salvo, WeaponKind } from '../../records/battleTypes';
import { isTankRole } from '../../rules/combat/vehicleRoles';
import { WEAPONS } from '../../rules/combat/weaponTable';
import { ROCKET_DURATION, ROCKET_ROUNDS } from '../state/battleTables';
import { armored, isPerson } from './combatTargets';
import type { Aim, Shooter } from './shooter';

type Shot = Pick<Projectile, 'kind' | 'target' | 'start' | 'duration' | 'area' | 'accurate' | 'guided'>;

/** The record of a shot that has just been fired, all but its muzzle. */
export function createProjectile(s: BattleState, shooter: Shooter, aim: Aim, shot: Shot): Projectile {
  const { kind } = shot;
  const againstArmor = armored(aim);
  const ordnance = shooter.type === 'artillery' || shooter.type === 'rocket';
  const fixedCharge = kind === 'demolition' || kind === 'drone_bomb';
  return {
    id: s.actorSequence++,
    unitId: shooter.id,
    targetId: aim.id,
    attachedTo: kind === 'demolition' && againstArmor ? aim.id : null,
    team: shooter.team ?? 1,
    sourceKnown: shooter.team === 0 || shooter.known === true,
    kind,
    era: shooter.era,
    salvoId: shooter.salvo?.id,
    automatic: kind === 'artillery' && aim.id !== undefined,
    sourceType: shooter.type,
    sourceRole: shooter.role,
    canDamageLabs: kind === 'drone_bomb' || harmsLaboratories(shooter, kind),
    labUpgraded: kind === 'lab_cannon' && Boolean(shooter.labUpgraded),
    damageMultiplier: fixedCharge ? 1 : (shooter.damageMultiplier ?? 1),
    hazardUntil: shooter.salvo ? endOfDanger(shooter.salvo) : undefined,
    friendlyFire: ordnance,
    guided: shot.guided,
    accurate: shot.accurate,
    armorFraction: kind === 'lab_cannon' && againstArmor ? armorShare(aim) : 0,
    personnelFatal: kind === 'lab_cannon' && !againstArmor,
    area: shot.area,
    target: shot.target,
    from: { x: shooter.x, y: shooter.y },
    start: shot.start,
    duration: shot.duration,
    impacted: false,
    // What a shot comes to hold on its way.
    muzzle: undefined,
    defenseBaseId: undefined,
    interceptFraction: undefined,
    defensePoint: undefined,
    impactedAt: undefined,
    intercepted: undefined,
    fuse: undefined,
    stickyTail: undefined,
    terminalTurn: undefined,
    fixedDamage: undefined,
    sourceHeight: undefined,
  };
}

/** Light weapons and the machines' own don't scratch a laboratory. */
function harmsLaboratories({ type }: Shooter, kind: WeaponKind): boolean {
  if (kind === 'grenade' || kind === 'vehicle_mg') return false;
  if (type === 'artillery' || type === 'rocket' || type === 'robot' || type === 'drone') return false;
  return !((kind === 'direct' || kind === 'sniper') && isPerson({ type }));
}

/** The ground stays dangerous until five seconds after the last rocket of the salvo. */
function endOfDanger({ start, total }: Salvo): number {
  return start + (Math.max(0, total - 1) * ROCKET_DURATION) / Math.max(1, ROCKET_ROUNDS - 1) + 5;
}

/** The share of its full strength that one hit of a laboratory's gun takes from armour. */
function armorShare({ role }: Aim): number {
  const { armorHits } = WEAPONS.lab_cannon;
  return 1 / (isTankRole(role) ? armorHits[role] : armorHits.other);
}
