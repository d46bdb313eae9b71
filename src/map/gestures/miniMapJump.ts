import type { BattlePage } from '../../page/pageState';
import { interruptOpening, viewChanged } from '../view/cameraOwnership';

/** The mini map is drawn in world units, so its own coordinates are places on the battlefield. */
export function jumpOnMiniMap(page: BattlePage, miniMap: SVGSVGElement, event: PointerEvent): void {
  event.preventDefault();
  interruptOpening(page);
  const toScreen = miniMap.getScreenCTM();
  if (page.manualEventFollow || !toScreen) return;
  const { x, y } = new DOMPoint(event.clientX, event.clientY).matrixTransform(toScreen.inverse());
  page.camera.focus({ x, y }, page.camera.zoom);
  viewChanged(page);
}
