import { setCount } from '../../battle/opening/formationGroups';
import { issue, setMarchShape } from '../../battle/orders/panelCommands';
import { network } from '../../battle/players/networkModel';
import { COMMANDS } from '../../battle/state/battleTables';
import { centroid, commandedFormations } from '../../battle/state/forces';
import { setInputMode } from '../../battle/state/selection';
import { selectFormation as selectInBattle } from '../../battle/stations/orderPreviews';
import { revealMarkers } from '../../page/fullView';
import { element } from '../../page/pageElements';
import type { BattlePage } from '../../page/pageState';
import type { SeenBattle } from '../../page/seenBattle';
import { status } from '../../page/statusLine';
import { setText } from '../../page/writeChanges';
import type { CommandId, CommandOption, FormationShape } from '../../records/battleTypes';
import { eraLabel } from '../../rules/combat/factionTables';
import { isCommanded } from '../../rules/commandedBattle';
import { raisedFor } from '../../rules/ownership';
import { enterCommandCleanScreen, leaveCommandCleanScreen } from '../cleanScreen/commandCleanScreen';
import { cancelQuickDefense, clearOfficerEra, closeBadgeChoice } from '../orders/dropChoices';
import { drawCanvas } from '../overview/overviewCanvas';
import { cameraInput } from '../view/cameraOwnership';
import { formationUI, showCommand } from './commandPanel';
import { updateInput } from './orderPrompt';
import { regimentName } from './regimentName';

/** ms for which the same request to regroup is not sent again. */
const REGROUP_PAUSE = 900;
/** ms for which a chosen regiment shines up. */
const FLASH = 900;

/** A press somewhere in the panel. */
export function onCommandsClick(page: BattlePage, event: MouseEvent): void {
  if (!(event.target instanceof Element)) return;
  const { marchShape, command, action, option } = event.target.closest('button')?.dataset ?? {};
  if (marchShape) chooseShape(page, marchShape as FormationShape);
  else if (command) commandClick(page, command as CommandId);
  else if (action) runCommand(page, action as CommandId, option as CommandOption);
}

/** Divides the regiments of the era anew; the next tap sends them all. */
export function chooseCount(page: BattlePage, count: number): void {
  const { state } = page;
  if (state.phase !== 'running') return;
  if (state.network) {
    requestRegroup(page, count);
    return;
  }
  cameraInput(page, 'formation');
  page.orderPlacement.cancel();
  page.badgeOrderSelected = false;
  if (!setCount(state, count)) return;
  setInputMode(state, { kind: 'formations', ids: commandedFormations(state).map(({ id }) => id) });
  revealMarkers(page);
  formationUI(page);
  status(page, '编组', `${count}个兵团 · 兵力总数不变`);
}

/** Narrows the commands to one regiment, which then waits for its target. */
export function selectFormation(page: BattlePage, id: string): void {
  const { state } = page;
  if (state.isReplay || state.delegated) return;
  cancelQuickDefense(page);
  const formation = state.formations.find((candidate) => candidate.id === id);
  if (!formation) return;
  if (state.network && (formation.incoming || formation.orphan)) {
    if (!page.lobbyUI?.send({ type: 'battle.promote', id })) return;
  }
  if (!selectInBattle(state, id)) return;
  flashFormation(page, id);
  cameraInput(page, 'formation');
  revealMarkers(page);
  formationUI(page);
  const rank = formation.main ? ' · 主力' : '';
  setText(element('forceName'), `${eraLabel(formation.era)} · ${regimentName(formation)}${rank}`);
  showCommand(page, state.movementOrder.command, state.movementOrder.option);
  page.viewFocus = centroid(state, formation);
  updateInput(page);
  enterCommandCleanScreen(page);
}

/** Lets a regiment shine up on the map. */
export function flashFormation(page: BattlePage, id: string): void {
  page.flashFormation = { id, duration: FLASH, until: performance.now() + FLASH };
}

function chooseShape(page: BattlePage, shape: FormationShape): void {
  const { state } = page;
  page.orderPlacement.cancel();
  // The command holds from here on, also when the badge's own choice runs out.
  closeBadgeChoice(page);
  if (state.network) network.input(state, 'defend', shape, state.network.player);
  else setMarchShape(state, shape);
  showCommand(page, state.command, state.option);
  // The regiments now wait for a target; the prompt may still speak of the artillery.
  updateInput(page);
}

function commandClick(page: BattlePage, command: CommandId): void {
  if (page.state.phase === 'running') runCommand(page, command, page.state.commandOptions[command]);
}

export function runCommand(page: BattlePage, command: CommandId, option: CommandOption): void {
  const { state } = page;
  if (!isCommanded(state)) return;
  clearOfficerEra(page);
  cancelQuickDefense(page);
  page.orderPlacement.cancel();
  page.badgeOrderSelected = false;
  if (option === '火炮齐射' || option === '火炮停火') page.fireNumberMarks.clear();

  const given = giveCommand(page, command, option);
  if (given === 'refused') return;
  const { kind } = state.inputMode;
  if (kind === 'fire' || kind === 'rocket' || kind === 'rockets' || kind === 'recon') {
    enterCommandCleanScreen(page);
  } else if (option === '火炮停火') {
    leaveCommandCleanScreen(page);
  }
  showCommand(page, command, option);
  drawCanvas(page);
  if (given === 'unsupported') {
    const kind = state.localSession ? '演习' : '直连';
    status(page, kind, `${kind}战局不能重新分配兵力`);
  } else {
    status(page, `指令 #${state.sequence}`, commandText(state, command, option));
  }
  updateInput(page);
}

/** In a shared battle most commands only prepare the next tap; the battle hears of them with the order. */
function giveCommand(
  { state, lobbyUI }: BattlePage,
  command: CommandId,
  option: CommandOption,
): 'given' | 'refused' | 'unsupported' {
  if (!state.network) {
    issue(state, command, option);
    return 'given';
  }
  if (!network.input(state, command, option, state.network.player)) return 'refused';
  // A direct battle ends for everybody when it is sent a command that it does not know, and a drill doesn't know it either.
  const isDirect = globalThis.OrvDirectGame?.direct?.client?.active;
  if (command === 'reinforce' && (state.localSession || isDirect)) return 'unsupported';
  if (command === 'reinforce' || option === '火炮停火') {
    lobbyUI?.send({ type: 'battle.command', command, option, era: state.activeEra });
  }
  return 'given';
}

function commandText({ inputMode }: SeenBattle, command: CommandId, option: CommandOption): string {
  const text = `${COMMANDS[command].label} · ${option}`;
  if (option === '火炮齐射') return `${text} / 每年代3区，共6个炮击区域`;
  if (option === '侦察') return `${text} / 20名单人侦察狙击手`;
  if (option !== '火箭炮') return text;
  return `${text} / ${inputMode.kind === 'rockets' ? inputMode.ids.length : 0}辆依次选点`;
}

/** The server divides the forces; its next frames bring the new regiments. */
function requestRegroup(page: BattlePage, count: number): void {
  const { state } = page;
  const key = `${count}:${state.activeEra}`;
  if (key === page.regroupGuard) return;
  if (!hasUnitsToRegroup(state)) {
    status(page, '编组', '没有可编组的兵团');
    return;
  }
  if (!page.lobbyUI?.send({ type: 'battle.regroup', count, era: state.activeEra })) return;
  page.orderPlacement.cancel();
  page.regroupGuard = key;
  setTimeout(() => {
    if (page.regroupGuard === key) page.regroupGuard = null;
  }, REGROUP_PAUSE);
}

/** Without any, the server would take the request for an error. */
function hasUnitsToRegroup({ units, formations, activeEra, network }: SeenBattle): boolean {
  return units.some((unit) => {
    if (unit.alive === false || (unit.type !== 'vehicle' && unit.type !== 'infantry')) return false;
    if (raisedFor(unit) !== network?.player) return false;
    const formation = formations.find(({ id }) => id === unit.formationId);
    if (formation?.officerId || formation?.incoming) return false;
    return (formation?.mixedEra ? formation.era : unit.era) === activeEra;
  });
}
