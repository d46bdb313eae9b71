import { wake } from '../../page/pageActivity';
import type { BattlePage } from '../../page/pageState';
import type { MarkerGesture } from '../../page/state/gestureState';

/** The finger no longer holds a marker. Answers what it did with it. */
export function letGoOfMarker(page: BattlePage): MarkerGesture | null {
  const gesture = page.markerGesture;
  if (!gesture) return null;
  page.markerGesture = null;
  document.body.classList.remove('marker-editing');
  globalThis.OrvaneRiVoMobile?.setAiming?.(false);
  if (gesture.moved) page.gestureMoved = true;
  wake(page);
  return gesture;
}
