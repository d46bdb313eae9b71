/*
 * Builds the panel in which a player picks a slot of a regiment or an officer, and sets the
 * options for it. Button, frame and slot rows are made once at mounting; after that one panel
 * object holds the selection, and `render` derives everything visible from it and from the
 * account. A click within the box changes the selection through the data attributes of the pressed
 * button and then redraws. The views of the options report a successful change through `accept`,
 * which passes the loadout on before it redraws.
 */
import type { TacticalUIHandle, TacticalUIMountOptions } from '../../page/handles/panelHandles';
import { iconButton } from '../../page/iconButton';
import { iconify, iconPlace } from '../../page/icons';
import { newElement } from '../../page/newElement';
import { element } from '../../page/pageElements';
import { clearPanel, openPanel } from '../../page/panelDismiss';
import { hide, setAttr } from '../../page/writeChanges';
import { COMMANDER } from '../../rules/commander';
import {
  categories,
  positions,
  slotKey,
  type TacticKind,
  tacticKinds,
  tacticPositions,
  tacticRegiments,
} from '../../rules/loadout/tacticTables';
import { getAccount } from '../platform/pageAccount';
import { officerView } from './officerView';
import { slotView } from './slotView';
import type { TacticsScreen, TacticsSelection } from './tacticsScreen';

const TITLE = '兵团战术';

interface TacticsPanel extends TacticsScreen {
  readonly toggle: HTMLButtonElement;
  readonly box: HTMLElement;
  readonly rows: HTMLElement;
  readonly options: HTMLElement;
  /** The account has changed while the player was busy with the panel. */
  isOutdated: boolean;
}

/** Puts the panel over the map in which players tell regiments and officers how to fight. Once a page. */
export function mountTacticsPanel({ getState, model, changed }: TacticalUIMountOptions): TacticalUIHandle {
  const account = getAccount();
  // Uses `panel` before its declaration, which works only because nothing calls this until the
  // constant is set.
  const redraw = () => render(panel);
  const toggle = iconButton({ id: 'regimentTactics', icon: 'shield', title: TITLE });
  toggle.className = 'icon';
  toggle.hidden = true;
  toggle.setAttribute('aria-expanded', 'false');
  const rows = newElement('div', { className: 'tactical-rows' }, ...tacticKinds.map(slotRow));
  const options = newElement('div', { className: 'tactical-options' });
  const panel: TacticsPanel = {
    account,
    model,
    selection: { regiment: 1, kind: 'defend', position: 'primary', officer: null },
    toggle,
    rows,
    options,
    box: panelBox(newElement('div', { className: 'tactical-body' }, rows, options)),
    isOutdated: false,
    redraw,
    accept() {
      changed?.(account.loadout());
      redraw();
    },
  };
  toggle.addEventListener('click', () => (panel.box.hidden ? open(panel) : close(panel)));
  // One listener serves the tabs and the slots, which stay the same elements for the life of the
  // panel.
  panel.box.addEventListener('click', ({ target }) => {
    if (target instanceof Element && select(panel.selection, target)) redraw();
  });
  // Else slots that he has bought in the shop would be offered to him again.
  window.addEventListener('orv-points-changed', () => {
    // Opening draws nothing, so a closed panel has to be brought up to date right here. An open
    // one is only marked, and `close` catches up.
    if (panel.box.hidden) redraw();
    else panel.isOutdated = true;
  });
  element('mapShell').append(toggle, panel.box);
  redraw();
  // `render` sees to the icons within the box only, and the toggle lies outside it.
  iconify(toggle);
  return {
    account,
    refresh() {
      const { phase, isReplay } = getState();
      // A missing `isReplay` counts as no replay. The toggle starts hidden, so it first appears
      // with a refresh during a running battle.
      const away = phase !== 'running' || isReplay === true;
      hide(toggle, away);
      if (away && !panel.box.hidden) close(panel);
    },
  };
}

/** It shows what was drawn last. */
function open(panel: TacticsPanel): void {
  openPanel(panel.box, () => close(panel));
  panel.box.hidden = false;
  panel.toggle.setAttribute('aria-expanded', 'true');
}

function close(panel: TacticsPanel): void {
  const { box, toggle } = panel;
  clearPanel(box);
  box.hidden = true;
  toggle.setAttribute('aria-expanded', 'false');
  // The box is hidden by now, so the player doesn't see his controls being replaced.
  if (panel.isOutdated) panel.redraw();
}

/** Whether a tab or a slot was pressed; the options look after themselves. */
function select(selection: TacticsSelection, pressed: Element): boolean {
  const button = pressed.closest('button');
  if (!button) return false;
  const { tacticalRegiment, tacticalOfficer, tacticalKind, tacticalPosition } = button.dataset;
  // Data attributes are text, while the regiments needn't be. The search gives back the value from
  // the table itself, or undefined for a button that names no regiment.
  const regiment = tacticRegiments.find((each) => String(each) === tacticalRegiment);
  const kind = tacticKinds.find((each) => each === tacticalKind);
  const position = tacticPositions.find((each) => each === tacticalPosition);
  // Choosing a regiment also leaves the officer view. Choosing an officer keeps the regiment, kind
  // and position beneath it. A button without any of these attributes, such as the one that
  // upgrades an officer, changes nothing and causes no redraw here.
  if (regiment) Object.assign(selection, { regiment, officer: null });
  else if (tacticalOfficer) selection.officer = Number(tacticalOfficer);
  else if (kind && position) Object.assign(selection, { kind, position });
  else return false;
  return true;
}

function render(panel: TacticsPanel): void {
  // Whatever caused this drawing, it shows the account as it is now, so `close` needn't draw
  // again.
  panel.isOutdated = false;
  const { selection, box, rows, options } = panel;
  const { regiment, officer } = selection;
  const showsOfficer = officer !== null;
  box.classList.toggle('officer-view', showsOfficer);
  hide(rows, showsOfficer);
  // The strip of officers bears the class `tactical-regiments` as well, so this reaches both
  // strips. With officer 2 chosen, his tab alone is pressed: the tabs of regiments have no
  // `tacticalOfficer` to compare.
  for (const tab of box.querySelectorAll<HTMLElement>('.tactical-regiments button')) {
    const { tacticalRegiment, tacticalOfficer } = tab.dataset;
    const chosen = showsOfficer ? tacticalOfficer === String(officer) : tacticalRegiment === String(regiment);
    setAttr(tab, 'aria-pressed', chosen);
  }
  if (!showsOfficer) showSlots(panel);
  // The options are built anew at each drawing, so their elements and listeners must not be kept
  // from one to the next.
  options.replaceChildren(...(showsOfficer ? officerView(panel, officer) : slotView(panel)));
  // Comes last, to reach the icon places that the slots and the options have just brought in.
  iconify(box);
}

function showSlots({ account, selection, rows }: TacticsPanel): void {
  for (const kind of tacticKinds) {
    for (const position of tacticPositions) {
      const slot = rows.querySelector<HTMLElement>(
        `[data-tactical-kind="${kind}"][data-tactical-position="${position}"]`,
      );
      if (!slot) continue;
      const key = slotKey(selection.regiment, kind, position);
      // Only exactly true unlocks a slot; a key that is absent leaves it locked.
      const isUnlocked = account.unlocks[key] === true;
      slot.dataset.tacticalKey = key;
      slot.dataset.locked = String(!isUnlocked);
      // Relies on the icon being the first element within the slot button.
      slot.firstElementChild?.replaceWith(iconPlace(isUnlocked ? 'check' : 'lock'));
      setAttr(slot, 'aria-pressed', kind === selection.kind && position === selection.position);
    }
  }
}

function panelBox(body: HTMLElement): HTMLElement {
  const regiments = tacticRegiments.map((regiment) =>
    tab(regiment === 'roamer' ? '×散兵' : `兵团${regiment}`, { tacticalRegiment: String(regiment) }),
  );
  // Officer ids run from 1 to `COMMANDER`, and the last of them is the commander himself.
  const officers = Array.from({ length: COMMANDER }, (_, i) =>
    tab(i + 1 === COMMANDER ? '军长' : `副官${i + 1}`, { tacticalOfficer: String(i + 1) }),
  );
  const box = newElement(
    'section',
    { id: 'regimentTacticsPanel', hidden: true },
    newElement('header', {}, '战术组'),
    strip('tactical-regiments', '兵团', regiments),
    strip('tactical-officers tactical-regiments', '副官', officers),
    body,
  );
  box.setAttribute('aria-label', TITLE);
  return box;
}

function strip(className: string, name: string, tabs: HTMLElement[]): HTMLElement {
  const made = newElement('nav', { className }, ...tabs);
  made.setAttribute('aria-label', name);
  return made;
}

function tab(text: string, data: Record<string, string>): HTMLElement {
  const made = newElement('button', { type: 'button' }, text);
  Object.assign(made.dataset, data);
  return made;
}

function slotRow(kind: TacticKind): HTMLElement {
  const slots = tacticPositions.map((position) => {
    const text = positions[position];
    // These names become the attributes by which `showSlots` finds the slot again. Each starts as
    // locked until the first drawing sets the state for the chosen regiment.
    const data = { tacticalKind: kind, tacticalPosition: position, locked: 'true' };
    const slot = iconButton({ icon: 'lock', title: `${categories[kind]} · ${text}`, text, data });
    slot.className = 'tactical-position';
    return slot;
  });
  return newElement(
    'div',
    { className: 'tactical-category' },
    newElement('h3', {}, categories[kind]),
    ...slots,
  );
}
