import type { ActorList } from './battlePackets';

/** The lists that frames change, always gone through in this order. */
export const ACTOR_LISTS: readonly ActorList[] = [
  'units',
  'enemies',
  'scouts',
  'supportUnits',
  'autonomous',
  'airborneTeams',
];
