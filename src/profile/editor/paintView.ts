/*
 * Fills the editor's body with the controls for one personal paint, or with a lock button until
 * the feature is bought. `showPaint` makes a bench around the paint, and the controls change that
 * paint in place. What draws the paint adds a follower to the bench, which `showChange` calls
 * after a change. Choosing another paint runs `showPaint` again and builds the controls anew.
 */
import { iconify } from '../../page/icons';
import { newElement } from '../../page/newElement';
import { setAttr } from '../../page/writeChanges';
import type { PersonalPaint } from '../../records/battleTypes';
import { cleanPaint } from '../../rules/loadout/cleanLoadout';
import { accessories, armor, patterns } from '../../rules/loadout/unitTables';
import { PAINTS } from '../account/accountRecord';
import type { TerminalAccount } from '../account/terminalAccount';
import { colorMixer } from './colorMixer';
import { type EditorScreen, REFUSED } from './editorScreen';
import { lockButton } from './lockButton';
import { type PaintBench, showChange } from './paintBench';
import { drawPaint } from './paintRaster';

const NEW_COLORS = ['#527e68', '#e3e5d0', '#263c37'];

/** The paint in use, or a new one. */
export function showPaint(editor: EditorScreen): void {
  const { account, body, confirm } = editor;
  editor.say('');
  confirm.hidden = !account.unlocks.personalPaint;
  if (confirm.hidden) {
    body.replaceChildren(lockButton(editor, 'personalPaint', () => showPaint(editor)));
    iconify(body);
    return;
  }
  const index = editedPaint(account);
  // An empty slot, or a paint of which `cleanPaint` leaves nothing, starts from the default
  // colours.
  const bench: PaintBench = { paint: cleanPaint(account.paints[index]) ?? newPaint(), followers: [] };
  // Bound to this slot and bench, so it has to be set again whenever another paint is shown.
  editor.save = () => account.savePaint(index, bench.paint);
  const parts = [paintChoice(editor, index), preview(bench), patternButtons(bench)];
  const design = newElement('div', { className: 'paint-design' }, ...parts);
  body.replaceChildren(design, colorMixer(bench), accessoryChoices(bench));
  // The canvases are blank until their followers run. This first round is direct, without waiting
  // for a frame as `showChange` does.
  for (const follow of bench.followers) follow();
}

/** One paint more than there are, as long as there is room for it. */
function editedPaint({ paints, selectedPaint }: Pick<TerminalAccount, 'paints' | 'selectedPaint'>): number {
  // With two paints and a selection of -1 this is 2, the next free slot, if `PAINTS` allows a
  // third. When all slots are taken it falls back to the last one.
  return paints[selectedPaint] ? selectedPaint : Math.min(paints.length, PAINTS - 1);
}

function newPaint(): PersonalPaint {
  return { colors: [...NEW_COLORS], pattern: 'camo', accessories: {} };
}

function paintChoice(editor: EditorScreen, index: number): HTMLElement {
  const { account } = editor;
  const choice = newElement('select');
  account.paints.forEach((_, i) => {
    choice.add(new Option(`涂装 ${i + 1}`, String(i)));
  });
  if (account.paints.length < PAINTS) choice.add(new Option('新涂装', String(account.paints.length)));
  choice.value = String(index);
  choice.addEventListener('change', () => {
    const chosen = Number(choice.value);
    // The entry for a new paint has no paint at its index, so it is selected as -1, from which
    // `editedPaint` finds the free slot again.
    if (!account.selectPaint(account.paints[chosen] ? chosen : -1)) {
      choice.value = String(index);
      editor.say(REFUSED);
      return;
    }
    showPaint(editor);
    // `showPaint` has replaced this select, and the focus went with it. The paint choice is the
    // first select in the body.
    editor.body.querySelector('select')?.focus();
  });
  return newElement('label', { className: 'paint-choice' }, '涂装', choice);
}

function preview({ paint, followers }: PaintBench): HTMLElement {
  const canvas = newElement('canvas', { width: 256, height: 96 });
  followers.push(() => drawPaint(canvas, paint));
  return canvas;
}

function patternButtons(bench: PaintBench): HTMLElement {
  const { paint, followers } = bench;
  const buttons = Object.entries(patterns).map(([pattern, label]) => {
    const canvas = newElement('canvas', { width: 48, height: 28 });
    const button = newElement(
      'button',
      { type: 'button', title: label },
      canvas,
      newElement('span', {}, label),
    );
    button.setAttribute('aria-label', label);
    button.addEventListener('click', () => {
      paint.pattern = pattern;
      showChange(bench);
    });
    // Each button draws its own pattern in the current colours, so a change of colour redraws them
    // all.
    followers.push(() => {
      setAttr(button, 'aria-pressed', pattern === paint.pattern);
      drawPaint(canvas, { colors: paint.colors, pattern });
    });
    return button;
  });
  const group = newElement('div', { className: 'paint-patterns' }, ...buttons);
  group.setAttribute('role', 'group');
  group.setAttribute('aria-label', '花纹');
  return group;
}

/** The patterns don't show them. */
function accessoryChoices({ paint }: PaintBench): HTMLElement {
  const choices = Object.entries(armor).map(([role, label]) => {
    const choice = newElement('select');
    for (const [id, name] of Object.entries(accessories)) choice.add(new Option(name, id));
    // Shows 'none' without writing it: a role that the player doesn't touch gets no entry.
    choice.value = paint.accessories[role] ?? 'none';
    choice.addEventListener('change', () => {
      paint.accessories[role] = choice.value;
    });
    return newElement('label', {}, label, choice);
  });
  return newElement('div', { className: 'paint-accessories' }, ...choices);
}
