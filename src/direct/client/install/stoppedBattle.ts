import { createRecoveryPanel } from '../../../network/world/recoveryPanel';

export interface StoppedBattle {
  /** Lies over the last picture of a battle that a player has been lost from. */
  show(): void;
  hide(): void;
}

const WAY_ON = '有玩家离开或线路中断，战局停在这里。请返回大厅，等原来的玩家到齐后，由房主点“托管”继续。';

export function createStoppedBattle(toRooms: () => void): StoppedBattle {
  let panel: ReturnType<typeof createRecoveryPanel> | null = null;
  const hide = () => {
    panel?.remove();
    panel = null;
  };
  return {
    show() {
      hide();
      panel = createRecoveryPanel({ id: 'stoppedBattle', toLobby: toRooms, dismissed: hide });
      panel.show(WAY_ON);
    },
    hide,
  };
}
