import { FIRE_ZONES } from '../../battle/orders/markFireZones';
import { COMMANDS } from '../../battle/state/battleTables';
import { element } from '../../page/pageElements';
import type { BattlePage } from '../../page/pageState';
import type { SeenBattle } from '../../page/seenBattle';
import { setText } from '../../page/writeChanges';
import { eraLabel } from '../../rules/combat/factionTables';
import { definitions, type MarkerKind } from '../../rules/markers/mapMarkers';
import { isPointGiven } from '../cleanScreen/commandCleanScreen';
import { completeRocketMarks } from '../orders/rocketAreaMarks';
import { launcherName, regimentName } from './regimentName';

/** Says over the map what the next tap will do, and marks the badges of those who wait for it. */
export function updateInput(page: BattlePage): void {
  const { state, networkSignal } = page;
  const { kind } = state.inputMode;
  // A batch that was broken off leaves marks that nothing else would end.
  if (kind !== 'rocket' && kind !== 'rockets') completeRocketMarks(page);
  syncMobileAiming(page);
  markInput(page);
  const waits = networkSignal !== null || (kind !== 'none' && kind !== 'deployment');
  element('targetProgress').hidden = !waits || state.result !== null;
  const text = networkSignal ? markerPrompt(networkSignal, page.markerDraft !== null) : orderPrompt(state);
  setText(element('targetProgressText'), text);
  setText(element('targetProgressEnglish'), '');
  element('cancelTargets').hidden = kind === 'deployment';
  markWaitingBadges(state);
}

/** Runs in every frame: a phone clears the map while a point is chosen. */
export function syncMobileAiming(page: BattlePage): void {
  const phone = globalThis.OrvaneRiVoMobile;
  if (!phone?.enabled || !phone.setAiming) return;
  const { kind } = page.state.inputMode;
  const aiming =
    (kind !== 'none' && kind !== 'deployment') ||
    page.orderPlacement.draft !== null ||
    page.networkSignal !== null;
  if (Boolean(phone.aiming) !== aiming) phone.setAiming(aiming);
}

/** The body's marks for what is being chosen. A battle can also go on without a tap, and then the HUD pass sets them. */
export function markInput(page: BattlePage): void {
  const { kind } = page.state.inputMode;
  // The first goals may lie anywhere: nothing covers the map meanwhile.
  document.body.classList.toggle('choosing-goals', kind === 'deployment');
  document.body.classList.toggle('command-clean-ready', isPointGiven(page));
  const aims = String(kind === 'fire' || kind === 'rocket' || kind === 'rockets' || kind === 'recon');
  if (document.body.dataset.fireAim !== aims) document.body.dataset.fireAim = aims;
}

function orderPrompt(state: SeenBattle): string {
  const mode = state.inputMode;
  switch (mode.kind) {
    case 'formation': {
      const formation = state.formations.find(({ id }) => id === mode.id);
      return `${formation ? regimentName(formation) : '兵团'} · 目标待定`;
    }
    case 'formations':
      // Also after a call for fire the tap sends them on a march.
      return `${mode.ids.length}个兵团 · ${COMMANDS[state.movementOrder.command].label}目标待定`;
    case 'fire': {
      const chosen = mode.points.length;
      const era = chosen < FIRE_ZONES / 2 ? '1970' : '2030';
      return `火炮齐射 · ${era}年代 · 剩余${FIRE_ZONES - chosen}点`;
    }
    case 'recon':
      return `空降侦察 · 剩余${state.reconSupport.charges}次 · 点击投放`;
    case 'rocket':
      return `火箭炮 · 剩余1点 · ${launcherName(mode.id)}`;
    case 'rockets':
      return `火箭炮 · 剩余${mode.ids.length - mode.index}点 · ${launcherName(mode.ids[mode.index])}`;
    case 'joint_defense':
      return `${eraLabel(state.activeEra)}联防 · 纵向防线待定`;
    default:
      return '';
  }
}

function markerPrompt(kind: MarkerKind, started: boolean): string {
  const { label, minimum } = definitions[kind];
  if (minimum === undefined) return `${label} · 点击地图`;
  return `${label} · ${started ? '方向与长度待定' : '起点待定'}`;
}

function markWaitingBadges({ inputMode, selectedFormation }: SeenBattle): void {
  const formations = inputMode.kind === 'formations' ? inputMode.ids : [];
  const launcher =
    inputMode.kind === 'rocket'
      ? inputMode.id
      : inputMode.kind === 'rockets'
        ? inputMode.ids[inputMode.index]
        : undefined;
  for (const badge of element('worldBadges').querySelectorAll<HTMLElement>('.world-badge')) {
    const { formation, rocket } = badge.dataset;
    const waits =
      formation === undefined
        ? rocket !== undefined && rocket === launcher
        : formation === selectedFormation || formations.includes(formation);
    badge.classList.toggle('selected', waits);
  }
}
