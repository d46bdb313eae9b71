/*
 * Draws both sides of the battle: names, swatches, clock flags and the badge of a computer
 * opponent. The two factions are settled once per refresh and passed to each drawing step, so
 * panel and clock cannot disagree. Before the battle they come from the setup choice, afterwards
 * from the battle state. The swatch remembers its last flag in the DOM and is left alone while
 * that stays the same.
 */
import { techReadiness } from '../../battle/research/supplyEra';
import { FACTIONS } from '../../battle/state/battleTables';
import { opposingFaction } from '../../battle/state/forces';
import { flagImage } from '../../page/factionFlag';
import { element } from '../../page/pageElements';
import type { BattlePage } from '../../page/pageState';
import { computerName } from '../../page/presentation/viewerTeams';
import { hide, setAttr, setText } from '../../page/writeChanges';
import type { BattleState, FactionId, Team } from '../../records/battleTypes';
import { flagId } from './clockFlags';
import { updateClockBar } from './displayModule';

const NO_FACTION = '#68736d';
const COMPUTER_NAMES = ['电脑', '电脑托管'];

/**
 * Pairs of a key in aiProfile and its label; their order is the order in the tooltip.
 */
const ABILITIES = [
  ['strategy', '战略'],
  ['attack', '攻击'],
  ['defense', '布防'],
  ['operation', '操作'],
  ['decision', '决策'],
] as const;

/** Shows who fights whom, in the command panel and beside the battle clock. */
export function updateFactions(page: BattlePage): void {
  const { own, enemy } = chosenFactions(page);
  drawSide(page, 'own', own, 0, '待选');
  drawSide(page, 'enemy', enemy, 1, '待定');
  updateClockBar(page.state, own, enemy);
  drawOpponent(page, enemy);
}

/** Before a battle, the choice made so far. */
function chosenFactions({ state, setupFaction }: BattlePage): Record<'own' | 'enemy', FactionId | null> {
  if (state.phase !== 'deployment') return { own: state.faction, enemy: state.enemyFaction };
  // An enemy picked explicitly wins; otherwise the counterpart of the player's own choice is
  // taken. With neither, enemy stays null and the panel shows its placeholder.
  const enemy = state.setupEnemyFaction ?? (setupFaction && opposingFaction(setupFaction));
  return { own: setupFaction, enemy };
}

function drawSide(
  { state }: BattlePage,
  side: 'own' | 'enemy',
  faction: FactionId | null,
  team: Team,
  unknown: string,
): void {
  // A null faction finds no row, which leads to the placeholder text and the neutral colour below.
  const row = FACTIONS.find(({ id }) => id === faction);
  const label = row?.label ?? unknown;
  setText(element(`${side}FactionName`), label);
  const swatch = element(`${side}FactionSwatch`);
  // Readiness is asked per team, so one side can show its modern flag while the other does not.
  // During deployment it is not asked at all.
  const modern = state.phase !== 'deployment' && techReadiness(state, team).ready;
  const flag = flagId(faction, modern);
  // Colour, image and title are written only when the flag id differs from the stored one.
  // Anything new that should alter the swatch must therefore change that id or be written above
  // this line.
  if (swatch.dataset.flag === flag) return;
  swatch.dataset.flag = flag;
  swatch.style.backgroundColor = row?.color ?? NO_FACTION;
  swatch.style.backgroundImage = flag ? `url("${flagImage(flag)}")` : 'none';
  swatch.title = label;
}

/** The badge of a computer opponent: who he is, and what he can do. */
function drawOpponent(page: BattlePage, enemy: FactionId | null): void {
  const { state } = page;
  const badge = element('enemyAIDifficulty');
  const deploying = state.phase === 'deployment';
  // Two different fields answer this: aiEnabled during setup, matchEnabled once the battle has
  // left deployment.
  const computer = deploying ? state.aiEnabled : state.matchEnabled;
  hide(badge, !enemy || !computer);
  // Relies on the hidden state just written. The text is emptied too, so no old name remains in
  // the badge.
  if (badge.hidden) {
    setText(badge, '');
    return;
  }
  setText(badge, humanOpponent(state) ?? computerName(state));
  setAttr(badge, 'data-difficulty', state.difficulty);
  setAttr(badge, 'title', abilityLine(state));
}

/** Null for the names under which the computer holds a seat. */
export function humanOpponent({ opponentPlayerName: name }: BattleState): string | null {
  // An empty or missing name also gives null, so the caller's ?? falls through to the computer's
  // name.
  return name && !COMPUTER_NAMES.includes(name) ? name : null;
}

export function abilityLine({ aiProfile }: Pick<BattleState, 'aiProfile'>): string {
  if (!aiProfile) return '五项能力每局随机';
  // A strategy of 3 becomes "战略 3/5", and the five parts are joined by dots.
  return ABILITIES.map(([id, name]) => `${name} ${aiProfile[id]}/5`).join(' · ');
}
