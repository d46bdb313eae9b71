/*
 * Adds flyovers, unit looks and faction icons to what a player is sent, and remembers in
 * session.told what he has had. A snapshot gives waves and icons in full and starts the record
 * anew; each frame compares the present state with it and brings only what differs. Both update
 * the record before anything is sent, so their result has to be delivered.
 */
import type { FrameDisplay, PersonalLook, SideExtras } from '../../network/wire/battlePackets';
import type { FlyoverWave, Team } from '../../records/battleTypes';
import { iconOf } from './personalUnits';
import type { Viewer } from './seatViews';
import { memberOf, type Session } from './session';

/** What stands beside the battle. A snapshot brings all of it but the looks, which follow with the next frame. */
export function snapshotExtras(session: Session, player: string, { team, spectator }: Viewer): SideExtras {
  const waves = wavesFor(session, spectator ? undefined : team);
  // The record is replaced without looks, so if the session has any, the next frame finds a
  // difference and brings them.
  session.told.set(player, { waves: keyOf(waves), icons: session.icons });
  return { airshow: airshow(waves), personalFactions: iconsOf(session) };
}

/** Of all that, what has changed since the player was last told. */
export function frameExtras(session: Session, player: string): Partial<FrameDisplay> {
  const { looks, icons } = session;
  // A spectator has no seat and so no team, which the functions below take as seeing everything.
  const team = memberOf(session, player)?.team;
  const waves = wavesFor(session, team);
  const told = session.told.get(player) ?? {};
  // A session whose looks are still 0 counts like a record without them, so a first frame brings
  // none.
  const now = { waves: keyOf(waves), looks: looks || undefined, icons };
  session.told.set(player, now);
  return {
    ...(now.waves !== told.waves && { airshow: airshow(waves) }),
    ...(now.looks !== told.looks && { personalActors: looksFor(session, team) }),
    ...(now.icons !== told.icons && { personalFactions: iconsOf(session) }),
  };
}

/** Flyovers are shown to the side that sent them; whoever watches sees all. */
function wavesFor({ s: { airshow } }: Session, team: Team | undefined): FlyoverWave[] {
  // A wave without a team belongs to team 0 and is not shown to team 1.
  return airshow?.waves.filter((wave) => team === undefined || (wave.team ?? 0) === team) ?? [];
}

function keyOf(waves: readonly FlyoverWave[]): string {
  // The start is part of the key, so a wave that keeps its id but moves from 12 to 15 is told
  // again.
  return waves.map(({ id, start }) => `${id}:${start}`).join('|');
}

function airshow(waves: readonly FlyoverWave[]): SideExtras['airshow'] {
  return { waves: waves.map((wave) => ({ ...wave })) };
}

function iconsOf(session: Session): Record<string, string | null> {
  return Object.fromEntries(session.roster.map(({ player }) => [player, iconOf(session, player)]));
}

function looksFor({ s }: Session, team: Team | undefined): PersonalLook[] {
  const looks: PersonalLook[] = [];
  for (const a of s.actorIndex.values()) {
    // Each side has its own mark: known tells what team 0 has discovered, enemyKnown what team 1
    // has.
    const isKnown = team === undefined || a.team === team || (team === 0 ? a.known : a.enemyKnown);
    // Only an explicit false counts as dead; an actor without the field is still listed.
    if (a.alive === false || !isKnown) continue;
    const { id, faction, role, modernRole = null, label, flying = false, personalPaint = null } = a;
    looks.push({ id, faction, role, modernRole, label, flying, personalPaint });
  }
  return looks;
}
