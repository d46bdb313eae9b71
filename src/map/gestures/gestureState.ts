import type { Point } from '../../battle/state/battleTypes';
import type { MapMarker } from '../markers/mapMarkers';
import type { MarkerEntry } from '../signals/signalState';

export interface BadgeChoice {
  formation?: string;
  rocket?: string;
}

/** One pointer on the map, in pixels of the map shell. */
export interface Drag extends Point {
  start: Point;
  button: number;
  pointerType: string;
  badge: BadgeChoice | null;
}

/** Two pointers. Radians and pixels. */
export interface Pinch {
  dx: number;
  dy: number;
  distance: number;
  angle: number;
  mid: Point;
  mode: 'slide' | 'transform' | null;
  intent: 'zoom' | 'rotate' | null;
  startDistance: number;
  startZoom: number;
  startedOverview: boolean;
  returnedOverview: boolean;
  rotation: number;
}

/** A marker of the player's own under his finger. */
export interface MarkerGesture {
  entry: MarkerEntry;
  before: MapMarker;
  start: Point;
  pointerId: number;
  active: boolean;
  moved: boolean;
  mode: 'rotate' | 'move';
}

export interface GestureState {
  /** Pointers down on the map, in the order of their presses. While there is one, the page keeps drawing. */
  pointers: Map<number, Point>;
  drag: Drag | null;
  pinch: Pinch | null;
  gestureMoved: boolean;
  previousTap: (Point & { time: number }) | null;
  pinchFrame: number;
  markerGesture: MarkerGesture | null;
}

export function gestureState(): GestureState {
  return {
    pointers: new Map(),
    drag: null,
    pinch: null,
    gestureMoved: false,
    previousTap: null,
    pinchFrame: 0,
    markerGesture: null,
  };
}
