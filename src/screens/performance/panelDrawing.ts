import { fitPanel } from './fitPanel';
import type { PanelChoices, PanelControl } from './panelControls';
import { type PanelSection, SECTIONS } from './performanceSections';
import { toolButton } from './toolButton';

/** Draws all switches as they stand now. Every press draws them anew, so whoever needs one looks it up each time. */
export function drawSections(box: HTMLElement, choices: PanelChoices): void {
  // A player with a keyboard goes on where he was.
  const { activeElement } = document;
  const focused = activeElement instanceof HTMLButtonElement ? buttonsOf(box).indexOf(activeElement) : -1;
  const redraw = () => {
    // The panel may have been closed by then.
    if (box.childElementCount > 0) drawSections(box, choices);
  };
  box.replaceChildren(...SECTIONS.flatMap((section) => drawSection(section, choices, redraw) ?? []));
  buttonsOf(box)[focused]?.focus({ preventScroll: true });
  fitPanel(box);
}

function buttonsOf(box: HTMLElement): HTMLButtonElement[] {
  return [...box.querySelectorAll('button')];
}

/** Null when this page has nothing to switch there. */
function drawSection(section: PanelSection, choices: PanelChoices, redraw: () => void): HTMLElement | null {
  const rows = section.rows(choices).map((row) => row.map((control) => drawControl(control, redraw)));
  if (rows.every((row) => row.length === 0)) return null;
  const drawn = document.createElement('section');
  drawn.className = 'performance-section';
  drawn.dataset.performanceSection = section.key;
  const title = document.createElement('b');
  title.textContent = section.title;
  const buttons = document.createElement('div');
  buttons.className = 'performance-choices';
  buttons.append(...(rows.length === 1 ? rows[0] : rows.map(drawRow)));
  drawn.append(title, buttons);
  return drawn;
}

function drawRow(buttons: readonly HTMLElement[]): HTMLElement {
  const row = document.createElement('div');
  row.className = 'render-row';
  row.append(...buttons);
  return row;
}

function drawControl(control: PanelControl, redraw: () => void): HTMLButtonElement {
  const button = toolButton('', control.label, control.title);
  if (control.pressed !== undefined) button.setAttribute('aria-pressed', `${control.pressed}`);
  if (control.pending) button.setAttribute('aria-disabled', 'true');
  if (control.effect) button.dataset.renderEffect = control.effect;
  if (control.color) button.style.borderBottomColor = control.color;
  button.disabled = control.disabled === true;
  button.addEventListener('click', async () => {
    try {
      await control.press();
    } finally {
      if (!control.changesNothing) redraw();
    }
  });
  return button;
}
