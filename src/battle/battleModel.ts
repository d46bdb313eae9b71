/*
 * Gathers the functions, tables and rule modules of a battle into one object through which other
 * code reaches them. It keeps no battle itself: callers hold the state and hand it in. Nearly
 * everything is passed on as imported, a few under another name, such as `unlockEra` as `era` and
 * `reloadLauncher` as `rocketAmmo`. The exception is `network.start`, which reads `create` from
 * this table at the moment of the call and hands it on; since the options are spread after it, a
 * `create` given by the caller wins.
 */
import { OrvaneRiVoTactics } from '../ai/danger/tacticsModule';
import { OrvaneRiVoOpponent } from '../ai/opponent/opponentModule';
import type { BattleState, RosterMember } from '../records/battleTypes';
import { HEIGHT, WIDTH } from '../rules/battlefield/battlefieldLayout';
import { OrvaneRiVoTerrain } from '../rules/battlefield/terrainModule';
import { OrvaneRiVoFormations } from '../rules/formations/formationsModule';
import { markersModule } from '../rules/markers/markersModule';
import { OrvaneRiVoCombat } from './combatModule';
import { damageUnit } from './damage/damageUnit';
import { observeEvents } from './events/eventLog';
import { aimReady } from './fire/aiming';
import { orientUnits } from './fire/chooseTarget';
import { simulateUnknownAttack } from './fire/fixedContacts';
import { fireLabBatteries } from './fire/labGuns';
import { launch } from './fire/launchProjectile';
import { impactProjectile } from './fire/projectileImpact';
import { damageBase, updateCapture } from './match/barracksCapture';
import { advance, step, stepDelegated } from './match/battleStep';
import { displayName, evaluateMatch, finishDeparture, surrender } from './match/matchResult';
import {
  setCollisionMode,
  setNavigationProfile,
  setNavigationTest,
  setSightBlocking,
} from './motion/navigationSwitches';
import { assignOfficer, recallOfficers } from './officers/assignOfficer';
import { balanceOfficers } from './officers/balanceOfficers';
import { commanderSupport } from './officers/commanderSupport';
import { delegate, delegateOrders } from './officers/delegation';
import { applyPersonal } from './officers/personalProfiles';
import { start } from './opening/battleOpening';
import { setActiveEra, setCount } from './opening/formationGroups';
import { openingAssignments } from './opening/openingAssignments';
import { openingFacing, openingShape } from './opening/openingOrder';
import { mapClick } from './orders/mapClick';
import { issue, setMarchShape } from './orders/panelCommands';
import { redistribute } from './orders/redistributeForces';
import { network } from './players/networkModel';
import type { NetworkBattleSettings, NetworkStartOptions } from './players/startNetworkBattle';
import { callAirDrop, rechargeRecon, scatterPoints } from './recon/airDrops';
import { staffBlocked } from './recon/scoutPatrols';
import { reconnaissancePlan } from './recon/sectorPlan';
import { promoteReinforcement } from './reinforcement/joinFormation';
import { reinforce } from './reinforcement/waveClocks';
import { damageResearch, teamProgress } from './research/laboratories';
import { supplyAvailable, techReadiness } from './research/supplyEra';
import { unlockEra } from './research/unlockEra';
import { labVisionRange, observed, retainedVision, updateVision, visibilityQuery } from './sight/vision';
import { autonomousOrders } from './squads/companions';
import { pairEscorts } from './squads/escortPairing';
import { followEscorts } from './squads/followEscorts';
import { cleanup, dispose } from './state/battleCleanup';
import {
  ARTILLERY_RADIUS,
  BASES,
  CAPTURE_RADIUS,
  CAPTURE_SECONDS,
  COMMANDS,
  FACTIONS,
  FUTURE_COLORS,
  LAB_HEALTH,
  MINES,
  REINFORCEMENT_INTERVALS,
  RESEARCH_SECONDS,
  ROCKET_DURATION,
  ROCKET_RADIUS,
  ROCKET_RELOAD,
  ROCKET_ROUNDS,
  reinforcementInterval,
  SUPPORT_SPACING,
} from './state/battleTables';
import { checkpoint, restoreCheckpoint } from './state/checkpoint';
import { create } from './state/createBattle';
import {
  activeFormations,
  centroid,
  livingActors,
  opposingFaction,
  setContacts,
  stats,
} from './state/forces';
import { cancelInput } from './state/selection';
import { deployJointDefense } from './stations/jointDefenseLine';
import { formationPreview, jointPreview, selectFormation } from './stations/orderPreviews';
import { ordnanceStatus } from './support/ordnanceStatus';
import {
  reloadLauncher,
  requestRocketFire,
  selectRocket,
  startRocketSalvo,
  stopRocketFire,
} from './support/rocketLauncher';
import { supportDefense } from './support/supportDefense';
import { replenishSupport } from './support/supportSupply';

/**
 * Everything that the page, the recorder, hosts and workers do with a battle. Members are looked up at each
 * call, so that one can be wrapped: the recorder does so with `dispose`.
 */
export const OrvaneRiVoDesignModel = {
  network: {
    ...network,
    // The worker of a direct battle wraps `create`, so a shared battle too begins with the one of this table.
    start: (
      seed: number,
      settings: NetworkBattleSettings,
      roster: RosterMember[],
      options?: NetworkStartOptions,
    ): BattleState =>
      network.start(seed, settings, roster, { create: OrvaneRiVoDesignModel.create, ...options }),
  },
  applyPersonal,
  markers: markersModule,
  supplyAvailable,
  REINFORCEMENT_INTERVALS,
  reinforcementInterval,
  RESEARCH_SECONDS,
  labVisionRange,
  WIDTH,
  HEIGHT,
  BASES,
  MINES,
  COMMANDS,
  FACTIONS,
  displayName,
  finishDeparture,
  surrender,
  delegate,
  stepDelegated,
  setSightBlocking,
  setCollisionMode,
  setNavigationProfile,
  setNavigationTest,
  observeEvents,
  FUTURE_COLORS,
  SUPPORT_SPACING,
  ROCKET_DURATION,
  ROCKET_ROUNDS,
  ROCKET_RELOAD,
  ARTILLERY_RADIUS,
  ROCKET_RADIUS,
  LAB_HEALTH,
  CAPTURE_RADIUS,
  CAPTURE_SECONDS,
  create,
  checkpoint,
  restoreCheckpoint,
  start,
  setCount,
  setActiveEra,
  activeFormations,
  centroid,
  selectFormation,
  selectRocket,
  cancelInput,
  mapClick,
  openingShape,
  openingFacing,
  openingAssignments,
  issue,
  setMarchShape,
  formationPreview,
  jointPreview,
  promoteReinforcement,
  assignOfficer,
  balanceOfficers,
  delegateOrders,
  recallOfficers,
  commanderSupport,
  redistribute,
  reinforce,
  callAirDrop,
  rechargeRecon,
  scatterPoints,
  damageResearch,
  damageBase,
  teamProgress,
  era: unlockEra,
  setContacts,
  step,
  advance,
  stats,
  damageUnit,
  impactProjectile,
  orientUnits,
  simulateUnknownAttack,
  livingActors,
  pairEscorts,
  followEscorts,
  reconnaissancePlan,
  observed,
  updateVision,
  updateCapture,
  cleanup,
  dispose,
  evaluateMatch,
  staffBlocked,
  deployJointDefense,
  terrain: OrvaneRiVoTerrain,
  formationDesign: OrvaneRiVoFormations,
  combat: OrvaneRiVoCombat,
  opponent: OrvaneRiVoOpponent,
  rocketAmmo: reloadLauncher,
  startRocketSalvo,
  supportDefense,
  aimReady,
  replenishSupport,
  ordnanceStatus,
  autonomousOrders,
  techReadiness,
  opposingFaction,
  visibilityQuery,
  retainedVision,
  requestRocketFire,
  stopRocketFire,
  launch,
  fireLabBatteries,
  tactical: OrvaneRiVoTactics,
};

/**
 * Derived from the table, so that a member added, renamed or removed there changes the type
 * without a second list to maintain. Code that takes a `BattleModel` is then checked against the
 * real signatures, and whoever wraps or replaces a member has to keep the signature of the
 * original.
 */
export type BattleModel = typeof OrvaneRiVoDesignModel;
