import {
  type BufferGeometry,
  type CanvasTexture,
  type CubeTexture,
  type DirectionalLight,
  FogExp2,
  type Group,
  type HemisphereLight,
  type InstancedBufferAttribute,
  type InstancedMesh,
  Mesh,
  type MeshBasicMaterial,
  type MeshLambertMaterial,
  MeshStandardMaterial,
  type Object3D,
  PerspectiveCamera,
  Scene as SceneGraph,
  type WebGLRenderer,
  type WebGLRenderTarget,
} from 'three';
import type { FlyoverPlane } from '../../ai/flyovers/flightCourse';
import type { RenderCapabilities, SceneHandle } from '../../page/handles/sceneHandles';
import type { Visible } from '../../page/handles/visible';
import type { ModelMaterial, RenderOptions, ShadowMode } from '../../page/renderOptions';
import type { BattleState, Point } from '../../records/battleTypes';
import type { Terrain } from '../../rules/battlefield/terrainModule';
import type { ThemeProp } from '../../rules/battlefield/themeProps';
import type { Camera } from '../../view/camera/camera';
import type { CameraPose, ViewRect } from '../../view/camera/cameraTypes';
import { terrainMarkup } from '../../view/terrainMarkup';
import { updateGroundShadows } from '../diorama/blobShadows';
import { updateFacilities } from '../diorama/facilities';
import { setMap } from '../diorama/mapTheme';
import { makeSection } from '../diorama/sectionWall';
import type { Airlift } from '../overlays/airlift';
import type { Cinematic } from '../overlays/particleGusts';
import { makeClouds, projectCloudShadows, updateCloudOpacity } from '../sky/clouds';
import { addFlyover, drawFlyovers } from '../sky/flyoverJets';
import { makeGroundMist } from '../sky/mistSheets';
import type { Units } from '../units/units';
import { buildScene } from './buildScene';
import { impulse, proximity } from './cameraShake';
import { type CanvasLayerKey, type CanvasSize, updateCanvasTexture } from './canvasLayers';
import { capabilities } from './capabilities';
import { contextLost } from './contextLoss';
import { resetEffects, updateEffects } from './effectBookkeeping';
import { render } from './frame';
import { fullView } from './fullView';
import { refreshTexture } from './groundTexture';
import { createFlareMaterial, renderFlare } from './lensFlare';
import { createLights } from './lights';
import { drapeMarker, type MarkerSurface } from './markerDraping';
import { attachObjectFog } from './objectFog';
import { createPostMaterial } from './postPass';
import { preloadEntry } from './preloadEntry';
import { compileScene, type ProgramPoll } from './programReadiness';
import { rebuildModels } from './rebuildModels';
import { dispose } from './release';
import { setRendering, setShadowMode, setSurface } from './sceneOptions';
import type { Cloud, Echo, FacilityModel, Flyover, Footprint, SceneOptions } from './sceneRecords';
import { preparePrograms, warmPrograms } from './warmUp';

/**
 * The battle as a miniature on a table in a classroom. Scene coordinates: x = map x, y = −map y, z = height.
 * It reads the battle and never changes it. What it does stands in functions that take the scene first.
 */
export class Scene implements SceneHandle {
  static readonly terrainMarkup = terrainMarkup;

  readonly T: Terrain;
  readonly camera: Camera;
  readonly canvas: HTMLCanvasElement;
  readonly actors: HTMLCanvasElement;
  readonly fog: HTMLCanvasElement;
  readonly svg: SVGSVGElement;
  readonly onUnavailable: () => void;
  readonly whenNeeded: Promise<void>;
  /** The regiment that shines up at this moment. */
  readonly flash: NonNullable<SceneOptions['flash']>;

  /** May draw. Once false again, it stays so. */
  ready = false;
  error: string | undefined;
  /** Null on a device without WebGL 2; then nothing below is built. */
  renderer: WebGLRenderer | null = null;
  renderCapabilities: RenderCapabilities = capabilities(null);
  /** The flat map is shown: effects, facilities and pictures wait. */
  suspended = false;
  readonly reducedMotion = matchMedia('(prefers-reduced-motion: reduce)');

  readonly scene = new SceneGraph();
  readonly hemisphere: HemisphereLight;
  readonly sun: DirectionalLight;
  ground: Mesh<BufferGeometry, MeshStandardMaterial> = new Mesh(undefined, new MeshStandardMaterial());
  pedestal: Group | null = null;
  section: Mesh<BufferGeometry, MeshStandardMaterial> | null = null;
  /** The baked classroom, for what reflects it. */
  reflectiveEnvironment: CubeTexture | null = null;

  // The map's canvases, laid on the ground.
  fogTexture: CanvasTexture | null = null;
  fogTextureMesh: Mesh<BufferGeometry, MeshBasicMaterial> | null = null;
  actorTexture: CanvasTexture | null = null;
  actorTextureMesh: Mesh<BufferGeometry, MeshBasicMaterial> | null = null;
  /** Every shader with fog of war reads the present fog from this one record. */
  readonly fogUniform: { value: CanvasTexture | null } = { value: null };
  /** A texture keeps the size that it was made for. */
  readonly canvasSizes: Record<CanvasLayerKey, CanvasSize> = {
    fogTexture: { width: 0, height: 0 },
    actorTexture: { width: 0, height: 0 },
  };
  fogDirty = true;
  actorDirty = false;

  // The picture of the ground. Times in page ms.
  lastTexture = Number.NEGATIVE_INFINITY;
  lastMarkup = '';
  textureRevision = 0;
  loading = false;
  textureError: string | null = null;
  /** A new picture was wanted while the flat map was shown. */
  pendingTextureForce = false;
  markerSurface: MarkerSurface | null = null;

  units: Units | null = null;
  airlift: Airlift | null = null;
  cinematic: Cinematic | null = null;

  // The sky.
  clouds: Cloud[] = [];
  cloudMesh: InstancedMesh<BufferGeometry, MeshLambertMaterial> | null = null;
  cloudOpacity: InstancedBufferAttribute | null = null;
  cloudShadows: Mesh<BufferGeometry, MeshBasicMaterial> | null = null;
  /** Page ms of the last step of their fading; null before the first. */
  cloudFadeAt: number | null = null;
  cloudAnimating = false;
  groundMist: Group | null = null;
  flyovers: Flyover[] = [];

  // What stands on the map.
  mapId: string | null = null;
  mapObjects: readonly ThemeProp[] = [];
  themedDecorations: Object3D | null = null;
  facilities = new Map<string, FacilityModel>();
  groundShadows: InstancedMesh | null = null;
  shadowMapId: string | null = null;
  shadowFootprints: Footprint[] = [];

  // What the player chose.
  shadowMode: ShadowMode = 'ground';
  renderStyle = 'none';
  readonly denseFog = new FogExp2('#c9d4d1', 0.00016);

  // Effects and the shake of the view. Times in battle seconds.
  effectCursor = 0;
  effectTime: number | null = null;
  shake = 0;
  nextImpulseAt = 0;
  secondImpulse: Echo | null = null;
  /** The decided battle whose effects are cleared already. */
  terminalState: BattleState | null = null;

  // The frame. Sizes in page pixels.
  readonly renderLens = new PerspectiveCamera();
  w = 0;
  h = 0;
  resolutionScale = 1;
  fittedRect: ViewRect | null = null;
  /** Where the picture is drawn when the post pass works on it. */
  target: WebGLRenderTarget | null = null;
  readonly postMaterial = createPostMaterial();
  readonly post = fullView(this.postMaterial);
  postActive = false;
  readonly flareMaterial = createFlareMaterial();
  readonly flareScene = fullView(this.flareMaterial);
  flareStrength = 0;
  /** Page ms and camera pitch of its last step. */
  flareAt: number | null = null;
  flarePitch: number | null = null;

  // Shader programs that are got ready before they are seen.
  programsPrepared = false;
  programPreparation: Promise<void> | null = null;
  entryPreparation: Promise<void> | null = null;
  programPoll: ProgramPoll | null = null;
  aircraftWarmMaterial: MeshLambertMaterial | null = null;
  preparationError: string | null = null;

  // Kept here by the page.
  frozenUnitsState: BattleState | null = null;
  unitsViewStamp = '';
  modelsDirty = false;
  /** The battle whose first 3D view is prepared. */
  entryState: BattleState | null = null;

  readonly contextLost = (event: Event): void => contextLost(this, event);

  constructor(options: SceneOptions) {
    this.T = options.terrain;
    this.camera = options.camera;
    this.canvas = options.canvas;
    this.actors = options.actors;
    this.fog = options.fog;
    this.svg = options.svg;
    this.onUnavailable = options.onUnavailable;
    this.whenNeeded = options.whenNeeded ?? Promise.resolve();
    this.flash = options.flash ?? (() => null);
    const { hemisphere, sun } = createLights(this.T);
    this.hemisphere = hemisphere;
    this.sun = sun;
    buildScene(this);
  }

  // The frame
  render(time = 0, capture = false): void {
    render(this, time, capture);
  }
  renderFlare(): void {
    renderFlare(this);
  }

  // The ground
  refreshTexture(force = false): void {
    refreshTexture(this, force);
  }
  updateCanvasTexture(key: CanvasLayerKey, source: HTMLCanvasElement): void {
    updateCanvasTexture(this, key, source);
  }
  drapeMarker(triangles: ArrayLike<number>): number[] {
    return drapeMarker(this, triangles);
  }
  attachObjectFog(root: Object3D): void {
    attachObjectFog(this, root);
  }

  // What the player chose
  setRendering(options: Partial<RenderOptions> = {}): void {
    setRendering(this, options);
  }
  setShadowMode(mode: ShadowMode): void {
    setShadowMode(this, mode);
  }
  setSurface(preset: ModelMaterial): void {
    setSurface(this, preset);
  }
  rebuildModels(state: BattleState, observed: Visible): void {
    rebuildModels(this, state, observed);
  }

  // Effects
  proximity(point: Point | null | undefined): number {
    return proximity(this, point);
  }
  impulse(point: Point | null | undefined, strength: number): void {
    impulse(this, point, strength);
  }
  updateEffects(state: BattleState, paused: boolean): void {
    updateEffects(this, state, paused);
  }
  resetEffects(cursor = 0): void {
    resetEffects(this, cursor);
  }

  // Shader programs
  compileScene(graph: SceneGraph, lens: PerspectiveCamera): Promise<boolean> {
    return compileScene(this, graph, lens);
  }
  preparePrograms(): void {
    preparePrograms(this);
  }
  preloadEntry(state: BattleState, observed: Visible, pose: CameraPose): void {
    preloadEntry(this, state, observed, pose);
  }
  warmPrograms(lens: PerspectiveCamera = this.camera.lens): void {
    warmPrograms(this, lens);
  }

  // The classroom and what stands on the map
  makeSection(positions: ArrayLike<number>, cols: number, rows: number): void {
    makeSection(this, positions, cols, rows);
  }
  setMap(id: string, objects: readonly ThemeProp[]): void {
    setMap(this, id, objects);
  }
  updateFacilities(state: BattleState, observed: Visible): void {
    updateFacilities(this, state, observed);
  }
  updateGroundShadows(state: BattleState, observed: Visible): void {
    updateGroundShadows(this, state, observed);
  }

  // The sky
  makeClouds(): void {
    makeClouds(this);
  }
  projectCloudShadows(): void {
    projectCloudShadows(this);
  }
  updateCloudOpacity(lens: PerspectiveCamera, now: number): void {
    updateCloudOpacity(this, lens, now);
  }
  makeGroundMist(): void {
    makeGroundMist(this);
  }
  addFlyover(plane: FlyoverPlane): void {
    addFlyover(this, plane);
  }
  drawFlyovers(context: CanvasRenderingContext2D): void {
    drawFlyovers(this, context);
  }

  dispose(): void {
    dispose(this);
  }
}
