/*
 * Takes a pointer event from browser coordinates to pixels of the map shell, and from there
 * through the camera to a place in the world, to tell whether it points at the battlefield.
 */
import { element } from '../../page/pageElements';
import type { BattlePage } from '../../page/pageState';
import type { Point } from '../../records/geometryTypes';
import { inside } from '../../rules/battlefield/battlefieldOutline';

/** Pixels of the map shell. */
export function localPoint(event: { clientX: number; clientY: number }): Point {
  const shell = element('mapShell').getBoundingClientRect();
  return { x: event.clientX - shell.left, y: event.clientY - shell.top };
}

export function pointerOnTerrain(page: BattlePage, event: PointerEvent): boolean {
  // A badge counts as terrain even where the ground behind it lies outside the outline.
  if (event.target instanceof Element && event.target.closest('.world-badge')) return true;
  const pointer = localPoint(event);
  const place = page.camera.world(pointer.x, pointer.y);
  return place !== null && inside(place.x, place.y);
}
