import { viewport } from './liftedButton';
import { type Area, limitSlide } from './screenAxes';

/** Half a side of the square around the dial's middle that always stays on the screen. */
const GRIP = 16;
const OFFSETS = ['--dial-drag-x', '--dial-drag-y'];

/** The whole action dial of a phone, held by a finger. */
export interface DialGrip {
  dial: HTMLElement;
  /** Around the square and all keys. */
  bounds: { left: number; right: number; top: number; bottom: number };
  screen: Area;
  hand: string | undefined;
  /** Offsets at the grip. */
  x: number;
  y: number;
}

let moved: DialGrip | null = null;

export function gripDial(dial: HTMLElement): DialGrip {
  const { left, top, width, height } = dial.getBoundingClientRect();
  const x = left + width / 2;
  const y = top + height / 2;
  const bounds = { left: x - GRIP, right: x + GRIP, top: y - GRIP, bottom: y + GRIP };
  for (const key of dial.querySelectorAll('button')) {
    const box = key.getBoundingClientRect();
    if (box.width === 0 || box.height === 0) continue;
    bounds.left = Math.min(bounds.left, box.left);
    bounds.right = Math.max(bounds.right, box.right);
    bounds.top = Math.min(bounds.top, box.top);
    bounds.bottom = Math.max(bounds.bottom, box.bottom);
  }
  const [offsetX, offsetY] = OFFSETS.map((name) => Number.parseFloat(dial.style.getPropertyValue(name)) || 0);
  return { dial, bounds, screen: viewport(), hand: hand(), x: offsetX, y: offsetY };
}

/** Moves the dial from where it was gripped, until a key or the square touches an edge. */
export function slideDial(grip: DialGrip, dx: number, dy: number): void {
  const { dial, bounds, screen } = grip;
  const x = grip.x + limitSlide(dx, bounds.left, bounds.right, screen.width);
  const y = grip.y + limitSlide(dy, bounds.top, bounds.bottom, screen.height);
  dial.style.setProperty(OFFSETS[0], `${x}px`);
  dial.style.setProperty(OFFSETS[1], `${y}px`);
  moved = grip;
}

/** Whether the screen is as large, and the dial in the same hand, as when it was gripped. */
export function isSameLayout({ screen, hand: held }: DialGrip): boolean {
  const { width, height } = viewport();
  return screen.width === width && screen.height === height && held === hand();
}

/** A place that was chosen for another layout means nothing in this one. */
export function settleDial(): void {
  if (!moved || isSameLayout(moved)) return;
  for (const name of OFFSETS) moved.dial.style.removeProperty(name);
  moved = null;
}

function hand(): string | undefined {
  return document.documentElement.dataset.mobileHand;
}
