import type { RenderOptions } from '../renderOptions';

/** What kind of device this is, and the shell that a phone puts around the battle. */
export interface DeviceProfile {
  /** Phones and tablets; a desktop has none of the operations but the first. */
  enabled: boolean;
  /** A tablet found by its touch screen, not one that an app has told about. */
  tablet?: boolean;
  compatibilityTier?: 'full' | 'legacy';
  performanceTier?: 'very-old' | 'full';
  /** On a phone one of these three is true. */
  veryOld?: boolean;
  constrainedFull?: boolean;
  qualityDefault?: boolean;
  /** The app around the page went to the background. */
  paused: boolean;
  /** Least ms between two pictures. */
  renderInterval: number;
  /** Most pixels of the screen for one of the page. */
  pixelRatio: number;
  reducedEffects?: boolean;
  applyRendering?(options: Partial<RenderOptions>): void;

  /** The dial of actions in the corner. It hides after a while, and other controls with it. */
  actions?: HTMLElement;
  showActions?(): void;
  hideActions?(): void;
  /** Answers whether it was shown before. */
  toggleActions?(): boolean;
  /** Nothing hides while one of the controls is being moved. */
  setActionDrag?(active: boolean): void;
  /** A point of the map is being chosen. */
  aiming?: boolean;
  setAiming?(active: boolean): void;
  closeMenus?(): void;
  /** The phone's way back. */
  back?(): void;
}
