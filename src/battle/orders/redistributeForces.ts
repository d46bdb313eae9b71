/*
 * Pools the units of the active era and deals them out again by type, vehicles first and then
 * infantry. Formations led by officers keep their units, and incoming formations are dissolved
 * into the pool. Escorts are paired and stations assigned only after every unit has its new
 * formation, since both depend on who belongs where.
 */
import type { Actor, BattleState, Formation, ReinforceMode } from '../../records/battleTypes';
import { emit } from '../events/eventLog';
import { pairEscorts } from '../squads/escortPairing';
import { cleanDead } from '../state/battleCleanup';
import { endMerge } from '../state/endMerge';
import { commandedFormations } from '../state/forces';
import { assignFormation } from '../stations/formationStations';

/**
 * Shares the units that the player commands in the active era out again: evenly, or with the strongest in the main
 * formation.
 */
export function redistribute(s: BattleState, mode: ReinforceMode): void {
  const era = s.activeEra;
  const groups = mainFirst(commandedFormations(s, era));
  // Returns before anything is removed; otherwise units would lose their incoming formations with
  // no other to join.
  if (groups.length === 0) return;
  cleanDead(s);
  const officers = new Set(s.formations.filter((f) => f.officerId).map((f) => f.id));
  s.formations = s.formations.filter((f) => f.era !== era || !f.incoming);
  // Units of the incoming formations just removed are still in here, so they find a new home
  // below.
  const units = s.units.filter((u) => u.era === era && !officers.has(u.formationId ?? ''));
  for (const u of units) {
    u.reinforcementJoining = false;
    u.joiningNeedsSlot = false;
  }
  for (const type of ['vehicle', 'infantry']) {
    const pool = units.filter((u) => u.type === type).sort(strongestFirst);
    if (mode === '主力') strengthenMain(groups, pool);
    else
      pool.forEach((u, i) => {
        // Deals in turn, so group sizes differ by one at most: 50 units in 5 groups give 10 each.
        join(u, groups[i % groups.length]);
      });
  }
  pairEscorts(s, era);
  for (const f of groups) {
    endMerge(s, f);
    assignFormation(s, f, f.defenseAnchor);
  }
  emit(s, 'forces_redistributed', { mode, era });
}

function mainFirst(formations: Formation[]): Formation[] {
  const main = formations.find((f) => f.main);
  return main ? [main, ...formations.filter((f) => f !== main)] : formations;
}

function strongestFirst(a: Actor, b: Actor): number {
  // Equal firepower is settled by id, which makes the result independent of the order of the
  // units.
  return b.firepower - a.firepower || (a.id < b.id ? -1 : 1);
}

/** The others share what is left as evenly as its firepower allows. */
function strengthenMain(groups: readonly Formation[], pool: readonly Actor[]): void {
  const [main, ...wings] = groups;
  // 50 units in 5 groups: 80 percent of 10 is 8 for each wing, and the main formation takes the
  // remaining 18. Rounding down also favours the main formation.
  const each = Math.floor((pool.length / groups.length) * 0.8);
  const strongest = pool.length - each * wings.length;
  const shares = wings.map((f) => ({ f, firepower: 0, units: 0 }));
  pool.forEach((u, i) => {
    if (i < strongest) {
      join(u, main);
      return;
    }
    let weakest: (typeof shares)[number] | undefined;
    for (const share of shares) {
      if (share.units >= each) continue;
      // The wing with the least firepower is next, and with equal firepower the one with fewer
      // units. The -1 lets the first wing that has room start the comparison.
      const lead = weakest ? share.firepower - weakest.firepower || share.units - weakest.units : -1;
      if (lead < 0) weakest = share;
    }
    if (!weakest) return;
    join(u, weakest.f);
    weakest.firepower += u.firepower;
    weakest.units++;
  });
}

function join(u: Actor, f: Formation): void {
  u.formationId = f.id;
  u.baseGroup = f.main ? 2 : f.baseGroups[0];
}
