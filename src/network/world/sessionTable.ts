import type { AccessTicket, NetworkSessionApi } from '../../page/handles/sessionHandles';
import type { Packet } from '../../records/orderPackets';
import { reasonOf } from '../../rules/reasonOf';
import { endHomeDrill, resumeDrill, startDrill } from './drillEntry';
import { startHome, syncDeployment } from './homeStart';
import { leaveBattle, suspend } from './leaveBattle';
import { openLobby } from './lobbyEntry';
import { rejoinWorld } from './rejoinWorld';
import { canRematch, rematch } from './rematchWait';
import { rememberWorld } from './rememberedWorld';
import { sendCommand } from './sendCommand';
import { commandOrder } from './tapToCommand';
import { isWorldBattle, report, type WorldSession } from './worldSession';

/** The session as the page knows it. Direct play puts members of its own in the place of some. */
export function sessionTable(session: WorldSession, dispose: () => void): NetworkSessionApi {
  const { traffic, diagnostics } = session;
  const send = (packet: Packet) => sendCommand(session, packet);
  return {
    get active() {
      return isWorldBattle(session.access);
    },
    get ready() {
      return session.ready;
    },
    canRematch: () => canRematch(session),
    rematch: (progress) => rematch(session, progress),
    forgetWorld: () => rememberWorld(null),
    rejoinWorld: () => rejoinWorld(session),
    startHome: () => startHome(session),
    endHomeDrill: (seed) => endHomeDrill(session, seed),
    replayLocal(access) {
      const again = startDrill(session, { ...access, room: 'local-rematch', detached: true });
      again.catch((error) => report(session, reasonOf(error)));
    },
    resumeLocal: (access) => resumeDrill(session, access as AccessTicket),
    cancelEntry() {
      session.entryEpoch++;
    },
    setDirect(provider) {
      session.direct = provider;
      if (provider.mountLobby) session.directArrived?.();
      session.lobby?.setDirect(provider);
    },
    getState: () => session.lobby?.getState() ?? { status: 'disconnected' },
    tick() {},
    open: (source, checked) => openLobby(session, source, checked),
    report: (text) => report(session, text),
    send,
    syncDeployment: () => syncDeployment(session),
    getTraffic: () => traffic.report(session.socket?.buffered() ?? 0),
    getDiagnostics: () => [...diagnostics],
    getPlayer: () => session.lobby?.getState()?.player,
    clearSignal: (markerId) => send({ type: 'battle.clear-map', markerId }),
    leaveBattle: (cancelEntry) => leaveBattle(session, cancelEntry),
    // The page calls it when it goes for good; whether it is hidden is seen here.
    suspend: (away) => suspend(session, away, away),
    order(state, point, placement) {
      const desk = { bridge: session.bridge, send, report: (text: string) => report(session, text) };
      return commandOrder(desk, state, point, placement);
    },
    dispose,
  };
}
