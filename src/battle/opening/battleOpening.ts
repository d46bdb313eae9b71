/*
 * Leads a battle from the deployment phase to its first orders. Starting checks the request, gives
 * the existing actors their side and equipment, groups them and switches the input to collecting
 * points. Each tap then adds a point to that input mode, and nothing is paired until there are as
 * many points as formation ids. The last tap pairs them, writes an order onto each formation and
 * hands over to beginBattle, which relies on those orders being marked.
 */
import { configureMachine } from '../../ai/machines/configureMachine';
import type {
  Actor,
  BattleState,
  Era,
  FactionId,
  Formation,
  MapClickResult,
  ModeOf,
  MovementCommand,
  Point,
} from '../../records/battleTypes';
import { vitals } from '../../rules/combat/unitVitals';
import { birth } from '../../rules/loadout/actorPersonalisation';
import { emit } from '../events/eventLog';
import { FACTIONS } from '../state/battleTables';
import { activeFormations, opposingFaction } from '../state/forces';
import { birthIdentity } from '../state/unitOwnership';
import { assignFormation } from '../stations/formationStations';
import { presentArrangement } from '../stations/stationPlacement';
import { beginBattle } from './beginBattle';
import { checkCount, setCount } from './formationGroups';
import { openingAssignments } from './openingAssignments';
import { openingFacing, openingShape } from './openingOrder';

/** Fixes the factions and the era to begin in, groups the regiments and asks for their deployment points. */
export function start(s: BattleState, n: number, faction: FactionId): boolean {
  if (s.phase !== 'deployment' || !FACTIONS.some(({ id }) => id === faction)) return false;
  // Throws on a bad count before any field is written. The same check inside setCount would come
  // too late, after the actors had been enlisted.
  checkCount(n);
  s.faction = faction;
  s.enemyFaction = s.setupEnemyFaction || opposingFaction(faction);
  const era: Era = s.eraChoices?.[0] === '2030' ? '2030' : '1970';
  for (const u of s.actorIndex.values()) enlist(s, u, era);
  // The formations made beforehand are dropped, or they would stay in the list without units. The
  // active era has to change before setCount, which updates the count and input only for the
  // active era.
  if (era === '2030') {
    s.formations = [];
    s.activeEra = era;
  }
  setCount(s, n, era);
  // Set after the grouping, because setCount refuses to work while the phase is targeting.
  s.phase = 'targeting';
  s.matchEnabled = Boolean(s.aiEnabled);
  const ids = activeFormations(s, era)
    .sort((a, b) => (a.number ?? 0) - (b.number ?? 0))
    .map((f) => f.id);
  s.inputMode = { kind: 'deployment', ids, index: 0 };
  emit(s, 'deployment_started', { faction, count: n });
  return true;
}

/** Takes one deployment point; the last one sends the formations off and starts the battle. */
export function deploymentTap(s: BattleState, mode: ModeOf<'deployment'>, point: Point): MapClickResult {
  mode.points ??= [];
  mode.points.push(point);
  mode.index++;
  // With three ids the first tap moves the index to 1 and leaves 2; the third leaves 0 and falls
  // through to the pairing.
  const remaining = mode.ids.length - mode.index;
  emit(s, 'deployment_target', { remaining });
  if (remaining > 0) return { kind: 'deployment_target', remaining };
  const formations = s.formations.filter((f) => mode.ids.includes(f.id));
  for (const pair of openingAssignments(s, formations, mode.points)) {
    giveOpeningOrder(s, pair.form, pair.point);
  }
  // Comes after the orders, since beginBattle gives stations to every formation not yet marked
  // with openingOrder.
  beginBattle(s);
  return { kind: 'deployment_complete', remaining: 0 };
}

/** Gives an actor, made before anybody had chosen, the faction and the equipment it fights with. */
function enlist(s: BattleState, u: Actor, era: Era): void {
  const side = u.team === 1 ? s.enemyFaction : s.faction;
  u.faction = s.networkFactionState ? (birthIdentity(s, u).faction ?? side) : side;
  const modern = era === '2030' && u.team === 0;
  if (modern) u.era = era;
  // Faction and era are set by now, so birth receives the actor with its final side. The vitals
  // come last and win where both supply a field.
  if (s.personalProfiles) Object.assign(u, birth(s, u));
  Object.assign(u, vitals(u));
  if (!modern || u.type !== 'infantry') return;
  const place = u.escortSlot ?? 0;
  configureMachine(u, s.personalProfiles ? (u.modernSlot ?? place) : place);
}

function giveOpeningOrder(s: BattleState, f: Formation, point: Point): void {
  const command = openingCommand(s);
  const defending = command === 'defend';
  f.shape = openingShape();
  f.orderShape = f.shape;
  f.arrivalShape = f.shape;
  // Records how the members stand now, so it has to happen before assignFormation is called.
  f.heldOffsets = presentArrangement(s, f);
  f.orderFacing = openingFacing(f);
  f.defenseFacing = f.orderFacing;
  f.task = command;
  f.orderTask = command;
  f.stage = defending ? 'defend_move' : command;
  f.hold = false;
  // The anchor is a copy, so a later change to the goal's coordinates does not move it.
  f.defenseAnchor = defending ? { ...point } : null;
  f.goal = point;
  f.explicit = true;
  f.openingOrder = true;
  assignFormation(s, f);
}

function openingCommand({ initialStrategy }: BattleState): MovementCommand {
  return initialStrategy === 'defend' || initialStrategy === 'rush' ? initialStrategy : 'advance';
}
