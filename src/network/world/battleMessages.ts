/*
 * Hands each packet from the battle to the handler for its type, which passes it on to the bridge,
 * the command queue or the page. A welcome makes the session ready and starts the regular pings;
 * each pong gives a round trip that the next ping reports back. Snapshots and frames also update
 * whether players are still choosing and which battle is remembered. Both kinds of error end
 * readiness, and with it the pings that are sent.
 */
import { frameKeys } from '../../battle/players/frameColumns';
import { telemetryActive } from '../../page/telemetryActive';
import { writeReadout } from '../../page/writeChanges';
import type { Packet } from '../../records/orderPackets';
import { countOf, fieldsOf } from '../../rules/outsideRecord';
import type { BattleFrame, BattlePresence, BattleSnapshot, MarkerAlert } from '../wire/battlePackets';
import { CROWDED } from './commandQueue';
import { presenceText } from './presenceText';
import { rememberWorld } from './rememberedWorld';
import { diagnose, report, restLine, ring, silence, tell, transmit, type WorldSession } from './worldSession';

type Handler = (session: WorldSession, packet: Packet) => void;

/** ms between two looks at how fast the line is. */
const PING = 2000;

/**
 * A Map finds only what was put in, whereas a plain object would also answer to inherited names
 * such as `constructor`.
 */
const HANDLERS = new Map<string, Handler>([
  ['room.welcome', takeWelcome],
  ['battle.snapshot', takeSnapshot],
  ['battle.frame', takeFrame],
  ['battle.forecast', ({ bridge }, packet) => bridge.forecast(packet)],
  ['battle.forecast.invalidate', ({ bridge }, packet) => bridge.invalidateForecast(packet)],
  ['battle.pong', takePong],
  ['battle.notice', (session, { message }) => report(session, textOr(message, ''))],
  ['battle.presence', takePresence],
  ['battle.ack', ({ commands }, { sequence }) => commands.confirm(sequence)],
  ['battle.alert', ({ bridge }, packet) => bridge.alert(packet as unknown as MarkerAlert)],
  ['battle.error', takeBattleError],
  ['error', takeError],
]);

/** Does what the battle says. What it says in words this page doesn't know is meant for others. */
export function takePacket(session: WorldSession, packet: Packet): void {
  HANDLERS.get(packet.type)?.(session, packet);
}

function takeWelcome(session: WorldSession, { lastCommandSequence, region }: Packet): void {
  const { access, clock } = session;
  diagnose(session, 'welcome', `ack=${lastCommandSequence} retry=${session.commands.carried()}`);
  session.attempts = 0;
  session.panel.hide();
  silence(session, 'welcome');
  // Must come before the first `ping` below, which does nothing while the session isn't ready.
  session.ready = true;
  session.commands.resume(countOf(lastCommandSequence));
  if (access) session.address.write(access.room, access.spectator === true);
  session.dialog.close();
  report(session, `战局已连接 · ${textOr(region, '')}`);
  ping(session);
  ring(
    session,
    'ping',
    clock.every(PING, () => ping(session)),
  );
}

function ping(session: WorldSession): void {
  const { ready, socket, clock, roundTrip } = session;
  // On a crowded line a ping would wait behind the other bytes and add to them, so this turn is
  // left out.
  if (!ready || !socket?.isOpen() || socket.buffered() >= CROWDED) return;
  transmit(session, {
    type: 'battle.ping',
    at: clock.now(),
    playback: 1,
    playbackVersion: 2,
    playbackBinary: socket.isCompact(),
    roundTripMs: roundTrip,
  });
}

function takePong(session: WorldSession, { at }: Packet): void {
  const passed = session.clock.now() - Number(at);
  // Sent at 1000 and answered at 1048.4 gives 48. A negative span becomes 0, and so does NaN from
  // a missing `at`, through the `|| 0`.
  session.roundTrip = Math.round(Math.max(0, passed)) || 0;
  if (telemetryActive()) writeReadout('serverLatency', `联机 ${session.roundTrip}ms`);
}

function takeSnapshot(session: WorldSession, { state }: Packet): void {
  const { networkOpening, result } = fieldsOf(state);
  session.choosing = Boolean(networkOpening);
  noteResult(session, Boolean(result), true);
  session.bridge.snapshot(state as BattleSnapshot['state']);
}

function takeFrame(session: WorldSession, packet: Packet): void {
  session.choosing = Boolean(packet.networkOpening);
  noteResult(session, Boolean(packet.result), false);
  session.bridge.frame(packet as unknown as BattleFrame, frameKeys);
}

/** The player can come back to a battle that he fights himself, until it is decided. */
function noteResult({ access }: WorldSession, isDecided: boolean, isSnapshot: boolean): void {
  // An undecided frame changes nothing, which spares a write for every frame. A snapshot notes the
  // room, and a result in either one clears it. Spectators leave the note untouched.
  if (!access || access.spectator || !(isDecided || isSnapshot)) return;
  rememberWorld(isDecided ? null : access.room);
}

function takePresence({ bridge }: WorldSession, packet: Packet): void {
  const presence = packet as unknown as BattlePresence;
  bridge.presence(presence);
  bridge.notice(presenceText(bridge.factions, presence));
}

/** The battle itself has stopped: nothing will bring it back. */
function takeBattleError(session: WorldSession, { message, code }: Packet): void {
  diagnose(session, 'battle.error', textOr(message, textOr(code, '')));
  session.ready = false;
  session.bridge.disconnected();
  tell(session, `${textOr(message, '战局运行异常')}。请返回大厅查看房间状态。`);
  report(session, textOr(message, '服务器拒绝了指令'));
}

/**
 * Unlike `takeBattleError`, this leaves the bridge alone, but silences the reconnect timer and
 * rests the line, so trying again is left to the player.
 */
function takeError(session: WorldSession, { message, code }: Packet): void {
  diagnose(session, 'error', textOr(message, textOr(code, '')));
  session.ready = false;
  silence(session, 'reconnect');
  restLine(session);
  tell(session, '指令未被接受，请重试连接或返回大厅。');
  report(session, textOr(message, '服务器拒绝了指令'));
}

/**
 * An empty string counts as missing too, so calls can be nested: message first, then code, then
 * nothing.
 */
function textOr(value: unknown, usual: string): string {
  return typeof value === 'string' && value !== '' ? value : usual;
}
