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
import { birth, profileFor, rosterNumber } from './loadout/actorPersonalisation';
import {
  cleanFaction,
  cleanIcon,
  cleanOfficers,
  cleanPaint,
  cleanSignals,
  completeFaction,
  sanitize,
} from './loadout/cleanLoadout';
import { factionRoster } from './loadout/factionRoster';
import { patternIndex } from './loadout/paintPattern';
import { regimentTactic } from './loadout/regimentTactic';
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
} from './loadout/tacticTables';
import { unitChoice } from './loadout/unitChoice';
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
} from './loadout/unitTables';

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
