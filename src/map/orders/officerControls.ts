import { assignOfficer, recallOfficers } from '../../battle/officers/assignOfficer';
import { balanceOfficers } from '../../battle/officers/balanceOfficers';
import { applyPersonal } from '../../battle/officers/personalProfiles';
import { setActiveEra } from '../../battle/opening/formationGroups';
import { cancelInput, chooseFormation, setInputMode } from '../../battle/state/selection';
import { iconify, iconPlace } from '../../page/icons';
import { redrawView, refreshReadouts, wake } from '../../page/pageActivity';
import { element } from '../../page/pageElements';
import type { BattlePage } from '../../page/pageState';
import type { SeenBattle } from '../../page/seenBattle';
import { status } from '../../page/statusLine';
import type { Era, Formation } from '../../records/battleTypes';
import { isCommanded } from '../../rules/commandedBattle';
import { ERAS } from '../../rules/eras';
import { updateBadges } from '../badges/worldBadges';
import { formationUI } from '../commands/commandPanel';
import { cancelQuickDefense, clearOfficerEra, closeBadgeChoice, showOfficerEra } from './dropChoices';
import { distributionOrder, hasLivingUnit, recallOrder, takeoverOrder } from './officerOrderPackets';
import { currentPersonal, send } from './personalLoadout';

/** ms in which a second press of an era button chooses all of the era's regiments. */
const DOUBLE_PRESS = 360;

/** Puts the recall button beside the officer button and wires both. */
export function mountOfficerControls(page: BattlePage): void {
  const distribution = element('officerDistribution');
  distribution.addEventListener('click', () => distributeOfficers(page));
  const recall = document.createElement('button');
  recall.id = 'officerRecall';
  recall.type = 'button';
  recall.className = 'icon';
  recall.title = '收回副官（保留军长）';
  recall.ariaLabel = recall.title;
  recall.append(iconPlace('ban'));
  recall.addEventListener('click', () => recallAll(page));
  distribution.after(recall);
  iconify(recall);
  forgetEraElsewhere(page);
}

/** Shares the player's forces out among his officers: those of the chosen era, or all. */
export function distributeOfficers(page: BattlePage): void {
  const { state, officerEra } = page;
  if (!commandsOfficers(state)) return;
  if (!(state.network ? sendDistribution(page) : distribute(page))) {
    status(page, '无法调拨', '尚无可调拨的兵力');
    return;
  }
  if (officerEra) clearOfficerEra(page);
  const chosen = state.formations.find(({ id }) => id === state.selectedFormation);
  if (chosen?.officerId) chooseFormation(state, null);
  page.orderPlacement.cancel();
  cancelInput(state);
  closeBadgeChoice(page);
  showOfficers(page);
  if (!state.network) status(page, '副官已接管', `共${ledByOfficers(state)}个兵团，连点两次编号可收回`);
}

/** Takes a regiment back from its officer. */
export function takeOverFormation(page: BattlePage, formation: Formation): boolean {
  if (page.state.network) return send(page, takeoverOrder(formation));
  return assignOfficer(page.state, formation.id, true);
}

/** Draws the regiments again after they came to an officer or went from him. */
export function showOfficers(page: BattlePage): void {
  formationUI(page);
  updateBadges(page, true);
  wake(page);
}

/** The era buttons that the marker bar holds; a second press selects all of the era. */
export function officerEraButtons(page: BattlePage): HTMLElement[] {
  return ERAS.map((era) => {
    const button = document.createElement('button');
    button.type = 'button';
    button.dataset.markerEra = era;
    button.textContent = era;
    button.title = `${era}年代：副官只接管这个年代的兵团；连按两次，选中其全部兵团`;
    button.setAttribute('aria-pressed', 'false');
    button.addEventListener('click', () => chooseOfficerEra(page, era));
    return button;
  });
}

function distribute(page: BattlePage): boolean {
  const { state, account, officerEra } = page;
  applyPersonal(state, 0, null, currentPersonal(page, account.loadout()));
  return balanceOfficers(state, null, officerEra ? { era: officerEra } : {});
}

function sendDistribution(page: BattlePage): boolean {
  const personal = currentPersonal(page, page.account.loadout());
  return send(page, distributionOrder(page.state, personal, page.officerEra));
}

function recallAll(page: BattlePage): void {
  const { state } = page;
  if (!commandsOfficers(state)) return;
  if (!(state.network ? send(page, recallOrder(state)) : recallOfficers(state))) return;
  page.takeoverBadge = null;
  showOfficers(page);
  if (!state.network) status(page, '副官已收回', '兵团重新听你指挥');
}

function ledByOfficers(state: SeenBattle): number {
  return state.formations.filter((formation) => formation.officerId && hasLivingUnit(state, formation))
    .length;
}

function commandsOfficers(state: SeenBattle): boolean {
  return isCommanded(state) && !state.result && !state.finale;
}

function chooseOfficerEra(page: BattlePage, era: Era): void {
  const { state } = page;
  if (!isCommanded(state)) return;
  const now = performance.now();
  const again = page.officerEra === era && now - page.markerEraAt < DOUBLE_PRESS;
  if (!setActiveEra(state, era)) return;
  page.officerEra = era;
  page.markerEraAt = again ? Number.NEGATIVE_INFINITY : now;
  showOfficerEra(era);
  page.orderPlacement.cancel();
  cancelQuickDefense(page);
  closeBadgeChoice(page);
  page.takeoverBadge = null;
  if (again) awaitTarget(state, era);
  formationUI(page);
  refreshReadouts(page);
  redrawView(page);
  wake(page);
}

/** The next tap sends all of the era that the player leads himself. */
function awaitTarget(state: SeenBattle, era: Era): void {
  const led = state.formations.filter(
    (formation) =>
      formation.era === era && !formation.incoming && !formation.officerId && hasLivingUnit(state, formation),
  );
  if (led.length > 0) setInputMode(state, { kind: 'formations', ids: led.map(({ id }) => id) });
}

/** The choice is meant for the next press: any other control, or a hidden bar, ends it. */
function forgetEraElsewhere(page: BattlePage): void {
  // After the control's own handler, which may still use the choice.
  document.addEventListener('click', ({ target }) => {
    if (!(target instanceof Element) || target.closest('[data-marker-era]')) return;
    if (target.closest('button, input, select, .battle-map-signal')) clearOfficerEra(page);
  });
  const bar = element('battleSignals');
  const watcher = new MutationObserver(() => {
    if (bar.hidden) clearOfficerEra(page);
  });
  watcher.observe(bar, { attributes: true, attributeFilter: ['hidden'] });
}
