// What hosts, tools and tests find on the page: the game's modules as globals, in the order in which they depend on
// each other. The modules themselves import each other directly; nothing in `src` reads these for its own work.
import { markersModule as OrvaneRiVoMarkers } from '../../../src/map/markers/markersModule';
import { personalModule as OrvaneRiVoPersonal } from '../../../src/profile/personalModule';
import { OrvaneRiVoTerrain } from '../../../src/rules/battlefield/terrainModule';
import { OrvaneRiVoZones } from '../../../src/rules/battlefield/zonesModule';
import { OrvaneRiVoSpatial } from '../../../src/rules/collision/spatialModule';
import { OrvaneRiVoDefense } from '../../../src/rules/formations/defenseModule';
import { OrvaneRiVoFormations } from '../../../src/rules/formations/formationsModule';
import { OrvaneRiVoSettings } from '../../../src/rules/settings/settingsModule';
import { OrvaneRiVoProjectiles } from '../../../src/rules/weapons/projectilesModule';

const modules = {
  OrvaneRiVoSettings,
  OrvaneRiVoZones,
  OrvaneRiVoTerrain,
  OrvaneRiVoFormations,
  OrvaneRiVoDefense,
  OrvaneRiVoSpatial,
  OrvaneRiVoProjectiles,
  OrvaneRiVoMarkers,
  OrvaneRiVoPersonal,
};

export type PublishedModules = typeof modules;

declare global {
  interface Window extends PublishedModules {}
}

Object.assign(window, modules);
