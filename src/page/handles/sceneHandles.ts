import type { Scene } from 'three';
import type { BattleState } from '../../records/battleTypes';
import type { ThemeProp } from '../../rules/battlefield/themeProps';
import type { Camera } from '../../view/camera/camera';
import type { CameraPose } from '../../view/camera/cameraTypes';
import type { RenderOptions } from '../renderOptions';
import type { Visible } from './visible';

export interface RenderCapabilities {
  webgl: number;
  samples: number[];
}

/** The instanced units of the 3D view. */
export interface SceneUnits {
  update(state: BattleState, visible: Visible, camera: Camera): void;
  reset(): void;
  effectEvents: unknown[];
  eventCursor: number;
  lastUpdate: unknown;
  batches: Map<string, { count: number }>;
}

/** The 3D view. Absent without WebGL and while the player has it switched off. */
export interface SceneHandle {
  readonly ready: boolean;
  readonly error?: string;
  readonly renderCapabilities: RenderCapabilities;
  /** Null on a device without WebGL 2. */
  readonly renderer: {
    getContext(): unknown;
    renderLists: { dispose(): void };
  } | null;
  readonly target: { samples: number } | null;
  readonly ground: { geometry: { attributes: { position?: { count: number } } } };
  readonly scene: Scene;
  readonly units: SceneUnits | null;
  readonly cinematic: {
    automated: boolean;
    cancel(): void;
    reset(): void;
    effects: { visible: boolean };
    layers: Iterable<{ mesh: { count: number } }>;
  } | null;
  readonly cloudAnimating: boolean;
  resolutionScale: number;
  suspended: boolean;
  modelsDirty: boolean;
  actorDirty: boolean;
  fogDirty: boolean;
  frozenUnitsState: BattleState | null;
  unitsViewStamp: string;
  /** Id of the last battle event that could shake the view. */
  effectCursor: number;
  /** A new picture of the ground was wanted while the flat map was shown. */
  pendingTextureForce: boolean;
  /** The battle whose first 3D view is prepared. */
  entryState: BattleState | null;
  /** Settled when the shader programs are ready, or can't be. Null before anybody prepares them. */
  readonly programPreparation: Promise<void> | null;
  readonly entryPreparation: Promise<void> | null;
  render(elapsed: number): void;
  updateEffects(state: BattleState, paused: boolean): void;
  updateFacilities(state: BattleState, visible: Visible): void;
  rebuildModels(state: BattleState, visible: Visible): void;
  resetEffects(cursor: number): void;
  refreshTexture(force?: boolean): void;
  /** Gets ready what the 3D view will show first, at this pose. */
  preloadEntry(state: BattleState, visible: Visible, pose: CameraPose): void;
  setMap(id: string, props: readonly ThemeProp[]): void;
  setRendering(options: RenderOptions): void;
  setShadowMode(mode: RenderOptions['shadows']): void;
  setSurface(material: RenderOptions['material']): void;
  /** The triangles laid on the drawn ground; none for what lies beside it. */
  drapeMarker(triangles: Float32Array): ArrayLike<number>;
  dispose(): void;
}

/** The sound of the battle. Absent while the page is being built. */
export interface SoundHandle {
  activate(): void;
  update(quiet: boolean): void;
  sleep(): void;
  /** Fades out. */
  stop(): void;
  reset(): void;
  setFocused(focused: boolean): void;
  unlock(): Promise<void>;
  masterVolume: number;
  setMasterVolume(volume: number): void;
  startCue(): void;
  markerCue(kind: string): void;
  activeCount(): number;
  cursor: number;
  readonly stats: Record<string, unknown>;
  readonly voices: { size?: number; length?: number };
  readonly audioTimer: unknown;
  disabledKinds: Set<string>;
  setKindEnabled(kind: string, enabled: boolean): void;
}
