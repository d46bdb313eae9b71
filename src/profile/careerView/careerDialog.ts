/*
 * Runs the career dialog: mountCareer ties the badges to it, showCareer picks a tab and opens it,
 * and redraw builds the tabs and the page anew from the account and the choices. The choices are
 * one object of this module that the pages change directly, so they outlast the closing of the
 * dialog. Pages get say and redraw through the screen object and call them after a change.
 */
import { showDialog } from '../../page/dialogs';
import { element } from '../../page/pageElements';
import type { TerminalAccount } from '../account/terminalAccount';
import { accountPanel, getAccount } from '../platform/pageAccount';
import { refreshBadges } from './careerBadges';
import { ladderPage } from './careerLadder';
import { note, pushButton } from './careerParts';
import { type CareerScreen, type CareerTab, careerChoices } from './careerScreen';
import { shopPage, wallet } from './careerShop';
import { settlementPage } from './settlementRecord';

const TABS: readonly (readonly [CareerTab, string])[] = [
  ['rank', '军衔'],
  ['medal', '军功章'],
  ['shop', '金币商城'],
  ['topup', '充值'],
  ['merit', '战功结算'],
];
const OPENERS = [
  ['launchRank', 'rank'],
  ['deploymentRank', 'rank'],
  ['deploymentCombatRating', 'merit'],
  ['careerMerit', 'merit'],
  ['careerCoins', 'shop'],
] as const;
/**
 * Matches the default of promotionCoins in careerScoring; if the two differ, the top-up page names
 * another reward than a promotion gives.
 */
const PROMOTION_COINS = 100;

const chosen = careerChoices();

/** Shows the career on its badges, which open the dialog. Once a page. */
export function mountCareer(): void {
  const account = getAccount();
  element('closeCareer').addEventListener('click', () => element('careerDialog', HTMLDialogElement).close());
  for (const [id, tab] of OPENERS) element(id).addEventListener('click', () => showCareer(tab));
  // The lobby puts the player's own room in the place of this.
  element('personalSpaceButton').onclick = () => showCareer('medal');
  window.addEventListener('orv-points-changed', () => refreshBadges(account));
  refreshBadges(account);
}

export function showCareer(tab: CareerTab): void {
  chosen.tab = tab;
  // Keeps a message from one tab from standing under the next. redraw leaves the status alone, so
  // a page can report something and then redraw.
  say('');
  redraw();
  showDialog('careerDialog');
}

function redraw(): void {
  element('careerTitle').textContent = TABS.find(([tab]) => tab === chosen.tab)?.[1] ?? '';
  const tabs = TABS.map(([tab, label]) => {
    const button = pushButton(label, () => showCareer(tab));
    button.setAttribute('aria-pressed', String(tab === chosen.tab));
    return button;
  });
  element('careerTabs').replaceChildren(...tabs);
  const content = element('careerContent');
  // The old nodes go, and the keyboard focus with them if it was inside.
  content.replaceChildren(...pageOf({ account: getAccount(), chosen, say, redraw }));
  content.scrollTop = 0;
}

function pageOf(screen: CareerScreen): Node[] {
  const { account } = screen;
  switch (screen.chosen.tab) {
    case 'shop':
      return shopPage(screen);
    case 'merit':
      return settlementPage(account);
    case 'topup':
      return topUpPage(account);
    default:
      // Rank and medal share this page. The name is read at each drawing, so typing shows after
      // the next redraw.
      return ladderPage(screen, screen.chosen.tab, element('playerName', HTMLInputElement).value);
  }
}

function topUpPage({ balance, rules }: TerminalAccount): Node[] {
  const coins = rules.promotionCoins ?? PROMOTION_COINS;
  return [
    wallet(balance),
    note(`个人段位每晋升一级获得 ${coins} 金币。广告和购买按平台当前设置开放。`),
    pushButton('广告、购买与账号名额', () => void accountPanel()),
  ];
}

function say(text: string): void {
  element('careerStatus').textContent = text;
}
