// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { OpponentApi, PersonalTacticalApi, TacticalApi } from '../ai/battleServices';

export function opponentApi(): OpponentApi {
  throw new Error('not built yet: opponentApi');
}

export function tacticalApi(): TacticalApi {
  throw new Error('not built yet: tacticalApi');
}

export function personalTacticalApi(): PersonalTacticalApi {
  throw new Error('not built yet: personalTacticalApi');
}
