import { newElement } from '../../page/newElement';
import type { TacticChoice } from '../../records/battleTypes';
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

type Change = Partial<Pick<TacticChoice, 'id' | 'shape' | 'condition'>>;

/** The tactic of the selected slot, with its formation and what brings it about. */
export function slotView(screen: TacticsScreen): Node[] {
  const { account, model, selection, accept } = screen;
  const { regiment, kind, position } = selection;
  const key = slotKey(regiment, kind, position);
  const isLocked = account.unlocks[key] !== true;
  const loadout = account.loadout();
  const current = regimentTactic(loadout, regiment, kind, position);
  const entry = current ?? defaults[kind][position];
  const status = statusLine();

  const save = (change: Change) => {
    const profile = sanitize(account.profile);
    const choice: TacticChoice = { ...entry, ...change };
    // Else the regiment would lose the condition that it followed until now.
    if (position === 'primary' && !loadout.tactics[key]) choice.useDefaultCondition = true;
    profile.tactics[key] = choice;
    if (account.saveProfile(profile)) accept();
    else status.textContent = '保存失败';
  };

  const { options, default: usualShape } = model.COMMANDS[kind];
  const shape = options.find((each) => each === entry.shape) ?? usualShape;
  const parts: Node[] = [
    tacticButtons(screen, current, isLocked, (id) => save({ id })),
    newElement(
      'label',
      {},
      '阵型 ',
      choice('战术阵型', shapeEntries(options), shape, isLocked, (chosen) => save({ shape: chosen })),
    ),
  ];
  if (position === 'conditional') {
    const entries = Object.entries(conditions);
    const when = choice('触发条件', entries, current?.condition ?? '', isLocked, (condition) =>
      save({ condition }),
    );
    if (!current) {
      const unset = new Option('未设置', '', true, true);
      unset.disabled = true;
      when.prepend(unset);
    }
    parts.push(newElement('label', {}, '触发条件 ', when));
  }
  parts.push(status);
  if (isLocked) {
    const unlock = () => {
      if (account.buy(key)) accept();
      else status.textContent = '金币不足或保存失败';
    };
    parts.push(
      newElement('button', { type: 'button', className: 'primary', onclick: unlock }, '解锁 · 100金币'),
    );
  }
  if (regiment !== 1) parts.push(copyButton(screen, '与1兵团一致', () => account.copyRegiment(regiment)));
  return parts;
}

function tacticButtons(
  { selection }: TacticsScreen,
  current: Readonly<TacticChoice> | null,
  isLocked: boolean,
  choose: (id: string) => void,
): HTMLElement {
  const { kind, position } = selection;
  const buttons = tactics[kind].map(([id, label, description]) => {
    const button = newElement('button', { type: 'button', title: description, disabled: isLocked }, label);
    button.setAttribute('aria-pressed', String(current?.id === id));
    button.addEventListener('click', () => choose(id));
    return button;
  });
  const [of, slot] = [categories[kind], positions[position]];
  const group = newElement(
    'div',
    { className: 'tactical-choices' },
    newElement('h3', {}, `${of} · ${slot}`),
    ...buttons,
  );
  group.setAttribute('role', 'group');
  group.setAttribute('aria-label', `${of}${slot}战术`);
  return group;
}

function shapeEntries(shapes: readonly string[]): [string, string][] {
  return shapes.map((shape) => [shape, shape]);
}

/** Value and text of each entry. */
function choice(
  name: string,
  entries: readonly (readonly [string, string])[],
  value: string,
  disabled: boolean,
  choose: (value: string) => void,
): HTMLSelectElement {
  const list = newElement('select', { disabled });
  list.setAttribute('aria-label', name);
  for (const [id, text] of entries) list.add(new Option(text, id));
  list.value = value;
  list.addEventListener('change', () => choose(list.value));
  return list;
}
