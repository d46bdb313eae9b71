/*
 * Lets the strongpoints shoot at the left side and can drop a single shot on a unit on request.
 * The strongpoints fire through the common launch, while the simulated attack writes its
 * projectile straight into the battle, as it has no shooter.
 */
import type { Actor, BattleState, Contact } from '../../records/battleTypes';
import { squaredDistance } from '../../rules/distances';
import { due } from '../../rules/dueTime';
import { livingActors } from '../state/forces';
import { launch } from './launchProjectile';

const REACH = 350;

/** The strongpoints of the test ground shoot at the nearest unit of the left side, once in five seconds. */
export function enemyFire(s: BattleState): void {
  if (!s.contacts.some((contact) => contact.active)) return;
  const candidates = livingActors(s).filter((a) => a.team === 0);
  for (const contact of s.contacts) {
    if (!contact.active || !due(s.elapsed, contact.nextShotAt)) continue;
    const target = nearestTo(contact, candidates);
    // Nobody in reach leaves the time of the next shot alone, so it fires as soon as somebody
    // comes near.
    if (!target) continue;
    // The copy supplies the team; the wait has to be written to the contact itself.
    launch(s, { ...contact, team: 1 }, target, 'direct');
    contact.nextShotAt = s.elapsed + 5;
  }
}

/** Drops a shot out of nowhere on a unit, to show how it evades. */
export function simulateUnknownAttack(s: BattleState, id?: string): boolean {
  if (s.phase !== 'running') return false;
  // An unknown id falls back to the default victim, but the id of a dead unit ends in false.
  const victim = (id ? s.actorIndex.get(id) : undefined) ?? defaultVictim(s);
  if (!victim?.alive) return false;
  s.projectiles.push({
    id: s.actorSequence++,
    kind: 'ambush',
    unitId: 'unknown',
    team: 1,
    sourceKnown: false,
    from: { x: victim.x - 45, y: victim.y + 40 },
    target: { x: victim.x, y: victim.y },
    start: s.elapsed,
    duration: 0.35,
    impacted: false,
  });
  return true;
}

function nearestTo(contact: Contact, candidates: readonly Actor[]): Actor | null {
  let nearest: Actor | null = null;
  let least = REACH * REACH;
  for (const a of candidates) {
    const distance = squaredDistance(a, contact);
    // On a tie the first in the list stays, and somebody at exactly 350 still counts.
    if (distance > least || (nearest && distance === least)) continue;
    least = distance;
    nearest = a;
  }
  return nearest;
}

function defaultVictim(s: BattleState): Actor | undefined {
  const living = (wanted: (a: Actor) => boolean) => s.units.find((a) => a.alive && wanted(a));
  return (
    living((a) => s.selectedFormation !== null && a.formationId === s.selectedFormation) ??
    living((a) => a.era === s.activeEra)
  );
}
