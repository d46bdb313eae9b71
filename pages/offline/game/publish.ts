// What hosts, tools and tests find on the page: the game's modules as globals, in the order in which they depend on
// each other. The modules themselves import each other directly. `src` reads a few of these where a room may not import
// the other one: lobby and direct play find the account here, and the battle page finds the lobby.
import { OrvaneRiVoTactics } from '../../../src/ai/danger/tacticsModule';
import { OrvaneRiVoAirshow as flyovers } from '../../../src/ai/flyovers/airshowModule';
import { OrvaneRiVoModern } from '../../../src/ai/machines/modernModule';
import { OrvaneRiVoOpponent } from '../../../src/ai/opponent/opponentModule';
import { OrvaneRiVoCoordination } from '../../../src/ai/squadSupport/coordinationModule';
import { OrvaneRiVoPersonalTactics } from '../../../src/ai/strategy/personalTacticsModule';
import { OrvaneRiVoDesignModel } from '../../../src/battle/battleModel';
import { OrvaneRiVoCombat } from '../../../src/battle/combatModule';
import { OrvaneRiVoMobileNavigation } from '../../../src/battle/motion/reservedNavigation';
import { OrvaneRiVoNetworkModel } from '../../../src/battle/players/networkModel';
import { OrvLegacyLobby, OrvLegacySpace } from '../../../src/lobby/lobbyModule';
import { surfaceMarkup } from '../../../src/map/art/themeGround';
import { preview } from '../../../src/map/art/themePreview';
import { QuickDefense } from '../../../src/map/orders/quickDefense';
import { OrderPlacement as OrvaneRiVoOrderPlacement } from '../../../src/map/placement/orderPlacement';
import { OrvaneRiVoLocalSide } from '../../../src/network/drill/localDrill';
import { OrvaneRiVoWire } from '../../../src/network/wire/wireModule';
import { mount as mountNetwork } from '../../../src/network/world/networkSession';
import { clearPanel, closePanel, openPanel } from '../../../src/page/panelDismiss';
import { showCareer } from '../../../src/profile/careerView/careerDialog';
import { cropRect } from '../../../src/profile/editor/iconCrop';
import { drawPaint } from '../../../src/profile/editor/paintRaster';
import { mountPersonalEditor } from '../../../src/profile/editor/personalEditor';
import { personalModule as personal } from '../../../src/profile/personalModule';
import { accountId, accountPanel, flushAccount, getAccount } from '../../../src/profile/platform/pageAccount';
import { autoEventReady, openingAutoDeadline } from '../../../src/profile/tactics/openingEvents';
import { mountTacticsPanel } from '../../../src/profile/tactics/regimentTacticsPanel';
import { OrvaneRiVoHistory } from '../../../src/replay/historyModule';
import { OrvaneRiVoHistoryUI } from '../../../src/replay/library/historyUIModule';
import { OrvaneRiVoMaps as themes } from '../../../src/rules/battlefield/mapsModule';
import { OrvaneRiVoTerrain } from '../../../src/rules/battlefield/terrainModule';
import { OrvaneRiVoZones } from '../../../src/rules/battlefield/zonesModule';
import {
  phoneRuntime as OrvaneRiVoMobilePhysics,
  desktopRuntime as OrvaneRiVoPhysics,
} from '../../../src/rules/collision/runtimes';
import { OrvaneRiVoSpatial } from '../../../src/rules/collision/spatialModule';
import { OrvaneRiVoDefense } from '../../../src/rules/formations/defenseModule';
import { OrvaneRiVoFormations } from '../../../src/rules/formations/formationsModule';
import { markersModule as OrvaneRiVoMarkers } from '../../../src/rules/markers/markersModule';
import { OrvaneRiVoNavigationTests } from '../../../src/rules/navigation/navigationTestsModule';
import { OrvaneRiVoSettings } from '../../../src/rules/settings/settingsModule';
import { OrvaneRiVoProjectiles } from '../../../src/rules/weapons/projectilesModule';
import { HOLD, JITTER, mountButtonDrag } from '../../../src/screens/drag/buttonDrag';
import { longPressFeedback } from '../../../src/screens/drag/longPressFeedback';
import { clampPoint } from '../../../src/screens/drag/screenAxes';
import { closeGuide, openGuide, resetGuide, startGuide } from '../../../src/screens/guide/beginnerGuide';
import { mountImmersiveMode } from '../../../src/screens/panels/immersiveMode';
import { mountPerformancePanel } from '../../../src/screens/performance/performancePanel';
import { mountReference } from '../../../src/screens/reference/referencePanel';
import { summary } from '../../../src/screens/reference/resultSentence';
import { FramePump } from '../../../src/session/frame/framePump';
import { Telemetry } from '../../../src/session/frame/telemetry';
import { Scheduler } from '../../../src/session/hosting/scheduler';
import { OrvaneRiVoDisplay } from '../../../src/session/hud/displayModule';
import { createMapArtModule } from '../../../src/session/mapArtModule';
import { presentationModule as OrvaneRiVoNetworkPresentation } from '../../../src/session/presentationModule';
import { OrvaneRiVoSetup } from '../../../src/session/setupModule';
import { AudioEngine as OrvaneRiVoAudio } from '../../../src/sound/audioEngine';
import { Camera as OrvaneRiVoCamera } from '../../../src/view/camera/camera';
import { OrvaneRiVoCameraDirector } from '../../../src/view/camera/cameraDirectorModule';
import { createSampler, sample } from '../../../src/view/defenseGuns';
import { drawOverview } from '../../../src/view/flyoverDrawing';
import { dispose } from '../../../src/view3d/decorations/disposeDecorations';
import { makeDecorations } from '../../../src/view3d/decorations/propDecorations';
import { OrvaneRiVoDiorama } from '../../../src/view3d/diorama/dioramaModule';
import { OrvaneRiVoGeology } from '../../../src/view3d/diorama/geologyModule';
import { OrvaneRiVoLowModels } from '../../../src/view3d/models/lowModels';
import { OrvaneRiVoMiniatures } from '../../../src/view3d/models/miniatures';
import { OrvaneRiVoPrototypeModels } from '../../../src/view3d/models/prototypeModels';
import { OrvaneRiVoAirlift } from '../../../src/view3d/overlays/airliftModule';
import { OrvaneRiVoCinematic } from '../../../src/view3d/overlays/cinematicModule';
import { OrvaneRiVoRendering } from '../../../src/view3d/scene/renderingModule';
import { Scene as OrvaneRiVoScene } from '../../../src/view3d/scene/scene';
import { Units as OrvaneRiVoUnits } from '../../../src/view3d/units/units';

/**
 * Each key becomes the name of a global, so renaming one breaks whoever reads it from the page.
 * Where a key stands alone, its import has to bring that very name, which is why some imports
 * carry an alias: `phoneRuntime` is published as `OrvaneRiVoMobilePhysics`. Entries with a spread
 * are new objects: `OrvaneRiVoMaps` holds the members of `themes` plus four more imports, and a
 * name listed after the spread wins over a member of the same name. `createMapArtModule()` runs
 * once, while this literal is evaluated, so all readers of `OrvaneRiVoArt` share its one result.
 */
const modules = {
  OrvaneRiVoSettings,
  OrvaneRiVoModern,
  OrvaneRiVoCombat,
  OrvaneRiVoZones,
  OrvaneRiVoTerrain,
  OrvaneRiVoFormations,
  OrvaneRiVoDefense,
  OrvaneRiVoMaps: { ...themes, dispose, makeDecorations, preview, surfaceMarkup },
  OrvaneRiVoSpatial,
  OrvaneRiVoPhysics,
  OrvaneRiVoMobilePhysics,
  OrvaneRiVoProjectiles,
  OrvaneRiVoNavigationTests,
  OrvaneRiVoMobileNavigation,
  OrvaneRiVoTactics,
  OrvaneRiVoPersonalTactics,
  OrvaneRiVoCoordination,
  OrvaneRiVoAirshow: { ...flyovers, drawOverview },
  OrvaneRiVoOpponent,
  OrvaneRiVoMarkers,
  OrvaneRiVoNetworkModel,
  OrvaneRiVoWire,
  OrvaneRiVoLocalSide,
  OrvaneRiVoPersonal: { ...personal, accountId, getAccount, flushAccount, accountPanel },
  OrvaneRiVoDesignModel,
  OrvaneRiVoCamera,
  OrvaneRiVoCameraDirector,
  OrvaneRiVoPrototypeModels,
  OrvaneRiVoMiniatures,
  OrvaneRiVoLowModels,
  OrvaneRiVoDefenseDisplay: { sample, create: createSampler },
  OrvaneRiVoUnits,
  OrvaneRiVoGeology,
  OrvaneRiVoDiorama,
  OrvaneRiVoAirlift,
  OrvaneRiVoCinematic,
  OrvaneRiVoRendering,
  OrvaneRiVoScene,
  OrvaneRiVoAudio,
  OrvaneRiVoRuntime: { FramePump, Telemetry },
  OrvaneRiVoHosting: { Scheduler },
  OrvaneRiVoArt: createMapArtModule(),
  OrvaneRiVoOrderPlacement,
  OrvaneRiVoNetworkPresentation,
  OrvaneRiVoNetwork: { mount: mountNetwork },
  OrvLegacyLobby,
  OrvLegacySpace,
  OrvPanelDismiss: { open: openPanel, clear: clearPanel, close: closePanel },
  OrvaneButtonDrag: { mount: mountButtonDrag, clampPoint, feedback: longPressFeedback, HOLD, JITTER },
  OrvaneRiVoControls: { mount: mountPerformancePanel },
  OrvaneRiVoSetup,
  OrvaneRiVoDebrief: { summary, mount: mountReference },
  OrvaneRiVoImmersive: { mount: mountImmersiveMode },
  OrvaneRiVoGuide: { start: startGuide, reset: resetGuide, open: openGuide, close: closeGuide },
  OrvaneRiVoTacticalUI: { mount: mountTacticsPanel, QuickDefense, openingAutoDeadline, autoEventReady },
  OrvaneRiVoPersonalUI: { mount: mountPersonalEditor, drawPaint, cropRect },
  OrvCareer: { show: showCareer },
  OrvaneRiVoDisplay,
  OrvaneRiVoHistory,
  OrvaneRiVoHistoryUI,
};

/**
 * Taken from the literal, so the type follows the table by itself: an entry added above is known
 * to typed readers at once, and one removed or reshaped fails their type check before it can fail
 * on the page. `OrvaneRiVoHosting`, for instance, gets the type of an object with the one member
 * `Scheduler`. A broad annotation on `modules` would lose this, since the entries would then have
 * only the types it names.
 */
export type PublishedModules = typeof modules;

/**
 * Allowed only because the imports and the export make this a module. The block is erased on
 * compiling and creates nothing: it promises the globals to the type checker whether or not the
 * assignment below has run. Code that reads `window.OrvaneRiVoWire` too early therefore still
 * passes the type check, but finds nothing published yet.
 */
declare global {
  // Merges with the `Window` of the DOM library, so an empty body is enough: the new members come
  // from `PublishedModules`. A key that `Window` already declares with an incompatible type makes
  // this line fail to compile. The names are typed as members of `window` only; a bare
  // `OrvaneRiVoWire` or `globalThis.OrvaneRiVoWire` needs a `var` declaration of its own, like the
  // one that `launcher.ts` has for `orvPlatformStatus`.
  interface Window extends PublishedModules {}
}

// Importing this module for its side effect, as `page.ts` does before its other imports, puts the
// globals in place before `startPage` is called there. The modules imported above are evaluated
// earlier still, so they can count on these globals only in functions that run later, not while
// they load. References are copied, not objects: a change inside `window.OrvaneRiVoWire` also
// reaches the modules that import it, while assigning another value to that name does not. In
// `OrvaneRiVoMaps` and the other objects built in the table, a replaced member stays on the page's
// copy.
Object.assign(window, modules);
