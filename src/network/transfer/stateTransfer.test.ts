/*
 * Checks that a moved battle plays on just like the one it was captured from, that damaged states
 * and texts are refused with the right reason, and that the name dictionary covers the record
 * types. The refusal tables share one small battle, captured once as text before the tests run.
 * Each row decodes that text anew, so a change made for one row cannot reach the next. The first
 * table changes the state and calls validate directly, while the second changes the whole record,
 * encodes it again and goes through restore.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { parseSync, Visitor } from 'vite';
import { beforeAll, expect, test, vi } from 'vitest';
import { OrvaneRiVoDesignModel as M } from '../../battle/battleModel';
import { planningClock } from '../../battle/motion/planningClock';
import { battleFaults } from '../../battle/testing/battleFaults';
import { firstDifference } from '../../battle/testing/firstDifference';
import { openedMatch } from '../../battle/testing/playedMatch';
import { emptyMatch, field } from '../../battle/testing/smallMatch';
import type { Actor, BattleState } from '../../records/battleTypes';
import { GridGraph } from '../../rules/battlefield/gridSearch';
import { ground } from '../../rules/battlefield/groundHeight';
import { desktopRuntime, phoneRuntime } from '../../rules/collision/runtimes';
import { pose } from '../../rules/weapons/shotFlight';
import { OrvaneRiVoStateFields } from './stateFields';
import { OrvaneRiVoStateGraph } from './stateGraph';
import { OrvaneRiVoStateTransfer } from './stateTransfer';
import type { CapturedBattle } from './transferFormat';

const { capture, restore, validate } = OrvaneRiVoStateTransfer;
const VERSION = { engineVersion: 'v1-test' };
/**
 * The runtimes are keyed by navigation profile, the name under which restore looks them up.
 */
const PLACES = { Graph: GridGraph, physics: { desktop: desktopRuntime, 'mobile-reserved': phoneRuntime } };
const OPTIONS = { ...VERSION, ...PLACES };
/**
 * Lets any name through when the tests decode and encode for themselves, so a row can plant a name
 * such as secret and still reach the check it is meant for.
 */
const ANY = { allowKey: () => true };

/**
 * Takes a fixed step, so two battles given the same number of steps advance by the same time: 100
 * steps make 5.
 */
function play(battle: BattleState, steps: number): void {
  for (let i = 0; i < steps; i++) M.stepDelegated(battle, 0.05);
}

test('a battle goes on in another engine as it would have gone on here', () => {
  // With this clock held at 0, real time cannot enter the two runs through it and make them
  // differ.
  vi.spyOn(planningClock, 'now').mockReturnValue(0);
  const s = openedMatch({ seed: 4, own: 'china', enemy: 'usa', formations: 5 });
  // Until some have fallen, of whom a battle keeps a memory.
  while (s.losses.infantry === 0) play(s, 100);
  // The capture happens before either battle goes on; after it both take the same 100 steps.
  const moved = restore(capture(s, VERSION), OPTIONS);
  expect(moved.nav.graphs.size).toBe(s.nav.graphs.size);
  play(s, 100);
  play(moved, 100);
  // A spread takes only own enumerable members. The members that restore defines as not
  // enumerable, such as nav and actorIndex, therefore stay out of the restored side of this
  // comparison.
  expect(firstDifference({ ...moved }, { ...s })).toBe(null);
  expect(battleFaults(moved)).toEqual([]);
  // Switching the era after the move shows that command follows eraControls; a value merely copied
  // at capture would stay with the former era.
  moved.activeEra = '2030';
  expect(moved.command).toBe(moved.eraControls['2030'].command);
});

/** A battle of two soldiers, as a text. */
let text: string;

beforeAll(() => {
  const s = emptyMatch();
  // Leaves only the engineers in the index before two soldiers are fielded. Deleting from a Map
  // while walking through it is well defined, and entries not yet reached are still visited.
  for (const [id, { type }] of s.actorIndex) if (type !== 'engineer') s.actorIndex.delete(id);
  field(s, 0);
  field(s, 1);
  text = capture(s, VERSION);
});

// Several rows differ from a good battle only in identity. A copy of a unit has equal members but
// is not the object in the index, and the same unit listed twice is refused as well. The value 2
// ** 32 is the first that no longer fits in 32 unsigned bits.
test.each<[reason: string, change: (state: BattleState) => unknown]>([
  ['unknown state field secret', (state) => Object.assign(state, { secret: 1 })],
  ['not a complete live simulation', (state) => Object.assign(state, { phase: 'closed' })],
  ['not a complete live simulation', (state) => Object.assign(state, { network: {} })],
  ['clock or RNG', (state) => Object.assign(state, { randomState: 2 ** 32 })],
  ['sequence', (state) => Object.assign(state, { sequence: -1 })],
  ['control profile', (state) => Object.assign(state, { collisionMode: 'other' })],
  ['navigation profile', (state) => Object.assign(state, { navigationProfile: 'other' })],
  ['index or queue', (state) => Object.assign(state, { queued: [] })],
  ['actor index reference', (state) => state.actorIndex.set('other', state.units[0])],
  ['actor bucket scouts', (state) => Object.assign(state, { scouts: null })],
  ['bucket reference units', (state) => Object.assign(state, { units: [{ ...state.units[0] }] })],
  ['bucket reference units', (state) => state.units.push(state.units[0])],
  ['world collections', (state) => state.research.pop()],
  ['world collections', (state) => Object.assign(state.research, { 0: null })],
  ['engineer reference', ({ research: [lab] }) => Object.assign(lab, { engineer: { ...lab.engineer } })],
  ['queue membership', (state) => state.queued.add('somebody')],
  ['era controls', (state) => Object.assign(state.eraControls, { '2030': {} })],
  ['tactical flags', (state) => Object.assign(state, { dangerRadius: 1 })],
  ['mobile policy', (state) => Object.assign(state, { navigationProfile: 'mobile-reserved' })],
  ['nonfinite field hp', ({ units: [u] }) => Object.assign(u, { hp: Number.NaN })],
  ['nonfinite field physicsProgressDistance', ({ units: [u] }) => delay(u, Number.NEGATIVE_INFINITY)],
])('a battle is not let in: %s', (reason, change) => {
  // Decoding gives each row its own objects, with the references between index, lists and research
  // intact.
  const { state } = OrvaneRiVoStateGraph.decode(text, ANY) as CapturedBattle;
  const battle = state as unknown as BattleState;
  // Positive infinity is a permitted value in this field, while the last row expects negative
  // infinity to be refused. Validating once before the change proves that the battle was
  // acceptable, so the error afterwards must come from the row.
  delay(battle.units[0], Number.POSITIVE_INFINITY);
  validate(state);
  change(battle);
  expect(() => validate(state)).toThrow(`State transfer: ${reason}`);
});

function delay(u: Actor, physicsProgressDistance: number): void {
  Object.assign(u, { physicsProgressDistance });
}

// V1 fails on the form of the version, while v2 is well formed and merely differs from the
// captured one. For the graph of 1 by 2 cells, popping leaves one weight where two are needed;
// deleting keeps the length at 2 but leaves a gap. Pushing the same graph again repeats its key,
// and the route key "1,2" has two numbers instead of four.
test.each<[reason: string, change: (captured: CapturedBattle) => unknown, options?: object]>([
  ['engine version', () => null, { engineVersion: 'V1' }],
  ['engine mismatch', () => null, { engineVersion: 'v2' }],
  ['record shape', (captured) => Object.assign(captured, { x: 1 })],
  ['navigation mismatch', (captured) => Object.assign(captured, { navigationProfile: 'mobile-reserved' })],
  ['spatial cache', ({ state }) => Object.assign(state, { collisionMode: 'spatial' })],
  ['trusted runtime required', () => null, { physics: {} }],
  ['navigation graph shape', ({ graphs: [graph] }) => graph.weights.pop()],
  ['navigation graph shape', ({ graphs: [graph] }) => delete graph.weights[0]],
  ['navigation graph shape', ({ graphs }) => graphs.push(graphs[0])],
  ['route cache', ({ graphs: [graph] }) => Object.assign(graph, { routes: new Map([['1,2', []]]) })],
])('a text is not taken over: %s', (reason, change, options) => {
  const captured = OrvaneRiVoStateGraph.decode(text, ANY) as CapturedBattle;
  // Puts in one small graph that passes the checks, with 1 * 2 = 2 weights and an empty route, so
  // that a graph row fails only through its own change.
  captured.graphs = [
    { key: 'field', width: 1, height: 2, weights: [1, 0], routes: new Map([['0,0,0,1', []]]) },
  ];
  change(captured);
  // Restore takes a text, so the change has to travel through the writer. A deleted weight
  // survives this as a gap instead of turning into undefined.
  const changed = OrvaneRiVoStateGraph.encode(captured, ANY);
  expect(() => restore(changed, { ...OPTIONS, ...options })).toThrow(reason);
});

// The names come from the source of the record types, so a member added there without a dictionary
// entry fails here, even if no played battle ever uses it.
test('every field that a battle may get has its name in the dictionary', () => {
  const names = new Set<string>();
  const visitor = new Visitor({
    TSPropertySignature({ key }) {
      // Takes only keys written as plain identifiers; a quoted key is a literal node and is passed
      // over.
      if (key.type === 'Identifier') names.add(key.name);
    },
  });
  // Reads this one folder without going into subfolders, by a path relative to the directory the
  // tests run in.
  for (const file of readdirSync('src/records')) {
    if (file.endsWith('.ts'))
      visitor.visit(parseSync(file, readFileSync(`src/records/${file}`, 'utf8')).program);
  }
  // A bomb that sticks keeps the last of its flight, with the style of it.
  const place = { x: 0, y: 0, z: 0 };
  const flight = pose({ kind: 'sticky', from: place, target: place }, 1, ground);
  // Spreading the style beside the flight gathers the member names of both levels in one pass.
  for (const name of Object.keys({ ...flight, ...flight.style })) names.add(name);
  // A battle that failed stays where it failed.
  names.delete('hostError');
  // Compares a list rather than a yes or no, so a failure prints the names that are missing.
  expect([...names].filter((name) => !OrvaneRiVoStateFields.includes(name))).toEqual([]);
  // Removing the name above only excuses its absence; this line demands it, so adding hostError to
  // the dictionary fails the test.
  expect(OrvaneRiVoStateFields).not.toContain('hostError');
});
