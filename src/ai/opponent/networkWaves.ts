/*
 * Raises a wave of two regiments for a side held by people, then divides the new units among their
 * owners and finds each share a formation. Units pass through three states: enlisted under a
 * shared template, handed to an owner with that owner's faction and stats, and finally sent off
 * under a formation of the owner. The owner must be known before the shares are grouped, and a
 * recipient is looked up share by share, since formations made for one owner join the same list
 * that the next lookup reads.
 */
import type { Actor, BattleState, Formation, OwnerId } from '../../records/battleTypes';
import { HEIGHT, WIDTH } from '../../rules/battlefield/battlefieldLayout';
import { vitals } from '../../rules/combat/unitVitals';
import { arrivingFormation } from '../../rules/formations/copiedFormation';
import { birth } from '../../rules/loadout/actorPersonalisation';
import { copy } from '../../rules/plainCopy';
import type { OpponentApi } from '../battleServices';
import { configureMachine } from '../machines/configureMachine';
import { regiment } from './regiments';

/** A wave for people who hold the right side: each of them gets his share of the two regiments. */
export function networkWave(s: BattleState, formations: Formation[], api: OpponentApi): void {
  const template = arrivalTemplate(s, formations[0], api);
  // regiment appends to s.enemies, so the old length marks where the arrivals begin.
  const before = s.enemies.length;
  regiment(s, template, api, true);
  regiment(s, template, api, true);
  // Taken before replenishSupport, so whatever that call adds is not shared out with the
  // regiments.
  const arrivals = s.enemies.slice(before);
  for (const a of arrivals) giveOwner(s, a, api);
  api.replenishSupport(s, 1);

  let newFormations = 0;
  for (const [owner, share] of sharesByOwner(arrivals)) {
    const target = recipientOf(s, formations, owner, template);
    let formation = target?.formation;
    // An empty target is filled directly. A populated one gets a separate formation that follows
    // it, and an owner without a target gets one headed for the template's goal.
    if (!formation || target?.populated) {
      formation = arrivalFormation(template, owner, newFormations++, formation);
      formations.push(formation);
    }
    for (const a of share) {
      if (target?.populated) a.reinforcementJoining = true;
      sendAfter(s, a, formation, api);
    }
  }
}

interface Recipient {
  formation: Formation;
  /** Somebody is left in it whom the arrivals have to catch up with. */
  populated: boolean;
}

/** The first formation may be led by an officer, or in the middle of a tactic: both are its own. */
function arrivalTemplate(s: BattleState, first: Formation | undefined, api: OpponentApi): Formation {
  const era = api.era(s, 1);
  // The defaults stand before the spread, so values of an existing first formation win; without
  // one the spread adds nothing and the defaults remain.
  const model = { baseGroups: [], stageTime: s.elapsed, ...first } as Formation;
  return arrivingFormation(model, {
    id: `arrival_enemy_${era}_${s.enemyBatchId}`,
    era,
    officerId: null,
    officerLevel: null,
    officerTactics: null,
    officerStrategy: null,
    officerIntent: null,
    officerSignal: null,
    officerDefenseResponse: null,
    officerAI: false,
    personalPlan: null,
    personalControl: false,
    placedMarch: false,
    openingOrder: false,
    reinforcementTargetId: null,
    goal: { x: WIDTH / 2, y: HEIGHT / 2 },
  });
}

/** The regiment was raised in the name of the side; now each unit becomes one of its owner's faction. */
function giveOwner(s: BattleState, a: Actor, api: OpponentApi): void {
  const { type, team, escortId, leaderId, faction } = a;
  // Leaves out any networkOwner that the unit carries already, so birthIdentity doesn't get to see
  // it.
  const unowned: Partial<Actor> = { type, team, escortId, leaderId, faction };
  a.networkOwner = api.birthIdentity(s, unowned, null).networkOwner;
  a.owner = a.networkOwner;
  const member = s.networkRoster?.find(({ player }) => player === a.networkOwner);
  if (!member) return;

  // Taken before birth and vitals overwrite the numbers. A unit with 60 of 80 keeps 0.75 and ends
  // with 90 if its new maximum is 120; a maximum of zero counts as full health.
  const health = a.maxHp ? a.hp / a.maxHp : 1;
  Object.assign(a, birth(s, { ...a, faction: member.faction }));
  Object.assign(a, vitals(a));
  a.hp = Math.min(a.maxHp, Math.max(0, health * a.maxHp));
  a.faction = member.faction;
  if (a.era === '2030' && a.type === 'infantry') configureMachine(a, a.modernSlot ?? a.escortSlot ?? 0);
}

/**
 * A Map keeps insertion order, so owners are served in the order of their first arrival, which
 * also decides the numbers in new formation ids.
 */
function sharesByOwner(arrivals: readonly Actor[]): Map<OwnerId, Actor[]> {
  const shares = new Map<OwnerId, Actor[]>();
  for (const a of arrivals) {
    const share = shares.get(a.networkOwner);
    if (share) share.push(a);
    else shares.set(a.networkOwner, [a]);
  }
  return shares;
}

/** The player's formation that his share joins: the first by number that has anybody left. */
function recipientOf(
  s: BattleState,
  formations: readonly Formation[],
  owner: OwnerId,
  { era }: Formation,
): Recipient | null {
  const populated = new Set<string>();
  const ofOwner = new Set<string>();
  // The arrivals are in this list too, but still under the template's id, which no listed
  // formation bears, so they don't make a candidate look populated.
  for (const { alive, formationId, networkOwner } of s.enemies) {
    if (alive === false || !formationId) continue;
    populated.add(formationId);
    if (networkOwner === owner) ofOwner.add(formationId);
  }
  const candidates = formations.filter((f) => {
    if (f.era !== era || f.incoming || f.orphan || f.officerId) return false;
    return f.networkOwner === owner || ofOwner.has(f.id);
  });
  let lowest: Formation | undefined;
  for (const f of candidates) {
    // A formation without a number ranks last, and on a tie the earlier one in the list stays.
    if (populated.has(f.id) && (!lowest || rank(f) < rank(lowest))) lowest = f;
  }
  if (lowest) return { formation: lowest, populated: true };
  const formation = candidates.find((f) => f.main) ?? candidates[0];
  return formation ? { formation, populated: false } : null;
}

function rank({ number }: Formation): number {
  return number ?? Number.POSITIVE_INFINITY;
}

function arrivalFormation(
  template: Formation,
  owner: OwnerId,
  index: number,
  target: Formation | undefined,
): Formation {
  const goal = target?.goal ?? template.goal;
  return {
    ...copy(template),
    id: `${template.id}_owner_${index}`,
    networkOwner: owner,
    reinforcementTargetId: target?.id ?? null,
    goal: goal && { x: goal.x, y: goal.y },
  };
}

/** The wave leaves the barracks at once. */
function sendAfter(s: BattleState, a: Actor, f: Formation, api: OpponentApi): void {
  // Set before the check of the goal, so a unit belongs to its formation even when there is
  // nowhere to march.
  a.formationId = f.id;
  if (!f.goal) return;
  a.reaction = null;
  a.path = [];
  a.pathIndex = 0;
  a.goal = { x: f.goal.x, y: f.goal.y };
  api.routeTo(s, a, a.goal, f.task === 'rush');
}
