import { Matrix4, PerspectiveCamera } from 'three';
import type { Point } from '../../records/battleTypes';
import type { HeightMap } from '../../rules/battlefield/groundHeight';
import { isNumber } from '../../rules/outsideRecord';
import type { CameraPose, CameraSnapshot, ScreenPoint, ViewHomography, ViewRect } from './cameraTypes';
import { cssTransform, lensHomography, overviewHomography, planePoint, screenPoint } from './homography';
import { lensPlanePoint, lensPoint, lensProjector, liftLens, type Projector, placeLens } from './lens';
import {
  advanceTapZoom,
  clampZoom,
  entryTiltAt,
  gestureZoom,
  MIN_3D_ZOOM,
  startTapZoom,
  stepTapZoom,
  stepZoom,
  type TapAnimation,
  type ZoomGesture,
} from './zoomModel';

const DEGREES = Math.PI / 180;
const FILM_GAUGE = 36;
/** World units that a desktop shows around the battlefield. */
const MARGIN = 80;
/** A level view looks at a point above the ground, or the ground would hide everything. */
const EYE_LEVEL = 40;

/** Everything that a view depends on, as it was when the last homography was made. */
interface ViewKey {
  overview: boolean;
  x: number;
  y: number;
  zoom: number;
  yaw: number;
  pitch: number;
  focalLength: number;
  fit: number;
  portrait: boolean;
  left: number;
  top: number;
  width: number;
  height: number;
  filmGauge: number;
  surface: boolean;
}

/**
 * The one view of the battlefield that all layers share: a flat top view (`overview`) or a 40 mm lens that orbits the
 * focus (`x`, `y`). Map points are world units with y downward, screen points pixels of the map shell, angles degrees.
 */
export class Camera {
  static readonly MIN_3D_ZOOM = MIN_3D_ZOOM;

  x: number;
  y: number;
  zoom = 1;
  overview = true;
  /** The 3D view is held at its smallest zoom; the next step outwards returns to the overview. */
  minimumStopped = false;
  zoomGesture: ZoomGesture | null = null;
  /** The view was entered by zooming in, and leans down by itself while the zoom grows. */
  entryTilt = false;
  yaw = 0;
  detailPitch = 10;
  focalLength = 40;
  rect: ViewRect = { x: 0, y: 0, w: 1, h: 1 };
  portrait = false;
  /** Pixels per world unit at zoom 1. */
  fit = 1;
  readonly lens = new PerspectiveCamera(50, 1, 0.1, 10_000_000);
  readonly viewProjection = new Matrix4();
  tapAnimation: TapAnimation | null = null;

  /** The scene sets these three while it shows the ground in 3D. */
  surface: HeightMap | null = null;
  pickSurface: ((x: number, y: number) => Point | null) | null = null;
  /** The lens as drawn, with the shake of near explosions. */
  displayLens: PerspectiveCamera | null = null;

  /** `lens`, unless it lies in a hill: then another one stands above that. */
  liftedLens = this.lens;
  private readonly spareLens = new PerspectiveCamera();

  private matrixKey: ViewKey | null = null;
  private cachedMatrix: ViewHomography | null = null;

  constructor(
    readonly width: number,
    readonly height: number,
  ) {
    this.x = width / 2;
    this.y = height / 2;
    this.lens.filmGauge = FILM_GAUGE;
  }

  get is3D(): boolean {
    return !this.overview;
  }

  get pitch(): number {
    return this.overview ? 90 : this.detailPitch;
  }

  /** What one sees through. */
  get drawnLens(): PerspectiveCamera {
    return this.displayLens ?? this.liftedLens;
  }

  layout(rect: ViewRect): void {
    const phone = globalThis.OrvaneRiVoMobile?.enabled === true;
    const margin = phone ? 0 : MARGIN;
    this.rect = rect;
    this.portrait = phone && rect.h > rect.w;
    const across = this.portrait ? this.height : this.width;
    const down = this.portrait ? this.width : this.height;
    this.fit = Math.min(rect.w / (across + margin), rect.h / (down + margin));
  }

  /** The current view. Whoever reads `lens` calls this first: it also puts the lens in its place. */
  matrix(): ViewHomography {
    if (this.cachedMatrix && this.matrixKey && this.isView(this.matrixKey)) return this.cachedMatrix;
    this.cachedMatrix = this.calculateMatrix();
    this.matrixKey = this.viewKey();
    return this.cachedMatrix;
  }

  calculateMatrix(): ViewHomography {
    this.displayLens = null;
    const scale = this.fit * this.zoom;
    if (this.overview) return overviewHomography(this.rect, this, scale, this.portrait);
    const distance = placeLens(this.lens, this.rect, {
      focus: this,
      lift: this.groundAtFocus() + (this.detailPitch === 0 ? EYE_LEVEL : 0),
      scale,
      heading: this.heading(),
      pitch: this.detailPitch * DEGREES,
      focalLength: this.focalLength,
    });
    this.liftedLens = this.surface ? liftLens(this.lens, this.spareLens, this.surface) : this.lens;
    const { projectionMatrix, matrixWorldInverse } = this.lens;
    this.viewProjection.multiplyMatrices(projectionMatrix, matrixWorldInverse);
    return lensHomography(this.viewProjection, this.rect, distance);
  }

  screen(x: number, y: number, height = 0): ScreenPoint {
    const matrix = this.matrix();
    if (this.overview || !this.surface) return screenPoint(matrix, x, y);
    const ground = this.surface.heightAt(x, y);
    return lensPoint(this.drawnLens, this.rect, x, y, ground + height);
  }

  projector(): Projector {
    const matrix = this.matrix();
    if (this.overview || !this.surface) return (x, y) => screenPoint(matrix, x, y);
    return lensProjector(this.drawnLens, this.rect, this.surface);
  }

  /** The map point seen at a screen point; null in a level view, above the horizon and beside the ground. */
  world(x: number, y: number): Point | null {
    if (this.pitch === 0) return null;
    if (this.is3D && this.pickSurface) return this.pickSurface(x, y);
    return planePoint(this.matrix(), x, y);
  }

  /** Like `world`, but on the level plane through the focus, so that a drag does not jump over hills. */
  worldAtFocus(x: number, y: number): Point | null {
    if (this.overview) return this.world(x, y);
    this.matrix();
    return lensPlanePoint(this.lens, this.rect, x, y, this.groundAtFocus(), 10 * this.width);
  }

  cssMatrix(): string {
    return cssTransform(this.matrix());
  }

  constrain(): void {
    this.x = Math.min(this.width, Math.max(0, this.x));
    this.y = Math.min(this.height, Math.max(0, this.y));
  }

  /** The map follows a pointer that moved by (dx, dy). */
  pan(dx: number, dy: number, anchor: Point = this.center()): void {
    this.tapAnimation = null;
    if (this.overview && this.zoom <= 1) return;
    const from = this.worldAtFocus(anchor.x, anchor.y);
    const to = this.worldAtFocus(anchor.x + dx, anchor.y + dy);
    if (from && to) {
      this.x += from.x - to.x;
      this.y += from.y - to.y;
    } else {
      const scale = this.fit * this.zoom;
      const sin = Math.sin(this.heading());
      const cos = Math.cos(this.heading());
      this.x -= (dx * cos + dy * sin) / scale;
      this.y -= (-dx * sin + dy * cos) / scale;
    }
    this.constrain();
  }

  setZoom(value: number, anchor?: Point): void {
    stepZoom(this, value, anchor);
  }

  /** One step of a wheel or a pinch (`continuous`): a gesture halts at the border of its view. */
  entryZoom(value: number, anchor?: Point, now = performance.now(), continuous = false): void {
    gestureZoom(this, value, anchor, now, continuous);
  }

  tapZoom(anchor: Point, now = performance.now(), flatOnly = false): void {
    startTapZoom(this, anchor, now, flatOnly);
  }

  /** True while a tap zoom runs. */
  tickTapZoom(now: number): boolean {
    return advanceTapZoom(this, now);
  }

  applyTapZoom(value: number, anchor: Point, flatOnly: boolean): void {
    stepTapZoom(this, value, anchor, flatOnly);
  }

  applyEntryTilt(zoom: number): void {
    const { yaw, pitch } = entryTiltAt(zoom);
    this.yaw = yaw;
    this.detailPitch = pitch;
  }

  /** Turns the view; an overview becomes a 3D view from straight above. */
  rotate(degrees: number, anchor?: Point): void {
    if (!Number.isFinite(degrees) || Math.abs(degrees) < 1e-8) return;
    this.tapAnimation = null;
    const held = this.pointUnder(anchor);
    if (this.overview) {
      this.overview = false;
      this.yaw = 0;
      this.detailPitch = 90;
      this.minimumStopped = false;
      this.holdUnder(anchor, held);
    }
    this.entryTilt = false;
    this.yaw = (((this.yaw + degrees) % 360) + 360) % 360;
    this.holdUnder(anchor, held);
  }

  setPitch(value: number): void {
    if (this.overview || !Number.isFinite(value)) return;
    this.entryTilt = false;
    this.detailPitch = clampPitch(value);
  }

  focus(pose: CameraPose, zoom = this.zoom): void {
    this.tapAnimation = null;
    this.x = pose.x;
    this.y = pose.y;
    const perspective = pose.projection === 'perspective';
    this.zoom = clampZoom(zoom, perspective);
    this.overview = pose.projection === 'orthographic' || (!perspective && this.zoom === 1);
    if (isNumber(pose.yaw)) this.yaw = pose.yaw;
    if (isNumber(pose.pitch)) this.detailPitch = clampPitch(pose.pitch);
    this.entryTilt = false;
    this.minimumStopped = this.is3D && this.zoom === MIN_3D_ZOOM;
    if (this.overview && this.zoom === 1) this.reset();
    this.constrain();
  }

  /** The whole map. */
  reset(): void {
    this.tapAnimation = null;
    this.zoomGesture = null;
    this.x = this.width / 2;
    this.y = this.height / 2;
    this.zoom = 1;
    this.overview = true;
    this.minimumStopped = false;
    this.entryTilt = false;
    this.yaw = 0;
    this.detailPitch = 10;
  }

  snapshot(): CameraSnapshot {
    const { x, y, zoom, pitch, yaw, focalLength } = this;
    const projection = this.overview ? 'orthographic' : 'perspective';
    return { x, y, zoom, pitch, yaw, focalLength, filmGauge: FILM_GAUGE, projection };
  }

  /** The map point that a change of the view shall leave where it is, for `holdUnder` after the change. */
  pointUnder(anchor: Point | undefined): Point | null {
    return anchor ? this.world(anchor.x, anchor.y) : null;
  }

  /** Moves the focus so that the map point is under the anchor again. */
  holdUnder(anchor: Point | undefined, held: Point | null): void {
    const now = held && this.pointUnder(anchor);
    if (held && now) {
      this.x += held.x - now.x;
      this.y += held.y - now.y;
    }
    this.constrain();
  }

  private center(): Point {
    return { x: this.rect.x + this.rect.w / 2, y: this.rect.y + this.rect.h / 2 };
  }

  /** Radians. A phone held upright shows the overview with the east on top, and the 3D view looks the same way. */
  private heading(): number {
    return (this.portrait ? this.yaw - 90 : this.yaw) * DEGREES;
  }

  private groundAtFocus(): number {
    return this.surface ? this.surface.heightAt(this.x, this.y) : 0;
  }

  private viewKey(): ViewKey {
    return {
      overview: this.overview,
      x: this.x,
      y: this.y,
      zoom: this.zoom,
      yaw: this.yaw,
      pitch: this.pitch,
      focalLength: this.focalLength,
      fit: this.fit,
      portrait: this.portrait,
      left: this.rect.x,
      top: this.rect.y,
      width: this.rect.w,
      height: this.rect.h,
      filmGauge: this.lens.filmGauge,
      surface: this.surface !== null,
    };
  }

  private isView(key: ViewKey): boolean {
    return (
      key.x === this.x &&
      key.y === this.y &&
      key.zoom === this.zoom &&
      key.yaw === this.yaw &&
      key.pitch === this.pitch &&
      key.overview === this.overview &&
      key.focalLength === this.focalLength &&
      key.fit === this.fit &&
      key.portrait === this.portrait &&
      key.left === this.rect.x &&
      key.top === this.rect.y &&
      key.width === this.rect.w &&
      key.height === this.rect.h &&
      key.filmGauge === this.lens.filmGauge &&
      key.surface === (this.surface !== null)
    );
  }
}

function clampPitch(degrees: number): number {
  return Math.min(90, Math.max(0, degrees));
}
