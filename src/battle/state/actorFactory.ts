/*
 * Makes actors in a fixed order: the maker's data are completed, turned into a full record,
 * adapted to the era and entered in `s.actorIndex`. Each step works on the result of the one
 * before.
 */
import { configureMachine } from '../../ai/machines/configureMachine';
import type { Actor, ActorData, BattleState } from '../../records/battleTypes';
import { movementProfile } from '../../rules/battlefield/movementProfile';
import { standingPlace } from '../../rules/battlefield/standingPlace';
import { vitals } from '../../rules/combat/unitVitals';
import { noise } from '../../rules/formations/stableNoise';
import { birth } from '../../rules/loadout/actorPersonalisation';
import { actorRecord } from './actorRecord';
import { birthIdentity } from './unitOwnership';

/** Builds an actor and enters it in the index; its maker puts it in a list. */
export function actor(s: BattleState, data: ActorData): Actor {
  const born = bornAs(s, data);
  // A faction from the birth data goes before that of the side.
  const faction = born.faction ?? (born.team === 1 ? s.enemyFaction : s.faction);
  const a = actorRecord(born, faction, standingPlace(born, movementProfile(born)));
  if (a.era === '2030') modernise(a);
  // Counted after `modernise`, from the reload time it leaves. The share depends on the id, so
  // that units made together need not fire together.
  a.nextShotAt = s.elapsed + noise(a.id, 105) * a.reloadSeconds;
  s.actorIndex.set(a.id, a);
  return a;
}

function bornAs(s: BattleState, data: ActorData): ActorData {
  // Identity comes first, because `birth` personalises its result.
  const identity = s.networkFactionState ? birthIdentity(s, data) : data;
  return s.personalProfiles ? birth(s, identity) : identity;
}

/** The 2030 era turns soldiers into machines and scouts into drones, and doubles and armours everybody. */
function modernise(a: Actor): void {
  if (a.type === 'infantry') {
    // Only the mobility of this tank is used.
    const tank = vitals({ type: 'vehicle', role: 'tank', era: '2030', faction: a.faction });
    configureMachine(a, a.modernSlot ?? a.escortSlot ?? 0, tank.mobilityFactor);
  } else if (a.type === 'scout') {
    a.role = 'recon_drone';
    a.label = '侦察无人机';
    a.flying = true;
    a.mobilityFactor = 1.5;
  }
  // These multiply what the record holds, so this may run only once per actor: the default 1 and 1
  // become 2 and 2.5.
  a.firepower *= 2;
  a.defense *= 2.5;
}
