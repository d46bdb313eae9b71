import { iconify, iconPlace } from '../../page/icons';
import type { BattlePage } from '../../page/pageState';
import type { MarkerEntry } from '../../page/state/signalState';
import { colors, definitions } from '../../rules/markers/mapMarkers';
import { forgetMarker, isOwnMarker } from './mapSignals';
import { canEditMapSignals, positionMarkerEditor } from './markerEditor';

/** ms for which the remove button waits for the pointer to come back. */
const DISMISS_DELAY = 2000;

/** The pin of a marker, in the marker layer. What is drawn on the ground has only a handle. */
export function markerPin(
  page: BattlePage,
  key: string,
  { kind, color }: Pick<MarkerEntry, 'kind' | 'color'>,
  from: string | undefined,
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
  if (persistent) pin.append(removeButton(page, key));
  if (persistent && !drawn) offerRemoval(page, key, pin);
  pin.addEventListener('click', (event) => event.stopPropagation());
  iconify(pin);
  document.querySelector('.battle-map-signals')?.append(pin);
  return pin;
}

export function removeControl({ element }: MarkerEntry): HTMLButtonElement | null {
  return element.querySelector<HTMLButtonElement>('.marker-remove');
}

function removeButton(page: BattlePage, key: string): HTMLButtonElement {
  const button = document.createElement('button');
  button.type = 'button';
  button.className = 'marker-remove';
  button.title = '清除标记';
  button.ariaLabel = button.title;
  button.hidden = true;
  button.append(iconPlace('x'));
  button.addEventListener('click', () => {
    const entry = editable(page, key);
    if (!entry) return;
    forgetMarker(page, key);
    if (page.state.network) page.lobbyUI?.clearSignal(key);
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
