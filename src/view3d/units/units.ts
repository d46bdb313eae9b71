import { Group, type Object3D, type Texture } from 'three';
import type { SceneUnits } from '../../page/handles/sceneHandles';
import type { Visible } from '../../page/handles/visible';
import type { FormationFlash } from '../../page/presentation/viewerTeams';
import type { ModelMaterial } from '../../page/renderOptions';
import type { BattleEvent, BattleEventType } from '../../records/battleEvents';
import type { BattleState } from '../../records/battleTypes';
import type { Terrain } from '../../rules/battlefield/terrainModule';
import type { Camera } from '../../view/camera/camera';
import type { Batch } from './instancedBatch';

/**
 * Everything that moves on the battlefield: soldiers, machines, wrecks, shots and blasts. No actor has an object of
 * its own: each kind of part is one batch, and all batches are written anew whenever something has moved.
 */
export class Units implements SceneUnits {
  /** All that is drawn hangs here. */
  readonly group = new Group();
  readonly batches = new Map<string, Batch>();
  /** What shining surfaces reflect. Set right after construction. */
  environment: Texture | null = null;
  /** Null makes the next update write everything anew. */
  lastUpdate: object | null = null;
  effectEvents: BattleEvent<BattleEventType>[] = [];
  /** Id of the newest battle event that has been looked at. */
  eventCursor = 0;

  constructor(
    readonly scene: Object3D,
    readonly T: Terrain,
    /** The regiment that shines up because it was chosen. */
    readonly flash: () => FormationFlash | null = () => null,
  ) {
    scene.add(this.group);
  }

  /** Without a camera everything counts as near and in view. */
  update(_s: BattleState, _observed: Visible, _camera?: Camera | null): void {}

  reset(): void {}

  /** Gives the models this surface, and those that are still to be made. */
  setSurface(_material: ModelMaterial): void {}

  /**
   * Puts one instance into each empty batch, so that a draw makes its program ready. The answer takes them out again.
   */
  showSamples(): () => void {
    return () => {};
  }

  /** Takes everything off the scene and frees it, but for textures that the models share. */
  dispose(): void {
    this.group.removeFromParent();
  }
}
