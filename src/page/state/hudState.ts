import type { BattleState } from '../../records/battleTypes';

/** What the readouts remember between two passes. Page times in ms. */
export interface HudState {
  /** The next frame refreshes the readouts. */
  readoutsDue: boolean;
  supplyNoticeState: BattleState | null;
  supplyNoticeBatch: number;
  cleanupCueTimer: ReturnType<typeof setTimeout> | undefined;
  /** 0 while the battle runs smoothly. */
  localStutterSince: number;
  performanceWarningIssued: boolean;
  qualityChangedAt: number;
  qualityStableSince: number;
}

export function hudState(): HudState {
  return {
    readoutsDue: false,
    supplyNoticeState: null,
    supplyNoticeBatch: -1,
    cleanupCueTimer: undefined,
    localStutterSince: 0,
    performanceWarningIssued: false,
    qualityChangedAt: 0,
    qualityStableSince: 0,
  };
}
