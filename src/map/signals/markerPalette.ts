/*
 * Builds the row of colour swatches and moves it between the marker bar and the pin being edited.
 * No variable keeps it: showPalette and returnPalette look it up in the document by its class.
 */
import { element } from '../../page/pageElements';
import { colors, type MarkerColor } from '../../rules/markers/mapMarkers';

/**
 * The order of these keys is the order of the swatches.
 */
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
export function markerPalette(choose: (color: MarkerColor) => void): HTMLElement {
  const palette = document.createElement('div');
  palette.className = 'marker-colors';
  palette.hidden = true;
  let color: MarkerColor;
  for (color in TITLES) palette.append(swatch(color, choose));
  return palette;
}

export function showPalette(pin: HTMLElement): void {
  const palette = findPalette();
  if (!palette) return;
  // Appending an attached element moves it, so the palette leaves the bar here.
  pin.append(palette);
  palette.hidden = false;
}

/**
 * Must run before the pin that holds the palette is removed, as removeMapSignal does through
 * hideMarkerEditor; otherwise the palette would leave the document with it.
 */
export function returnPalette(): void {
  const palette = findPalette();
  if (!palette) return;
  palette.hidden = true;
  element('battleSignals').append(palette);
}

function findPalette(): HTMLElement | null {
  return document.querySelector<HTMLElement>('.marker-colors');
}

function swatch(color: MarkerColor, choose: (color: MarkerColor) => void): HTMLButtonElement {
  const button = document.createElement('button');
  button.type = 'button';
  button.title = TITLES[color];
  button.ariaLabel = button.title;
  button.style.background = colors[color];
  button.addEventListener('click', () => choose(color));
  return button;
}
