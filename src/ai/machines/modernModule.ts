import type { BattleState } from '../../battle/state/battleTypes';
import type { ModernTickApi } from '../battleServices';
import { configure } from './configureMachine';
import { exposure } from './exposure';
import { formationPace } from './formationPace';
import { DOG, DRONE, SPECIAL, spec } from './machineCatalogue';
import { intercept } from './shieldIntercept';

export const OrvaneRiVoModern = {
  SPECIAL,
  DOG,
  DRONE,
  spec,
  configure,
  exposure,
  tick(_s: BattleState, _api: ModernTickApi): void {},
  intercept,
  formationPace,
};
