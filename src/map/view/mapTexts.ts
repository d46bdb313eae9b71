import { setAttr } from '../../page/writeChanges';

/** Pixels per world unit. Below these a laboratory has room for no more than its name, and names would be specks. */
export const COMPACT_SCALE = 0.6;
const READABLE_SCALE = 0.55;

/** Keeps the texts of the drawn map readable: they live in world units and would shrink with it. */
export function fitMapTexts(world: SVGGElement, scale: number): void {
  const display = scale < READABLE_SCALE ? 'none' : '';
  for (const text of world.querySelectorAll<SVGTextElement>('#terrain text')) text.style.display = display;

  const fontSize = `${Math.max(15, 11 / scale)}px`;
  for (const text of world.querySelectorAll<SVGTextElement>('.lab-label, .depot text')) {
    text.style.fontSize = fontSize;
  }
  const labelY = Math.max(52, 28 / scale);
  for (const label of world.querySelectorAll('.lab-label')) setAttr(label, 'y', labelY);
  const shapeScale = `scale(${Math.max(1, 0.4 / scale)})`;
  for (const shape of world.querySelectorAll('.lab-shape')) setAttr(shape, 'transform', shapeScale);
}
