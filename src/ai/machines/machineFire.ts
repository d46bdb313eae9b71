import type { BattleState, Point, Projectile, WeaponKind } from '../../records/battleTypes';
import { due } from '../../rules/dueTime';
import type { ModernTickApi, ShotTarget } from '../battleServices';
import { MACHINE_GUNS, type Machine, spec } from './machineCatalogue';

/** Seconds that a new magazine takes. */
export const RELOAD = 6;

/** How long a helicopter that fired can be seen and hit. */
const REVEALED = 3;

/** One shot of a machine; null when it has to reload, or when nothing could be fired at the target. */
export function fire(
  s: BattleState,
  machine: Machine,
  target: ShotTarget | Point,
  kind: WeaponKind,
  api: ModernTickApi,
  options?: Partial<Projectile>,
): Projectile | null {
  const gun = MACHINE_GUNS[machine.modernRole];
  if (gun) {
    if (!due(s.elapsed, machine.machineReloadAt)) return null;
    if (!machine.machineAmmo) {
      machine.machineAmmo = gun.magazine;
      if (machine.modernRole === 'moto') machine.motoFiredTargets = [];
    }
  }
  if (!api.launch(s, machine, aimAt(target), kind)) return null;
  if (machine.modernRole === 'moto' && 'id' in target) {
    machine.motoFiredTargets = [...(machine.motoFiredTargets ?? []), target.id];
  }
  if (gun) takeRound(s, machine);
  const projectile = s.projectiles[s.projectiles.length - 1];
  if (options) Object.assign(projectile, options);
  if (gun) {
    projectile.fixedDamage = spec(machine).damage;
    projectile.damageMultiplier = 1;
    projectile.armorFraction = 0;
    projectile.personnelFatal = false;
  }
  if (machine.modernRole === 'helicopter') machine.revealedUntil = s.elapsed + REVEALED;
  return projectile;
}

/** Laboratories stand in the list of targets under an id that nothing else knows. */
function aimAt(target: ShotTarget | Point): ShotTarget | Point {
  return 'labId' in target && target.labId ? { ...target, id: target.labId } : target;
}

function takeRound(s: BattleState, machine: Machine): void {
  machine.machineAmmo = (machine.machineAmmo ?? 0) - 1;
  if (machine.machineAmmo <= 0) machine.machineReloadAt = s.elapsed + RELOAD;
}
