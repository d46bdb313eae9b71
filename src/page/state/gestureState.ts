import type { Point } from '../../records/battleTypes';
import type { MapMarker } from '../../rules/markers/mapMarkers';
import type { MarkerEntry } from './signalState';

export interface BadgeChoice {
  formation?: string;
  rocket?: string;
}

/** One pointer on the map, in pixels of the map shell. */
export interface Drag extends Point {
  start: Point;
  /** 0 left, 1 middle, 2 right; fingers and pens count as left. */
  button: number;
  pointerType: string;
  badge: BadgeChoice | null;
  /** Its press has brought the controls back, and means nothing else. */
  restores?: boolean;
}

/** How two fingers lie: the vector from the first to the second, its length and angle, and the point between them. */
export interface TouchGeometry {
  dx: number;
  dy: number;
  distance: number;
  angle: number;
  mid: Point;
}

/** Two pointers, as they lay at the last step. Radians and pixels. */
export interface Pinch extends TouchGeometry {
  mode: 'slide' | 'transform' | null;
  intent: 'zoom' | 'rotate' | null;
  startDistance: number;
  startedOverview: boolean;
  /** The pinch has brought the whole map back; the rest of it means nothing. */
  returnedOverview: boolean;
  /** Turned by the fingers, and not yet by the view. */
  rotation: number;
}

/** A marker of the player's own under his finger. */
export interface MarkerGesture {
  entry: MarkerEntry;
  before: MapMarker;
  start: Point;
  /** The press in pixels. */
  pressed: Point;
  moved: boolean;
  mode: 'rotate' | 'move';
}

export interface GestureState {
  /** Pointers down on the map, in the order of their presses. While there is one, the page keeps drawing. */
  pointers: Map<number, Point>;
  drag: Drag | null;
  pinch: Pinch | null;
  /** The pointers did more than tap. */
  gestureMoved: boolean;
  previousTap: (Point & { time: number }) | null;
  pinchFrame: number;
  markerGesture: MarkerGesture | null;
  /** By id: markers as they were last sent in a shared battle. Until the server's echo the page shows the old place. */
  sentMarkers: Map<string, MapMarker>;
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
    sentMarkers: new Map(),
  };
}
