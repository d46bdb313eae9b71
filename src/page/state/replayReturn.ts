import type { BattleState } from '../../records/battleTypes';
import type { CameraSnapshot } from '../../view/camera/cameraTypes';
import type { ViewState } from './viewState';

/** The battle that waits behind a replay, and how the page stood when the replay took its place. */
export interface ReplayReturn
  extends Pick<
    ViewState,
    | 'openingCamera'
    | 'openingAutoAt'
    | 'battleViewStarted'
    | 'autoEventsCancelled'
    | 'manualEventFollow'
    | 'mapReturn'
    | 'cameraReturn'
    | 'latestEvent'
  > {
  state: BattleState;
  battleQuiet: boolean;
  paused: boolean;
  camera: CameraSnapshot;
  resultPresented: boolean;
  eventFollow: boolean;
  /** The panel of the factions lay over the battle. */
  compared: boolean;
  /** Ids of the dialogs that were open. */
  dialogs: string[];
}
