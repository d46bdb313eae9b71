import { Group, type Object3D, type PerspectiveCamera, Quaternion, Vector2, Vector3 } from 'three';
import { renderOptions } from '../../page/renderOptions';
import { clamp } from '../../rules/clamp';
import { chance, type GustLayer, makeGustLayers } from './gustLayers';
import { placeParticles } from './gustParticles';

/** Battle seconds. */
const FIRST_GUST = 12;

/**
 * Now and then a gust of embers, ash and smoke drifts past the lens, against the movement of the view. All times are
 * battle seconds.
 */
export class Cinematic {
  /** Visible while a gust runs. */
  readonly effects = new Group();
  readonly layers: readonly GustLayer[] = makeGustLayers();
  /** A scripted camera runs: no gusts. */
  automated = false;

  sequence = 0;
  duration = 0;
  /** The gust that runs came by schedule. */
  ambient = false;
  /** Where the particles drift in the picture: a unit vector. */
  readonly flow = new Vector2(1, 0);

  private startedAt: number | null = null;
  private nextAt = FIRST_GUST;
  private seenAt: number | null = null;
  private seenFrom: { position: Vector3; orientation: Quaternion } | null = null;

  constructor(
    root: Object3D,
    readonly reducedMotion: Pick<MediaQueryList, 'matches'>,
  ) {
    this.effects.visible = false;
    this.effects.add(...this.layers.map(({ mesh }) => mesh));
    root.add(this.effects);
  }

  /** Before each frame, with the lens that draws it. */
  update(time: number, lens: PerspectiveCamera): void {
    const moving = this.followLens(time, lens);
    if (this.automated || renderOptions().effects === false) {
      this.cancel();
      return;
    }
    if (this.startedAt === null && time >= this.nextAt && !this.reducedMotion.matches) this.schedule(time);
    if (this.startedAt === null) return;
    const age = time - this.startedAt;
    if (age < 0 || age > this.duration) this.cancel();
    else this.draw(age, moving, lens);
  }

  /** Only the schedule starts gusts; without its mark nothing happens. */
  burst(time: number, ambient = false): void {
    if (!ambient || this.reducedMotion.matches) return;
    this.startedAt = time;
    this.sequence++;
    this.effects.visible = true;
  }

  cancel(): void {
    this.startedAt = null;
    this.ambient = false;
    this.effects.visible = false;
  }

  /** For another battle, or another view of it. */
  reset(): void {
    this.cancel();
    this.seenAt = null;
    this.nextAt = FIRST_GUST;
  }

  private schedule(time: number): void {
    this.burst(time, true);
    const n = this.sequence;
    this.ambient = true;
    this.duration = 1 + 2 * chance(n + 91);
    const heading = 2 * Math.PI * chance(n + 9);
    this.flow.set(Math.cos(heading), Math.sin(heading));
    this.nextAt = time + 15 + 15 * chance(n + 34);
  }

  /** Answers whether the view moves, and turns the drift against the movement. */
  private followLens(time: number, { position, quaternion }: PerspectiveCamera): boolean {
    const dt = this.seenAt === null ? 0 : clamp(time - this.seenAt, 0, 0.1);
    this.seenAt = time;
    this.seenFrom ??= { position: position.clone(), orientation: quaternion.clone() };
    const { position: from, orientation } = this.seenFrom;
    moved.subVectors(position, from).applyQuaternion(inverse.copy(quaternion).invert());
    const moving = dt > 0 && (moved.lengthSq() > 0.02 || orientation.angleTo(quaternion) > 0.0002);
    if (moving) {
      const x = -moved.x + 500 * (quaternion.y - orientation.y);
      const y = -moved.y + 500 * (quaternion.x - orientation.x);
      // Too small a movement gives no direction: upwards then.
      target.set(x, Math.abs(x) + Math.abs(y) < 0.05 ? y + 0.7 : y).normalize();
      this.flow.lerp(target, 0.16).normalize();
    }
    from.copy(position);
    orientation.copy(quaternion);
    return moving;
  }

  private draw(age: number, moving: boolean, lens: PerspectiveCamera): void {
    const { effects, sequence, duration, flow } = this;
    effects.position.copy(lens.position);
    effects.quaternion.copy(lens.quaternion);
    const halfHeight = 1 / Math.abs(lens.projectionMatrix.elements[5]);
    const halfWidth = halfHeight * lens.aspect;
    for (const layer of this.layers) {
      layer.mesh.visible = isShown(layer.kind);
      layer.mesh.material.opacity = layer.opacity;
      if (layer.mesh.visible) {
        placeParticles(layer, { sequence, age, duration, flow, moving, halfWidth, halfHeight });
      } else {
        layer.mesh.count = 0;
      }
    }
  }
}

const moved = new Vector3();
const inverse = new Quaternion();
const target = new Vector2();

function isShown(kind: GustLayer['kind']): boolean {
  const options = renderOptions();
  if (kind !== 'smoke') return options.sparks !== false;
  return options.smoke !== false && options.blackSmoke !== false;
}
