/*
 * Stores an owner's cleaned loadout and carries its differences from the previous one into the
 * running battle. A change can end hosting, repaint or re-equip units, and make officers plan
 * anew. Changes to formations are made on a team's command view and synced back.
 */
import { cancelTactic } from '../../ai/strategy/contactTactics';
import type { BattleState, OwnerId, PersonalProfile, Team } from '../../records/battleTypes';
import { profileFor, storeProfile } from '../../rules/loadout/actorPersonalisation';
import { sanitize } from '../../rules/loadout/cleanLoadout';
import { sameOwner } from '../../rules/ownership';
import { commandView, sync } from '../state/commandView';
import { restorePersonal } from '../tactics/contactOrders';
import { recallOfficers } from './assignOfficer';
import { equipForces } from './personalEquipment';

/** Takes over an owner's loadout. At the start of a battle (`initial`) it also decides who his units are. */
export function applyPersonal(
  s: BattleState,
  team: Team,
  owner: OwnerId,
  value: unknown,
  initial = false,
): PersonalProfile {
  // Owners without an id share one key per team.
  const key = owner || (team === 1 ? '$enemy' : '$local');
  const profile = sanitize(value);
  // Read before storing, because every later step compares old with new.
  const previous = profileFor(s, key);
  // Nothing before and nothing now: no entry is made. An empty loadout that replaces a stored one
  // goes on, so that its effects are undone.
  if (!previous && isEmpty(profile)) return profile;
  storeProfile(s, key, profile);
  if (previous?.hosted && !profile.hosted) endHosting(s, team, owner);
  const repainted = differs(previous?.paint ?? null, profile.paint);
  if (initial || repainted) equipForces(s, team, owner, profile, initial);
  reviewOrders(s, team, owner, previous, profile);
  return profile;
}

function isEmpty({
  hosted,
  factionIcon,
  officers,
  signals,
  paint,
  tactics,
  roster,
}: PersonalProfile): boolean {
  if (hosted || factionIcon || officers?.length || signals?.length || paint) return false;
  return Object.keys(tactics).length === 0 && Object.keys(roster).length === 0;
}

/**
 * Compares by content, so equal arrays from separate messages match; the order of keys counts.
 */
function differs(a: unknown, b: unknown): boolean {
  return JSON.stringify(a) !== JSON.stringify(b);
}

function endHosting(s: BattleState, team: Team, owner: OwnerId): void {
  const view = commandView(s, team);
  // Takes regiments back from the officers who got them while the owner was away.
  recallOfficers(view, owner);
  sync(s, view);
}

/** Officers think again at once, and contact tactics that are no longer wanted end. */
function reviewOrders(
  s: BattleState,
  team: Team,
  owner: OwnerId,
  previous: PersonalProfile | undefined,
  profile: PersonalProfile,
): void {
  const newTactics = differs(previous?.tactics ?? {}, profile.tactics);
  const newSignals = differs(previous?.signals ?? [], profile.signals ?? []);
  const newOfficers = differs(previous?.officers ?? [], profile.officers ?? []);
  const view = commandView(s, team);
  for (const f of view.formations) {
    if (!sameOwner(f.networkOwner, owner)) continue;
    if (f.officerId) {
      // Zero makes the next decision due, even if nothing changed; the plan itself is dropped for
      // new marks or officers.
      f.officerNextAt = 0;
      if (newSignals) f.officerRouteStage = 0;
      // New officers alone clear the intent but leave the route stage.
      if (newSignals || newOfficers) f.officerIntent = null;
    }
    // Ends a running contact tactic whenever the tactics differ at all, not just its own entry.
    if (newTactics && f.personalPlan) {
      cancelTactic(f);
      restorePersonal(view, f);
    }
  }
  sync(s, view);
}
