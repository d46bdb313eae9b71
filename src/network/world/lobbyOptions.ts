/*
 * Builds the callbacks and page elements through which the lobby acts on one session. A battle is
 * entered either by room id through joinRoom or with a finished ticket through connect; what fails
 * on these two ways is reported to the player and doesn't reach the lobby. The callbacks read the
 * session when they are called, so the options can be built before there is a battle.
 */
import { isOpen } from '../../page/dialogs';
import type { LobbyOptions } from '../../page/handles/lobbyHandles';
import { findElement } from '../../page/pageElements';
import { reasonOf } from '../../rules/reasonOf';
import { startDrill } from './drillEntry';
import { startHome } from './homeStart';
import { leaveBattle } from './leaveBattle';
import { returnToDeployment } from './lobbyEntry';
import { rememberedWorld, rememberWorld } from './rememberedWorld';
import { connect, isFinal, joinRoom } from './worldConnection';
import { report, type WorldSession } from './worldSession';

/** What the lobby may do with the page. */
export function lobbyOptions(session: WorldSession): LobbyOptions {
  const { bridge, dialog } = session;
  const join = async (room: string, spectator: boolean) => {
    try {
      await joinRoom(session, room, spectator);
    } catch (error) {
      // Else the lobby would lead him there again and again.
      if (!spectator && isFinal(error) && room === rememberedWorld()) rememberWorld(null);
      report(session, reasonOf(error));
    }
  };
  return {
    container: dialog.container,
    voiceToolbar: dialog.voiceToolbar,
    previewContainer: findElement('deploymentRooms') ?? undefined,
    isVisible: () => dialog.isOpen() || isOpen('deploymentDialog'),
    isDirectVisible: dialog.isOpen,
    isBattleActive: () => session.localActive || session.access !== null,
    // Looked up at each call. Where the host offers no checkLobby, the answer is undefined.
    checkWorld: (...question) => globalThis.OrvaneRiVoPlatform?.checkLobby?.(...question),
    onStartHome: () => startHome(session),
    onStart(ticket) {
      // A local ticket is a drill on this device and must not reach connect below.
      if (ticket.local) return startDrill(session, ticket);
      try {
        connect(session, ticket);
      } catch (error) {
        report(session, reasonOf(error));
      }
    },
    onCloseDrill(drill) {
      const { access } = session;
      // Room and seed must both match. If the player is by now in a drill of the same room with
      // another seed, that one is not left, while closeLocal below still gets the drill that was
      // closed.
      const isHere = access?.local && access.room === drill.room && access.seed === drill.seed;
      if (isHere) leaveBattle(session, false);
      bridge.closeLocal(drill);
    },
    onEndDrill: bridge.endLocal,
    onHistory: bridge.openHistory,
    onHosted() {
      // The lobby has closed its dialog. It stays below the list: whoever chooses nothing there is among the rooms
      // again, and hears meanwhile when his battle begins.
      dialog.open();
      bridge.openHosted();
    },
    hasHosted: bridge.hasHosted,
    onDeployment: () => returnToDeployment(session),
    onHome() {
      leaveBattle(session);
      bridge.returnHome();
    },
    onBattle: (room) => join(room, false),
    onObserve: (room) => join(room, true),
  };
}
