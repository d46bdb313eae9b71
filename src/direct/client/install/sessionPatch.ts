/*
 * Puts a switch into the page's session object: while client.active is true, the replaced members
 * ask the direct client, otherwise the ones kept from before. The choice is made anew at each
 * call. keepOwn has to run before patchSession, which changes the same object in place. Leaving
 * and starting home end the direct side first and then pass the call on.
 */
import type { DirectGame } from '../../../page/handles/hostModules';
import type { NetworkSessionApi } from '../../../page/handles/sessionHandles';
import type { Packet } from '../../../records/orderPackets';
import type { DirectGameClient } from '../game/clientTypes';

/**
 * report, suspend and dispose are kept but not replaced below; the installer calls the kept ones
 * itself.
 */
const KEPT = [
  'open',
  'report',
  'send',
  'order',
  'leaveBattle',
  'suspend',
  'dispose',
  'getPlayer',
  'getState',
  'getTraffic',
  'clearSignal',
  'startHome',
  'canRematch',
  'rematch',
] as const;

/** The page's session as it was before. The one of a page without services lacks some members. */
export type OwnSession = Partial<Pick<NetworkSessionApi, (typeof KEPT)[number]>> & {
  isActive(): boolean;
  isReady(): boolean;
};

export interface PatchParts {
  game: DirectGame;
  client: DirectGameClient;
  own: OwnSession;
  open: NetworkSessionApi['open'];
  /** Nobody looks at the rooms any more. */
  hide(): void;
}

export function keepOwn(api: NetworkSessionApi): OwnSession {
  const kept = KEPT.flatMap((name) => {
    const member: unknown = api[name];
    // Bound, since the functions are later called on another object. A missing member leaves no
    // key, which is why callers write own.name?.().
    return typeof member === 'function' ? [[name, member.bind(api)]] : [];
  });
  return { ...Object.fromEntries(kept), isActive: readerOf(api, 'active'), isReady: readerOf(api, 'ready') };
}

/** A value may be a plain one, or be found out anew each time. */
function readerOf(api: NetworkSessionApi, name: 'active' | 'ready'): () => boolean {
  // The getter itself is taken, because reading api.active after patchSession would run the new
  // getter, which asks this reader again. A plain value stays as it was at this moment.
  const { get, value } = Object.getOwnPropertyDescriptor(api, name) ?? {};
  return get ? () => get.call(api) : () => value === true;
}

/** As long as a battle between devices is on, what the page asks of its session goes there. */
export function patchSession(api: NetworkSessionApi, { game, client, own, open, hide }: PatchParts): void {
  const leave = () => {
    hide();
    client.leaveBattle();
  };
  const members: Partial<NetworkSessionApi> = {
    open,
    send: (packet) => (client.active ? client.send(packet) : own.send?.(packet) === true),
    order(state, point, placement) {
      // client.send is bound as the first argument of game.order, ahead of state, point and
      // placement.
      const order = client.active ? game.order?.bind(game, client.send) : own.order;
      return order?.(state, point, placement) ?? { kind: 'ignored' };
    },
    getPlayer: () => (client.active ? client.getPlayer() : own.getPlayer?.()),
    getState: () => (client.active ? { ...client.getState() } : (own.getState?.() ?? {})),
    getTraffic: () => (client.active || !own.getTraffic ? client.getTraffic() : own.getTraffic()),
    canRematch: () => (client.active ? isHost(client) : own.canRematch?.() === true),
    rematch: async (progress) =>
      client.active ? client.rematch() : (await own.rematch?.(progress)) === true,
    clearSignal(markerId) {
      const packet: Packet = { type: 'battle.clear-map', markerId };
      return client.active ? client.send(packet) : own.clearSignal?.(markerId) === true;
    },
    leaveBattle(cancelEntry) {
      leave();
      own.leaveBattle?.(cancelEntry);
    },
  };
  // A session that had no startHome gets none here either.
  if (own.startHome) {
    members.startHome = async () => {
      leave();
      await own.startHome?.();
    };
  }
  Object.assign(api, members);
  Object.defineProperties(api, {
    active: { get: () => client.active || own.isActive(), configurable: true, enumerable: true },
    ready: {
      get: () => (client.active ? client.ready : own.isReady()),
      configurable: true,
      enumerable: true,
    },
  });
}

function isHost(client: DirectGameClient): boolean {
  const state = client.getState();
  // The state may lack hostSide; that counts as not being the host.
  return 'hostSide' in state && state.hostSide;
}
