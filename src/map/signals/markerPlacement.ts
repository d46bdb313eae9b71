import { element } from '../../page/pageElements';
import type { BattlePage } from '../../page/pageState';
import { hide } from '../../page/writeChanges';

/** Shows the first point of an arrow or a front line that is being placed; runs in every frame. */
export function updateMarkerPoint({ markerDraft, camera }: BattlePage): void {
  const point = element('markerDraftPoint');
  const place = markerDraft && camera.screen(markerDraft.x, markerDraft.y);
  const shown = place?.visible === true;
  hide(point, !shown);
  if (!shown) return;
  point.style.left = `${place.x}px`;
  point.style.top = `${place.y}px`;
}

export function endMarkerPlacement(): void {
  const { classList } = document.body;
  if (!classList.contains('marker-placement')) return;
  classList.remove('marker-placement');
  element('cancelMarker').hidden = true;
  element('markerDraftPoint').hidden = true;
  globalThis.OrvaneRiVoMobile?.setAiming?.(false);
}
