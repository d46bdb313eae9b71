/*
 * Connects the demonstration buttons to the running battle. Each action works directly on the
 * page's current state, sets the pause as the demonstration needs it, and writes a line of result
 * into the panel. Fast-forward, laboratory hit and surprise attack first ask isOurs, so networked
 * battles and replays are left untouched.
 */
import { simulateUnknownAttack } from '../../battle/fire/fixedContacts';
import { advance } from '../../battle/match/battleStep';
import { damageResearch } from '../../battle/research/laboratories';
import { LAB_HEALTH } from '../../battle/state/battleTables';
import { setContacts } from '../../battle/state/forces';
import { updateBadges } from '../../map/badges/worldBadges';
import { drawCanvas } from '../../map/overview/overviewCanvas';
import { time } from '../../page/clockText';
import { element } from '../../page/pageElements';
import type { BattlePage } from '../../page/pageState';
import type { SeenBattle } from '../../page/seenBattle';
import { updateUI } from '../hud/hudPass';
import { pause } from '../pauseBattle';
import { finishRecording } from '../releaseBattle';

/** The panel "态势演示": a battle fast-forwarded, a laboratory hit, an attack out of the dark. */
export function wireDemoPanel(page: BattlePage): void {
  fillLaboratories(page);
  const actions: Record<string, () => void> = {
    demoButton: togglePanel,
    advance30: () => fastForward(page, 30),
    advance100: () => fastForward(page, 100),
    hitLab: () => hit(page, 25),
    // A hit of the full health is enough for any laboratory in one press, and hit tells
    // destruction from damage by this same amount.
    destroyLab: () => hit(page, LAB_HEALTH),
    unknownAttack: () => attackFromNowhere(page),
  };
  for (const [id, action] of Object.entries(actions)) element(id).addEventListener('click', action);
  const contacts = element('contactToggle', HTMLInputElement);
  contacts.addEventListener('change', () => setContacts(page.state, contacts.checked));
}

function togglePanel(): void {
  const panel = element('demoPanel');
  panel.hidden = !panel.hidden;
}

/**
 * Lists the laboratories of team 1 as they stand when the panel is wired. The option's value
 * carries the laboratory's id, which hit reads back.
 */
function fillLaboratories(page: BattlePage): void {
  const enemies = page.state.research.filter((lab) => lab.team === 1);
  const options = enemies.map((lab) => new Option(`敌方 ${lab.label} 研究所`, lab.id));
  element('labSelect').replaceChildren(...options);
}

function fastForward(page: BattlePage, seconds: number): void {
  const { state } = page;
  if (!isOurs(state)) return;
  // The whole stretch is computed within this call, so the result and the elapsed time below are
  // already those of the end.
  advance(state, seconds);
  // The frames take no further step, so none of them would notice the end.
  if (state.result) finishRecording(page, state);
  // Stays paused after the jump, so the time in the report is the one the player sees standing.
  pause(page, true);
  updateUI(page);
  updateBadges(page);
  drawCanvas(page);
  report(`${time(state.elapsed)} · 第${state.batchId}批支援`);
}

function hit(page: BattlePage, amount: number): void {
  const { state } = page;
  if (!isOurs(state)) return;
  pause(page, true);
  const lab = element('labSelect', HTMLSelectElement).value;
  // A falsy answer means that no damage was done, and the text says that work on the laboratory
  // has not begun. The battle is paused by then in either case.
  if (!damageResearch(state, lab, amount)) report('研究所尚未开工');
  else if (amount >= LAB_HEALTH) report('研究所摧毁，工程队重建，研究进度保留');
  else report('研究所受损，研究继续');
  updateUI(page);
}

function attackFromNowhere(page: BattlePage): void {
  // The order counts: the attack changes the state, so it is tried only once the battle is known
  // to be the player's own. If none comes about, pause and report stay as they were.
  if (!isOurs(page.state) || !simulateUnknownAttack(page.state)) return;
  // Unlike the other two actions this one lets the battle run, since the attack and the evasion
  // need time to play out.
  pause(page, false);
  report('不明袭击 · 自动规避');
}

/** A battle of others, and one that was, takes its course. */
function isOurs({ network, isReplay }: SeenBattle): boolean {
  return !network && !isReplay;
}

function report(text: string): void {
  element('demoResult').textContent = text;
}
