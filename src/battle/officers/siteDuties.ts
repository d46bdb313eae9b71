/*
 * Assigns threats to the places they endanger and sends formations against them through the duty
 * roster. Both entry points work alike: they list a team's sites, press each threat onto at most
 * one of them, order the attacked sites by urgency and dispatch their attackers in that order.
 * Laboratories take all the threats they are given, while barracks and guns leave out those
 * already in roster.handled.
 */
import type { BattleState, Team } from '../../records/battleTypes';
import { isReconnaissance } from '../../rules/combat/reconnaissance';
import { battleUnder } from '../state/battleView';
import { supportFor } from '../state/livingSupport';
import { type Attacker, byDistance, type GuardedPlace, nearestAttack, type Threat } from './defenseThreats';
import { type DutyRoster, dispatch } from './dutyRoster';
import type { KnownSite } from './officerOverview';

const LAB_RADIUS = 400;
const BASE_RADIUS = 1000;
const GUN_RADIUS = 650;

/**
 * A guarded place with the attackers pressed onto it. The list starts empty and is filled and
 * sorted during a single call.
 */
interface Site extends GuardedPlace {
  id: string;
  type: 'lab' | 'base' | 'artillery' | 'rocket';
  attackers: Attacker[];
}

export function shareLabs(
  roster: DutyRoster,
  labs: readonly KnownSite[],
  threats: readonly Threat[],
  team: Team,
): void {
  const own = labs.filter(
    ({ friendly, owner, health }) => friendly && (owner ?? team) === team && health > 0,
  );
  const sites = own.map((lab) => site(lab, 'lab', LAB_RADIUS));
  for (const threat of threats) press(sites, threat);
  // At equal distance the laboratory with more attackers goes first.
  const attacked = attackedFirst(sites, byDistance, (a, b) => b.attackers.length - a.attackers.length);
  for (const { id, attackers } of attacked) {
    for (const attacker of attackers) dispatch(roster, attacker, { kind: 'lab', labId: id });
  }
}

/** Barracks and guns are defended against threats that nobody has taken on yet. */
export function shareAssets(
  s: BattleState,
  roster: DutyRoster,
  threats: readonly Threat[],
  team: Team,
): void {
  const sites: Site[] = [];
  for (const base of s.bases) {
    // A captured base belongs to whoever took it, whatever its original team.
    if (base.active && (base.capturedBy ?? base.team) === team) sites.push(site(base, 'base', BASE_RADIUS));
  }
  for (const gun of supportFor(battleUnder(s), team)) {
    sites.push(site(gun, gun.type === 'rocket' ? 'rocket' : 'artillery', GUN_RADIUS));
  }
  for (const threat of threats) {
    // Reconnaissance is left out here, so a threat made up of scouts alone brings nobody back to
    // guns and barracks.
    if (!roster.handled.has(threat)) press(sites, threat, true);
  }
  // Nearest first, then the stronger; byDistance settles what is still equal.
  const byStrength = (a: Attacker, b: Attacker) =>
    a.distance - b.distance || b.strength - a.strength || byDistance(a, b);
  for (const { id, type, attackers } of attackedFirst(sites, byStrength)) {
    // No laboratory is ever put in this list; the check narrows the type to what assetType
    // accepts.
    if (type === 'lab') continue;
    for (const attacker of attackers) {
      dispatch(roster, attacker, { kind: 'asset', assetId: id, assetType: type });
    }
  }
}

function site({ id, x, y }: { id: string; x: number; y: number }, type: Site['type'], radius: number): Site {
  // A guarded place has two ends, a and b. For a site both are the same point.
  const place = { x, y };
  return { id, type, a: place, b: place, radius, attackers: [] };
}

function press(sites: readonly Site[], threat: Threat, onlyFighters = false): void {
  const enemies = onlyFighters ? threat.enemies.filter((enemy) => !isReconnaissance(enemy)) : threat.enemies;
  const attack = nearestAttack(threat, sites, enemies);
  // Without an attack in range of a site, nothing is added.
  attack?.place.attackers.push(attack.attacker);
}

/** The sites under attack, the closest attack first, each with its attackers in order. */
function attackedFirst(
  sites: readonly Site[],
  attackerOrder: (a: Attacker, b: Attacker) => number,
  siteOrder: (a: Site, b: Site) => number = () => 0,
): Site[] {
  const attacked = sites.filter(({ attackers }) => attackers.length > 0);
  // Must come before the sites are sorted, which reads attackers[0] as the closest one. Sites
  // without attackers have been dropped, so that entry exists.
  for (const { attackers } of attacked) attackers.sort(attackerOrder);
  return attacked.sort(
    (a, b) => a.attackers[0].distance - b.attackers[0].distance || siteOrder(a, b) || (a.id < b.id ? -1 : 1),
  );
}
