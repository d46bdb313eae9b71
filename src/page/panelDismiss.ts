import { openDialogs } from './dialogs';

// At most one panel floats over the map. A press beside it closes it and means nothing else: neither the map nor
// another control sees it.

interface OpenPanel {
  panel: HTMLElement;
  close(): void;
}

const OUTSIDE = [
  'pointerdown',
  'pointerup',
  'mousedown',
  'mouseup',
  'touchstart',
  'touchend',
  'click',
  'wheel',
  'contextmenu',
];
/** They end a press, so the panel closes with them. */
const CLOSING = ['click', 'contextmenu'];
/** Before any other listener, and able to refuse what the browser would do. */
const FIRST = { capture: true, passive: false };

let open: OpenPanel | null = null;

/** `close` hides the panel and then calls `clearPanel`. Whatever panel was open before is closed. */
export function openPanel(panel: HTMLElement, close: () => void): void {
  if (open?.panel === panel) return;
  open?.close();
  open = { panel, close };
  document.body.classList.add('panel-open');
  for (const type of OUTSIDE) window.addEventListener(type, onOutside, FIRST);
  window.addEventListener('keydown', onKey, true);
}

/** The panel is closed. */
export function clearPanel(panel: HTMLElement): void {
  if (open?.panel !== panel) return;
  open = null;
  document.body.classList.remove('panel-open');
  for (const type of OUTSIDE) window.removeEventListener(type, onOutside, FIRST);
  window.removeEventListener('keydown', onKey, true);
}

export function closePanel(): void {
  open?.close();
}

function onOutside(event: Event): void {
  if (!open || (event.target instanceof Node && open.panel.contains(event.target))) return;
  // A dialog lies above all panels.
  if (openDialogs().length > 0) return;
  event.stopImmediatePropagation();
  const closes = CLOSING.includes(event.type);
  if (closes || event.type === 'wheel') event.preventDefault();
  if (closes) open.close();
}

function onKey(event: KeyboardEvent): void {
  if (event.key !== 'Escape' || !open || openDialogs().length > 0) return;
  event.preventDefault();
  event.stopImmediatePropagation();
  open.close();
}
