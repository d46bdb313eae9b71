/*
 * Places, changes and clears the drawings and signals that a team shares. A command is validated,
 * expired signals are dropped, and then ownership, geometry, limit and rate are checked before
 * anything is stored or sent. `markers` and `alertOwners` are filled and emptied together here,
 * and cleared ids are noted as former holdings, so that a late command for them is refused instead
 * of thrown out.
 */
import type { MarkerAlert } from '../../network/wire/battlePackets';
import type { RosterMember } from '../../records/battleTypes';
import { definitions, type MapMarker } from '../../rules/markers/mapMarkers';
import { LATE, Refusal, wasHis } from './commandAnswers';
import { noteFormerHolding } from './seatOwnership';
import { type SeatCommand, type Session, seatsOf, sessionTime } from './session';

/** ms that a signal lasts. */
const SIGNAL_TIME = 2000;
/** Markers that a player may place or change in so many ms. */
const MOST_MARKERS = 6;
const RATE_TIME = 1000;
const ID = /^[A-Za-z0-9_-]{1,64}$/;

/** Puts a player's drawing on the map of his team, or changes it. */
export function placeMarker(session: Session, seat: RosterMember, command: SeatCommand): unknown {
  const { model, markers, alertOwners, context, spectators } = session;
  const { player, team, name } = seat;
  const { transform } = command;
  if (transform !== undefined && transform !== true) throw new Error('Invalid marker transform flag');
  const marker = model.markers.validate(command, model.WIDTH, model.HEIGHT);
  const { markerId, kind } = marker;
  const now = sessionTime(session);
  // Has to precede the lookups: an expired signal would otherwise still count as stored and keep
  // its id taken.
  forgetExpired(session, now);

  const stored = markers.get(markerId);
  if (stored && (stored.player !== player || stored.kind !== kind)) {
    throw new Error('Cannot change another player marker or its kind');
  }
  const { persistent } = definitions[kind];
  if (transform && !(stored && persistent)) {
    // Only lasting kinds can be late; moving a signal is a fault at any time.
    if (persistent && wasHis(session, player, markerId)) return LATE;
    throw new Error('Cannot transform a missing or transient marker');
  }
  if (!transform && stored && !sameGeometry(stored, marker)) {
    throw new Error('Marker geometry requires an explicit transform');
  }
  if (!stored && alertOwners.has(markerId)) throw new Error('Duplicate map marker');
  // A change to a stored marker adds none, so it passes even at the limit.
  if (!stored && model.markers.atLimit(markers.values(), player, kind)) {
    return new Refusal('marker_rejected', '该类标记已达上限，请先清除旧标记');
  }
  // Stands last because it uses up one of the places: commands that failed above cost the player
  // nothing.
  if (!takePlace(session, player, now)) return new Refusal('marker_rejected', '地图标记过于频繁');

  const alert: MarkerAlert = { type: 'battle.alert', ...marker, player, team, from: name ?? '' };
  if (!persistent) alert.expiresAt = now + SIGNAL_TIME;
  markers.set(markerId, alert);
  alertOwners.set(markerId, player);
  for (const reader of [...seatsOf(session, team), ...spectators]) context.sendTo(reader, alert);
  return undefined;
}

export function clearMarker(session: Session, seat: RosterMember, { markerId }: SeatCommand): unknown {
  const { markers, alertOwners, context, spectators } = session;
  const { player, team, name } = seat;
  if (typeof markerId !== 'string' || !ID.test(markerId)) throw new Error('Invalid alert id');
  if (alertOwners.get(markerId) !== player) {
    // Late only while the id has no owner. If it belongs to somebody else by now, having held it
    // once doesn't help.
    if (!alertOwners.has(markerId) && wasHis(session, player, markerId)) return LATE;
    throw new Error('Cannot clear another player alert');
  }
  alertOwners.delete(markerId);
  markers.delete(markerId);
  // Lets `wasHis` recognise the id when a second clear or a move is still on its way.
  noteFormerHolding(session, player, markerId);
  const removal = { type: 'battle.alert', player, markerId, remove: true } as const;
  for (const reader of seatsOf(session, team)) context.sendTo(reader, { ...removal, from: name ?? '' });
  for (const reader of spectators) context.sendTo(reader, removal);
  return undefined;
}

function forgetExpired({ markers, alertOwners }: Session, now: number): void {
  for (const [markerId, { expiresAt }] of markers) {
    // Markers without an end stay until they are cleared. A signal placed at 10000 ends at 12000
    // and is dropped at exactly that time.
    if (expiresAt === undefined || expiresAt > now) continue;
    markers.delete(markerId);
    alertOwners.delete(markerId);
  }
}

/**
 * Ends and angle that a marker lacks are undefined on both sides and count as equal.
 */
function sameGeometry(a: MapMarker, b: MapMarker): boolean {
  return a.x === b.x && a.y === b.y && a.endX === b.endX && a.endY === b.endY && a.angle === b.angle;
}

/** False while the player draws too fast. */
function takePlace({ markerRates }: Session, player: string, now: number): boolean {
  // A sliding window: after six markers at 0, 100, … 500 ms, a seventh is refused at 999 and
  // accepted at 1000, when the first drops out. Refused attempts aren't recorded, so trying again
  // doesn't prolong the wait.
  const recent = (markerRates.get(player) ?? []).filter((time) => now - time < RATE_TIME);
  markerRates.set(player, recent);
  if (recent.length >= MOST_MARKERS) return false;
  recent.push(now);
  return true;
}
