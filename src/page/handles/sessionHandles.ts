import type { BattleState, MapClickPlacement, Point } from '../../records/battleTypes';

export type Packet = { type: string } & Record<string, unknown>;

/** The connection to other players. Absent until the page has one; then `active` tells whether it is in use. */
export interface NetworkSessionApi {
  readonly active: boolean;
  readonly ready: boolean;
  tick(): void;
  getState(): Record<string, unknown>;
  open(source?: string, checked?: unknown): void;
  leaveBattle(): void;
  suspend(away: boolean): void;
  cancelEntry(): void;
  syncDeployment(): void;
  resumeLocal(access: Record<string, unknown>): void;
  replayLocal(access: Record<string, unknown>): void;
  forgetWorld(): void;
  canRematch(): boolean;
  rematch(progress: (text: string) => void): Promise<boolean>;
  clearSignal(markerId: string): void;
  /** Whether the packet was accepted for sending. */
  send(packet: Packet): boolean;
  order(
    state: BattleState,
    point: Point,
    placement?: MapClickPlacement,
  ): { kind: string } & Record<string, unknown>;
}

/** Eases actors between two received frames of a battle that is computed elsewhere. */
export interface NetworkMotion {
  tick(now: number): void;
  clear(): void;
  getPlaybackStats(): Record<string, unknown>;
}
