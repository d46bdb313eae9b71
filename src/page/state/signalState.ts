import type { Mesh } from 'three';
import type { BattleState, Point, Team } from '../../records/battleTypes';
import type { MarkerColor, MarkerKind } from '../../rules/markers/mapMarkers';
import type { MarkerGeometry } from '../../rules/markers/markerShapes';

/** A marker as it comes from another player, from the commander or from the player himself. */
export interface MarkerRecord extends Point {
  kind: string;
  markerId?: string;
  endX?: number;
  endY?: number;
  angle?: number | null;
  color?: string;
  player?: string | null;
  /** The owner's world team. */
  team?: Team;
  from?: string;
  remove?: boolean;
}

/** A marker on display. */
export interface MarkerEntry extends Point {
  key: string;
  markerId: string;
  kind: MarkerKind;
  color: MarkerColor;
  endX?: number;
  endY?: number;
  angle?: number | null;
  player?: string | null;
  team?: Team;
  from?: string;
  /** Its pin. */
  element: HTMLElement;
  /** Page time in ms. */
  at: number;
  /** Signals have none. */
  geometry: MarkerGeometry | null;
  /** Hides the remove button that the pointer has left. */
  dismissTimer?: ReturnType<typeof setTimeout>;
  /** On the ground of the 3D view. */
  mesh?: Mesh | null;
}

export interface MarkerDraft extends Point {
  kind: MarkerKind;
  color: MarkerColor;
  endX?: number;
  endY?: number;
}

export interface ReconClickDot extends Point {
  at: number;
  element: HTMLElement;
}

/** The tactical markers, and the clean screen in which a map point is chosen. */
export interface SignalState {
  /** In the order in which they were made. */
  mapSignals: Map<string, MarkerEntry>;
  mapSignalRevision: number;
  /** The kind being placed. */
  networkSignal: MarkerKind | null;
  /** The first point of an arrow or a front line that is being placed. */
  markerDraft: MarkerDraft | null;
  /** The marker whose editor is open. */
  editingMarker: string | null;
  markerEditFadeTimer: ReturnType<typeof setTimeout> | undefined;
  /** The battle whose markers are shown: its room, or else the battle itself. */
  signalBattle: string | BattleState | null;
  reconClickDots: ReconClickDot[];
  cleanView: boolean;
  /** The screen is clean for a command that asks for a point, or has just got it. */
  commandCleanHold: boolean;
  /** The group of controls that was touched last. */
  frontInteraction: HTMLElement | null;
}

export function signalState(): SignalState {
  return {
    mapSignals: new Map(),
    mapSignalRevision: 0,
    networkSignal: null,
    markerDraft: null,
    editingMarker: null,
    markerEditFadeTimer: undefined,
    signalBattle: null,
    reconClickDots: [],
    cleanView: false,
    commandCleanHold: false,
    frontInteraction: null,
  };
}
