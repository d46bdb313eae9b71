/*
 * Builds the controls for the selected tactic slot: tactic buttons, a formation list, a condition
 * list for the conditional position, and the unlock and copy buttons. Opening the view takes one
 * snapshot of the slot, which the event handlers keep using. A change goes through one save step
 * that lays it over the snapshot's entry and stores the result in the account's profile. Success
 * calls the screen's accept, while a failed save or purchase writes to the status line they share.
 * The view must be rebuilt after a change or a new selection, because the snapshot doesn't update
 * itself.
 */
import { newElement } from '../../page/newElement';
import type { PersonalProfile, TacticChoice } from '../../records/battleTypes';
import { sanitize } from '../../rules/loadout/cleanLoadout';
import { regimentTactic } from '../../rules/loadout/regimentTactic';
import {
  categories,
  conditions,
  defaults,
  positions,
  slotKey,
  tactics,
} from '../../rules/loadout/tacticTables';
import { copyButton, statusLine } from './tacticsParts';
import type { TacticsScreen } from './tacticsScreen';

/**
 * Leaves out useDefaultCondition, which save sets itself.
 */
type Change = Partial<Pick<TacticChoice, 'id' | 'shape' | 'condition'>>;

/** The slot on display, as the account has it now. */
interface TacticSlot extends TacticsScreen {
  readonly key: string;
  readonly isLocked: boolean;
  readonly loadout: PersonalProfile;
  /** Null when the player has switched the slot off. */
  readonly current: Readonly<TacticChoice> | null;
  /** What a change is laid over. */
  readonly entry: Readonly<TacticChoice>;
  /**
   * One element serves the whole view: slotView places it, and save and unlockButton write their
   * failures into it.
   */
  readonly status: HTMLElement;
}

/** The tactic of the selected slot, with its formation and what brings it about. */
export function slotView(screen: TacticsScreen): Node[] {
  const slot = selectedSlot(screen);
  const { regiment, position } = screen.selection;
  const parts = [tacticButtons(slot), shapeChoice(slot)];
  if (position === 'conditional') parts.push(conditionChoice(slot));
  parts.push(slot.status);
  if (slot.isLocked) parts.push(unlockButton(slot));
  if (regiment !== 1) {
    // The regiment number is read when the view is built, so the button copies for the regiment it
    // was drawn for.
    parts.push(copyButton(screen, '与1兵团一致', () => screen.account.copyRegiment(regiment)));
  }
  return parts;
}

/**
 * The spread copies own properties only, and the handlers call accept without its object, so
 * accept must be an own property of the screen that doesn't use "this". An unlock entry that is
 * missing counts as locked.
 */
function selectedSlot(screen: TacticsScreen): TacticSlot {
  const { account, selection } = screen;
  const { regiment, kind, position } = selection;
  const key = slotKey(regiment, kind, position);
  const loadout = account.loadout();
  const current = regimentTactic(loadout, regiment, kind, position);
  return {
    ...screen,
    key,
    isLocked: account.unlocks[key] !== true,
    loadout,
    current,
    entry: current ?? defaults[kind][position],
    status: statusLine(),
  };
}

function save({ account, selection, key, loadout, entry, status, accept }: TacticSlot, change: Change): void {
  const profile = sanitize(account.profile);
  // With entry {id: A, shape: X}, a change {shape: Y} stores A with Y. For a slot that is switched
  // off, the entry is the default, so changing the shape alone still stores a complete choice.
  const choice: TacticChoice = { ...entry, ...change };
  // Else the regiment would lose the condition that it followed until now.
  if (selection.position === 'primary' && !loadout.tactics[key]) choice.useDefaultCondition = true;
  profile.tactics[key] = choice;
  if (account.saveProfile(profile)) accept();
  else status.textContent = '保存失败';
}

function tacticButtons(slot: TacticSlot): HTMLElement {
  const { selection, current, isLocked } = slot;
  const { kind, position } = selection;
  const buttons = tactics[kind].map(([id, label, description]) => {
    const button = newElement('button', { type: 'button', title: description, disabled: isLocked }, label);
    // Compares with current, not entry, so a slot that is switched off shows no pressed button,
    // even though its lists have a default to build on.
    button.setAttribute('aria-pressed', String(current?.id === id));
    button.addEventListener('click', () => save(slot, { id }));
    return button;
  });
  const [category, place] = [categories[kind], positions[position]];
  const title = newElement('h3', {}, `${category} · ${place}`);
  const group = newElement('div', { className: 'tactical-choices' }, title, ...buttons);
  group.setAttribute('role', 'group');
  group.setAttribute('aria-label', `${category}${place}战术`);
  return group;
}

function shapeChoice(slot: TacticSlot): HTMLElement {
  const { options, default: usual } = slot.model.COMMANDS[slot.selection.kind];
  const list = choiceList(slot, '战术阵型', (shape) => save(slot, { shape }));
  for (const shape of options) list.add(new Option(shape));
  // A stored shape that this kind doesn't offer is shown as the usual one. That changes the
  // display only; nothing is saved until the player picks a shape.
  list.value = options.find((shape) => shape === slot.entry.shape) ?? usual;
  return newElement('label', {}, '阵型 ', list);
}

function conditionChoice(slot: TacticSlot): HTMLElement {
  const name = '触发条件';
  const list = choiceList(slot, name, (condition) => save(slot, { condition }));
  // Without this entry the browser would show the first real condition as selected, and picking
  // that one would fire no change event.
  if (!slot.current) {
    const unset = new Option('未设置', '');
    unset.disabled = true;
    list.add(unset);
  }
  for (const [id, text] of Object.entries(conditions)) list.add(new Option(text, id));
  // Must follow the adding of the options, since a select ignores a value that none of them has.
  // Setting it from code fires no change event, so drawing the list saves nothing.
  list.value = slot.current?.condition ?? '';
  return newElement('label', {}, `${name} `, list);
}

function choiceList(
  { isLocked }: TacticSlot,
  name: string,
  choose: (value: string) => void,
): HTMLSelectElement {
  const list = newElement('select', { disabled: isLocked });
  list.setAttribute('aria-label', name);
  list.addEventListener('change', () => choose(list.value));
  return list;
}

function unlockButton({ account, key, status, accept }: TacticSlot): HTMLElement {
  const unlock = () => {
    if (account.buy(key)) accept();
    else status.textContent = '金币不足或保存失败';
  };
  return newElement('button', { type: 'button', className: 'primary', onclick: unlock }, '解锁 · 100金币');
}
