import type { Actor, BattleState } from '../../records/battleTypes';
import { DRONE_MOBILITY } from './configureMachine';

/** The speed at which a machine keeps up with its vehicle, in world units a second; 0 leaves it its own. */
export function formationPace(s: BattleState, a: Actor): number {
  if (!a.modernRole || a.era !== '2030') return 0;
  if (a.reaction || a.demolition || a.armorAssault || a.bombRun) return 0;
  if (a.chargeReturnUntil !== undefined && s.elapsed < a.chargeReturnUntil) return 0;
  const tank = a.escortId ? escortedBy(s, a.escortId) : undefined;
  if (!a.commandActive && a.machinePatrol?.stage === 'patrol') {
    const followsTank = a.modernRole === 'shield' && tank && tank.pathIndex < tank.path.length;
    if (!followsTank) return 0;
  }
  return tankPace(a, tank);
}

/** The vehicle asked for last, and in whose index: a squad moves one after the other, so it is mostly the next one's too. */
let lastIndex: BattleState['actorIndex'] | null = null;
let lastTank: Actor | undefined;

function escortedBy(s: BattleState, id: string): Actor | undefined {
  if (lastTank?.alive && lastTank.id === id && lastIndex === s.actorIndex) return lastTank;
  lastIndex = s.actorIndex;
  lastTank = lastIndex.get(id);
  return lastTank;
}

function tankPace(machine: Actor, tank: Actor | undefined): number {
  const speed = tank && tank.alive !== false ? (tank.moveSpeed ?? 27) : strayPace(machine);
  return speed * (tank?.mobilityFactor ?? ownMobility(machine)) * (tank?.pace ?? 1);
}

/** Without a living vehicle. */
function strayPace({ stage }: Actor): number {
  return stage === 'rush' || stage === 'defend_move' ? 37 : 27;
}

function ownMobility({ mobilityFactor, modernRole }: Actor): number {
  return (mobilityFactor ?? 1) / (modernRole === 'combat_drone' ? DRONE_MOBILITY : 1);
}
