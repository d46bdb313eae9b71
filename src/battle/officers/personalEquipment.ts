/*
 * Applies a loadout to the actors of one owner. Paint can change at any time, while faction, role
 * and the like are taken from the roster in the initial pass, by the place each unit has in its
 * group.
 */
import { configureMachine } from '../../ai/machines/configureMachine';
import type { Actor, BattleState, OwnerId, PersonalProfile, Team } from '../../records/battleTypes';
import { SOLDIERS, VEHICLES } from '../../rules/combat/regimentMakeup';
import { vitals } from '../../rules/combat/unitVitals';
import { rosterNumber } from '../../rules/loadout/actorPersonalisation';
import { unitChoice } from '../../rules/loadout/unitChoice';
import { rosterKey } from '../../rules/loadout/unitTables';

/** Paints an owner's actors; at the start of a battle they also become the units of his roster. */
export function equipForces(
  s: BattleState,
  team: Team,
  owner: OwnerId,
  profile: PersonalProfile,
  initial: boolean,
): void {
  const counts = new Map<string, number>();
  for (const a of s.actorIndex.values()) {
    // Without an owner, the whole team is meant.
    if (a.team !== team || (owner && a.networkOwner !== owner)) continue;
    // Actors painted earlier are visited even when the loadout has no paint, so that the old paint
    // goes.
    if (profile.paint || a.personalPaint) a.personalPaint = profile.paint;
    if (initial && (a.type === 'vehicle' || a.type === 'infantry')) {
      a.personalIndex = rosterPlace(a, counts);
      takeChoice(s, a, a.personalIndex, profile);
    }
  }
}

function rosterPlace(a: Actor, counts: Map<string, number>): number {
  const group = a.originalBaseGroup ?? a.personalBaseGroup ?? a.baseGroup ?? 0;
  const kind = `${group}:${a.type}`;
  const count = counts.get(kind) ?? 0;
  // Counted even if the actor already has an index, so those after it keep their places.
  counts.set(kind, count + 1);
  if (a.personalIndex !== undefined && Number.isInteger(a.personalIndex)) return a.personalIndex;
  // Vehicles come first in a roster, soldiers after them: the second soldier of a group gets
  // `VEHICLES.length + 1`.
  return a.type === 'vehicle' ? count % VEHICLES.length : VEHICLES.length + (count % SOLDIERS.length);
}

function takeChoice(s: BattleState, a: Actor, place: number, profile: PersonalProfile): void {
  const roster = profile.roster[rosterKey(rosterNumber(s, a), a.era)];
  const choice = unitChoice(roster?.[place], a.era, place);
  if (!choice) return;
  Object.assign(a, choice);
  // Must follow the choice, since the vitals are worked out from the actor as changed.
  Object.assign(a, vitals(a));
  if (a.type !== 'infantry' || a.era !== '2030') return;
  // Uses the faction after the choice, so the machine moves like a tank of its new side.
  const tank = vitals({ type: 'vehicle', role: 'tank', era: '2030', faction: a.faction });
  configureMachine(a, a.modernSlot ?? a.escortSlot ?? 0, tank.mobilityFactor);
}
