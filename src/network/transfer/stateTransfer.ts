/*
 * Writes a running battle as one text and builds a live battle from such a text. Capturing
 * flattens the state into plain data, validates it, adds the navigation graphs as records and
 * encodes the whole. Restoring decodes, then checks the outer record, the version, the state and
 * the graphs before it builds anything. The graph class and the physics runtime come from the
 * options of the restoring side and not from the text. Both directions leave out the same set of
 * fields, and restoring defines the control fields anew at the end.
 */
import { CONTROL_FIELDS, defineControlFields } from '../../battle/state/eraControls';
import { HIDDEN_FIELDS } from '../../battle/state/hiddenFields';
import type { BattleState, NavigationProfile } from '../../records/battleTypes';
import { captureGraphs, checkGraphs, restoreGraphs } from './navigationGraphs';
import { OrvaneRiVoStateGraph } from './stateGraph';
import {
  type CaptureOptions,
  checkVersion,
  type Fields,
  failure,
  graphOptions,
  hasShape,
  type RestoreOptions,
  ROOT_FIELDS,
} from './transferFormat';
import { validate } from './validateState';

/**
 * Capture and restore both use this set, so a field left out on one side is not expected on the
 * other.
 */
const SKIPPED: ReadonlySet<string> = new Set([...CONTROL_FIELDS, ...HIDDEN_FIELDS]);
/**
 * Must name the same members as the record built in capture; a member added in only one of the two
 * places makes restore refuse the text.
 */
const SHAPE = ['schemaVersion', 'engineVersion', 'navigationProfile', 'state', 'graphs'];

/** Moves a running battle, whole, to another machine with the same version of the game. */
export const OrvaneRiVoStateTransfer = Object.freeze({ capture, restore, validate });

/** Changes nothing about the battle. */
function capture(s: BattleState, options: CaptureOptions): string {
  checkVersion(options);
  // Stops before any state is read; restore refuses the same mode again, since its text may come
  // from elsewhere.
  if (s.collisionMode === 'spatial') throw noSpatialCache();
  const state = flatState(s);
  // The same check that restore runs, so a battle that could not be taken over already fails on
  // the sending side.
  validate(state);
  const graphs = captureGraphs(s.nav);
  checkGraphs(graphs);
  const { engineVersion } = options;
  // The default goes only into the outer record, and the state keeps its missing profile. Restore
  // applies the same default before it compares the two.
  const { navigationProfile = 'desktop' } = s;
  const captured = { schemaVersion: 1, engineVersion, navigationProfile, state, graphs };
  return OrvaneRiVoStateGraph.encode(captured, graphOptions(options));
}

/**
 * Makes a new outer object but copies no deeper, so its members are still those of the running
 * battle until they are encoded.
 */
function flatState(s: BattleState): Fields {
  const state: Fields = {};
  // Also finds members that are not enumerable, so a hidden member that nobody has listed cannot
  // be lost without an error.
  for (const name of Object.getOwnPropertyNames(s)) {
    if (SKIPPED.has(name)) continue;
    // A new top-level field must be listed in ROOT_FIELDS or SKIPPED, or capturing fails here. The
    // name network is let through and left for validate to judge.
    if (!ROOT_FIELDS.has(name) && name !== 'network') throw failure(`unknown state field ${name}`);
    // Reads the descriptor instead of the member, so a getter is never run; it has no value and is
    // refused.
    const member = Object.getOwnPropertyDescriptor(s, name);
    if (!member || !('value' in member)) throw failure(`missing data field ${name}`);
    state[name] = member.value;
  }
  const { actorIndex, queued, barracksPassThrough, dangerRadius } = s;
  // Adds these four as ordinary members whether or not the loop skipped them. Restore makes them
  // non-enumerable again.
  return Object.assign(state, { actorIndex, queued, barracksPassThrough, dangerRadius });
}

/** A battle that goes on where the captured one stood. */
function restore(text: string, options: RestoreOptions): BattleState {
  checkVersion(options);
  const captured = OrvaneRiVoStateGraph.decode(text, graphOptions(options));
  if (!hasShape(captured, SHAPE)) throw failure('record shape');
  const { schemaVersion, engineVersion, navigationProfile, graphs } = captured;
  // The versions must be equal as strings; there is no notion of a compatible neighbouring
  // version.
  if (schemaVersion !== 1 || engineVersion !== options.engineVersion) throw failure('engine mismatch');
  // Has to come before the cast below, because until here the decoded state could have any form.
  validate(captured.state);
  checkGraphs(graphs);
  const state = captured.state as Fields;
  if (state.collisionMode === 'spatial') throw noSpatialCache();
  // Falls back to desktop exactly as capture does, so a state without a profile matches an outer
  // record that says desktop.
  const profile = (state.navigationProfile ?? 'desktop') as NavigationProfile;
  if (navigationProfile !== profile) throw failure('navigation mismatch');
  const { Graph, physics } = options;
  // Looks only at own members, so a name inherited from Object.prototype cannot pass for a
  // runtime. Missing physics gives null and fails on the next line.
  const physicsRuntime = physics && Object.hasOwn(physics, profile) ? physics[profile] : null;
  if (typeof Graph !== 'function' || !physicsRuntime) throw failure('trusted runtime required');

  const live: Fields = {};
  // Skipped names are dropped even if the text contains them, so it cannot set them as ordinary
  // members.
  for (const name of Object.keys(state)) if (!SKIPPED.has(name)) live[name] = state[name];
  const { actorIndex, queued, barracksPassThrough, dangerRadius } = state;
  // Flags left out here are false for members that are new on the object. All six therefore stay
  // out of Object.keys and spreads, and nav, actorIndex and queued cannot be assigned again,
  // though their contents can still change. The other three stay writable.
  Object.defineProperties(live, {
    nav: { value: restoreGraphs(graphs, Graph) },
    actorIndex: { value: actorIndex },
    queued: { value: queued },
    physicsRuntime: { value: physicsRuntime, writable: true },
    barracksPassThrough: { value: barracksPassThrough, writable: true },
    dangerRadius: { value: dangerRadius, writable: true },
  });
  const s = live as unknown as BattleState;
  // The loop above left the control fields out, so a battle returned without this call would lack
  // them. It comes last, when the rest of the state is in place.
  defineControlFields(s);
  return s;
}

/**
 * Returns the error instead of throwing it, so the throw stays visible in capture and restore and
 * the wording is the same in both.
 */
function noSpatialCache(): Error {
  return failure('spatial cache bridge not implemented');
}
