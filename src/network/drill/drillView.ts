/*
 * Shows a battle in which the player has team 1 as though he had team 0. `createView` lays an
 * object over the raw battle by way of the prototype, and `mirror` then refreshes what differs
 * between the sides: actors as records from `see`, things as turned copies, paired fields crossed
 * over. Lists of actors keep their arrays between refreshes, while those of things are made anew.
 * `mirror` counts on the arrays that `createView` has put into the view.
 */
import { PER_SIDE, SIDE_PAIRS } from '../../battle/players/sidePairs';
import { turnSide } from '../../battle/players/turnSide';
import { nextWaveAt } from '../../battle/reinforcement/waveClocks';
import { defineControlFields } from '../../battle/state/eraControls';
import type { Actor, BattleState, FireMission, Lab, PerEra, Team } from '../../records/battleTypes';
import { ERAS } from '../../rules/eras';
import { type Perspective, SeenActors } from './actorPerspective';
import type { Drill } from './drillTypes';

/** Fields of the view that are the battle's own under another name, also when somebody writes them. */
const SHARED = {
  sequence: 'sequence',
  eventSequence: 'eventSequence',
  actorSequence: 'actorSequence',
  randomState: 'randomState',
  planQueue: 'planQueue',
  formations: 'networkEnemyFormations',
  eraControls: 'networkEnemyControls',
  reconSupport: 'enemyReconSupport',
} as const satisfies Partial<Record<keyof BattleState, keyof BattleState>>;

const ACTOR_LISTS = ['scouts', 'autonomous', 'airborneTeams', 'flights'] as const;
const THING_LISTS = ['bases', 'projectiles', 'wrecks', 'deathVision', 'networkRoster'] as const;

type Fields = Record<string, unknown>;

/**
 * What the page reads goes through to the battle, unless the player sees it otherwise; what it writes stays in the view.
 * It is no view as the battle's own functions make them: the recorder would look through those.
 */
export function createView(raw: BattleState, see: Perspective, fires: PerEra<FireMission>): BattleState {
  const view: BattleState = Object.create(raw);
  // Without these setters a write would create a field of the view that hides the battle's, and a
  // counter such as `eventSequence` would run apart in the two.
  for (const [name, below] of Object.entries(SHARED)) {
    Object.defineProperty(view, name, {
      enumerable: true,
      get: () => raw[below],
      set: (value) => {
        (raw as unknown as Fields)[below] = value;
      },
    });
  }
  defineControlFields(view);
  // `fire` is looked up by `activeEra` at each access, so a change of era changes the mission too.
  // `toJSON` spreads the battle first, because a spread leaves out what is inherited; the view's
  // own fields then win.
  Object.defineProperties(view, {
    actorIndex: { value: new SeenActors(raw.actorIndex, see) },
    fire: {
      get: () => fires[view.activeEra],
      set: (mission: FireMission) => {
        fires[view.activeEra] = mission;
      },
    },
    toJSON: { value: () => ({ ...raw, ...view, fire: undefined }) },
  });
  // The view needs arrays of its own: through the prototype `mirrorForces` would otherwise find
  // the battle's lists and empty them.
  Object.assign(view, { units: [], enemies: [], supportUnits: [], fires });
  for (const name of ACTOR_LISTS) view[name] = [];
  return view;
}

/** Brings the view up to date with the battle. */
export function mirror(drill: Drill): void {
  const { model, raw, view, see, counts } = drill;
  const fields = view as unknown as Fields;
  mirrorForces(drill);
  for (const name of ACTOR_LISTS) refill(view[name], raw[name].map(see));
  for (const name of THING_LISTS) fields[name] = (raw[name] ?? []).map((thing) => turnSide({ ...thing }));
  view.research = raw.research.map((lab) => seenLab(lab, see));
  // The player's base comes first, and he has index 1 in the battle.
  view.commandBases = [view.bases[1], view.bases[0]];
  view.events = drill.countdown > 0 ? [] : raw.events;
  for (const [left, right] of SIDE_PAIRS) {
    fields[left] = raw[right];
    fields[right] = raw[left];
  }
  for (const name of [...PER_SIDE, 'supportModern'] as const) fields[name] = exchanged(raw[name]);
  view.reinforcementClocks ??= [0, 0];
  view.nextReinforcement = nextWaveAt(view);
  for (const era of ERAS) view.eraGroups[era].count = counts[era];
  view.count = counts[view.activeEra];
  // The first result stays. Until then `view.result` has to be the view's own null, for an
  // inherited result would end the function here.
  if (!raw.result || view.result) return;
  view.result = model.network.resultForTeam(raw.result, 1);
  view.phase = view.result?.outcome ?? raw.phase;
}

/** The player's guns fire where he wants, and all that is his wears his paint. */
function mirrorForces({ raw, view, see, fires }: Drill): void {
  const { units, enemies, supportUnits, playerPaint } = view;
  units.length = 0;
  enemies.length = 0;
  supportUnits.length = 0;
  for (const list of [raw.units, raw.enemies, raw.supportUnits]) {
    for (const a of list) {
      // The team decides, not the list an actor came from; the foe's guns and launchers go to
      // `enemies` as well.
      if (a.team !== 1) {
        enemies.push(see(a));
        continue;
      }
      a.paint = playerPaint;
      if (a.type === 'artillery') a.networkFire = fires;
      (a.type === 'artillery' || a.type === 'rocket' ? supportUnits : units).push(see(a));
    }
  }
}

function refill(list: Actor[], actors: readonly Actor[]): void {
  list.length = 0;
  for (const a of actors) list.push(a);
}

/**
 * The engineer is left out of the turned copy and comes back as the record from `see`, so that he
 * is the same one as elsewhere.
 */
function seenLab({ engineer, ...lab }: Lab, see: Perspective): Lab {
  const batteries = lab.batteries?.map((battery) => ({ ...battery }));
  return Object.assign(turnSide({ ...lab, batteries }), { engineer: see(engineer) });
}

type BySide = Record<Team, unknown> | readonly unknown[];

/**
 * [0, 99.9] becomes [99.9, 0]. The result is a new object, so writing to it leaves the battle's
 * values alone.
 */
function exchanged(values: BySide | undefined): BySide | undefined {
  if (!values) return undefined;
  return Array.isArray(values) ? [values[1], values[0]] : { 0: values[1], 1: values[0] };
}
