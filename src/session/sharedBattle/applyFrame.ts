/*
 * Brings a networked battle up to date from one incremental frame, changing the existing record in
 * place. The clock and phase come first, then new actors, changed rows and patches, then events,
 * removals, the lists that are replaced whole, and the display fields. The order matters: events
 * look actors up in the index, so newcomers must be in it already and the removed ones must still
 * be there. A reader object carries the battle, its motion and one clock reading through the row
 * steps. The picture is renewed at the end if this battle is the one on display.
 */
import { leaveWreck } from '../../battle/damage/actorDeath';
import { recordHit } from '../../battle/damage/recordHit';
import { followServerCounts } from '../../battle/opening/formationGroups';
import { nextWaveAt } from '../../battle/reinforcement/waveClocks';
import { clearOldMarks } from '../../battle/state/battleCleanup';
import { forgetVisibility } from '../../map/fog/renderVisibility';
import { ACTOR_LISTS } from '../../network/wire/actorLists';
import type { BattleFrame, FrameDisplay } from '../../network/wire/battlePackets';
import { wake } from '../../page/pageActivity';
import type { BattlePage } from '../../page/pageState';
import type { BattleState } from '../../records/battleTypes';
import { renderNetworkOpening } from '../openingCue';
import { copyFields } from './copyFields';
import { networkBattle } from './networkBattle';
import { completeLabs, receiveActor } from './receivedActors';
import { receiveResult } from './receivedResult';
import { applyPatch, applyRow, forgetValues, type RowReader } from './receivedRows';

const MOST_EVENTS = 240;
/** ms. */
const SPARSE = 200;

/** Changes the battle on display, or behind a replay, to how it stands on the server now. */
export function applyFrame(page: BattlePage, frame: BattleFrame, keys: readonly string[]): void {
  const battle = networkBattle(page);
  // A frame older than the record is dropped whole, and the sequence stays as it was. With the
  // battle at 12.5, a frame of 12.4 is ignored, while another one of 12.5 is still applied.
  if (!battle.network || frame.elapsed < battle.elapsed) return;
  const now = performance.now();
  const motion = page.networkMotion;
  // Just the exact value 200 is passed on; a missing or different interval becomes null for the
  // row readers.
  const interval = frame.directPoseInterval === SPARSE ? SPARSE : null;
  const reader: RowReader = { battle, motion, keys, interval, now };
  battle.elapsed = frame.elapsed;
  battle.phase = frame.phase;
  battle.networkOpening = frame.networkOpening ?? null;
  motion.confirm(frame.elapsed, now);

  addActors(reader, frame.added);
  for (const row of frame.changed) applyRow(reader, row);
  for (const patch of frame.patches) applyPatch(reader, patch);
  takeEvents(battle, frame);
  removeActors(reader, frame.removed);
  takeLists(battle, frame);
  if (frame.display) applyDisplay(battle, frame.display);
  // Stored after the steps above, so a frame that fails halfway isn't recorded as applied.
  battle.network.sequence = frame.sequence;

  // Behind a replay the record is now current, but the picture belongs to another battle and is
  // left alone.
  if (battle !== page.state) return;
  renderNetworkOpening(page);
  forgetVisibility(page);
  wake(page);
}

function addActors({ battle, motion }: RowReader, received: BattleFrame['added']): void {
  const { actorIndex } = battle;
  // A foreign list would be a list of something else.
  const added = received.filter(({ bucket }) => ACTOR_LISTS.includes(bucket));
  // An id that is already known means a replacement. The former record has to leave its list
  // first, or the actor would stand there twice.
  const replaced = added.filter(({ actor }) => actorIndex.has(actor.id)).map(({ actor }) => actor.id);
  dropFromLists(battle, replaced);
  for (const { bucket, actor } of added) {
    const record = receiveActor(actor);
    // Values and motion kept under this id belong to the former record, so they go before the new
    // one takes its place.
    forgetValues(battle, record.id);
    motion.remove(record.id);
    battle[bucket].push(record);
    actorIndex.set(record.id, record);
  }
}

function removeActors({ battle, motion }: RowReader, removed: readonly string[]): void {
  dropFromLists(battle, removed);
  for (const id of removed) {
    battle.actorIndex.delete(id);
    forgetValues(battle, id);
    motion.remove(id);
  }
}

function dropFromLists(battle: BattleState, ids: readonly string[]): void {
  if (ids.length === 0) return;
  const dropped = new Set(ids);
  for (const list of ACTOR_LISTS) {
    // A list without a dropped id keeps its array; the others get a new, filtered one.
    if (battle[list].some(({ id }) => dropped.has(id)))
      battle[list] = battle[list].filter(({ id }) => !dropped.has(id));
  }
}

/** Frames tell neither of hits nor of wrecks. Before the dead leave: what remains of them is made of what they were. */
function takeEvents(battle: BattleState, { events, eventSequence }: BattleFrame): void {
  for (const event of events) {
    if (event.type !== 'unit_damaged' && event.type !== 'unit_destroyed') continue;
    const actor = battle.actorIndex.get(event.unitId);
    // An event about an unknown unit leaves no mark, but still enters the event list below.
    if (!actor) continue;
    if (event.type === 'unit_damaged') recordHit(battle, actor, event.hp <= 0);
    else leaveWreck(battle, actor);
  }
  clearOldMarks(battle);
  battle.events.push(...events);
  // Keeps the newest 240. With 250 events the first 10 go; with 100 the count is -140, which
  // splice treats as 0, so nothing is removed.
  battle.events.splice(0, battle.events.length - MOST_EVENTS);
  battle.eventSequence = eventSequence;
}

function takeLists(battle: BattleState, frame: BattleFrame): void {
  battle.projectiles = frame.projectiles;
  // A frame without beams empties the list instead of keeping the former beams. A missing
  // stalemate time likewise becomes null.
  battle.targetBeams = (frame.targetBeams ?? []) as BattleState['targetBeams'];
  battle.bases = frame.bases;
  battle.result = receiveResult(battle, frame.result);
  battle.stalemateAt = frame.stalemateAt ?? null;
}

function applyDisplay(battle: BattleState, { personalActors, ...display }: FrameDisplay): void {
  for (const look of personalActors ?? []) {
    const actor = battle.actorIndex.get(look.id);
    if (actor) copyFields(actor, look);
  }
  // The fields must be on the battle before the steps below, which work from the battle and not
  // from the packet.
  copyFields(battle, display);
  if (display.formationCounts) followServerCounts(battle);
  completeLabs(battle);
  battle.nextReinforcement = nextWaveAt(battle);
}
