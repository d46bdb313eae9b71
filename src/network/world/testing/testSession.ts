import { vi } from 'vitest';
import type { AccessTicket } from '../../../page/handles/sessionHandles';
import type { Packet } from '../../../records/orderPackets';
import type { GameBridge } from '../../gameBridge';
import type { SocketListener } from '../battleSocket';
import { connect } from '../worldConnection';
import { createWorldSession, type WorldSession } from '../worldSession';
import { handClock } from './handClock';

/** The far end of a line. */
export interface FarEnd extends SocketListener {
  ticket: AccessTicket;
  sent: Packet[];
  open: boolean;
  /** What the page closed it with. */
  code: number | null;
}

export interface TestSession {
  session: WorldSession;
  bridge: { [Member in keyof GameBridge]: ReturnType<typeof vi.fn> };
  request: ReturnType<typeof vi.fn>;
  lines: FarEnd[];
  /** The texts over the map and in the status line, the latest last. */
  panel: string[];
  status: string[];
  hidden: boolean;
  line(): FarEnd;
  /** Time goes on, and whatever was asked for is answered. */
  pass(ms: number): Promise<void>;
}

const ROOM = '01234567-89ab-cdef-0123-456789abcdef';

/** A session around which nothing is real but its own rules. */
export function testSession(): TestSession {
  const clock = handClock();
  const lines: FarEnd[] = [];
  const request = vi.fn(async (): Promise<unknown> => ({ token: 'aa', endpoint: 'ws://x:18770' }));
  const status: string[] = [];
  const panel: string[] = [];
  const members: Record<string, unknown> = {
    status: (_: string, text: string) => status.push(text),
    getPreferences: () => ({}),
    factions: [],
  };
  const bridge = new Proxy(members, {
    get(known, name: string) {
      known[name] ??= vi.fn();
      return known[name];
    },
  }) as unknown as TestSession['bridge'];
  const session = createWorldSession(bridge as unknown as GameBridge, {
    clock,
    request,
    isHidden: () => test.hidden,
    panel: { show: (text) => panel.push(text) > 0, hide: () => panel.push('') },
    chat: { follow() {}, refresh() {} },
    dialog: { isOpen: () => false, close() {}, voiceToolbar: { querySelector: () => null } } as never,
    address: { write() {}, clear: vi.fn() },
    openSocket(ticket, listener) {
      const line: FarEnd = { ...listener, ticket, sent: [], open: true, code: null };
      lines.push(line);
      return {
        isOpen: () => line.open,
        isEnding: () => !line.open,
        buffered: () => 0,
        isCompact: () => true,
        send: (text) => line.sent.push(JSON.parse(text)),
        close(code, reason) {
          line.open = false;
          line.code = code;
          queueMicrotask(() => listener.closed(code, reason));
        },
        drop(code) {
          line.open = false;
          line.code = code ?? null;
        },
      };
    },
  });
  const test: TestSession = {
    session,
    bridge,
    request,
    lines,
    panel,
    status,
    hidden: false,
    line: () => lines[lines.length - 1],
    async pass(ms) {
      for (let left = ms; left > 0; left -= 50) {
        clock.pass(Math.min(50, left));
        await new Promise(setImmediate);
      }
    },
  };
  return test;
}

/** The player is in a battle, and the line is good. */
export function connectedSession(): TestSession {
  const test = testSession();
  connect(test.session, { room: ROOM, token: 'aa' });
  welcome(test.line());
  return test;
}

export function welcome(line: FarEnd, lastCommandSequence = 0): void {
  line.packet({ type: 'room.welcome', lastCommandSequence, region: '本机' });
}
