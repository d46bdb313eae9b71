/*
 * Builds the buttons of the command panel and keeps their pressed marks and texts in step with the
 * battle. drawCommands replaces the buttons, whereas formationUI and showCommand change those that
 * stand, telling them apart by the data attributes they were built with. The click handler of the
 * panel reads the same attributes, so their names bind building, refreshing and pressing together.
 */
import { followServerCounts } from '../../battle/opening/formationGroups';
import { COMMANDS } from '../../battle/state/battleTables';
import { forgetLostFormation } from '../../battle/state/selection';
import { iconify, iconPlace } from '../../page/icons';
import { element } from '../../page/pageElements';
import type { BattlePage } from '../../page/pageState';
import type { SeenBattle } from '../../page/seenBattle';
import { setAttr, setText } from '../../page/writeChanges';
import type {
  CommandId,
  CommandOption,
  Era,
  Formation,
  FormationShape,
  MovementCommand,
} from '../../records/battleTypes';
import { eraLabel } from '../../rules/combat/factionTables';
import { descriptions } from '../../rules/formations/shapeCatalogue';
import { lastCommand } from './lastCommand';
import { updateInput } from './orderPrompt';
import { regimentName } from './regimentName';

const ICONS: Readonly<Record<CommandId, string>> = {
  advance: 'move-right',
  defend: 'shield',
  rush: 'chevrons-right',
  reinforce: 'users-round',
  fire: 'crosshair',
};

/**
 * These share one row and have no option buttons of their own; they are built with the march shape
 * as their option.
 */
const MOVEMENTS: readonly MovementCommand[] = ['advance', 'rush', 'defend'];
const OTHERS: readonly CommandId[] = ['reinforce', 'fire'];
/**
 * With a current count outside this list, none of the count buttons is pressed.
 */
const COUNTS = [1, 2, 3, 4, 5];

/** Why there is nobody to command. */
const MISSING_ERAS: Readonly<Record<Era, string>> = {
  1970: '1970年代已没有兵团',
  2030: '2030年代的兵团还没有抵达：研究所完成6分钟的研究后，它们随军援到来',
};

/** Readouts inside the fire buttons; the HUD keeps them current. */
const READOUTS = new Map<CommandOption, { name: string; text: string }>([
  ['侦察', { name: 'recon-status', text: '2/2' }],
  ['火炮齐射', { name: 'ordnance-status', text: '0门' }],
  ['火箭炮', { name: 'ordnance-status', text: '0门' }],
]);

/** Builds the buttons of the panel anew. */
export function drawCommands(page: BattlePage): void {
  const { state } = page;
  const panel = element('commands');
  panel.replaceChildren(
    shapeButtons(state),
    movementRow(state),
    ...OTHERS.map((id) => commandRow(state, id)),
  );
  // Needs the buttons in place already, because it is handed the panel and not the single buttons.
  iconify(panel);
}

/** Brings eras, regroup buttons, names and prompt in step with the battle. */
export function formationUI(page: BattlePage): void {
  const { state } = page;
  element('commandPanel').dataset.activeEra = state.activeEra;
  // The key, the count and the name below are read after this call and the next, so that they show
  // what both leave in the state.
  if (state.network) followServerCounts(state);
  forgetLostFormation(state);
  // Records what the controls now show; a later key that differs means that they are out of date.
  page.uiFormationKey = formationKey(state);
  const count = document.createElement('b');
  count.textContent = String(state.count);
  element('countLabel').replaceChildren('合并兵团 或 拆分兵团：现在为 ', count, ' 个可选兵团');
  drawCounts(state.count);
  drawEras(state);
  setText(element('forceName'), forceName(state));
  const { command, option } = lastCommand(state);
  showCommand(page, command, option);
  updateInput(page);
}

/** What the regiment controls were built for. The selection also ends by itself, and its name must not stay. */
export function formationKey({ activeEra, formations, selectedFormation }: SeenBattle): string {
  // Formations a and b of 1970 with b selected give "1970|a,b|b"; without a selection the last
  // part is empty. A changed order of the formations changes the key too.
  return `${activeEra}|${formations.map(({ id }) => id).join()}|${selectedFormation ?? ''}`;
}

/** An era without regiments can't be commanded. */
export function hasRegiment({ formations }: SeenBattle, era: string | undefined): boolean {
  // Looks at the list alone: a formation whose units have all fallen still counts until it is
  // taken out. An undefined era matches none.
  return formations.some((formation) => formation.era === era);
}

/** Shows a command and an option as the current ones. */
export function showCommand(page: BattlePage, command: CommandId, option: CommandOption): void {
  // `option` reaches only the task name. The marks of the options and shapes come from
  // commandOptions and marchShape, so these must be up to date before the call.
  const { commandOptions, marchShape } = page.state;
  setText(element('taskName'), `${COMMANDS[command].label} / ${option}`);
  for (const button of element('commands').querySelectorAll<HTMLElement>('button')) {
    const { command: main, action, option: offered, marchShape: shape } = button.dataset;
    if (main) {
      press(button, main === command);
      const small = button.querySelector('small');
      // Limited to main buttons, because the small text inside a fire option is a readout and
      // would lose its current value here.
      if (small) setText(small, commandOptions[main as CommandId]);
    } else if (action) {
      press(button, offered === commandOptions[action as CommandId]);
    } else {
      press(button, shape === marchShape);
    }
  }
}

function shapeButtons({ marchShape }: SeenBattle): HTMLElement {
  const group = labelledGroup('march-shapes', '兵团阵型');
  // The cast is unchecked: it holds only while the options of advance are all shapes.
  for (const shape of COMMANDS.advance.options as readonly FormationShape[]) {
    const choice = button({ marchShape: shape }, shape === marchShape, shape);
    choice.title = descriptions[shape];
    group.append(choice);
  }
  return group;
}

function movementRow({ marchShape, movementOrder }: SeenBattle): HTMLElement {
  const row = document.createElement('div');
  row.className = 'movement-row';
  for (const command of MOVEMENTS) {
    // Compares with movementOrder and not with the current command, so a movement is marked here
    // even while fire or reinforce is current.
    row.append(mainButton(command, marchShape, movementOrder.command === command));
  }
  return row;
}

function commandRow({ command: current, commandOptions }: SeenBattle, command: CommandId): HTMLElement {
  const { label, options } = COMMANDS[command];
  const row = document.createElement('div');
  row.className = 'command-row';
  const group = labelledGroup('command-options', `${label}选项`);
  for (const option of options) {
    // Carries the option along with the action, so a press runs exactly this option; a main button
    // carries only its command and runs the remembered one.
    const choice = button({ action: command, option }, option === commandOptions[command], option);
    const readout = READOUTS.get(option);
    if (readout) {
      const small = document.createElement('small');
      small.className = readout.name;
      small.textContent = readout.text;
      choice.append(small);
    }
    group.append(choice);
  }
  row.append(mainButton(command, commandOptions[command], current === command), group);
  return row;
}

/**
 * The option has an element of its own, so that showCommand can rewrite it without touching the
 * icon or the label.
 */
function mainButton(command: CommandId, option: string, pressed: boolean): HTMLButtonElement {
  const label = document.createElement('span');
  label.textContent = COMMANDS[command].label;
  const small = document.createElement('small');
  small.textContent = option;
  return button({ command }, pressed, iconPlace(ICONS[command]), label, small);
}

/**
 * Keys of `data` are in camel case, as dataset wants them: marchShape becomes the attribute
 * data-march-shape.
 */
function button(
  data: Record<string, string>,
  pressed: boolean,
  ...content: (Node | string)[]
): HTMLButtonElement {
  const made = document.createElement('button');
  // Without this, a button inside a form would submit it.
  made.type = 'button';
  Object.assign(made.dataset, data);
  press(made, pressed);
  made.append(...content);
  return made;
}

/**
 * The label is read out by screen readers and isn't visible on the page.
 */
function labelledGroup(name: string, label: string): HTMLElement {
  const group = document.createElement('div');
  group.className = name;
  group.role = 'group';
  group.ariaLabel = label;
  return group;
}

function press(button: HTMLElement, pressed: boolean): void {
  setAttr(button, 'aria-pressed', pressed);
}

/** The buttons stay the same elements, so that one that was pressed by a key keeps the focus. */
function drawCounts(current: number): void {
  // Only the first call makes the buttons. They start unpressed, since the loop below sets the
  // marks on each call anyway.
  const group = element('countButtons');
  if (group.children.length === 0) {
    group.append(...COUNTS.map((count) => button({ count: String(count) }, false, String(count))));
  }
  for (const choice of group.querySelectorAll<HTMLElement>('[data-count]')) {
    press(choice, choice.dataset.count === String(current));
  }
  // A value set from code fires no change event, so listeners to that event don't take this for a
  // choice by the player.
  element('countSelect', HTMLSelectElement).value = String(current);
}

function drawEras(state: SeenBattle): void {
  const { activeEra, phase } = state;
  for (const choice of element('eraSwitch').querySelectorAll<HTMLButtonElement>('[data-era]')) {
    const { era } = choice.dataset;
    press(choice, era === activeEra);
    const idle = !hasRegiment(state, era);
    // Outside the running phase both eras are locked, but only one without regiments gets a title
    // that says why. While 2030 has none, its button is disabled and explains itself; 1970 stays
    // open if it has a regiment.
    choice.disabled = phase !== 'running' || idle;
    setAttr(choice, 'title', idle && era ? MISSING_ERAS[era as Era] : '');
  }
}

/**
 * A selection that is null or no longer in the list falls back to the name for the whole era.
 */
function forceName({ activeEra, formations, selectedFormation }: SeenBattle): string {
  const selected: Formation | undefined = formations.find(({ id }) => id === selectedFormation);
  const era = eraLabel(activeEra);
  return selected ? `${era} · ${regimentName(selected)}` : `${era}全部兵团`;
}
