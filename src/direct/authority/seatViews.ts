import type { PatchRow } from '../../battle/players/frameColumns';
import { turnSide } from '../../battle/players/turnSide';
import type {
  ActorList,
  AddedActor,
  BattleFrame,
  FrameDisplay,
  SideExtras,
} from '../../network/wire/battlePackets';
import type { BattleEvent } from '../../records/battleEvents';
import type { Actor, BattleState, Projectile, Team } from '../../records/battleTypes';
import { addCell, beginRow, finishRow, rowLength } from '../rowDraft';
import { clean } from './publicCopy';
import {
  cellOf,
  createSeatRows,
  ENEMY_KNOWN,
  KNOWN,
  readRows,
  type SeatRow,
  type SeatRows,
} from './seatRows';

/** From where a battle can be seen. All players of a side see the same. */
export interface Viewer {
  index: number;
  team: Team;
  spectator: boolean;
  /** The columns from which his frames take `known` and `enemyKnown`; to a spectator both never change. */
  known: number;
  enemyKnown: number;
}

export const LEFT: Viewer = { index: 0, team: 0, spectator: false, known: KNOWN, enemyKnown: ENEMY_KNOWN };
export const RIGHT: Viewer = { index: 1, team: 1, spectator: false, known: ENEMY_KNOWN, enemyKnown: KNOWN };
export const SPECTATOR: Viewer = { index: 2, team: 0, spectator: true, known: 0, enemyKnown: 0 };
const VIEWERS = [LEFT, RIGHT, SPECTATOR];

/** What only one player has. Whoever just watches reads what the battle itself begins with. */
export type OwnDisplay = Pick<FrameDisplay, 'formations' | 'fires' | 'reconSupport' | 'formationCounts'>;

/** What all players of a view read alike. */
export type SideDisplay = Omit<FrameDisplay, keyof OwnDisplay | keyof SideExtras | 'personalActors'>;

/** What all frames of a pass say to the players of a side. */
export interface SideFrame {
  fields: Pick<
    BattleFrame,
    | 'elapsed'
    | 'phase'
    | 'eventSequence'
    | 'projectiles'
    | 'explosions'
    | 'targetBeams'
    | 'result'
    | 'stalemateAt'
    | 'bases'
  >;
  display: SideDisplay;
}

/** What a player has received: everything up to a pass over all actors, and the log up to an event. */
export interface FrameMemory {
  viewer: Viewer;
  pass: number;
  /** The pass that his page shows: of his last frame, or of a view of the whole battle that came after it. */
  shown: number;
  event: number;
  own?: OwnDisplay;
}

/** What has changed for a viewer since an earlier pass. Players who have the same share it. */
export interface Changes {
  patches: PatchRow[];
  added: AddedActor[];
  events: BattleEvent[] | null;
}

/** An actor that a viewer no longer sees, and the passes between which he did. */
interface Loss {
  id: string;
  since: number;
  until: number;
}

/** What a viewer sees in a pass. */
export interface Sight {
  pass: number;
  losses: Loss[];
  /** Up to this pass, by the one before. */
  changes: Map<number, Changes>;
  /** Who is gone by this pass, by the one that a page shows. */
  removed: Map<number, string[]>;
  /** What every frame of this pass says. */
  side: SideFrame | null;
  /** The shots of the last frames, and how they were described. */
  projectiles: { shots: Projectile[]; copies: Projectile[] };
}

export interface SeatViews {
  rows: SeatRows;
  sights: Sight[];
  /** Player → what he has. */
  sent: Map<string, FrameMemory>;
}

export function createSeatViews(): SeatViews {
  const sights = VIEWERS.map(() => ({
    pass: 0,
    losses: [],
    changes: new Map(),
    removed: new Map(),
    side: null,
    projectiles: { shots: [], copies: [] },
  }));
  return { rows: createSeatRows(), sights, sent: new Map() };
}

export function memoryOf({ sent }: SeatViews, player: string, viewer: Viewer): FrameMemory {
  let memory = sent.get(player);
  if (memory?.viewer !== viewer) {
    memory = { viewer, pass: 0, shown: 0, event: 0 };
    sent.set(player, memory);
  }
  return memory;
}

/** Takes in how the battle stands. The frames that follow tell of this moment. */
export function lookAround(
  { rows, sights, sent }: SeatViews,
  s: BattleState,
  owners: ReadonlyMap<string, string>,
): void {
  const gone = readRows(rows, s, owners, VIEWERS.length);
  for (const { index } of VIEWERS) {
    const { losses } = sights[index];
    for (const row of gone) loseSight(losses, row, index, rows.pass);
    dropOld(losses, oldestMemory(sent, index));
  }
}

/** Whether the viewer's frames of this pass hold the actor. */
export function isListed({ rows }: SeatViews, { index }: Viewer, id: string): boolean {
  return (rows.byId.get(id)?.since[index] ?? 0) > 0;
}

/** The same, or he was in what the player has already got: the dead have left the lists when one hears of it. */
export function hasSeen(views: SeatViews, { viewer, pass, shown }: FrameMemory, id: string): boolean {
  if (isListed(views, viewer, id)) return true;
  return views.sights[viewer.index].losses.some((loss) => {
    return loss.id === id && (hadBefore(loss, pass) || hadBefore(loss, shown));
  });
}

/**
 * Whom the player's page still shows, though he is gone. Whoever has come back is sent whole. One list serves all players
 * who have the same: only then are their frames put together and coded once.
 */
export function removedSince({ rows }: SeatViews, sight: Sight, { viewer, shown }: FrameMemory): string[] {
  let removed = sight.removed.get(shown);
  if (removed) return removed;
  removed = [];
  for (const loss of sight.losses) {
    const isBack = (rows.byId.get(loss.id)?.since[viewer.index] ?? 0) > 0;
    if (!isBack && hadBefore(loss, shown)) removed.push(loss.id);
  }
  sight.removed.set(shown, removed);
  return removed;
}

/** What the viewer sees in this pass; after the end of the battle (`revealed`) that is everybody. */
export function sightOf({ rows, sights }: SeatViews, viewer: Viewer, revealed: boolean): Sight {
  const sight = sights[viewer.index];
  if (sight.pass !== rows.pass) {
    sight.pass = rows.pass;
    sight.changes = new Map();
    sight.removed = new Map();
    sight.side = null;
    updateSight(rows, sight, viewer, revealed);
  }
  return sight;
}

export function changesSince({ rows }: SeatViews, sight: Sight, { viewer, pass }: FrameMemory): Changes {
  let changes = sight.changes.get(pass);
  if (!changes) {
    changes = gatherChanges(rows, viewer, pass);
    sight.changes.set(pass, changes);
  }
  return changes;
}

/** An actor as a viewer gets him when he is new to him. */
export function publicActor(a: Actor, owner: string | undefined, viewer: Viewer): Actor {
  const actor = clean(a);
  Object.assign(actor, { owner, path: [], pathIndex: 0, needsPath: false });
  actor.known = viewer.spectator || a.team === 0 || a.known === true;
  actor.enemyKnown = viewer.spectator || a.team === 1 || a.enemyKnown === true;
  return viewer.team === 1 ? turnSide(actor) : actor;
}

/** The list in which a viewer finds an actor: his own units come first, and his guns have a list of their own. */
export function listFor(list: ActorList, { type }: Actor, { team }: Viewer): ActorList {
  if (team === 0) return list;
  if (list === 'units' || list === 'supportUnits') return 'enemies';
  if (list !== 'enemies') return list;
  return type === 'artillery' || type === 'rocket' ? 'supportUnits' : 'units';
}

function updateSight(
  { present, pass }: SeatRows,
  { losses }: Sight,
  viewer: Viewer,
  revealed: boolean,
): void {
  const { index, known } = viewer;
  const all = revealed || viewer.spectator;
  for (const row of present) {
    const sees = all || row.cells[known] === true;
    if (!sees) loseSight(losses, row, index, pass);
    else if (row.since[index] === 0) row.since[index] = pass;
  }
}

function loseSight(losses: Loss[], row: SeatRow, index: number, pass: number): void {
  if (row.since[index] === 0) return;
  losses.push({ id: row.id, since: row.since[index], until: pass });
  row.since[index] = 0;
}

function hadBefore({ since, until }: Loss, pass: number): boolean {
  return since <= pass && until > pass;
}

function gatherChanges(rows: SeatRows, viewer: Viewer, pass: number): Changes {
  const changes: Changes = { patches: [], added: [], events: null };
  for (const row of rows.present) {
    const since = row.since[viewer.index];
    if (since === 0) continue;
    if (since > pass || row.renewed > pass) {
      const actor = publicActor(row.actor, row.owner, viewer);
      changes.added.push({ bucket: listFor(row.list, row.actor, viewer), actor });
    } else if (row.changed > pass) {
      const patch = patchOf(row, viewer, pass);
      if (patch) changes.patches.push(patch);
    }
  }
  return changes;
}

/** Sides differ only in whom they know: else the patch is put together for the first of them. */
function patchOf(row: SeatRow, viewer: Viewer, pass: number): PatchRow | null {
  if (row.changes[KNOWN] > pass || row.changes[ENEMY_KNOWN] > pass) return newPatch(row, viewer, pass);
  if (!row.patch || row.patchSince !== pass) {
    row.patch = newPatch(row, viewer, pass);
    row.patchSince = pass;
  }
  return row.patch;
}

function newPatch(row: SeatRow, viewer: Viewer, pass: number): PatchRow | null {
  const { id, changes } = row;
  beginRow(id);
  for (let column = 1; column < changes.length; column++) {
    const source = column === KNOWN ? viewer.known : column === ENEMY_KNOWN ? viewer.enemyKnown : column;
    if (changes[source] > pass) addCell(column, cellOf(row, source));
  }
  return rowLength() > 1 ? finishRow() : null;
}

/** The pass that the player of this view has who is furthest behind. */
function oldestMemory(sent: ReadonlyMap<string, FrameMemory>, index: number): number {
  let oldest = Number.POSITIVE_INFINITY;
  for (const { viewer, pass } of sent.values()) if (viewer.index === index) oldest = Math.min(oldest, pass);
  return oldest;
}

function dropOld(losses: Loss[], pass: number): void {
  let old = 0;
  while (old < losses.length && losses[old].until <= pass) old++;
  if (old > 0) losses.splice(0, old);
}
