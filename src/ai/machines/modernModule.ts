/*
 * Gathers the machines' functions and tables in one object, partly under shorter names such as
 * tick for tickMachines, so that callers can reach them in one place.
 */
import { configureMachine } from './configureMachine';
import { exposure } from './exposure';
import { formationPace } from './formationPace';
import { DOG, DRONE, SPECIAL, spec } from './machineCatalogue';
import { home } from './machineRoutes';
import { patrolTargets } from './machineTargets';
import { tickMachines } from './machineTick';
import { interceptingShield } from './shieldIntercept';

export const OrvaneRiVoModern = {
  SPECIAL,
  DOG,
  DRONE,
  spec,
  configure: configureMachine,
  exposure,
  tick: tickMachines,
  intercept: interceptingShield,
  home,
  patrolTargets,
  formationPace,
};
