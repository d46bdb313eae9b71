import { directOpening } from './openingProgress';
import { frame } from './seatFrame';
import { type SharedStates, snapshot } from './seatSnapshot';
import { lookAround, memoryOf, sightOf } from './seatViews';
import { type Session, viewerOf } from './session';

/** Shows a player the whole battle anew, or how far the choice of the first targets has come. */
export function send(session: Session, player: string, shared?: SharedStates): void {
  const { context } = session;
  const progress = directOpening(session, player);
  if (!progress) rememberView(session, player);
  context.sendTo(player, progress ?? snapshot(session, player, shared));
}

export function sendViews(session: Session, players: Iterable<string>): void {
  const shared: SharedStates = new Map();
  for (const player of [...players]) send(session, player, shared);
}

/** After his own formations have changed. To somebody who is behind, the next frames bring them too. */
export function refreshView(session: Session, player: string): void {
  if (!session.context.isBehind?.(player)) send(session, player);
}

/** Tells everybody what is new; whoever is behind hears it later, but for the end of the battle. */
export function sendFrames(session: Session, last = false): void {
  const { context, views, s, owners } = session;
  lookAround(views, s, owners);
  const players = [...context.players()];
  // A host is the first who was there. He hears of the end last: he may go at once, and the battle goes with him.
  if (last) players.reverse();
  for (const player of players) {
    if (last || !context.isBehind?.(player)) context.sendTo(player, frame(session, player));
  }
}

/** The next frame takes away whoever is gone by then. Only on wish does it leave out what the view has shown. */
function rememberView(session: Session, player: string): void {
  const { views, s, owners, options } = session;
  const viewer = viewerOf(session, player);
  lookAround(views, s, owners);
  sightOf(views, viewer, s.result !== null);
  const memory = memoryOf(views, player, viewer);
  memory.shown = views.rows.pass;
  if (!options.framesFollowSnapshot) return;
  memory.pass = memory.shown;
  memory.event = s.eventSequence;
}
