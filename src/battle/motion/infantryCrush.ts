/*
 * Checks the stretch each tank has covered in a step against the enemies on foot, and kills those
 * within a rectangle around it. The tanks must have moved already, since their present place is
 * taken as the end of the stretch.
 */
import type { Actor, BattleState, Point } from '../../records/battleTypes';
import { SpatialIndex } from '../../rules/collision/spatialIndex';
import { damageUnit } from '../damage/damageUnit';
import { emit } from '../events/eventLog';
import { isPerson } from '../fire/combatTargets';
import { livingActors } from '../state/forces';

export interface TankMotion {
  tank: Actor;
  /** Where it stood before this step. */
  from: Point;
}

/** Half the length and half the width of the ground that a tank rolls over. */
const LENGTH = 13;
const WIDTH = 11;

/** Tanks run over enemy soldiers in their way. */
export function crushInfantry(s: BattleState, motions: readonly TankMotion[]): void {
  // Without collisions nobody is run over.
  if (s.collisionMode === 'none') return;
  let people: SpatialIndex<Actor> | null = null;
  for (const { tank, from } of motions) {
    const dx = tank.x - from.x;
    const dy = tank.y - from.y;
    const length = Math.hypot(dx, dy);
    // A tank that has hardly moved crushes nobody, and the divisions by length below stay sound.
    if (!tank.alive || length < 0.01) continue;
    // Built for the first tank that moved, then shared by the rest.
    people ??= new SpatialIndex(livingActors(s).filter(isOnFoot), 100);
    // A circle round the middle of the stretch; 18 covers the corners of the rectangle, which lie
    // about 17 beyond its ends.
    for (const victim of people.query(from.x + dx / 2, from.y + dy / 2, length / 2 + 18)) {
      // The index isn't rebuilt after a kill, so someone crushed by an earlier tank can turn up
      // again.
      if (!victim.alive || victim.team === tank.team) continue;
      const vx = victim.x - from.x;
      const vy = victim.y - from.y;
      // Splits the victim's offset into the part along the track and, below, the part across it.
      const along = (vx * dx + vy * dy) / length;
      const aside = Math.abs(vy * dx - vx * dy) / length;
      if (along >= -LENGTH && along <= length + LENGTH && aside <= WIDTH) crush(s, tank, victim);
    }
  }
}

function isOnFoot(a: Actor): boolean {
  return !a.airborne && !a.flying && isPerson(a);
}

function crush(s: BattleState, tank: Actor, victim: Actor): void {
  damageUnit(s, victim, victim.hp, {
    kind: 'crush',
    sourceTeam: tank.team,
    sourceKnown: tank.team === 0 || Boolean(tank.known),
    impact: tank,
  });
  // Keeps an earlier time if there has been combat already.
  s.firstCombatAt ??= s.elapsed;
  emit(s, 'infantry_crushed', { unitId: victim.id, tankId: tank.id });
}
