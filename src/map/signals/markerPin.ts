import { iconify, iconPlace } from '../../page/icons';
import type { BattlePage } from '../../page/pageState';
import type { MarkerEntry } from '../../page/state/signalState';
import { colors, definitions } from '../../rules/markers/mapMarkers';
import { canEditMapSignals, positionMarkerEditor, removeControl } from './markerEditor';
import { isOwnMarker } from './ownMarkers';

/** ms for which the remove button waits for the pointer to come back. */
const DISMISS_DELAY = 2000;

/** The pin of a marker, in the marker layer. What is drawn on the ground has only a handle. */
export function markerPin(
  page: BattlePage,
  key: string,
  { kind, color }: Pick<MarkerEntry, 'kind' | 'color'>,
  from: string | undefined,
  remove: () => void,
): HTMLElement {
  const { label, icon, minimum, persistent } = definitions[kind];
  const pin = document.createElement('div');
  pin.className = 'battle-map-signal';
  pin.dataset.kind = kind;
  pin.dataset.key = key;
  pin.title = from || label;
  pin.style.color = colors[color];
  const drawn = minimum !== undefined;
  if (!drawn) pin.append(iconPlace(icon));
  if (persistent) pin.append(removeButton(page, key, remove));
  if (persistent && !drawn) offerRemoval(page, key, pin);
  iconify(pin);
  document.querySelector('.battle-map-signals')?.append(pin);
  return pin;
}

function removeButton(page: BattlePage, key: string, remove: () => void): HTMLButtonElement {
  const button = document.createElement('button');
  button.type = 'button';
  button.className = 'marker-remove';
  button.title = '清除标记';
  button.ariaLabel = button.title;
  button.hidden = true;
  button.append(iconPlace('x'));
  button.addEventListener('click', () => {
    if (editable(page, key)) remove();
  });
  return button;
}

/** The pointer over a pin brings up its remove button. */
function offerRemoval(page: BattlePage, key: string, pin: HTMLElement): void {
  pin.addEventListener('pointerenter', () => {
    const entry = editable(page, key);
    const button = entry && removeControl(entry);
    if (!entry || !button?.hidden) return;
    button.hidden = false;
    positionMarkerEditor(entry);
  });
  // The button belongs to the pin: leaving one for the other leaves nothing.
  pin.addEventListener('pointerleave', () => {
    const entry = page.mapSignals.get(key);
    if (!entry) return;
    clearTimeout(entry.dismissTimer);
    entry.dismissTimer = setTimeout(() => {
      const button = removeControl(entry);
      if (button && page.editingMarker !== key && !pin.matches(':hover')) button.hidden = true;
    }, DISMISS_DELAY);
  });
}

function editable(page: BattlePage, key: string): MarkerEntry | null {
  const entry = page.mapSignals.get(key);
  return entry && isOwnMarker(page, entry) && canEditMapSignals(page) ? entry : null;
}
