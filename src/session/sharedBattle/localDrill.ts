import { OrvaneRiVoDesignModel } from '../../battle/battleModel';
import { formationUI } from '../../map/commands/commandPanel';
import { mapSignal } from '../../map/signals/mapSignals';
import { createDrill } from '../../network/drill/localDrill';
import { closeDialogs } from '../../page/dialogs';
import type { DrillName } from '../../page/handles/lobbyHandles';
import type { AccessTicket } from '../../page/handles/sessionHandles';
import { redrawView, wake } from '../../page/pageActivity';
import type { BattlePage } from '../../page/pageState';
import type { MarkerRecord } from '../../page/state/signalState';
import { status } from '../../page/statusLine';
import type { BattleState } from '../../records/battleTypes';
import type { Packet } from '../../records/orderPackets';
import { reasonOf } from '../../rules/reasonOf';
import { activateBattle } from '../activateBattle';
import { hostList } from '../hosting/hostedBattles';
import { switchHost } from '../hosting/switchHostedBattle';
import { takeBack } from '../hosting/takeBack';
import { updateUI } from '../hud/hudPass';
import { forgetSolo, writeSolo } from '../localSave';
import { beginPointsMatch } from '../matchToken';
import { renderNetworkOpening } from '../openingCue';
import { pause } from '../pauseBattle';
import { releaseShown } from '../releaseBattle';
import { leaveReplay } from '../replayBridge';
import { restoreSaved, resumeLocalBattle } from '../restoreSolo';
import { showResume } from '../resumeButton';
import { showBattle } from '../showBattle';
import { deploy, dropKeptBattle } from '../startBattle';
import { playerPreferences } from './playerPreferences';
import { showFreshBattle } from './roomReturn';

/**
 * Begins a battle that this page computes: for the right side a drill, for the left one like any other. One that has
 * begun goes on wherever it waits: on display, among the hosted ones, or saved.
 */
export function startLocal(page: BattlePage, access?: AccessTicket): void | Promise<void> {
  leaveReplay(page);
  dropKeptBattle(page);
  if (!access) {
    startOwnBattle(page);
    return;
  }
  const hidden = hostList(page).find((battle) => isOf(battle, access));
  if (isOf(page.state, access) && goesOn(page)) {
    takeBack(page);
    resumeLocalBattle(page);
  } else if (hidden) switchHost(page, hidden, true);
  else if (page.saveDB) return restoreOrBegin(page, access);
  else begin(page, access);
}

/** Also one that was decided while its player was among the rooms: he hasn't seen yet how. */
function goesOn({ state, resultPresented }: BattlePage): boolean {
  return state.phase !== 'deployment' && !resultPresented;
}

function isOf({ localRoom, localSeed }: BattleState, { room, seed }: DrillName | AccessTicket): boolean {
  return localRoom === room && localSeed === seed;
}

async function restoreOrBegin(page: BattlePage, access: AccessTicket): Promise<void> {
  const wanted = identityOf(access);
  if (!(await restoreSaved(page, null, ({ identity }) => identity === wanted))) begin(page, access);
}

function begin(page: BattlePage, access: AccessTicket): void {
  if (access.team === 1) startDrill(page, access);
  else startOwnBattle(page, access);
}

/** By which the account and the save know the match of a room. */
function identityOf({ room, seed }: DrillName | AccessTicket): string {
  return `${room}:${seed}`;
}

function startDrill(page: BattlePage, access: AccessTicket): void {
  // What officers and marks the battle on display has is no matter of this one.
  const preferences = { ...playerPreferences(page), personal: page.account.loadout() };
  const battle = createDrill(OrvaneRiVoDesignModel, access, preferences);
  const shown = page.state;
  showBattle(page, battle);
  releaseShown(page, shown);
  page.performanceControls?.reset();
  page.hosting?.endAll();
  beginPointsMatch(page, identityOf(access));
  page.nextSave = 0;
  writeSolo(page);
  closeDialogs('launchDialog', 'deploymentDialog', 'resultDialog');
  activateBattle(page);
  pause(page, false);
  page.audio?.startCue();
  updateUI(page);
  renderNetworkOpening(page);
}

function startOwnBattle(page: BattlePage, access?: AccessTicket): void {
  const battle = OrvaneRiVoDesignModel.create(access?.seed);
  battle.localRoom = access?.room;
  battle.localSeed = access?.seed;
  releaseShown(page, page.state);
  showBattle(page, battle);
  page.performanceControls?.reset();
  if (!page.setupCount || !page.setupFaction) page.setup?.reset({ quick: true });
  deploy(page);
}

/** Whether the drill on display has carried the command out. */
export function sendLocal(page: BattlePage, command: Packet): boolean {
  const { localSession, network } = page.state;
  if (!localSession) return false;
  const { type, ...fields } = command;
  if (type === 'battle.ping-map' || type === 'battle.clear-map') {
    // Nobody else is there to see it.
    const remove = type === 'battle.clear-map';
    mapSignal(page, { ...(fields as unknown as MarkerRecord), player: network?.player, team: 0, remove });
    return true;
  }
  let done = false;
  try {
    done = localSession.send(command);
  } catch (error) {
    status(page, '指令未完成', reasonOf(error));
    return false;
  }
  formationUI(page);
  updateUI(page);
  renderNetworkOpening(page);
  redrawView(page);
  wake(page);
  return done;
}

/** The room has ended its drill. With a name only that one is meant. */
export function closeLocal(page: BattlePage, drill?: DrillName): void {
  if (drill && !isOf(page.replayReturn?.state ?? page.state, drill)) return;
  leaveReplay(page);
  page.keptForRoom = false;
  page.quietState = null;
  showResume(page);
  page.battleQuiet = true;
  page.audio?.sleep();
  page.framePump.stop();
  const battle: BattleState = page.state;
  battle.localRoom = undefined;
  showFreshBattle(page);
}

/** The player has ended it himself, wherever it waits. */
export function endLocal(page: BattlePage, drill: DrillName): void {
  closeLocal(page, drill);
  const hidden = hostList(page).find((battle) => isOf(battle, drill));
  if (hidden) page.hosting?.end(hidden);
  const ended = identityOf(drill);
  void forgetSolo(page, ({ identity }) => identity === ended);
}
