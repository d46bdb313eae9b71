import { configure } from './configureMachine';
import { exposure } from './exposure';
import { formationPace } from './formationPace';
import { DOG, DRONE, SPECIAL, spec } from './machineCatalogue';
import { home } from './machineRoutes';
import { patrolTargets } from './machineTargets';
import { tick } from './machineTick';
import { intercept } from './shieldIntercept';

export const OrvaneRiVoModern = {
  SPECIAL,
  DOG,
  DRONE,
  spec,
  configure,
  exposure,
  tick,
  intercept,
  home,
  patrolTargets,
  formationPace,
};
