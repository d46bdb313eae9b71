/** A finger that moves a panel. */
export interface Drag {
  panel: string;
  /** px it has gone. */
  dx: number;
  dy: number;
  /** ms since it came down. */
  elapsed: number;
}

/** -1: the next panel comes from the right, and this one leaves to the left. */
export type Direction = -1 | 1;

/** Where each panel may be pushed, from the first to the last. */
const WAYS: Readonly<Record<string, readonly Direction[]>> = {
  launchDialog: [-1],
  deploymentDialog: [-1, 1],
  gameLobbyDialog: [1],
  offlineWorld: [1],
};
/** Of its way that a panel follows where it can't go. */
const RUBBER = 0.18;
/** How much a swipe must be wider than high. */
const SLOPE = 1.12;

export const PANELS = Object.keys(WAYS);

/** What a finger means that has only just moved. */
export function recognise(dx: number, dy: number): 'swipe' | 'scroll' | 'unclear' {
  const [wide, high] = [Math.abs(dx), Math.abs(dy)];
  if (high > 9 && high > 1.15 * wide) return 'scroll';
  return wide < 6 || wide < SLOPE * high ? 'unclear' : 'swipe';
}

/** px by which the panel follows the finger. */
export function offsetOf({ panel, dx }: Pick<Drag, 'panel' | 'dx'>): number {
  return mayGo(panel, dx) ? dx : RUBBER * dx;
}

/** Whether a recognised swipe that ends here leads on: it went far, or it was quick. */
export function leadsOn({ panel, dx, dy, elapsed }: Drag, width: number): boolean {
  const way = Math.abs(dx);
  const isFar = way >= Math.max(28, Math.min(54, 0.08 * width));
  const isFlick = way >= 20 && way / Math.max(1, elapsed) >= 0.32;
  return (isFar || isFlick) && way >= SLOPE * Math.abs(dy) && mayGo(panel, dx);
}

function mayGo(panel: string, dx: number): boolean {
  return WAYS[panel]?.includes(dx < 0 ? -1 : 1) === true;
}
