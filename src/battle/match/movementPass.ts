import type { Actor, BattleState } from '../../records/battleTypes';
import { desktopRuntime } from '../../rules/collision/runtimes';
import { isTankRole } from '../../rules/combat/vehicleRoles';
import { move } from '../motion/actorMotion';
import { exitBarracks } from '../motion/barracksExit';
import type { TankMotion } from '../motion/infantryCrush';
import { isTravelling } from '../motion/journey';
import { beginTurns } from '../motion/terrainSamples';
import { livingActors } from '../state/forces';

export function updateCollisions(s: BattleState): void {
  const runtime = s.physicsRuntime ?? desktopRuntime;
  if (runtime.mode(s) === 'spatial') runtime.update(s, livingActors(s));
}

/** The tanks that are about to move, and from where: infantry in their way gets crushed, if anybody collides. */
export function tanksOnTheMove(s: BattleState): TankMotion[] {
  const motions: TankMotion[] = [];
  if (s.collisionMode === 'none') return motions;
  for (const side of [s.units, s.enemies]) {
    for (const tank of side) {
      if (!isTankRole(tank.role)) continue;
      if (tank.type !== 'vehicle' || !tank.alive || tank.pathIndex >= tank.path.length) continue;
      motions.push({ tank, from: { x: tank.x, y: tank.y } });
    }
  }
  return motions;
}

export function moveForces(s: BattleState, dt: number): void {
  beginTurns(s);
  for (const u of s.units) move(s, u, dt);
  for (const u of s.enemies) move(s, u, dt);
  for (const u of s.autonomous) move(s, u, dt);
  for (const u of s.scouts) move(s, u, dt);
  for (const u of s.supportUnits) {
    if (changesPosition(u)) move(s, u, dt);
    else exitBarracks(s, u, dt);
  }
}

/** Guns and launchers stand still while they work. Whoever has way left has to end it first: until then he is silent. */
function changesPosition(a: Actor): boolean {
  const { supportStage, reaction } = a;
  return (
    supportStage === 'deploying' ||
    supportStage === 'relocating' ||
    supportStage === 'evading' ||
    Boolean(reaction) ||
    isTravelling(a)
  );
}
