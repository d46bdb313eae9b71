import type { IncomingMessage } from 'node:http';
import type { Duplex } from 'node:stream';
import type { WebSocket } from 'ws';
import { fieldsOf } from '../../src/rules/outsideRecord';
import { teamOfSlot } from '../../src/rules/roomSeats';
import { readJson } from '../route';
import { createSocketServer, hear, tell } from '../socketLines';
import { allSeats, type Hall, type Room, type Seats } from './hall';

export interface VoiceSockets {
  connect(player: string, request: IncomingMessage, stream: Duplex, head: Buffer): void;
  /** Somebody may sit elsewhere now: tells everybody who can hear him. */
  refresh(): void;
  close(): void;
}

interface Speaker {
  socket: WebSocket;
  /** His page has answered the welcome. */
  enabled: boolean;
  /** Of whom his page was told last: the only ones whose signals it gets. */
  peers: readonly string[];
}

/** Bytes of a message. */
const LONGEST = 64 * 1024;

/**
 * Lets teammates' pages find each other; what they say to each other never comes here. A page opens its microphone to
 * whoever sends it a signal, so signals pass only within one side of one room, and only after both pages know it.
 */
export function openVoiceSockets(hall: Hall): VoiceSockets {
  const server = createSocketServer({ maxPayload: LONGEST });
  const speakers = new Map<string, Speaker>();

  const teammatesOf = (player: string, seats: ReadonlyMap<Room, Seats>): string[] => {
    const own = hall.residents.get(player);
    if (!own || own.watched) return [];
    const team = teamOfSlot(own.slot);
    return (seats.get(own.room) ?? []).flatMap((other, slot) => {
      const isNear = other && other !== own && !other.watched && teamOfSlot(slot) === team;
      return isNear && speakers.get(other.id)?.enabled ? other.id : [];
    });
  };
  const refresh = () => {
    const seats = allSeats(hall);
    for (const [player, speaker] of speakers) {
      const peers = speaker.enabled ? teammatesOf(player, seats) : [];
      if (peers.join() === speaker.peers.join()) continue;
      speaker.peers = peers;
      send(speaker, { type: 'voice.peers', players: peers });
    }
  };
  const carryOut = (player: string, speaker: Speaker, text: string) => {
    const { type, to, signal } = fieldsOf(readJson(text));
    // Who sits where may have changed since the last message.
    if (type === 'voice.enable') speaker.enabled = true;
    refresh();
    if (type !== 'voice.signal' || typeof to !== 'string') return;
    const other = speakers.get(to);
    if (other && speaker.peers.includes(to) && other.peers.includes(player)) {
      send(other, { type: 'voice.signal', from: player, signal });
    }
  };
  return {
    connect(player, request, stream, head) {
      server.handleUpgrade(request, stream, head, (socket) => {
        const speaker: Speaker = { socket, enabled: false, peers: [] };
        speakers.get(player)?.socket.close();
        speakers.set(player, speaker);
        hear(socket, (text) => carryOut(player, speaker, text));
        socket.on('close', () => {
          if (speakers.get(player) === speaker) speakers.delete(player);
          refresh();
        });
        send(speaker, { type: 'voice.welcome', player });
      });
    },
    refresh,
    close() {
      for (const { socket } of speakers.values()) socket.terminate();
      server.close();
    },
  };
}

function send({ socket }: Speaker, message: object): void {
  tell(socket, JSON.stringify(message));
}
