import { surrender } from '../battle/match/matchResult';
import { showDialog } from '../page/dialogs';
import { isServerBattle } from '../page/pageActivity';
import { element } from '../page/pageElements';
import type { BattlePage } from '../page/pageState';
import type { MatchAction } from '../page/state/matchState';
import { launchDialog } from './battleDialogs';
import { isFought } from './hosting/hostedBattles';
import { updateUI } from './hud/hudPass';
import { pause } from './pauseBattle';
import { quietBattle } from './quietBattle';
import { finishRecording } from './releaseBattle';
import { departFromBattle } from './rematch';
import { startAfresh } from './resetBattle';

const WORDS: Record<MatchAction, { title: string; text: string; confirm: string }> = {
  new: {
    title: '返回房间',
    text: '保留后由副官和军长托管。关闭竞争对战将记录逃离并扣除积分。',
    confirm: '关闭战局',
  },
  surrender: { title: '投降', text: '确认投降？', confirm: '确认投降' },
};

export function askMatchAction(page: BattlePage, action: MatchAction): void {
  const { state, paused } = page;
  page.pendingMatchAction = { action, state, paused };
  if (!isServerBattle(state)) pause(page, true);
  const { title, text, confirm } = WORDS[action];
  element('matchActionTitle').textContent = title;
  element('matchActionText').textContent = text;
  element('confirmMatchAction').textContent = confirm;
  const keep = element('hostMatchAction', HTMLButtonElement);
  keep.hidden = action !== 'new' || !canKeep(page);
  keep.disabled = keep.hidden;
  showDialog('matchActionDialog');
}

/** Under the computer the battle goes on while its player is in a room. */
function canKeep({ state, lobbyUI }: BattlePage): boolean {
  return lobbyUI !== null && !state.isReplay && !state.result && !state.network?.spectator;
}

/** However the dialog was closed: a battle that goes on gets back the pause that it had. */
export function onMatchActionClosed(page: BattlePage): void {
  const pending = page.pendingMatchAction;
  page.pendingMatchAction = null;
  if (pending?.state === page.state && !page.battleQuiet && !page.state.result) pause(page, pending.paused);
}

export function onConfirmMatchAction(page: BattlePage): void {
  const action = page.pendingMatchAction?.action;
  element('matchActionDialog', HTMLDialogElement).close();
  if (action === 'new') giveUpBattle(page);
  if (action === 'surrender') surrenderBattle(page);
}

function giveUpBattle(page: BattlePage): void {
  const { state, rewardToken } = page;
  if (state.network?.spectator || isBackAgain(page)) leaveUncounted(page);
  else if (!rewardToken || state.isReplay || state.result) leaveMatch(page);
  else departFromBattle(page);
}

/** A battle on the world server that he has closed before no longer counts for him. The others still see his line. */
function isBackAgain({ state, rewardToken }: BattlePage): boolean {
  const isDirect = globalThis.OrvDirectGame?.direct?.client?.active;
  return !rewardToken && !isDirect && isServerBattle(state) && isFought(state);
}

/** Whoever has gone isn't taken along to the next battle there. */
function leaveUncounted(page: BattlePage): void {
  startAfresh(page);
  launchDialog(page);
}

function leaveMatch(page: BattlePage): void {
  quietBattle(page);
  launchDialog(page);
}

function surrenderBattle(page: BattlePage): void {
  if (page.state.network) {
    page.lobbyUI?.send({ type: 'battle.surrender' });
    return;
  }
  if (!surrender(page.state)) return;
  finishRecording(page, page.state);
  page.audio?.stop();
  updateUI(page);
}
