/*
 * Turns a numbered command from a seated player into a change of the battle and an
 * acknowledgement. Checks run first and throw on a finished battle, a spectator, a wrong number or
 * a missing seat. Then the handler comes from the opening while targets are still being chosen,
 * and from the table afterwards. A handler returns what is to be acknowledged, or a Refusal, which
 * also sends a notice. What a command leaves behind lies in maps of the session, keyed by player.
 */
import { pointOf } from '../../battle/players/checkOrder';
import type { RosterMember } from '../../records/battleTypes';
import { profileFor } from '../../rules/loadout/actorPersonalisation';
import { isWhole } from '../../rules/outsideRecord';
import { giveBack } from './awayPlayers';
import { type CommandHandler, LATE, Refusal, wasHis } from './commandAnswers';
import { callRecon, fireArtillery, fireRocket, stopFire } from './fireCommands';
import { clearMarker, placeMarker } from './markerCommands';
import { waitForOpening } from './openingDeployment';
import { equip } from './personalUnits';
import { refreshView } from './seatDelivery';
import { giveFormation, ownFormations, regroupPlayer } from './seatOwnership';
import { formationsOf, memberOf, type SeatCommand, type Session } from './session';
import { voteSurrender } from './surrenderVote';

const COMMANDS: ReadonlyMap<string, CommandHandler> = new Map([
  ['battle.order', giveOrder],
  ['battle.promote', promote],
  ['battle.regroup', regroup],
  ['battle.rocket', fireRocket],
  ['battle.artillery', fireArtillery],
  ['battle.command', stopFire],
  ['battle.recon', callRecon],
  ['battle.surrender', voteSurrender],
  ['battle.ping-map', placeMarker],
  ['battle.clear-map', clearMarker],
]);

/** A command that is thrown out leaves its number to the next one; every other uses it up. */
export function onCommand(session: Session, player: string, command: SeatCommand): void {
  const { context, s, spectators, sequences } = session;
  if (command.type === 'battle.ping') {
    context.sendTo(player, { type: 'battle.pong', at: command.at });
    return;
  }
  if (s.result) throw new Error('Battle already finished');
  if (spectators.has(player)) throw new Error('Spectators cannot command a battle');
  // A player without an entry stands at 0, so his first command must carry 1; after 4 has been
  // used only 5 passes. A repeated or skipped number throws.
  const sequence = lastSequence(session, player) + 1;
  if (command.sequence !== sequence) throw new Error('Invalid command sequence');
  const seat = memberOf(session, player);
  if (!seat) throw new Error('Not a player');

  // Asked once, before the handler runs: the command may bring the last target that was missing,
  // and the steps for units and view below must still go by the state it arrived in.
  const choosing = waitForOpening(session);
  const handle = choosing ? chooseTarget : handlerOf(session, command.type);
  const result = handle(session, seat, command);
  // Stands between the handler and equip: a throw in the handler skips it, while one in equip
  // comes when the number is already used.
  sequences.set(player, sequence);
  // The acknowledgement carries only the kind, the text goes out as a notice. Returning here also
  // keeps a refused target from bringing units along.
  if (result instanceof Refusal) {
    const { kind, message } = result;
    context.sendTo(player, { type: 'battle.ack', sequence, result: { kind } });
    context.sendTo(player, { type: 'battle.notice', message });
    return;
  }
  // The view that follows already shows his units.
  if (choosing) equip(session, seat, command);
  context.sendTo(player, { type: 'battle.ack', sequence, result });
  if (choosing) refreshView(session, player);
}

export function lastSequence({ sequences }: Session, player: string): number {
  return sequences.get(player) ?? 0;
}

/**
 * The opening's command is not in the table: with an opening it gets an ordinary answer that uses
 * up its number, without one it throws like an unknown type.
 */
function handlerOf({ hasOpening }: Session, type: string): CommandHandler {
  // A tap that was meant for the opening.
  if (type === 'battle.deploy' && hasOpening) return () => ({ kind: 'deployment_closed' });
  const handler = COMMANDS.get(type);
  if (!handler) throw new Error('Unsupported battle command');
  return handler;
}

/**
 * Takes one point for each command. With two required, the first answers submitted 1, the second
 * submitted 2, and a third is refused with the list unchanged. Other commands and unreadable
 * points throw, so their number stays free.
 */
function chooseTarget(session: Session, { player }: RosterMember, command: SeatCommand): unknown {
  const { openingTargets, openingCount: required } = session;
  if (command.type !== 'battle.deploy') throw new Error('请先点击地图布置首次出兵目的地');
  const point = pointOf(command);
  if (!point) throw new Error('Invalid deployment point');
  const targets = openingTargets.get(player) ?? [];
  if (targets.length >= required) {
    return new Refusal('deployment_complete', '首次部署目的地已确认，等待开战');
  }
  // For a player's first target this list is new and belongs to no map until the next line stores
  // it.
  targets.push(point);
  openingTargets.set(player, targets);
  return { kind: 'deployment_selected', submitted: targets.length, required };
}

function giveOrder(session: Session, seat: RosterMember, command: SeatCommand): unknown {
  const { model, s } = session;
  const { player, team } = seat;
  const allowed = ownFormations(session, player).map((f) => f.id);
  let { ids } = command;
  // Drops ids that were once his and are no longer. If he owns f1 and has lost f2, then f1 and f2
  // become f1, while f2 alone is answered with LATE. An id that was never his stays in and goes to
  // the network order together with the allowed list. An empty or absent list passes unchanged.
  if (Array.isArray(ids) && ids.length > 0) {
    const left = ids.filter((id) => allowed.includes(id) || !hadFormation(session, player, id));
    if (left.length === 0) return LATE;
    ids = left;
  }
  const order = { ...command, ids };
  // Must be read before the order runs, since the comparison below looks for a profile that was
  // hosted before it and is not after it.
  const wasHosted = profileFor(s, player)?.hosted;
  const result = model.network.order(s, team, allowed, order, controlsOf(session, player));
  // Comes after the order, so one that throws leaves the active era as it was.
  noteEra(session, player, command.era);
  if (result.kind === 'personal_configured' && wasHosted && !profileFor(s, player)?.hosted) {
    // His line was open all the time: only his loadout tells that he is back.
    giveBack(session, seat);
    refreshView(session, player);
  } else if (result.kind === 'officer_balance') {
    // Goes by the owners as the order has left them. The filter makes its own list, so giving
    // formations away cannot disturb the loop.
    const own = formationsOf(session, team).filter((f) => f.networkOwner === player);
    for (const f of own) giveFormation(session, f, player);
    refreshView(session, player);
  }
  return result;
}

function promote(session: Session, { player, team }: RosterMember, { id }: SeatCommand): unknown {
  const { model, s } = session;
  const own = ownFormations(session, player).map((f) => f.id);
  // Only an id that has slipped away from him is late. One that was never his goes on to the
  // network, which also gets the list of his own.
  if (!own.some((mine) => mine === id) && hadFormation(session, player, id)) return LATE;
  return model.network.promote(s, team, own, id, controlsOf(session, player));
}

function regroup(session: Session, { player }: RosterMember, { count, era }: SeatCommand): unknown {
  if (!isWhole(count, 1, 5) || (era !== '1970' && era !== '2030')) throw new Error('无效编组');
  if (!regroupPlayer(session, player, era, count)) {
    // Nothing was regrouped. If he has held this era before, the command merely came too late and
    // uses its number; otherwise it throws and the number stays free.
    if (session.heldEras.get(player)?.has(era)) return LATE;
    throw new Error('没有可编组的兵团');
  }
  // Noted only after the regrouping has worked, and before the refresh, because the view reads the
  // formation counts from here.
  const wanted = session.desiredCounts.get(player);
  if (wanted) wanted[era] = count;
  noteEra(session, player, era);
  refreshView(session, player);
  return { count };
}

/** Formations that fall or merge stay in the list of owners. */
function hadFormation(session: Session, player: string, id: unknown): boolean {
  // The cast checks nothing at run time: an id that is no string simply finds no owner in the map
  // and gives false.
  return wasHis(session, player, id) || session.formOwners.get(id as string) === player;
}

function controlsOf({ s, controls }: Session, player: string) {
  return controls.get(player) ?? s.eraControls;
}

/**
 * Everything but '2030' counts as '1970', a missing era too.
 */
function noteEra({ activeEras }: Session, player: string, era: unknown): void {
  activeEras.set(player, era === '2030' ? '2030' : '1970');
}
