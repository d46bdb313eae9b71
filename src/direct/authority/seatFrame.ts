import { turnSide } from '../../battle/players/turnSide';
import type { BattleFrame, BattleOpening } from '../../network/wire/battlePackets';
import type { Projectile } from '../../records/battleTypes';
import { directOpening, opening } from './openingProgress';
import { clean } from './publicCopy';
import { ownDisplay, seenBeams, sideCopy, sideDisplay } from './seatDisplay';
import { frameExtras } from './seatExtras';
import {
  changesSince,
  hasSeen,
  isListed,
  memoryOf,
  removedSince,
  type SideFrame,
  type Sight,
  sightOf,
  type Viewer,
} from './seatViews';
import { type Session, viewerOf } from './session';
import { seesEngineer, visibleEvents } from './visibleEvents';

/**
 * What a player has to learn since his last frame. He counts as having it from now on: whoever asks for it must send
 * it, and at once, since its shots share their points with the battle's. It tells of the moment of the last look
 * around.
 */
export function frame(session: Session, player: string): BattleFrame | BattleOpening {
  return directOpening(session, player) ?? nextFrame(session, player);
}

function nextFrame(session: Session, player: string): BattleFrame {
  const { s, views } = session;
  const viewer = viewerOf(session, player);
  const sight = sightOf(views, viewer, s.result !== null);
  const memory = memoryOf(views, player, viewer);
  const changes = changesSince(views, sight, memory);
  changes.events ??= visibleEvents(session, viewer, memory.event, (id) => hasSeen(views, memory, id));
  sight.side ??= sideFrame(session, viewer);
  const { fields, display } = sight.side;
  const removed = removedSince(views, sight, memory);
  memory.own = ownDisplay(session, player, memory.own);
  memory.pass = views.rows.pass;
  memory.shown = memory.pass;
  memory.event = s.eventSequence;
  const { patches, added, events } = changes;
  return {
    type: 'battle.frame',
    sequence: ++session.snapshotSequence,
    ...fields,
    networkOpening: opening(session, player),
    events,
    changed: [],
    patches,
    added,
    removed,
    display: { ...display, ...memory.own, ...frameExtras(session, player) },
  };
}

function sideFrame(session: Session, viewer: Viewer): SideFrame {
  const { s, model, views } = session;
  const sees = (id: string) => isListed(views, viewer, id) || seesEngineer(s, id, viewer);
  const result = model.network.resultForTeam(s.result, viewer.team);
  const fields = {
    elapsed: s.elapsed,
    phase: result ? result.outcome : s.phase,
    eventSequence: s.eventSequence,
    projectiles: publicShots(session, viewer),
    explosions: [],
    targetBeams: seenBeams(s, sees),
    result: clean(result),
    stalemateAt: s.stalemateAt ?? null,
    bases: s.bases.map((base) => sideCopy(base, viewer)),
  };
  return { fields, display: sideDisplay(session, viewer) };
}

/**
 * Most shots don't change from frame to frame, and then stay the same record: lines needn't look through it again. They
 * also keep their order.
 */
function publicShots({ s, views }: Session, viewer: Viewer): Projectile[] {
  const sight = views.sights[viewer.index];
  const { shots, copies } = sight.projectiles;
  const now: Sight['projectiles'] = { shots: [], copies: [] };
  let next = 0;
  for (const shot of s.projectiles) {
    if (shot.team !== viewer.team && !isListed(views, viewer, shot.unitId)) continue;
    const known = shots.indexOf(shot, next);
    if (known >= 0) next = known + 1;
    const last = copies[known];
    now.shots.push(shot);
    // After it has struck it changes no more.
    now.copies.push(last?.impacted || (last && isUnchanged(shot, last)) ? last : publicShot(shot, viewer));
  }
  sight.projectiles = now;
  return now.copies;
}

/** The battle notes only whether the left side knew who fired. The right one is sent no shots of anybody else. */
function publicShot(shot: Projectile, { team }: Viewer): Projectile {
  return team === 1 ? { ...turnSide({ ...shot }), sourceKnown: true } : { ...shot };
}

/** The points of a shot are exchanged, and never moved. */
function isUnchanged(shot: Projectile, copy: Projectile): boolean {
  let name: keyof Projectile;
  for (name in shot) {
    if (shot[name] !== copy[name] && name !== 'team' && name !== 'sourceKnown') return false;
  }
  return true;
}
