/*
 * Shows the player's factions in the editor's dialog and lets him choose an era, an icon and a
 * unit for each role. All state lies in one bench: handlers change it and call draw, which builds
 * the controls anew. Handlers must therefore not hold on to old elements, and those for the era
 * and the units set the focus again. The confirm button saves from the same bench.
 */
import { flagImage } from '../../page/factionFlag';
import { iconify, iconPlace } from '../../page/icons';
import { newElement } from '../../page/newElement';
import type { Era, FactionId } from '../../records/battleTypes';
import { ERAS } from '../../rules/eras';
import { cleanFaction, completeFaction } from '../../rules/loadout/cleanLoadout';
import { armor, type FactionPreset, factionKey, factionRoles } from '../../rules/loadout/unitTables';
import type { EditorScreen } from './editorScreen';
import { iconChooser, uploadIcon } from './iconUpload';
import { lockButton } from './lockButton';

/** The factions as the player has them in hand; only the one on display is saved. */
interface FactionBench {
  readonly editor: EditorScreen;
  readonly presets: FactionPreset[];
  /** Era → role → faction → unit. Making a catalogue takes time. */
  readonly units: Map<Era, UnitNames>;
  readonly page: HTMLElement;
  /**
   * Place in presets of the faction on display; factionKey turns it into the key of its unlock.
   */
  index: number;
  era: Era;
  /**
   * True from the choice of a file until the upload calls back. Meanwhile neither the icon chooser
   * nor the confirm button can be used.
   */
  uploading: boolean;
}

/**
 * Role → faction → name of the unit. A faction missing under a role gets no button there.
 */
type UnitNames = Map<string, Map<FactionId, string>>;

/** The faction in use, or the first one. */
export function showFactions(editor: EditorScreen): void {
  const { account, body } = editor;
  const bench: FactionBench = {
    editor,
    presets: account.factionPresets.map(cleanFaction),
    units: new Map(),
    page: newElement('div', { className: 'faction-editor' }),
    index: Math.max(0, account.selectedFaction),
    era: '1970',
    uploading: false,
  };
  // Reads the bench when it is called, so it saves the faction on display at that moment.
  editor.save = () => account.saveFaction(bench.index, bench.presets[bench.index]);
  body.replaceChildren(bench.page);
  draw(bench);
}

function draw(bench: FactionBench): void {
  // Every draw empties the status line, so a message that is meant to stay has to be given after
  // it.
  bench.editor.say('');
  const { editor, page, presets, index, era, uploading } = bench;
  const key = factionKey(index);
  const isUnlocked = editor.account.unlocks[key] === true;
  const roles = newElement('div', { className: 'faction-roles' });
  roles.setAttribute('role', 'group');
  roles.setAttribute('aria-label', '兵种编制');
  // A locked faction has the lock button in place of its units. The callback draws again, which
  // reads the unlocks afresh.
  roles.append(...(isUnlocked ? roleRows(bench) : [lockButton(editor, key, () => draw(bench))]));
  const controls = newElement(
    'div',
    { className: 'faction-controls' },
    eraChoice(bench),
    iconControl(bench, isUnlocked),
  );
  page.replaceChildren(presetTabs(bench), controls, roles);
  // Has to follow replaceChildren, as the new tabs may hold places for lock icons.
  iconify(page);
  editor.confirm.disabled = uploading || !isUnlocked || !completeFaction(presets[index], era);
}

function presetTabs(bench: FactionBench): HTMLElement {
  const { unlocks } = bench.editor.account;
  const tabs = bench.presets.map((_, i) => {
    const name = `个人阵营 ${i + 1}`;
    const content = unlocks[factionKey(i)] ? String(i + 1) : iconPlace('lock-keyhole');
    const tab = newElement('button', { type: 'button', title: name }, content);
    tab.setAttribute('aria-label', name);
    tab.setAttribute('aria-pressed', String(i === bench.index));
    tab.addEventListener('click', () => {
      bench.index = i;
      draw(bench);
    });
    return tab;
  });
  return newElement('div', { className: 'faction-tabs' }, ...tabs);
}

function eraChoice(bench: FactionBench): HTMLElement {
  const choice = newElement('select');
  for (const era of ERAS) choice.add(new Option(era, era));
  choice.value = bench.era;
  choice.addEventListener('change', () => {
    // The select gives any string, and the comparison turns it into an Era. Whatever isn't '2030'
    // becomes '1970', so a further era in ERAS needs a case here.
    bench.era = choice.value === '2030' ? '2030' : '1970';
    draw(bench);
    // draw has replaced the select that had the focus, so the new one is looked up.
    bench.page.querySelector('select')?.focus();
  });
  return newElement('label', {}, '年代', choice);
}

function iconControl(bench: FactionBench, isUnlocked: boolean): HTMLElement {
  const { editor, presets, index, uploading } = bench;
  // Kept for the upload: if the player opens another tab meanwhile, the icon still goes to the
  // faction it was chosen for.
  const target = presets[index];
  return iconChooser(target.icon, !isUnlocked || uploading, (file) => {
    bench.uploading = true;
    draw(bench);
    uploadIcon(editor, bench.page, file, (icon) => {
      if (icon) target.icon = icon;
      bench.uploading = false;
      // The page may have left the document before the upload ends. The icon is noted all the
      // same, but drawing would clear the status line of whatever is shown instead.
      if (bench.page.isConnected) draw(bench);
    });
  });
}

function roleRows(bench: FactionBench): HTMLElement[] {
  const { editor, presets, index, era } = bench;
  // This is the preset's own object, not a copy, so the click below changes what will be saved.
  const chosen: Partial<Record<string, FactionId>> = presets[index].choices[era];
  return Object.entries(factionRoles(era)).map(([role, label]) => {
    const units = unitNames(bench).get(role);
    const row = newElement('div', { className: 'faction-role' }, newElement('span', {}, label));
    row.setAttribute('role', 'radiogroup');
    row.setAttribute('aria-label', label);
    for (const { id, label: faction } of editor.model.FACTIONS) {
      const unit = units?.get(id);
      if (!unit) continue;
      const button = unitButton(id, `${faction} · ${unit}`, unit, chosen[role] === id);
      button.addEventListener('click', () => {
        chosen[role] = id;
        // Remembers the button by its place among all buttons of the page, since draw discards it.
        // This relies on the next draw giving the same buttons in the same order, as a choice of
        // unit only changes which one is checked.
        const place = [...bench.page.querySelectorAll('button')].indexOf(button);
        draw(bench);
        bench.page.querySelectorAll('button')[place]?.focus();
      });
      row.append(button);
    }
    return row;
  });
}

function unitButton(faction: FactionId, name: string, unit: string, isChosen: boolean): HTMLButtonElement {
  // The alt text stays empty because the button's label already names the faction.
  const flag = newElement('img', { src: flagImage(faction), alt: '' });
  const button = newElement('button', { type: 'button', title: name }, flag, newElement('span', {}, unit));
  button.setAttribute('role', 'radio');
  button.setAttribute('aria-label', name);
  button.setAttribute('aria-checked', String(isChosen));
  return button;
}

/** Every faction has a scout car, but the catalogue doesn't list them. */
function unitNames({ editor, units, era }: FactionBench): UnitNames {
  const known = units.get(era);
  if (known) return known;
  const { FACTIONS, combat } = editor.model;
  // Each role of the era gets its map before the catalogue is read. Rows with another id find none
  // and are skipped by the optional call.
  const names: UnitNames = new Map(Object.keys(factionRoles(era)).map((role) => [role, new Map()]));
  for (const { id } of FACTIONS) {
    for (const row of combat.reference(id, era)) names.get(row.id)?.set(id, row.label);
    names.get('recon_vehicle')?.set(id, armor.recon_vehicle);
  }
  // Kept as long as the bench, so each later draw of this era finds the names ready.
  units.set(era, names);
  return names;
}
