/*
 * Fills and opens the result dialog for the battle on display, then settles the battle with the
 * account. The title, time and scores are written first, so the result can be read even if the
 * account or the details fail later. settle and showDetails each catch their own errors for that
 * reason. The reward token on the page links repeated calls: the first uses it up, and later ones
 * show the result without awards.
 */
import { time } from '../../page/clockText';
import { closeDialogs, showDialog } from '../../page/dialogs';
import { newElement } from '../../page/newElement';
import { isServerBattle } from '../../page/pageActivity';
import { element } from '../../page/pageElements';
import type { BattlePage } from '../../page/pageState';
import { status } from '../../page/statusLine';
import type { BattleResult } from '../../records/battleTypes';
import { summary } from '../../screens/reference/resultSentence';
import { ownsSave, writeSolo } from '../localSave';
import { resultTeamColumn } from './resultColumns';
import { awardText, endWords, resultMessage, scoreLines } from './resultTexts';

/** Shows how the battle on display ended, once, and settles it with the player's account. */
export function presentResult(page: BattlePage): void {
  const { state } = page;
  const { result } = state;
  if (!result) return;
  if (!isServerBattle(state) && !state.isReplay) {
    if (ownsSave(page)) writeSolo(page, true);
    if (state.localRoom) page.lobbyUI?.endHomeDrill(state.localSeed);
  }
  page.resultPresented = true;
  const watched = state.network?.spectator === true;
  const { word, title, sides } = endWords(result, watched);
  status(page, word, '对局结束');
  element('resultTitle').textContent = title;
  element('resultDialog').dataset.outcome = result.outcome;
  element('resultMessage').textContent = resultMessage(result);
  // Within this function the name hides the imported summary, which showDetails calls.
  const summary = element('resultSummary');
  summary.textContent = `用时 ${time(result.elapsed)}`;
  // showDetails appends its columns, so those of an earlier result must go first.
  element('resultStats').replaceChildren();
  const lines = result.score ? scoreLines(result.score, sides) : [];
  element('resultScores').replaceChildren(...lines.map(scoreLine));
  offerRematch(page, result, watched);
  closeDialogs('matchActionDialog');
  showDialog('resultDialog');
  summary.textContent += settle(page, result);
  showDetails(page, result);
}

function scoreLine(text: string, place: number): HTMLElement {
  // scoreLines puts the totals first, so they are the line in bold.
  return newElement(place === 0 ? 'strong' : 'span', {}, text);
}

function offerRematch({ state, lobbyUI }: BattlePage, { reason }: BattleResult, watched: boolean): void {
  // After a departure nobody can ask for a rematch in a shared battle. A battle that is not shared
  // can always be played again.
  const mayAsk = reason !== 'departure';
  const canRematch = !isServerBattle(state) || (mayAsk && lobbyUI?.canRematch() === true);
  const rematch = element('rematch', HTMLButtonElement);
  rematch.disabled = !canRematch;
  // The hint is for a player who could have a rematch but may not start it. A spectator, or a
  // player after a departure, gets none.
  rematch.title = !canRematch && mayAsk && !watched ? '由房主开始下一局' : '';
}

/** A token is used up before the account is asked, so that no battle is ever settled twice. */
function settle(page: BattlePage, result: BattleResult): string {
  const { state, account, rewardToken: token } = page;
  page.rewardToken = null;
  // The token is already cleared here, so a replay or a spectator uses it up as well, without a
  // settlement.
  if (!token || state.isReplay || state.network?.spectator) return '';
  // The result lists protected research by side. The account gets a single boolean for side 0,
  // which is false when the list is missing.
  const settlement = {
    ...result,
    playerName: state.playerName,
    protectedResearch: result.protectedResearch?.[0] === true,
  };
  try {
    return awardText(account.settle(token, settlement));
  } catch (error) {
    console.warn('奖励结算未完成', error);
    return awardText(false);
  }
}

/** Who beat whom, and what it cost both. A fault here leaves the result as it stands. */
function showDetails(page: BattlePage, { reason }: BattleResult): void {
  const { state } = page;
  try {
    // Built before the message is touched: if it throws, the message from presentResult stays.
    const sentence = summary(state);
    // These two reasons have a message of their own that says how the battle ended. Any other has
    // only the general one, which the sentence replaces.
    if (reason !== 'stalemate' && reason !== 'barracks_destroyed') {
      element('resultMessage').textContent = sentence;
    }
    // Both columns are built before either is appended, so an error in one leaves none on the
    // page.
    element('resultStats').append(resultTeamColumn(page, 0), resultTeamColumn(page, 1));
  } catch (error) {
    console.warn('战损详情未能显示', error);
  }
}
