import type { BufferGeometry, Group, Mesh, MeshBasicMaterial } from 'three';
import type { FlyoverPlane } from '../../ai/flyovers/flightCourse';
import type { FormationFlash } from '../../page/presentation/viewerTeams';
import type { Point3 } from '../../records/battleTypes';
import type { Terrain } from '../../rules/battlefield/terrainModule';
import type { Camera } from '../../view/camera/camera';

export interface SceneOptions {
  terrain: Terrain;
  camera: Camera;
  canvas: HTMLCanvasElement;
  /** The canvas of the map's annotations, which lie over everything. */
  actors: HTMLCanvasElement;
  fog: HTMLCanvasElement;
  /** The drawn map that becomes the picture of the ground. */
  svg: SVGSVGElement;
  /** Until then the page may still be loaded anew, and shader programs can wait. */
  whenNeeded?: Promise<void>;
  /** Called after the graphics card took the scene's context away. */
  onUnavailable(): void;
  /** The regiment that shines up at this moment. */
  flash?(): FormationFlash | null;
}

/** In scene coordinates: `y` is the negated map y, `z` the height above sea level. */
export interface Cloud extends Point3 {
  scale: number;
}

export interface Flyover extends FlyoverPlane {
  mesh: Group;
  shadow: Mesh<BufferGeometry, MeshBasicMaterial>;
}

/** The turret of a laboratory, and the pivot that raises its gun. */
export interface BatteryModel extends Group {
  gun: Group;
}

export interface FacilityModel extends Group {
  batteries: BatteryModel[];
}

/** A soft shadow on the ground: map coordinates, and the slope along map x and y. */
export interface Footprint extends Point3 {
  r: number;
  dx: number;
  dy: number;
  /** Id of the barracks or laboratory that throws it; props have none. */
  facility?: string;
}

/** A second, weaker jolt after a near blast. `at` in battle seconds. */
export interface Echo {
  at: number;
  strength: number;
}
