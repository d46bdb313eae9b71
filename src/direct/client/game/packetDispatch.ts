/*
 * Turns each message of the battle into a packet and lets the handler for its type change the
 * client's state or call the page's bridge. Messages come parsed, as JSON text or as packed bytes,
 * and frames may need the decoder's earlier state to become whole. The welcome has to come before
 * the first snapshot, and an opening packet is taken only between the two ends of an opening. A
 * handler reports a broken rule by throwing.
 */
import type {
  BattleFrame,
  BattleOpening,
  BattlePacket,
  BattlePresence,
  BattleSnapshot,
  MarkerAlert,
} from '../../../network/wire/battlePackets';
import { textOf } from '../../../network/wire/wireText';
import type { Packet } from '../../../records/orderPackets';
import { fieldsOf, isCount } from '../../../rules/outsideRecord';
import type { BattleMessage } from '../room/roomTypes';
import type { ClientState } from './clientTypes';

type Handler = (client: ClientState, packet: Packet) => void;

/**
 * A type that isn't listed is ignored without an error. A Map also finds nothing under names that
 * a plain object would inherit, such as constructor.
 */
const HANDLERS = new Map<string, Handler>([
  ['room.welcome', takeWelcome],
  ['battle.snapshot', takeSnapshot],
  ['battle.opening', takeOpening],
  ['battle.frame', takeFrame],
  ['battle.ack', ({ commands }, { sequence }) => commands.confirm(sequence)],
  ['battle.alert', ({ bridge }, packet) => bridge.alert?.(packet as unknown as MarkerAlert)],
  ['battle.notice', ({ bridge }, { message }) => bridge.notice?.(typeof message === 'string' ? message : '')],
  ['battle.presence', ({ bridge }, packet) => bridge.presence?.(packet as unknown as BattlePresence)],
  ['battle.pong', takePong],
  ['battle.forecast', ({ bridge }, packet) => bridge.forecast?.(packet)],
  ['battle.forecast.invalidate', ({ bridge }, packet) => bridge.invalidateForecast?.(packet)],
  ['error', fail],
  ['battle.error', fail],
]);

/** Does what the battle says. Whatever it may not say throws, and ends the room. */
export function takePacket(client: ClientState, message: BattleMessage): void {
  const { clock, traffic } = client;
  // Also of a battle that the player has left: its silence would look like a lost link.
  client.receivedAt = clock.now();
  // Counted before the check for departed, so traffic goes on growing for a player who has left.
  traffic.received(message.size ?? message.data?.length ?? 0);
  if (client.departed) return;
  const packet = readPacket(client, message);
  HANDLERS.get(packet.type)?.(client, packet);
}

function readPacket(client: ClientState, { value, data, binary, localFrame }: BattleMessage): Packet {
  if (value) return value;
  if (!data) throw new Error('Direct battle error');
  const packet = (binary ? client.wire.unpack(data) : JSON.parse(textOf(data))) as Packet;
  if (localFrame) {
    // A local frame comes past the decoder and the row codec and leaves their state alone. It is
    // accepted on the host's side, and for battle.frame only.
    if (!client.hostSide || packet.type !== 'battle.frame') throw new Error('Invalid local display frame');
    return packet;
  }
  // The order matters: the row codec works on the packet that the frame decoder has completed.
  // Both keep state, so packets have to pass in the order in which they came.
  const whole = client.frames.decode(packet as unknown as BattlePacket);
  return client.rows.process(whole) as unknown as Packet;
}

function takeWelcome(client: ClientState, { player, lastCommandSequence }: Packet): void {
  if (player !== client.player || !isCount(lastCommandSequence))
    throw new Error('Direct welcome identity mismatch');
  client.welcomed = true;
  client.commands.resume(lastCommandSequence);
  client.options.listener?.connected?.();
}

function takeSnapshot(client: ClientState, { state }: Packet): void {
  if (!client.welcomed) throw new Error('Direct welcome missing');
  const { networkOpening, result } = fieldsOf(state);
  // A snapshot sets both flags anew, so it can also take decided back; a frame can only set it.
  client.opening = Boolean(networkOpening);
  client.decided = Boolean(result);
  client.bridge.snapshot(state as BattleSnapshot['state']);
  if (!client.ready) client.bridge.suspendBattle?.(false);
  // On the host's side the room asks for the display itself, through preparing. Later snapshots
  // change nothing, as the display is prepared once per battle.
  if (!client.hostSide) client.prepareDisplay();
}

function takeOpening(client: ClientState, packet: Packet): void {
  const { welcomed, ready, opening, bridge } = client;
  // The bridge has to accept the packet as well: a missing openingSnapshot, or any answer but
  // true, ends the room.
  const isTime = welcomed && ready && opening;
  if (!isTime || bridge.openingSnapshot?.(packet as unknown as BattleOpening) !== true)
    throw new Error('Invalid direct opening progress');
}

function takeFrame(client: ClientState, packet: Packet): void {
  client.opening = Boolean(packet.networkOpening);
  if (packet.result) client.decided = true;
  client.bridge.frame(packet as unknown as BattleFrame, client.options.keys);
}

function takePong(client: ClientState, { at }: Packet): void {
  client.pinged = false;
  // Sent at 1000 and back at 1042.4 gives 42. A time ahead of the clock gives 0, and so does one
  // that is no number, because NaN falls through to the last 0.
  client.options.listener?.latency?.(Math.max(0, Math.round(client.clock.now() - Number(at))) || 0);
}

function fail(_client: ClientState, { message }: Packet): never {
  throw new Error(typeof message === 'string' && message ? message : 'Direct battle error');
}
