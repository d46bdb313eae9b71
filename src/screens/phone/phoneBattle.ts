import type { Phase } from '../../records/battleTypes';

/** What the controls of a phone do with the battle on display. */
export interface PhoneBattle {
  getPhase(): Phase;
  /** Turns the 3D view by the way of a finger, in pixels. */
  rotateTouch(dx: number, dy: number): void;
  stopBombardment(type: string): void;
}
