/*
 * Divides an era's units among its formations and keeps the counts that belong to them. A
 * regrouping builds the new formations from the old ones, replaces the list, deals out the units
 * and, once the battle runs, assigns stations. Counts are held for each era and mirrored in the
 * state's own count for the active one. Arrivals use the same path when their era has no
 * formations, and otherwise make sure that a free main formation exists.
 */
import type { Actor, BattleState, Era, Formation } from '../../records/battleTypes';
import { ERAS } from '../../rules/eras';
import { isWhole } from '../../rules/outsideRecord';
import { emit } from '../events/eventLog';
import { pairEscorts } from '../squads/escortPairing';
import { cleanDead } from '../state/battleCleanup';
import { BASES, PARTITIONS } from '../state/battleTables';
import { activeFormations } from '../state/forces';
import { cancelInput } from '../state/selection';
import { assignFormation } from '../stations/formationStations';
import { deployJointDefense } from '../stations/jointDefenseLine';

/** So many a player can ask for; a wave that he takes over is one more. */
const MOST_GROUPS = 5;

/** Regroups an era's units into 1 to 5 formations. Officers' formations and arriving waves stay as they are. */
export function setCount(s: BattleState, n: number, groupEra: Era = s.activeEra): boolean {
  checkCount(n);
  // While points are being collected, the input mode holds the ids of the present formations.
  // Regrouping would replace them and could clear that mode.
  if (s.phase === 'targeting') return false;
  cleanDead(s);
  // The old list is still needed after the replacement, to find out which formation each unit came
  // from.
  const before = s.formations;
  const kept = before.filter((f) => f.era === groupEra && (f.officerId || f.incoming));
  // Has to run before the list is replaced, because it reads the old formations to carry over
  // their orders.
  const created = newGroups(s, n, groupEra, kept);
  s.eraGroups[groupEra].count = n;
  if (groupEra === s.activeEra) {
    s.count = n;
    s.inputMode = { kind: 'none' };
    s.selectedFormation = null;
  }
  s.formations = [...before.filter((f) => f.era !== groupEra), ...kept, ...created];
  shareOutUnits(s, groupEra, before, created);
  pairEscorts(s, groupEra);
  // Before the battle runs no stations are taken here; the opening does that later.
  if (s.phase === 'running') takeStations(s, groupEra, created);
  emit(s, 'formation_count', { count: n, era: groupEra });
  return true;
}

export function checkCount(n: number): void {
  if (!isWhole(n, 1, MOST_GROUPS)) throw new Error('Invalid formation count');
}

/** Puts another era's formations under the player's command. */
export function setActiveEra(s: BattleState, groupEra: Era): boolean {
  // An inherited name such as toString is no era. Regrouping and switching are both closed during
  // targeting.
  if (!Object.hasOwn(s.eraGroups, groupEra) || s.phase === 'targeting') return false;
  if (!s.formations.some((f) => f.era === groupEra)) return false;
  s.activeEra = groupEra;
  s.count = s.eraGroups[groupEra].count;
  s.fire = s.fires[groupEra];
  s.selectedFormation = null;
  cancelInput(s);
  return true;
}

/** The panel names so many formations of an era. */
export function noteCount(s: BattleState, era: Era, count: number): void {
  s.eraGroups[era].count = count;
  // Whoever computes the battle for another view of it keeps the number there.
  if (s.formationCounts) s.formationCounts[era] = count;
  if (era === s.activeEra) s.count = count;
}

/** In a shared battle the server says how many formations a player has. */
export function followServerCounts(s: BattleState): void {
  for (const era of ERAS) {
    const present = s.formations.filter((f) => f.era === era && !f.incoming).length;
    // A count of 0 from the server is respected; only a missing one falls back to the formations
    // present.
    s.eraGroups[era].count = s.formationCounts?.[era] ?? present;
  }
  s.count = s.eraGroups[s.activeEra].count;
}

/** Sees to it that units of an era find formations, and a main one among them, when they arrive. */
export function ensureEra(s: BattleState, groupEra: Era): void {
  if (!s.formations.some((f) => f.era === groupEra)) {
    setCount(s, Math.min(MOST_GROUPS, s.eraGroups[groupEra].count), groupEra);
  }
  // Formations led by officers and orphaned ones cannot take in arrivals, so a main formation
  // among them does not count.
  const free = activeFormations(s, groupEra).filter((f) => !f.officerId && !f.orphan);
  if (free.some((f) => f.main)) return;
  const heir = lowestNumber(free);
  if (heir) heir.main = true;
  else s.formations.push(restoredMain(s, groupEra));
}

function newGroups(s: BattleState, n: number, era: Era, kept: readonly Formation[]): Formation[] {
  const old = new Map<string, Formation>();
  for (const f of activeFormations(s, era)) if (!f.officerId) old.set(f.id, f);
  let wing = 2;
  return PARTITIONS[n].map((baseGroups, lane) => {
    // The lane holding base group 2 becomes number 1, and the others count up from 2 downwards.
    // Three lanes give wing_2, main_1, wing_3.
    const number = baseGroups.includes(2) ? 1 : wing++;
    let id = groupId(era, number);
    // A kept formation may own the id already. The suffixed id is also absent from the old map, so
    // the new group does not inherit the kept one's orders.
    if (kept.some((f) => f.id === id)) id += `_player_${s.actorSequence++}`;
    const { marchShape, commandOptions } = s.eraControls[era];
    // The order of the spreads matters: defaults first, then whatever a formation with this id
    // had, then the fields that a regrouping must set anew.
    return {
      ...freshGroup(era, marchShape),
      arrivalShape: commandOptions.defend as Formation['shape'],
      ...old.get(id),
      orphan: false,
      mergeInto: null,
      mergeGoal: null,
      merged: false,
      id,
      era,
      number,
      main: number === 1,
      baseGroups: [...baseGroups],
      lane,
    };
  });
}

/**
 * Number 1 in 2030 gives e2030_main_1, and number 3 in 1970 gives wing_3. Orders carry over by
 * this id, so it must come out the same each time.
 */
function groupId(era: Era, number: number): string {
  return `${era === '2030' ? 'e2030_' : ''}${number === 1 ? 'main_1' : `wing_${number}`}`;
}

function freshGroup(era: Era, shape: Formation['shape']) {
  return {
    era,
    goal: { x: BASES[1].x, y: BASES[1].y },
    explicit: false,
    task: 'advance',
    orderTask: 'advance',
    shape,
    orderShape: shape,
    arrivalShape: shape,
    stage: 'advance',
    hold: false,
    stageTime: 0,
    defenseAnchor: null,
    lastContact: null,
    formationVersion: 0,
    stationSlots: [],
    stationOrigin: null,
  } satisfies Partial<Formation>;
}

/** Deals the vehicles, and then the infantry, to the lanes from the top of the map to the bottom. */
function shareOutUnits(
  s: BattleState,
  era: Era,
  before: readonly Formation[],
  groups: readonly Formation[],
): void {
  const formationOf = new Map(before.map((f) => [f.id, f]));
  const pool = s.units.filter((u) => {
    const f = u.formationId ? formationOf.get(u.formationId) : undefined;
    // Units under an officer stay out whatever the era, and those in an arriving wave stay out if
    // it belongs to this era.
    if (f && (f.officerId || (f.incoming && f.era === era))) return false;
    // In a mixed formation the units follow the formation's era rather than their own, so a
    // regrouping does not leave the foreign ones behind.
    return (f?.mixedEra ? f.era : u.era) === era;
  });
  // Each type is dealt by itself, so every lane gets its share of both.
  for (const type of ['vehicle', 'infantry']) {
    const row = pool.filter((u) => u.type === type).sort((a, b) => a.y - b.y || a.x - b.x);
    for (let i = 0; i < row.length; i++) {
      // For 50 vehicles and 3 lanes, index 16 gives 48 / 50 and lane 0, index 17 gives 51 / 50 and
      // lane 1, and index 34 gives 102 / 50 and lane 2.
      join(row[i], groups[Math.min(groups.length - 1, Math.floor((i * groups.length) / row.length))]);
    }
  }
}

function join(u: Actor, f: Formation): void {
  u.formationId = f.id;
  // This mark is what lets the next regrouping count the unit under the formation's era.
  if (u.era !== f.era) f.mixedEra = true;
  u.baseGroup = f.main ? 2 : f.baseGroups[0];
  u.reinforcementJoining = false;
  u.joiningNeedsSlot = false;
  u.orphan = false;
}

function takeStations(s: BattleState, era: Era, groups: readonly Formation[]): void {
  const line = s.eraControls[era].jointDefense;
  // One group carrying a joint sector is enough to lay the whole line again at its x. Otherwise
  // each group is stationed by itself, with its anchor if it has one.
  if (line && groups.some((f) => f.jointSector)) deployJointDefense(s, line.x, era);
  else for (const f of groups) assignFormation(s, f, f.defenseAnchor);
}

function lowestNumber(formations: readonly Formation[]): Formation | undefined {
  let best: Formation | undefined;
  for (const f of formations) {
    // A missing number or 0 is passed over, and of equal numbers the first stays.
    if (f.number && (!best?.number || f.number < best.number)) best = f;
  }
  return best;
}

function restoredMain(s: BattleState, era: Era): Formation {
  let id = groupId(era, 1);
  // Any formation left in the era leads to a suffix, since one of them may still be using the
  // plain main id.
  if (s.formations.some((f) => f.era === era)) id += `_supply_${s.actorSequence++}`;
  return {
    ...freshGroup(era, s.eraControls[era].marchShape),
    id,
    number: 1,
    main: true,
    baseGroups: [2],
    lane: 0,
    stageTime: s.elapsed,
  };
}
