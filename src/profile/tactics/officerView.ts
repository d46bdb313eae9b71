/*
 * Builds the controls for one officer: a row with his rank, one checkbox for each strategy, a
 * status line and, for some officers, a button that copies the first one. Nothing is kept here;
 * each press goes straight to the account of the screen. A success ends in `accept`, while a
 * refusal shows in the status line or makes the screen redraw from the account.
 */
import { iconButton } from '../../page/iconButton';
import { newElement } from '../../page/newElement';
import type { Officer } from '../../records/battleTypes';
import { COMMANDER } from '../../rules/commander';
import { officerRanks, officerStrategies } from '../../rules/loadout/tacticTables';
import { copyButton, statusLine } from './tacticsParts';
import type { TacticsScreen } from './tacticsScreen';

const TOP_LEVEL = 6;
/** For each level and each strategy. */
const PRICE = 100;

/** An officer's rank, and the strategies by which he leads. The commander has learnt everything. */
export function officerView(screen: TacticsScreen, id: number): Node[] {
  const { account } = screen;
  // Ids count from 1, the array from 0.
  const officer = account.officers[id - 1];
  const status = statusLine();
  const parts: Node[] = [
    rankRow(screen, officer, status),
    ...officerStrategies.map((name, i) => strategyRow(screen, officer, name, i)),
    status,
  ];
  // The first officer is the model for the copy, and the commander is left out of it. Both
  // officers are looked up again at the press, so the price fits what they have by then.
  if (id > 1 && id < COMMANDER) {
    parts.push(
      copyButton(
        screen,
        '与副官1战术一致',
        () => mayCopy(account.officers[0], account.officers[id - 1]) && account.copyOfficer(id),
      ),
    );
  }
  return parts;
}

/** What an officer lacks against the first one has its price. */
function copyCost(first: Officer, officer: Officer): number {
  // Each difference stops at 0 by itself, so being ahead in one doesn't pay for the other. A first
  // officer at level 4 with 3 strategies against level 2 with 5 gives 100 * (2 + 0) = 200.
  const levels = Math.max(0, first.level - officer.level);
  return PRICE * (levels + Math.max(0, first.unlocked - officer.unlocked));
}

function mayCopy(first: Officer, officer: Officer): boolean {
  const cost = copyCost(first, officer);
  // A copy that costs nothing goes ahead without asking.
  return cost === 0 || confirm(`同步缺少的等级和槽位，消耗${cost}金币？`);
}

function rankRow(
  { account, accept }: TacticsScreen,
  { id, level }: Officer,
  status: HTMLElement,
): HTMLElement {
  const rank = officerRanks[level - 1];
  const insignia = newElement('img', { src: `./assets/ranks/level-${level}.svg`, alt: rank });
  const label = newElement('strong', {}, id === COMMANDER ? '军长' : `${rank} · ${level}级`);
  const row = newElement('div', { className: 'officer-level' }, insignia, label);
  if (id === COMMANDER) return row;
  const upgrade = iconButton({
    icon: 'arrow-up',
    title: level >= TOP_LEVEL ? '已达最高等级' : '升级副官 · 100金币',
    press() {
      if (account.upgradeOfficer(id)) accept();
      else status.textContent = '金币不足或保存失败';
    },
  });
  upgrade.disabled = level >= TOP_LEVEL;
  row.append(upgrade);
  return row;
}

function strategyRow(screen: TacticsScreen, officer: Officer, name: string, i: number): HTMLElement {
  const { account, accept, redraw } = screen;
  const { id, unlocked, strategies } = officer;
  // A refused change shows what is stored.
  const settle = (done: boolean) => (done ? accept() : redraw());
  // `unlocked` is a count. With 2, the indexes 0 and 1 can be ticked, index 2 can be bought, and
  // from index 3 on the lock button is disabled.
  const isLocked = i >= unlocked;
  const box = newElement('input', {
    type: 'checkbox',
    checked: strategies[i],
    disabled: id === COMMANDER || isLocked,
  });
  box.setAttribute('aria-label', name);
  // The account counts strategies from 1, hence `i + 1` here and at the purchase.
  box.addEventListener('change', () => settle(account.setOfficerStrategy(id, i + 1, box.checked)));
  const row = newElement('label', { className: 'officer-strategy' }, box, `${i + 1} · ${name}`);
  if (!isLocked) return row;
  const unlock = iconButton({ icon: 'lock', title: '解锁战略槽 · 100金币' });
  // Strategies are learnt one after the other.
  unlock.disabled = i > unlocked;
  unlock.addEventListener('click', (event) => {
    // The button lies within the label of the checkbox, so the click is kept to the purchase.
    event.preventDefault();
    settle(account.buyOfficerStrategy(id, i + 1));
  });
  row.append(unlock);
  return row;
}
