import { Group, type InstancedMesh, type Object3D, type PerspectiveCamera } from 'three';

export interface GustLayer {
  readonly kind: 'spark' | 'ash' | 'smoke';
  readonly mesh: InstancedMesh;
  /** The capacity. */
  readonly count: number;
  readonly opacity: number;
}

/** Now and then a gust of embers, ash and smoke drifts past the lens. */
export class Cinematic {
  /** Visible while a gust runs. */
  readonly effects = new Group();
  readonly layers: GustLayer[] = [];
  /** A scripted camera runs: no gusts. */
  automated = false;

  constructor(
    root: Object3D,
    readonly reducedMotion: Pick<MediaQueryList, 'matches'>,
  ) {
    this.effects.visible = false;
    root.add(this.effects);
  }

  /** `time` in battle seconds. */
  update(_time: number, _lens: PerspectiveCamera): void {}

  burst(_time: number, _ambient = false): void {}

  cancel(): void {
    this.effects.visible = false;
  }

  reset(): void {
    this.cancel();
  }
}
