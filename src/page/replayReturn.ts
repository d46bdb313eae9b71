import type { BattleState } from '../battle/state/battleTypes';
import type { ViewState } from '../map/view/viewState';
import type { CameraSnapshot } from '../view3d/camera/cameraTypes';

/** The battle that waits behind a replay, and how the page stood when the replay took its place. */
export interface ReplayReturn
  extends Pick<
    ViewState,
    'openingCamera' | 'openingAutoAt' | 'battleViewStarted' | 'autoEventsCancelled' | 'manualEventFollow'
  > {
  state: BattleState;
  battleQuiet: boolean;
  paused: boolean;
  camera: CameraSnapshot;
  resultPresented: boolean;
  eventFollow: boolean;
  /** Ids of the dialogs that were open. */
  dialogs: string[];
}
