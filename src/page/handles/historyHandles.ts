import type { BattleModel } from '../../battle/battleModel';
import type { BattleState } from '../../records/battleTypes';
import type { RecordedCamera } from '../../view/camera/cameraTypes';

export type ReplayCameraMode = 'free' | 'original' | 'event' | 'map';

/** What the library of recordings may do with the page. */
export interface HistoryBridge {
  readonly model: BattleModel;
  state(): BattleState;
  /** The camera record that every recorded frame keeps. */
  camera(state: BattleState): RecordedCamera;
  paused(): boolean;
  pause(value: boolean): void;
  wake(): void;
  /** Tells the player that something went wrong. */
  report(message: string): void;
  fogChanged(): void;
  enter(replay: BattleState, wasPaused: boolean): void;
  leave(): void;
  /** The replay jumped. */
  seeked(): void;
  pose(camera: RecordedCamera): void;
  mode(value: ReplayCameraMode): void;
}

/** Records every battle. Calls return at once; a failure stops only that recording. */
export interface BattleRecorder {
  sample(state: BattleState, force?: boolean): void;
  suspend(state: BattleState): void;
  resume(state: BattleState): void;
  finish(state: BattleState): void;
}

export interface HistoryUIHandle {
  readonly archive: BattleRecorder;
  /** Set while a replay is shown. */
  readonly player: object | null;
  open(): void;
  tick(seconds: number): void;
  /** Ends the replay on screen and brings the battle behind it back. */
  leaveReplay(): void;
}
