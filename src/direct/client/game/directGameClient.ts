/*
 * Runs one player's side of a battle between devices: it opens the room, passes on what the battle
 * says and sends commands back. The room listener, the command queue's line and the link watch
 * share one mutable ClientState. A battle goes from starting through the welcome and the loaded
 * display to activated, and send refuses commands until then. Errors in handling a packet or in
 * sending end in guard, which closes the room with their text.
 */
import { byteLength } from '../../../network/wire/wireText';
import { createCommandQueue } from '../../../network/world/commandQueue';
import { CHANGING, withLoadout } from '../../../network/world/loadoutPackets';
import type { Packet } from '../../../records/orderPackets';
import { reasonOf } from '../../../rules/reasonOf';
import { MAX_COMMAND } from '../../directRules';
import { createRowCodec } from '../../rowCodec';
import { pageEnvironment } from '../environment';
import { createDirectRoom } from '../room/roomSession';
import { type DirectRoomListener, LEFT } from '../room/roomTypes';
import type { ClientState, DirectClientOptions, DirectGameClient } from './clientTypes';
import { createTrafficMeter } from './linkTraffic';
import { takePacket } from './packetDispatch';

/** ms. */
const TICK = 2000;
/**
 * ms without a packet before the room is given up. The watch looks once per TICK and asks for more
 * than this: a silence of exactly 20000 passes, and the look at 22000 closes the room.
 */
const SILENCE = 20_000;
const ORDER_LOADOUT = [...CHANGING, 'hosted'];

export function createDirectClient(options: DirectClientOptions): DirectGameClient {
  const client = createState(options);
  const leaveBattle = () => {
    // Comes before active is cleared, because the closed listener reads active to decide whether
    // the bridge hears of the end.
    client.room?.close(LEFT);
    reset(client);
    client.active = false;
  };
  return {
    create(more) {
      if (client.room && client.room.status().state !== 'closed')
        throw new Error('Leave the current direct room first');
      // A closed room can leave commands, rows and flags behind. They are cleared before the new
      // room exists, since its listener works on the same state.
      reset(client);
      beginBattle(client, null);
      client.active = false;
      client.traffic.restart();
      client.room = createDirectRoom({ ...options, ...more, listener: roomListener(client) });
      return client.room;
    },
    rematch: () => client.active && client.room?.rematch() === true,
    get active() {
      return client.active;
    },
    get ready() {
      return client.ready;
    },
    send: (command) => send(client, command),
    getPlayer: () => client.player,
    getState: () => ({ ...(client.room?.status() ?? { state: 'idle' }), commands: client.commands.counts() }),
    getTraffic: () => client.traffic.report(client.room?.status().link?.link),
    depart() {
      client.departed = true;
      client.room?.depart();
    },
    checkpoint: () => client.room?.checkpoint(),
    leaveBattle,
    revoke: () => client.room?.revoke(),
    dispose: leaveBattle,
  };
}

function createState(options: DirectClientOptions): ClientState {
  const { bridge, wire, environment = pageEnvironment } = options;
  const { clock } = environment;
  const line = {
    isOpen: () => client.active && client.ready,
    buffered: () => 0,
    // The queue may write long after send has returned true, so a refusal can't reach that caller
    // any more and closes the room instead.
    write: (command: Packet) => guard(client, () => transmit(client, command)),
  };
  const client: ClientState = {
    options,
    bridge,
    wire,
    clock,
    commands: createCommandQueue(line, clock),
    rows: createRowCodec(true),
    traffic: createTrafficMeter(clock),
    frames: wire.createDecoder(),
    room: null,
    player: null,
    hostSide: false,
    active: false,
    ready: false,
    welcomed: false,
    preparing: false,
    opening: false,
    departed: false,
    decided: false,
    pinged: false,
    receivedAt: 0,
    watch: null,
    prepareDisplay: () => void prepareDisplay(client),
  };
  return client;
}

function roomListener(client: ClientState): DirectRoomListener {
  const { options, bridge } = client;
  const { listener } = options;
  return {
    changed: (status) => listener?.changed?.(status),
    departure(won) {
      // depart sets the same flag, so a player who has left by himself hears nothing more here,
      // and a repeated departure is dropped.
      if (!client.departed) bridge.departure?.(won);
      client.departed = true;
    },
    starting(battle) {
      // Also stops the watch of the battle before; otherwise two would run after a rematch.
      reset(client);
      options.beforeStart();
      beginBattle(client, battle.player);
      client.active = true;
      client.hostSide = client.room?.status().hostSide === true;
      listener?.starting?.(battle);
      client.watch = client.clock.every(TICK, () => watchLink(client));
    },
    preparing: client.prepareDisplay,
    activated() {
      // The welcome tells the number from which commands go on, so a battle can't begin without
      // it.
      if (!client.welcomed) {
        client.room?.close('Direct welcome missing');
        return;
      }
      client.ready = true;
      bridge.resumeNetwork?.();
      listener?.activated?.();
    },
    closed(reason) {
      // Read before it is cleared below: a room that closes before its battle has started tells
      // the bridge nothing and counts as no interruption.
      const wasActive = client.active;
      reset(client);
      client.active = false;
      const left = reason === LEFT;
      if (wasActive) bridge.disconnected(left);
      if (wasActive && !left && !client.departed && !client.decided) listener?.interrupted?.();
      listener?.closed?.(reason);
    },
    packet: (packet) => guard(client, () => takePacket(client, packet)),
  };
}

/**
 * Leaves room, player and active as they are. Whoever calls it sets active, after reading the old
 * value where that is needed.
 */
function reset(client: ClientState): void {
  client.watch?.stop();
  client.commands.forget();
  client.rows.clear();
  Object.assign(client, { watch: null, ready: false, pinged: false });
}

function beginBattle(client: ClientState, player: string | null): void {
  const state = { welcomed: false, preparing: false, opening: false, departed: false, decided: false };
  Object.assign(client, {
    ...state,
    player,
    receivedAt: client.clock.now(),
    frames: client.wire.createDecoder(),
  });
  // Numbers begin again from 0 until the welcome names the last one that the battle has taken.
  client.commands.resume(0);
}

function guard({ room }: ClientState, work: () => void): void {
  try {
    work();
  } catch (error) {
    room?.close(reasonOf(error));
  }
}

/** Once for each battle, when it has come. */
async function prepareDisplay(client: ClientState): Promise<void> {
  const { room, options } = client;
  if (!room || !client.active || !client.welcomed || client.preparing) return;
  client.preparing = true;
  try {
    await options.prepareDisplay();
    // The room may have closed or been replaced during the wait, and loaded must not be said for a
    // battle that is over.
    if (client.room === room && client.active) room.loaded();
  } catch (error) {
    room.close(reasonOf(error));
  }
}

function send(client: ClientState, packet: Packet): boolean {
  const { active, ready, opening, commands, bridge } = client;
  // A refusal leaves the queue as it was. While first targets are chosen, battle.deploy is the one
  // type that passes.
  if (!active || !ready || commands.isFull() || (opening && packet.type !== 'battle.deploy')) return false;
  const command = withLoadout(packet, () => bridge.getPreferences?.().personal, ORDER_LOADOUT);
  // This copy is made to be measured, as the number adds bytes too: after three commands it is 4.
  // The queue gets the command without it.
  const numbered = { ...command, sequence: commands.counts().sequence + 1 };
  if (byteLength(JSON.stringify(numbered)) > MAX_COMMAND) return false;
  // What was foreseen may no longer come.
  bridge.invalidateForecast?.();
  commands.send(command);
  return true;
}

function transmit({ room, traffic }: ClientState, command: Packet): void {
  const text = JSON.stringify(command);
  // Without a room this is undefined, which counts as refused too.
  if (room?.command(text) !== true) throw new Error('Direct command refused');
  traffic.sent(byteLength(text));
}

/** Ends a room that has gone silent, and asks how far it is. */
function watchLink(client: ClientState): void {
  const { clock, ready, pinged, commands, room } = client;
  const at = clock.now();
  if (at - client.receivedAt > SILENCE) {
    room?.close('Direct state timeout');
    return;
  }
  // One ping is out at a time, until its pong clears the flag. While commands are still queued, no
  // ping is added to them.
  if (!ready || pinged || commands.counts().queued > 0) return;
  client.pinged = true;
  // Goes past the queue and so carries no sequence. The pong brings a time in at, from which
  // takePong works out the latency.
  const ping = { type: 'battle.ping', at, playback: 1, playbackVersion: 2, playbackBinary: true };
  guard(client, () => transmit(client, ping));
}
