import { applyFrame } from './applyFrame';
import { Archive } from './archive';
import { FORMAT, MAX_FILE, MAX_RECORDING, RETAIN, VERSION } from './recordingTypes';
import { Player } from './replayPlayer';
import { PageStore } from './stores/pageStore';
import { removalRows } from './stores/retention';
import { validate } from './validateBattleFile';

export const OrvaneRiVoHistory = {
  Archive,
  Player,
  applyFrame,
  Store: PageStore,
  removalRows,
  validate,
  FORMAT,
  VERSION,
  MAX_FILE,
  MAX_RECORDING,
  RETAIN,
};
