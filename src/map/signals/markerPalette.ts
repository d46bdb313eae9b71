import { element } from '../../page/pageElements';
import type { BattlePage } from '../../page/pageState';
import { colors, type MapMarker, type MarkerColor } from '../../rules/markers/mapMarkers';
import { mapSignal } from './mapSignals';
import { canEditMapSignals, hideMarkerEditor } from './markerEditor';

const TITLES: Record<MarkerColor, string> = {
  red: '红色',
  orange: '橙色',
  yellow: '黄色',
  green: '绿色',
  cyan: '青色',
  blue: '蓝色',
  purple: '紫色',
  black: '黑色',
  white: '白色',
};

/** The colours for arrows and front lines. There is one palette: it waits in the marker bar, and visits the pins. */
export function markerPalette(page: BattlePage): HTMLElement {
  const palette = document.createElement('div');
  palette.className = 'marker-colors';
  palette.hidden = true;
  let color: MarkerColor;
  for (color in TITLES) palette.append(swatch(page, color));
  return palette;
}

export function showPalette(pin: HTMLElement): void {
  const palette = findPalette();
  if (!palette) return;
  pin.append(palette);
  palette.hidden = false;
}

export function returnPalette(): void {
  const palette = findPalette();
  if (!palette) return;
  palette.hidden = true;
  element('battleSignals').append(palette);
}

function findPalette(): HTMLElement | null {
  return document.querySelector<HTMLElement>('.marker-colors');
}

function swatch(page: BattlePage, color: MarkerColor): HTMLButtonElement {
  const button = document.createElement('button');
  button.type = 'button';
  button.title = TITLES[color];
  button.ariaLabel = button.title;
  button.style.background = colors[color];
  button.addEventListener('click', (event) => {
    event.stopPropagation();
    paintMarker(page, color);
  });
  return button;
}

/** Gives the marker that is being edited another colour. */
function paintMarker(page: BattlePage, color: MarkerColor): void {
  const entry = page.mapSignals.get(page.editingMarker ?? '');
  if (!entry || !canEditMapSignals(page)) return;
  if (page.state.network) {
    // A marker that was just moved still shows its old place here; a server takes that for a forbidden move.
    const moved = page.sentMarkers.get(entry.markerId);
    const packet = { type: 'battle.ping-map', ...placeOf(moved ?? entry), color };
    if (!page.lobbyUI?.send(moved ? { ...packet, transform: true } : packet)) return;
  } else {
    const { player, team, from } = entry;
    mapSignal(page, { ...placeOf(entry), color, player, team, from });
  }
  hideMarkerEditor(page);
}

function placeOf({ markerId, kind, x, y, endX, endY }: Omit<MapMarker, 'color' | 'angle'>) {
  return { markerId, kind, x, y, endX, endY };
}
