import { type BufferGeometry, Frustum, Group, Matrix4, type Object3D, type Texture } from 'three';
import type { SceneUnits } from '../../page/handles/sceneHandles';
import type { Visible } from '../../page/handles/visible';
import type { FormationFlash } from '../../page/presentation/viewerTeams';
import type { ModelMaterial } from '../../page/renderOptions';
import type { Actor, Base, BattleState, GroundPoint, Point3 } from '../../records/battleTypes';
import type { Terrain } from '../../rules/battlefield/terrainModule';
import type { Camera } from '../../view/camera/camera';
import type { Appearance } from '../models/modelTypes';
import { add } from './addPart';
import { type FixedBatch, makeBatch, makeFixedBatches } from './batchTable';
import { explosion } from './blasts';
import { drawBaseDefense } from './defenseGunModels';
import { drawActor } from './drawActor';
import type { EffectEvent } from './effectEvents';
import type { EffectRecord } from './effectRecord';
import type { Grade } from './grades';
import type { HeldWeapons } from './heldWeapon';
import { type Batch, disposeBatch, emptyBatch } from './instancedBatch';
import type { LookBatches } from './lookBatches';
import { styleModels, styleNewModel } from './modelSurfaces';
import { shadowStyle, tintRealtimeShadow } from './shadowTint';
import { heightFor, type Slope, type Standing } from './standing';
import { type DrawnShot, type Eye, projectile, streak } from './tracers';
import type { UpdateKey } from './updateKey';
import { updateUnits } from './updateUnits';
import { showSamples } from './warmBatches';

/**
 * Everything that moves on the battlefield: soldiers, machines, wrecks, shots and blasts. No actor has an object of
 * its own: each kind of part is one batch, and all batches are written anew whenever something has moved.
 */
export class Units implements SceneUnits {
  static readonly shadowStyle = shadowStyle;
  static readonly tintRealtimeShadow = tintRealtimeShadow;

  /** All that is drawn hangs here. */
  readonly group = new Group();
  readonly batches = new Map<string, Batch>();
  /** Instances for which a new batch has room. */
  readonly capacity = 4096;
  /** What shining surfaces reflect. Set right after construction. */
  environment: Texture | null = null;
  readonly fixed: Record<FixedBatch, Batch>;
  readonly looks = new Map<Appearance, LookBatches>();
  /** What soldiers of several roles wear alike, by part and texture. */
  readonly uniforms = new Map<string, Batch>();

  // What was worked out for actors and places, and holds until they move.
  readonly heights = new WeakMap<object, Standing>();
  readonly shadowSlopes = new Map<number, Slope>();
  readonly weaponPoses = new WeakMap<Actor, HeldWeapons>();
  readonly grades = new WeakMap<Actor, Grade>();

  /** Null makes the next update write everything anew. */
  lastUpdate: UpdateKey | null = null;
  /** Battle times of the last shots, by actor. */
  readonly lowFireTimes = new Map<string, number>();
  effectEvents: EffectEvent[] = [];
  /** Id of the newest battle event that has been looked at. */
  eventCursor = 0;

  /** Nothing moves on between two frames of a battle that is computed elsewhere. */
  paused = false;

  // The view of the last update.
  readonly frustum = new Frustum();
  readonly viewMatrix = new Matrix4();
  /** Where the lens stood. Null without a camera. */
  cameraBasis: Matrix4 | null = null;
  /** At this depth one world unit covers one pixel; who is nearer is drawn with all that belongs to him. */
  nearDepth = Number.POSITIVE_INFINITY;

  constructor(
    readonly scene: Object3D,
    readonly T: Terrain,
    /** The regiment that shines up because it was chosen. */
    readonly flash: () => FormationFlash | null = () => null,
  ) {
    this.fixed = makeFixedBatches(this);
    scene.add(this.group);
  }

  /** Without a camera everything counts as near and in view. */
  update(s: BattleState, observed: Visible, camera?: Camera | null): void {
    updateUnits(this, s, observed, camera);
  }

  /** Forgets every effect; those that are still young come back, unless the cursor is set afterwards. */
  reset(): void {
    this.lastUpdate = null;
    this.lowFireTimes.clear();
    this.effectEvents.length = 0;
    this.eventCursor = 0;
    for (const batch of this.batches.values()) emptyBatch(batch);
  }

  /** Gives the models this surface. */
  setSurface(material: ModelMaterial): void {
    styleModels(this, material);
  }

  /**
   * Puts one instance into each empty batch, so that a draw makes its program ready. The answer takes them out again.
   */
  showSamples(): () => void {
    return showSamples(this);
  }

  /** Takes everything off the scene and frees it, but for textures that the models share. */
  dispose(): void {
    this.group.removeFromParent();
    for (const batch of this.batches.values()) disposeBatch(batch);
    this.batches.clear();
    this.looks.clear();
    this.uniforms.clear();
  }

  /** Makes a batch for parts of another shape; `add` fills it, and the next update empties it. */
  make(
    key: string,
    geometry: BufferGeometry,
    unlit: boolean,
    fading = false,
    texture?: Texture | null,
  ): void {
    const isModel = key.startsWith('low-');
    const making = { unlit, fading, shadows: isModel, texture: texture ?? undefined };
    const batch = makeBatch(this, key, geometry.clone(), making);
    if (isModel) styleNewModel(this, batch);
  }
  add(...one: OnePart): void {
    add(this, ...one);
  }

  // One thing at a time; an update draws them all.
  drawActor(a: Actor, s: BattleState, detail = true): void {
    drawActor(this, a, s, detail);
  }
  explosion(e: EffectRecord, time: number, observed: Visible): void {
    explosion(this, e, time, observed);
  }
  drawBaseDefense(s: BattleState, base: Pick<Base, 'id'>, camera?: Eye): void {
    drawBaseDefense(this, s, base, camera);
  }
  projectile(p: DrawnShot, time: number, camera?: Eye): void {
    projectile(this, p, time, camera);
  }
  streak(from: Point3, to: Point3, width: number, color: string, camera?: Eye, alpha = 1): void {
    streak(this, from, to, width, color, camera, alpha);
  }
  heightFor(record: GroundPoint & { flying?: boolean }): number {
    return heightFor(this, record);
  }
}

type OnePart = Parameters<typeof add> extends [Units, ...infer Part] ? Part : never;
