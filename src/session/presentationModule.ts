import { retainMobileFacing } from '../map/placement/facingPreview';
import { restorePlacementControls, shrinkPlacementDots } from '../map/placement/placementConfirmation';
import { createNetworkMotion } from '../network/motion/networkMotion';
import { fireAreaFrame } from '../page/presentation/fireAreaMarks';
import {
  copyActor,
  fogMask,
  fogObserver,
  fogOwn,
  fogTeam,
  fogTeams,
  visibilityContext,
  visibilityQuery,
} from '../page/presentation/fogViews';
import { openingPoints, openingPose } from '../page/presentation/openingTour';
import { placementContext } from '../page/presentation/placementContext';
import {
  computerName,
  formationHighlighted,
  liveFormations,
  reinforcementBase,
  supplyRemaining,
  teams,
  viewerBases,
} from '../page/presentation/viewerTeams';
import { worldTeam } from '../rules/worldTeam';

/** What pages know as `OrvaneRiVoNetworkPresentation`: a battle as one of its players sees it. */
export const presentationModule = {
  create: createNetworkMotion,
  fireAreaFrame,
  teams,
  computerName,
  liveFormations,
  formationHighlighted,
  openingPoints,
  openingPose,
  supplyRemaining,
  shrinkPlacementDots,
  restorePlacementControls,
  retainMobileFacing,
  worldTeam,
  fogMask,
  fogTeam,
  fogTeams,
  fogOwn,
  bases: viewerBases,
  placementContext,
  visibilityContext,
  visibilityQuery,
  reinforcementBase,
  copyActor,
  fogObserver,
};
