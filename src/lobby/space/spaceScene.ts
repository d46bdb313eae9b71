/*
 * Draws the trophy room with three.js, straight from the current `Space`. Each `draw` disposes of
 * the last group and builds walls, cells and trophies anew, so nobody has to track what has
 * changed. `pick` tests the cell backings that the latest `draw` has left in `targets`. `dispose`
 * gives up the WebGL context, and the view can't be used after it.
 */
import {
  DirectionalLight,
  Group,
  HemisphereLight,
  MathUtils,
  Mesh,
  type MeshStandardMaterial,
  PerspectiveCamera,
  Raycaster,
  Scene,
  SRGBColorSpace,
  Vector2,
  WebGLRenderer,
} from 'three';
import { cellsOf, type Space, selectedCell } from './space';
import { box, itemModel } from './spaceModels';
import { newCell, type SpaceCell } from './spaceRules';

/** The room as it is drawn: only when something has changed, so that it costs nothing while it is looked at. */
export interface SpaceView {
  readonly canvas: HTMLCanvasElement;
  draw(): void;
  resize(width: number, height: number): void;
  /** The cell under a point of the canvas, in its pixels. */
  pick(x: number, y: number): string | null;
  dispose(): void;
}

const MOST_PIXELS = 1.5;
/**
 * For each view, the least distance of the camera and the width that has to fit into it.
 */
const DISTANCE = { outside: [11.6, 11.2], inside: [7, 7] } as const;

/** Fails where nothing can be drawn in 3D. */
export function createSpaceView(space: Space): SpaceView {
  const canvas = document.createElement('canvas');
  const settings = { antialias: false, alpha: false, powerPreference: 'low-power' } as const;
  const context = canvas.getContext('webgl2', settings) as WebGL2RenderingContext | null;
  if (!context) throw new Error('此设备无法启用3D展示');
  const renderer = new WebGLRenderer({ canvas, context, ...settings });
  // On a screen with a ratio of 3 this leaves a quarter of the pixels to fill.
  renderer.setPixelRatio(Math.min(devicePixelRatio, MOST_PIXELS));
  renderer.setClearColor(0xd2dcde);
  renderer.outputColorSpace = SRGBColorSpace;

  const camera = new PerspectiveCamera(46, 1, 0.1, 100);
  const sun = new DirectionalLight(0xffffff, 2.4);
  sun.position.set(-3, 7, 5);
  const scene = new Scene().add(new HemisphereLight(0xffffff, 0x6d7e88, 2.1), sun);
  let room = new Group();
  let targets: readonly Mesh[] = [];
  scene.add(room);

  const draw = () => {
    clear(room);
    placeCamera(camera, space.inside);
    const cell = space.inside ? selectedCell(space) : null;
    room = buildRoom(cell);
    // From within a cell there is nothing to choose, so `pick` finds null there.
    targets = cell ? [] : buildCells(space, room);
    if (cell) furnish(space, room, cell);
    room.rotation.y = space.angle;
    scene.add(room);
    renderer.render(scene, camera);
  };
  return {
    canvas,
    draw,
    resize(width, height) {
      if (width === 0 || height === 0) return;
      renderer.setSize(width, height, false);
      camera.aspect = width / height;
      camera.updateProjectionMatrix();
      // A canvas loses its picture when its size is set, so it is drawn again at once.
      draw();
    },
    pick(x, y) {
      // From pixels to the range of -1 to 1 with y upward: in a canvas of 800 by 400, the point
      // (600, 100) becomes (0.5, 0.5).
      const point = new Vector2((x / canvas.clientWidth) * 2 - 1, 1 - (y / canvas.clientHeight) * 2);
      const ray = new Raycaster();
      ray.setFromCamera(point, camera);
      // The nearest comes first. Frames and trophies aren't among the targets, so a press goes
      // through them to the backing, whose name is the cell's id.
      const [hit] = ray.intersectObjects([...targets], false);
      return hit?.object.name ?? null;
    },
    dispose() {
      clear(room);
      renderer.dispose();
      // Browsers keep few of these, and take the oldest away for a new one: that would be the battle's.
      renderer.forceContextLoss();
    },
  };
}

/** The room's width fits the view, whatever its form. */
function placeCamera(camera: PerspectiveCamera, inside: boolean): void {
  const [nearest, width] = inside ? DISTANCE.inside : DISTANCE.outside;
  const spread = 2 * Math.tan(MathUtils.degToRad(camera.fov) / 2) * camera.aspect;
  // With 46 degrees and an aspect of 1, `spread` is about 0.85 and 11.2 / 0.85 moves the camera
  // back to about 13.2. At an aspect of 2 only 6.6 would be needed, so 11.6 holds.
  camera.position.set(0, 3.3, Math.max(nearest, width / spread));
  camera.lookAt(0, 2.7, 0);
}

function buildRoom(cell: SpaceCell | null): Group {
  return new Group().add(
    box([0, -0.1, 0], [12, 0.2, 11], 0xb7c4c6),
    box([0, 2.65, -0.65], [11, 5.5, 0.18], cell ? cell.interior : 0xc7d4cb),
    box([-5.4, 2.65, 1.8], [0.15, 5.5, 5], 0xb5c8c5),
    box([5.4, 2.65, 1.8], [0.15, 5.5, 5], 0xe4d8d9),
  );
}

/** The cells of the wall. Answers what a press can hit. */
function buildCells(space: Space, room: Group): Mesh[] {
  return cellsOf(space).map((cell) => {
    const { id, x, y, width, height, color } = cell;
    const backing = box([x, y, -0.35], [width, height, 0.1], id === space.selected ? 0xf1e5a4 : color);
    backing.name = id;
    const bar = (dx: number, dy: number, w: number, h: number) =>
      box([x + dx, y + dy, 0.02], [w, h, 0.72], 0xf1f3f1);
    room.add(
      backing,
      bar(-width / 2, 0, 0.06, height),
      bar(width / 2, 0, 0.06, height),
      bar(0, -height / 2, width, 0.06),
      bar(0, height / 2, width, 0.06),
    );
    addItem(space, room, cell);
    return backing;
  });
}

function furnish(space: Space, room: Group, cell: SpaceCell): void {
  room.add(box([-2, 1, 0], [2, 2, 0.7], cell.color), box([2, 0.55, 0], [2.3, 1.1, 1.5], 0xe5ebed));
  // A stand-alone cell that only carries the item, to show it larger than on the wall.
  addItem(space, room, { ...newCell(''), item: cell.item, x: 0, y: 2, width: 2, height: 2 });
  if (cell.portal) room.add(box([0, 1.8, -0.5], [1.6, 3.3, 0.2], 0x548d9b));
}

function addItem({ record }: Space, room: Group, { item, x, y, width, height }: SpaceCell): void {
  const owned = record.inventory.find(({ id }) => id === item);
  if (!owned) return;
  const model = itemModel(owned);
  model.position.set(x, y - height / 2 + 0.2, 0.38);
  // The smaller ratio, so that the item keeps its form and fits both ways: 1.6 by 1.4 gives 1.14
  // and 1.27, and 1.14 is taken.
  model.scale.setScalar(Math.min(width / 1.4, height / 1.1));
  room.add(model);
}

/**
 * Taking a group out of the scene doesn't free its buffers on the graphics card. Without this,
 * each `draw` of a drag would leave some behind.
 */
function clear(room: Group): void {
  room.traverse((part) => {
    if (!(part instanceof Mesh)) return;
    part.geometry.dispose();
    (part.material as MeshStandardMaterial).dispose();
  });
  room.removeFromParent();
}
