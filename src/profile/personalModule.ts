import { birth, profileFor, rosterNumber } from '../rules/loadout/actorPersonalisation';
import {
  cleanFaction,
  cleanIcon,
  cleanOfficers,
  cleanPaint,
  cleanSignals,
  completeFaction,
  sanitize,
} from '../rules/loadout/cleanLoadout';
import { factionRoster } from '../rules/loadout/factionRoster';
import { patternIndex } from '../rules/loadout/paintPattern';
import { regimentTactic } from '../rules/loadout/regimentTactic';
import {
  categories,
  conditions,
  defaults,
  officerLevelPrices,
  officerRanks,
  officerStrategies,
  positions,
  slotKey,
  tacticOrder,
  tactics,
} from '../rules/loadout/tacticTables';
import { unitChoice } from '../rules/loadout/unitChoice';
import {
  accessories,
  armor,
  factionKey,
  factionRoles,
  factions,
  infantry,
  modern,
  patterns,
  prices,
} from '../rules/loadout/unitTables';
import { KEY } from './account/accountTransaction';
import { createAccount } from './account/terminalAccount';
import { careerScores, careerStats, combatRating } from './career/careerRecord';
import {
  careerMedals,
  careerRanks,
  careerThreshold,
  decorationSlots,
  decorations,
} from './career/careerTables';

/** What pages and the battle worker know as `OrvaneRiVoPersonal`. */
export const personalModule = {
  KEY,
  createAccount,
  prices,
  categories,
  positions,
  conditions,
  tactics,
  tacticOrder,
  defaults,
  officerStrategies,
  officerRanks,
  officerLevelPrices,
  factions,
  armor,
  infantry,
  modern,
  patterns,
  accessories,
  factionKey,
  slotKey,
  factionRoles,
  cleanIcon,
  cleanFaction,
  completeFaction,
  cleanOfficers,
  cleanSignals,
  cleanPaint,
  unitChoice,
  sanitize,
  factionRoster,
  regimentTactic,
  patternIndex,
  careerRanks,
  careerMedals,
  careerStats,
  careerScores,
  careerThreshold,
  combatRating,
  decorations,
  decorationSlots,
  profileFor,
  rosterNumber,
  birth,
};
