import type { NetworkSessionApi } from '../../page/handles/sessionHandles';

/** The host's stand-in for a player who has chosen to play without others, with every member that the page calls. */
export function offlineSession(own: Partial<NetworkSessionApi>): NetworkSessionApi {
  return { ...quiet, ...own };
}

const nothing = () => {};

const quiet: NetworkSessionApi = {
  active: false,
  ready: false,
  canRematch: () => false,
  rematch: async () => false,
  forgetWorld: nothing,
  rejoinWorld: () => null,
  startHome: async () => {},
  endHomeDrill: nothing,
  replayLocal: nothing,
  resumeLocal: nothing,
  cancelEntry: nothing,
  setDirect: nothing,
  getState: () => ({ status: 'offline' }),
  tick: nothing,
  open: nothing,
  report: nothing,
  send: () => false,
  syncDeployment: nothing,
  getTraffic: () => ({ uploadBytesPerSecond: 0, downloadBytesPerSecond: 0, bufferedBytes: 0 }),
  getDiagnostics: () => [],
  getPlayer: () => null,
  clearSignal: () => false,
  leaveBattle: nothing,
  suspend: () => null,
  order: () => ({ kind: 'ignored' }),
  dispose: nothing,
};
