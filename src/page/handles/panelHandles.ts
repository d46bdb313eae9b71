/*
 * Sets the terms between the page and its panels, in types alone, so nothing of it remains at run
 * time. Control runs both ways: through a bridge or mount options a panel reads the battle and
 * asks for changes, and through the handles the page refreshes, opens or resets the panel. The
 * deployment types are only passed on.
 */
import type { BattleModel } from '../../battle/battleModel';
import type {
  BattleState,
  CollisionMode,
  NavigationProfile,
  PersonalProfile,
} from '../../records/battleTypes';
import type { RenderOptions } from '../renderOptions';
import type { RenderCapabilities, SoundHandle } from './sceneHandles';

export type {
  DeploymentPreferences,
  SetupHandle,
  SetupMountOptions,
} from './deploymentTypes';

export type CleanKind = 'all' | 'expired' | 'navigation' | 'sprites' | 'effects' | 'renderer';
export type ThreeMode = 'normal' | 'auto' | 'off';

/** What the performance panel may do with the page. */
export interface ControlsBridge {
  readonly options: RenderOptions;
  /** All kinds that the sound of this page knows. */
  readonly soundKinds: readonly string[];
  readonly audio: SoundHandle | null;
  is3D(): boolean;
  /**
   * The mode alone doesn't settle what is on screen: under 'auto' only `is3D` tells.
   */
  threeMode(): ThreeMode;
  set3DMode(mode: ThreeMode, focus?: boolean): void | Promise<void>;
  renderCapabilities(): RenderCapabilities;
  rendering(): void;
  wrecks(): void;
  detail(): void;
  material(value: RenderOptions['material']): void;
  fogColor(): void;
  collision(): CollisionMode;
  setCollision(value: CollisionMode): void;
  navigationProfile(): NavigationProfile;
  setNavigationProfile(profile: NavigationProfile, collision: CollisionMode): void;
  /**
   * Both keys are switches: `dangerRadius` too is true or false here, not a distance.
   */
  navigationTest(key: 'barracksPassThrough' | 'dangerRadius'): boolean;
  setNavigationTest(key: 'barracksPassThrough' | 'dangerRadius', value: boolean): void;
  /** Whether ground and buildings block the sight in the battle on display. */
  visibility?(): boolean;
  /**
   * Required, though its reader is optional: `visibility?.()` can give undefined, which must not
   * be taken for false.
   */
  setVisibility(value: boolean): void;
  shadows(value: RenderOptions['shadows']): void;
  notice(text: string): void;
  clearEffects(): void;
  clean(kind?: CleanKind): number;
}

export interface ControlsHandle {
  readonly options: RenderOptions;
  readonly bar: HTMLElement;
  restoreClean(): void;
  setPerformanceWarning(active: boolean): void;
  reset(): void;
}

export interface TacticalUIMountOptions {
  /**
   * Ask anew at each use: a replay can take the place of the battle on display, and a kept state
   * would then be the wrong one.
   */
  getState(): BattleState;
  model: BattleModel;
  /** The account has another loadout. */
  changed?(loadout: PersonalProfile): void;
}

export interface TacticalUIHandle {
  refresh(): void;
  readonly account: { loadout(): PersonalProfile };
}

export interface DebriefMountOptions {
  getState(): BattleState;
  restart(): void;
}

export interface DebriefHandle {
  open(referenceOnly?: boolean): void;
  reset(): void;
  render(): void;
  readonly active: boolean;
}
