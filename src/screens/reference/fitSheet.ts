import { element } from '../../page/pageElements';
import { LOW_WINDOW, SEVERAL_TABLES } from './sheetTables';

const SMALLEST = 0.1;
const PASSES = 9;

/** Of a panel whose head has room for all its buttons. */
const LEAST_WIDTH = 640;

/**
 * Where a phone lies, one table of all weapons would have letters that nobody can read. There the panel is laid out for
 * several tables, and shrunk to the window.
 */
export function fitPanel(weapons: boolean): void {
  const panel = element('referencePanel');
  panel.classList.remove('shrunk');
  const { clientWidth, offsetHeight, offsetWidth, style } = panel;
  const wanted = weapons ? SEVERAL_TABLES : LEAST_WIDTH;
  const { innerHeight, innerWidth } = window;
  if (clientWidth >= wanted || innerHeight >= Math.min(LOW_WINDOW, innerWidth)) return;
  const width = wanted + offsetWidth - clientWidth;
  const scale = offsetWidth / width;
  style.setProperty('--width', `${width}px`);
  style.setProperty('--height', `${offsetHeight / scale}px`);
  style.setProperty('--scale', `${scale}`);
  panel.classList.add('shrunk');
}

/** Lays the sheet out so wide that it fills its viewport when it is scaled down to the viewport's height. */
export function fitSheet(): void {
  const viewport = element('referenceViewport');
  const sheet = element('referenceSheet');
  const width = viewport.clientWidth;
  const height = viewport.clientHeight - 2;
  if (viewport.offsetWidth < 3 || viewport.offsetHeight < 3) return;
  sheet.style.transform = '';
  const layOut = (scale: number) => {
    sheet.style.width = `${width / scale}px`;
  };
  const scale = largestScale((candidate) => {
    layOut(candidate);
    return sheet.scrollHeight * candidate <= height;
  });
  layOut(scale);
  sheet.style.transform = scale === 1 ? '' : `scale(${scale})`;
}

/** The largest scale up to 1 that fits, or the smallest of all. */
export function largestScale(fits: (scale: number) => boolean): number {
  if (fits(1)) return 1;
  let fitting = SMALLEST;
  let tooLarge = 1;
  for (let pass = 2; pass <= PASSES; pass++) {
    const candidate = (fitting + tooLarge) / 2;
    if (fits(candidate)) fitting = candidate;
    else tooLarge = candidate;
  }
  return fitting;
}
