/*
 * Publishes functions and accessors on the global object through which code outside the modules
 * can read the page and steer a few things. The functions close over the one page record and
 * compute their answers on each call, so nothing has to be refreshed. Conversions and touch
 * rotation go to the camera; the record builders gather values from rendering, sound, network and
 * hosting into plain objects.
 */
import { stats } from '../../battle/state/forces';
import { rocketMarkerOpacity } from '../../map/orders/rocketAreaMarks';
import { cameraInput } from '../../map/view/cameraOwnership';
import { leaveOverview } from '../../map/view/viewControls';
import { markerOpacity } from '../../page/fullView';
import { redrawView, wake } from '../../page/pageActivity';
import { element } from '../../page/pageElements';
import type { BattlePage } from '../../page/pageState';
import type { BattleState, Phase, Point } from '../../records/battleTypes';
import { hostList } from '../hosting/hostedBattles';
import { OrvaneRiVoDisplay } from '../hud/displayModule';
import { stopBombardment } from './stopBombardment';

/** Degrees for each pixel that a finger moves in the rotation zone of a phone. */
const TURN = 0.171;
/**
 * Same unit as TURN, for movement up and down: 10 pixels tilt the camera by 2.07 degrees.
 */
const TILT = 0.207;

/** What the phone shell, the host and tools may ask of the page, in page pixels and degrees. */
function windowInterface(page: BattlePage) {
  return {
    kind: 'single_player_combat_validation',
    // True if at least one hosted battle is running or the direct client is active; either is
    // enough.
    hasBackgroundHost: () =>
      Boolean(page.hosting?.running.length || globalThis.OrvDirectGame?.direct?.client?.active),
    worldToScreen: (x: number, y: number) => worldToScreen(page, x, y),
    screenToWorld: (x: number, y: number) => screenToWorld(page, x, y),
    // A copy by way of JSON, so the caller cannot change the battle through it. What JSON does not
    // know is lost: undefined fields disappear, infinite numbers become null and a Map becomes an
    // empty object.
    getState: (): BattleState => JSON.parse(JSON.stringify(page.state)),
    getStats: () => stats(page.state),
    getPhase: (): Phase => page.state.phase,
    getPresentation: () => presentationRecord(page),
    getView: () => viewRecord(page),
    stopBombardment: (type: string) => stopBombardment(page, type),
    rotateTouch: (dx: number, dy: number) => rotateTouch(page, dx, dy),
  };
}

/**
 * Derived from the function, so the type follows whenever a member is added or changed there.
 */
export type DesignInterface = ReturnType<typeof windowInterface>;

declare global {
  // Has to be var: only that makes the name a typed property of globalThis, which let and const do
  // not.
  var orvaneRiVoDesign: DesignInterface | undefined;
  var getOrvaneRiVoLobbyState: (() => Record<string, unknown>) | undefined;
}

export function publishInterface(page: BattlePage): void {
  shareField(page, 'flashFormation', OrvaneRiVoDisplay, 'flashFormation');
  shareField(page, 'keptForRoom', globalThis, 'orvHosting');
  // Gives the 'disconnected' record both before the lobby is mounted and when the lobby has no
  // state to give, so callers get an object either way.
  globalThis.getOrvaneRiVoLobbyState = () => page.lobbyUI?.getState() ?? { status: 'disconnected' };
  globalThis.orvaneRiVoDesign = windowInterface(page);
}

/** A value that pages read and set under a name of theirs, while it stands in the page's record. */
function shareField(page: BattlePage, field: keyof BattlePage, holder: object, name: string): void {
  // An accessor and not a copied value: reads and writes under the outside name go straight to the
  // page's field, and both sides agree at all times. Being configurable, it can be defined anew
  // for another page, where a second definition would otherwise throw.
  Object.defineProperty(holder, name, {
    get: () => page[field],
    set: (value) => Object.assign(page, { [field]: value }),
    configurable: true,
    enumerable: true,
  });
}

/**
 * The camera counts from the corner of the map, the caller from the corner of the page, so the
 * shell's offset is added. With the shell at left 40, a camera x of 100 becomes 140. The offset is
 * measured on each call because the layout may move.
 */
function worldToScreen(page: BattlePage, x: number, y: number): Point & { visible: boolean } {
  const shell = element('mapShell').getBoundingClientRect();
  const point = page.camera.screen(x, y);
  return { x: point.x + shell.left, y: point.y + shell.top, visible: point.visible };
}

function screenToWorld(page: BattlePage, x: number, y: number): Point | null {
  const shell = element('mapShell').getBoundingClientRect();
  // The reverse of worldToScreen: the offset is taken off before the camera is asked, so 140
  // becomes 100 again. The result can be null, which callers must expect.
  return page.camera.world(x - shell.left, y - shell.top);
}

function rotateTouch(page: BattlePage, dx: number, dy: number): void {
  // A movement of nothing must not leave the overview or count as camera input, so it ends here,
  // as does a page without 3D.
  if (page.threeDisabled || (dx === 0 && dy === 0)) return;
  leaveOverview(page);
  const { camera } = page;
  // The sign is turned round for sideways movement only: 100 pixels to the right give -17.1
  // degrees, while a downward movement adds to the pitch.
  camera.rotate(-dx * TURN);
  camera.setPitch(camera.pitch + dy * TILT);
  cameraInput(page, 'gesture');
  redrawView(page);
  wake(page);
}

/**
 * Scene and audio may both be absent; the record then holds zero, false or null in their places,
 * so its shape stays the same. Voices are counted by size or by length, depending on the kind of
 * collection. Of several hosted battles all are counted but only the first is described.
 */
function presentationRecord(page: BattlePage) {
  const { scene, audio, renderOptions, framePump, telemetry } = page;
  const hosted = hostList(page);
  return {
    networkPlayback: page.networkMotion.getPlaybackStats(),
    runtime: {
      ...framePump.stats,
      hidden: document.hidden,
      focused: document.hasFocus(),
      quiet: page.battleQuiet,
      quietDeadline: 0,
      audioTimer: Boolean(audio?.audioTimer),
      metrics: { ...telemetry.value },
    },
    sceneReady: scene?.ready ?? false,
    graphics: {
      mode: page.threeDisplayMode,
      detail: renderOptions.detail,
      material: renderOptions.material,
      capabilities: scene?.renderCapabilities ?? { webgl: 0, samples: [0] },
      antialias: scene?.target?.samples ?? 0,
      style: renderOptions.renderStyle,
    },
    sceneError: scene?.error ?? null,
    geometryVertices: scene?.ground.geometry.attributes.position?.count ?? 0,
    audio: audio?.stats ?? null,
    voices: audio?.voices.size ?? audio?.voices.length ?? 0,
    delegatedCount: hosted.length,
    delegated: hosted[0] ? hostedRecord(page, hosted[0]) : null,
    setup: page.setup?.get() ?? null,
  };
}

/**
 * Looks the pause up by the battle object itself, so it must be the same object that hosting
 * holds, not a copy.
 */
function hostedRecord(page: BattlePage, match: BattleState) {
  return { phase: match.phase, elapsed: match.elapsed, paused: page.hosting?.paused.has(match) ?? false };
}

function viewRecord(page: BattlePage) {
  const { camera } = page;
  // Pairs of marker id and opacity, which Object.fromEntries turns into an object below; the ids
  // become its text keys.
  const rocketMarks = [...page.rocketMarkers.keys()].map((id) => [id, rocketMarkerOpacity(page, id)]);
  return {
    ...camera.snapshot(),
    matrix: camera.matrix(),
    rect: camera.rect,
    paused: page.paused,
    mobile: page.mobileQuery.matches,
    markerOpacity: markerOpacity(page),
    rocketMarkerOpacity: Object.fromEntries(rocketMarks),
    autoEvents: element('eventFollow', HTMLInputElement).checked,
    latestEvent: page.latestEvent,
    cameraMotion: page.cameraDirector.snapshot(),
    opening: page.openingCamera ? 'transition' : null,
    manualEventFollow: page.manualEventFollow,
  };
}
