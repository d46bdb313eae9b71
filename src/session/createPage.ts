/*
 * Assembles the record that the page's functions pass around: default values with a new battle,
 * then the camera, telemetry, frame pump, order tools and drawing contexts. Tools that need the
 * battle or the page receive closures, so they follow page.state when it is replaced. The scene,
 * the audio and the panels start as null, and code that uses them has to allow for that. The pump
 * calls measuredFrame, which runs frame and times it while telemetry is active.
 */
import { OrvaneRiVoDesignModel } from '../battle/battleModel';
import { centroid } from '../battle/state/forces';
import { commitMapOrder } from '../map/orders/orderCommit';
import { QuickDefense } from '../map/orders/quickDefense';
import { commitQuickDefense } from '../map/orders/quickOrderButtons';
import { orderOverlay } from '../map/placement/orderOverlay';
import { localBases } from '../map/view/ownSide';
import { createNetworkMotion } from '../network/motion/networkMotion';
import { deviceStorage } from '../page/deviceStorage';
import { element } from '../page/pageElements';
import { type BattlePage, pageValues } from '../page/pageState';
import { createRenderOptions } from '../page/renderOptions';
import { telemetryActive } from '../page/telemetryActive';
import type { TerminalAccount } from '../profile/account/terminalAccount';
import { HEIGHT, WIDTH } from '../rules/battlefield/battlefieldLayout';
import { performance as performanceSettings } from '../rules/settings/gameSettings';
import { Camera } from '../view/camera/camera';
import { Director } from '../view/camera/cameraDirector';
import { frame, isAsleep } from './frame/frameLoop';
import { FramePump } from './frame/framePump';
import { Telemetry } from './frame/telemetry';
import { updateTelemetry } from './frame/telemetryReadout';

/** A narrow window, or a phone held upright or across. */
const NARROW = '(max-width:950px) and (max-height:600px),(max-width:640px)';

/** The page's record with a fresh battle. Its instruments ask it for the battle each time they need one. */
export function createPage(account: TerminalAccount): BattlePage {
  // Refers to page before its declaration, which works because the body runs only when called. A
  // call while the record is still being built would throw, so the constructors below may store
  // this function but not use it.
  const getState = () => page.state;
  const camera = new Camera(WIDTH, HEIGHT);
  const page: BattlePage = {
    ...pageValues(OrvaneRiVoDesignModel.create()),
    account,
    renderOptions: createRenderOptions(globalThis.OrvaneRiVoMobile ?? {}, performanceSettings, deviceStorage),
    camera,
    cameraDirector: new Director(),
    telemetry: new Telemetry(),
    framePump: new FramePump((now) => measuredFrame(page, now), { hidden: () => isAsleep(page) }),
    quickDefense: new QuickDefense(
      getState,
      centroid,
      () => localBases(page)[1],
      (pending, heading) => commitQuickDefense(page, pending, heading),
    ),
    orderPlacement: orderOverlay(camera, getState, (point, placement) =>
      commitMapOrder(page, point, placement),
    ),
    networkMotion: createNetworkMotion(),
    ctx: drawingContext('actorsCanvas'),
    fog: drawingContext('fogCanvas'),
    mobileQuery: matchMedia(NARROW),
    cameraMotionPreference: matchMedia('(prefers-reduced-motion: reduce)'),
    threeDisabled: false,
    threeDisplayMode: 'normal',
    setup: null,
    scene: null,
    audio: null,
    performanceControls: null,
    lobbyUI: null,
    tacticalUI: null,
    debrief: null,
    historyUI: null,
    hosting: null,
  };
  // Publishes the same object, not a copy: a change made through either reference shows in both.
  globalThis.OrvaneRiVoRenderOptions = page.renderOptions;
  return page;
}

function drawingContext(id: string): CanvasRenderingContext2D {
  const context = element(id, HTMLCanvasElement).getContext('2d');
  // getContext answers null when it can't supply a context. Stopping here names the canvas, where
  // a later drawing call would fail on null without saying which one.
  if (!context) throw new Error(`This browser can not draw on "${id}"`);
  return context;
}

/** The time of a frame counts also when it fails. */
function measuredFrame(page: BattlePage, now: number): boolean {
  if (!telemetryActive()) return frame(page, now);
  const started = performance.now();
  try {
    return frame(page, now);
  } finally {
    // The finally block neither returns nor catches, so frame's answer or its error reaches the
    // pump unchanged. The readout is refreshed only when record answers true.
    if (page.telemetry.record(performance.now() - started)) updateTelemetry(page);
  }
}
