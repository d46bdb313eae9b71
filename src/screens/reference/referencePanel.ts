/*
 * Runs the panel that compares the factions, by unit or by weapon, in either era. One
 * ReferencePanel record holds the state; clicks, opening, resizing and the regular refresh change
 * it or leave it alone, and then go through build. There a stamp of the data, the choice and the
 * window size decides whether anything is drawn. Drawing sizes the panel first, then fills the
 * sheet, and leaves the scaling of the sheet to the next animation frame. A closed or collapsed
 * panel is not built at all.
 */
import { OrvaneRiVoCombat } from '../../battle/combatModule';
import { FACTIONS } from '../../battle/state/battleTables';
import type { DebriefHandle, DebriefMountOptions } from '../../page/handles/panelHandles';
import { iconButton } from '../../page/iconButton';
import { iconify } from '../../page/icons';
import { element, findElement } from '../../page/pageElements';
import type { Era } from '../../records/battleTypes';
import { UNIT_TYPES, type UnitType } from '../../rules/combat/unitCatalogue';
import { WEAPONS } from '../../rules/combat/weaponTable';
import { radar } from '../factions/capabilityRadar';
import type { Catalogue } from './comparedValues';
import { fitPanel, fitSheet } from './fitSheet';
import { cutRows, drawTable, tableCount } from './sheetTables';
import { unitNote, unitRows } from './unitRows';
import { unitTabs } from './unitTabs';
import { ROWS_PER_WEAPON, weaponNote, weaponRows } from './weaponRows';

interface ReferencePanel extends DebriefMountOptions {
  active: boolean;
  era: Era;
  unit: string;
  weapons: boolean;
  /** All that the sheet was last built from; empty when it has to be built anew. */
  stamp: string;
  /** The era whose units have the tabs. */
  tabsEra: Era | null;
  /** Where the player was when he opened the panel. */
  cameFrom: Element | null;
  /**
   * Handle of the animation frame last asked for; cancelling 0, or a frame that has already run,
   * does nothing.
   */
  fitting: number;
}

/** Fills the panel of the page that compares the six factions side by side. */
export function mountReference(options: DebriefMountOptions): DebriefHandle {
  const panel: ReferencePanel = {
    ...options,
    active: false,
    era: '1970',
    unit: 'heavy',
    weapons: false,
    stamp: '',
    tabsEra: null,
    cameFrom: null,
    fitting: 0,
  };
  // These tabs stand until the first build, which draws them again because tabsEra is still null.
  drawTabs(UNIT_TYPES);
  wire(panel);
  return {
    open: (referenceOnly = false) => open(panel, referenceOnly),
    reset: () => close(panel),
    render: () => build(panel),
    // A getter, so that the handle tells the present state and not the one at mounting.
    get active() {
      return panel.active;
    },
  };
}

function wire(panel: ReferencePanel): void {
  const box = element('referencePanel');
  element('referenceToggle').addEventListener('click', () => {
    // The body is unfolded before build, which would return at once while it is hidden.
    expand(Boolean(element('referenceBody').hidden));
    build(panel);
  });
  element('referenceRestart').addEventListener('click', () => panel.restart());
  // One listener on the box also serves the unit tabs, which are replaced when the era changes. A
  // button without reference data changes no choice, and the stamp then stops the build.
  box.addEventListener('click', ({ target }) => {
    const button = target instanceof Element ? target.closest('button') : null;
    if (button) choose(panel, button.dataset);
  });
  box.addEventListener('keydown', (event) => {
    if (event.key !== 'Escape') return;
    // Keeps listeners further up the page from acting on the same key press.
    event.stopPropagation();
    close(panel);
  });
  new ResizeObserver(() => {
    if (!panel.active) return;
    // The stamp knows the size of the window but not that of the box, so it has to be emptied for
    // a new layout.
    panel.stamp = '';
    build(panel);
  }).observe(box);
  // Letters of another font change the height of the rows. Only the scale is found anew; the
  // tables stay.
  void document.fonts?.ready.then(() => requestFit(panel));
}

/** Without a result there is nothing to look back at, only the reference by itself. */
function open(panel: ReferencePanel, referenceOnly: boolean): void {
  const { result, activeEra } = panel.getState();
  if (!result && !referenceOnly) return;
  panel.active = true;
  // Taken before the toggle gets the focus below, or close would lead back into the panel.
  panel.cameFrom = document.activeElement;
  panel.stamp = '';
  // Shown and unfolded ahead of build, which measures the panel and skips a hidden body.
  element('referencePanel').hidden = false;
  expand(true);
  element('app').classList.toggle('observing', Boolean(result));
  // Each opening starts in the era of the battle, while the unit and the kind of table stay as
  // last chosen.
  panel.era = activeEra;
  build(panel);
  element('referenceToggle').focus();
}

function close(panel: ReferencePanel): void {
  panel.active = false;
  cancelAnimationFrame(panel.fitting);
  panel.stamp = '';
  element('referencePanel').hidden = true;
  element('app').classList.remove('observing');
  const { cameFrom } = panel;
  panel.cameFrom = null;
  // The element may have left the page in the meantime; then the focus is not moved.
  if (cameFrom instanceof HTMLElement && cameFrom.isConnected) cameFrom.focus({ preventScroll: true });
}

function expand(expanded: boolean): void {
  element('referenceBody').hidden = !expanded;
  element('referencePanel').classList.toggle('reference-collapsed', !expanded);
  element('referenceToggle').setAttribute('aria-expanded', `${expanded}`);
}

function choose(panel: ReferencePanel, { referenceEra, referenceUnit, referenceKind }: DOMStringMap): void {
  // A key that the button does not carry is undefined and leaves its choice as it was.
  if (referenceEra === '1970' || referenceEra === '2030') panel.era = referenceEra;
  if (referenceUnit) panel.unit = referenceUnit;
  if (referenceKind) panel.weapons = referenceKind === 'weapons';
  build(panel);
}

/** Runs with every refresh of the readouts, and does nothing while nothing has changed. */
function build(panel: ReferencePanel): void {
  if (!panel.active || element('referenceBody').hidden) return;
  const { era, weapons } = panel;
  const catalogues = FACTIONS.map(({ id }) => OrvaneRiVoCombat.reference(id, era));
  // Has to come before the stamp and the rows: it may change panel.unit, which the stamp contains
  // and for which unitRows throws if the catalogue lacks it.
  followEra(panel, catalogues[0]);
  const { innerWidth, innerHeight } = window;
  const stamp = JSON.stringify([catalogues, WEAPONS, panel.unit, weapons, innerWidth, innerHeight]);
  if (stamp === panel.stamp) return;
  panel.stamp = stamp;
  // Precedes drawSheet, since the number of tables depends on the panel's width.
  fitPanel(weapons);
  markChosen(panel);
  drawCapabilities(era);
  element('referenceUnits').hidden = weapons;
  element('referenceNote').textContent = weapons ? weaponNote() : unitNote(panel.unit);
  drawSheet(panel, catalogues);
  requestFit(panel);
}

/** Each era has units of its own. */
function followEra(panel: ReferencePanel, units: Catalogue): void {
  // Without a change of era the buttons stay in place, and with them the focus of the one just
  // pressed.
  if (panel.tabsEra === panel.era) return;
  panel.tabsEra = panel.era;
  drawTabs(units);
  if (!units.some(({ id }) => id === panel.unit)) panel.unit = 'heavy';
}

function drawTabs(units: readonly UnitType[]): void {
  const tabs = unitTabs(units).map(({ id, icon, caption }) =>
    iconButton({ icon, title: caption, text: caption, data: { referenceUnit: id } }),
  );
  const group = element('referenceUnitTabs');
  group.replaceChildren(...tabs);
  iconify(group);
}

function markChosen({ era, unit, weapons }: ReferencePanel): void {
  const kind = weapons ? 'weapons' : 'units';
  for (const button of element('referenceBody').querySelectorAll('button')) {
    const { referenceEra, referenceUnit, referenceKind } = button.dataset;
    // Missing data is undefined and equals none of the three choices, so a button is judged only
    // by what it carries.
    const chosen = referenceEra === era || referenceUnit === unit || referenceKind === kind;
    button.setAttribute('aria-pressed', `${chosen}`);
  }
}

function drawCapabilities(era: Era): void {
  const charts = FACTIONS.map((faction) => {
    const chart = document.createElement('div');
    chart.innerHTML = radar(faction, { combat: OrvaneRiVoCombat }, era);
    // The words at its corners reach beyond the chart.
    chart.querySelector('svg')?.setAttribute('viewBox', '-14 -4 208 182');
    return chart;
  });
  element('referenceCapabilities').replaceChildren(...charts);
}

function drawSheet({ era, unit, weapons }: ReferencePanel, catalogues: readonly Catalogue[]): void {
  const rows = weapons ? weaponRows(catalogues, era) : unitRows(catalogues, unit);
  const count = tableCount(element('referencePanel').clientWidth, window.innerHeight, weapons);
  const names = FACTIONS.map(({ id, label }) => (id === 'soviet' && era === '2030' ? '俄罗斯' : label));
  // Rows of units may be parted anywhere, those of a weapon only between weapons. With two tables,
  // 54 weapon rows become 27 and 27.
  const tables = cutRows(rows, count, weapons ? ROWS_PER_WEAPON : 1).map((part) => drawTable(part, names));
  const sheet = element('referenceSheet');
  sheet.style.setProperty('--tables', `${count}`);
  sheet.replaceChildren(...tables);
}

/** Once in a frame. */
function requestFit(panel: ReferencePanel): void {
  cancelAnimationFrame(panel.fitting);
  panel.fitting = requestAnimationFrame(() => {
    // The panel may have been closed or folded between the request and the frame.
    if (panel.active && !findElement('referenceBody')?.hidden) fitSheet();
  });
}
