// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { BattleState, DangerZone, Point, Team } from '../../battle/state/battleTypes';
import type { ZoneFootprint } from '../../rules/battlefield/zoneFootprints';
import type { TacticalApi } from '../battleServices';

export const OrvaneRiVoTactics = {
  launched(): void {},
  impact(): void {},
  tick(): void {},
  zones(): DangerZone[] {
    return [];
  },
  obstacles(): ZoneFootprint[] {
    return [];
  },
  finish(): boolean {
    return false;
  },
  travelling(): boolean {
    return false;
  },
  shielded(): boolean {
    return false;
  },
  protectedLauncher(): boolean {
    return false;
  },
  spawn(s: BattleState, team: Team, api: TacticalApi): Point {
    return { ...api.BASES[team] };
  },
};
