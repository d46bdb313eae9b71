import { newElement } from '../../page/newElement';
import { fitPanel } from './fitPanel';
import type { PanelChoices, PanelControl } from './panelControls';
import { type PanelSection, SECTIONS } from './performanceSections';
import { toolButton } from './toolButton';

/** Draws all switches as they stand now. Every press draws them anew, so whoever needs one looks it up each time. */
export function drawSections(sections: HTMLElement, choices: PanelChoices): void {
  // A player with a keyboard goes on where he was.
  const { activeElement } = document;
  const focused =
    activeElement instanceof HTMLButtonElement ? buttonsOf(sections).indexOf(activeElement) : -1;
  const redraw = () => {
    // The panel may have been closed by then.
    if (sections.childElementCount > 0) drawSections(sections, choices);
  };
  sections.replaceChildren(...SECTIONS.flatMap((section) => drawSection(section, choices, redraw) ?? []));
  buttonsOf(sections)[focused]?.focus({ preventScroll: true });
  fitPanel(sections);
}

function buttonsOf(sections: HTMLElement): HTMLButtonElement[] {
  return [...sections.querySelectorAll('button')];
}

/** Null when this page has nothing to switch there. */
function drawSection(section: PanelSection, choices: PanelChoices, redraw: () => void): HTMLElement | null {
  const rows = section.rows(choices).map((row) => row.map((control) => drawControl(control, redraw)));
  if (rows.every((row) => row.length === 0)) return null;
  const buttons = rows.length === 1 ? rows[0] : rows.map((row) => box('render-row', ...row));
  const title = newElement('b', {}, section.title);
  const drawn = newElement(
    'section',
    { className: 'performance-section' },
    title,
    box('performance-choices', ...buttons),
  );
  drawn.dataset.performanceSection = section.key;
  return drawn;
}

function box(className: string, ...content: HTMLElement[]): HTMLElement {
  return newElement('div', { className }, ...content);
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
