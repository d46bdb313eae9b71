import type { SpaceScreen } from './spaceControls';

/** Radians for each pixel, and to either side at most. */
const TURN = 0.003;
const FARTHEST = 0.45;
/** Pixels up to which a press chooses a cell. */
const STEADY = 5;

/** Turns the room with a drag, and chooses the cell that is pressed. */
export function turnSpace({ space, view }: SpaceScreen, changed: () => void): void {
  const { canvas } = view;
  let press: { x: number; angle: number } | null = null;
  canvas.addEventListener('pointerdown', ({ clientX, pointerId }) => {
    press = { x: clientX, angle: space.angle };
    canvas.setPointerCapture(pointerId);
  });
  canvas.addEventListener('pointermove', ({ clientX }) => {
    if (!press) return;
    const angle = press.angle + (clientX - press.x) * TURN;
    space.angle = Math.min(FARTHEST, Math.max(-FARTHEST, angle));
    view.draw();
  });
  canvas.addEventListener('pointerup', ({ clientX, offsetX, offsetY }) => {
    const isSteady = press !== null && Math.abs(clientX - press.x) < STEADY;
    press = null;
    if (!isSteady || space.inside) return;
    space.selected = view.pick(offsetX, offsetY) ?? space.selected;
    changed();
  });
  canvas.addEventListener('pointercancel', () => {
    press = null;
  });
}
