import {
  BoxGeometry,
  type BufferGeometry,
  CanvasTexture,
  DoubleSide,
  Mesh,
  MeshStandardMaterial,
  type Object3D,
  PlaneGeometry,
  SRGBColorSpace,
} from 'three';
import { camouflageCanvas } from '../../view/camouflageNet';

interface NetSize {
  /** Of the sheet over the roof. */
  width: number;
  depth: number;
  /** Of the roof under it. */
  roof: readonly [w: number, d: number];
  /** Around the walls. */
  skirt: readonly [w: number, d: number, h: number];
}

const BARRACKS: NetSize = { width: 136, depth: 94, roof: [130, 88], skirt: [124, 82, 37] };
const LABORATORY: NetSize = { width: 80, depth: 64, roof: [74, 58], skirt: [70, 54, 37] };

// Made once per page, for all buildings of all battles.
const shapes = new Map<NetSize, readonly BufferGeometry[]>();
let cloth: MeshStandardMaterial | null = null;

/** Hangs the camouflage net over a building: a sheet over its roof, and a skirt around its walls. */
export function hangNet(building: Object3D, lab: boolean): void {
  const size = lab ? LABORATORY : BARRACKS;
  let parts = shapes.get(size);
  if (!parts) {
    parts = [roofSheet(size), new BoxGeometry(...size.skirt).translate(0, 0, 26)];
    shapes.set(size, parts);
  }
  cloth ??= netCloth();
  for (const shape of parts) {
    const net = new Mesh(shape, cloth);
    net.name = 'camouflage-net';
    net.receiveShadow = true;
    building.add(net);
  }
}

function netCloth(): MeshStandardMaterial {
  const map = new CanvasTexture(camouflageCanvas());
  map.colorSpace = SRGBColorSpace;
  return new MeshStandardMaterial({ map, roughness: 1, side: DoubleSide, alphaTest: 0.2 });
}

/** Heights of the sheet: just above the slab of the roof, and at its lower edge. */
const ROOF = 49.2;
const HEM = 44;

/** Lies on the roof and hangs down around it. The guns of a barracks stand on it. */
function roofSheet({ width, depth, roof }: NetSize): BufferGeometry {
  const sheet = new PlaneGeometry(width, depth, 6, 4);
  const { position } = sheet.attributes;
  for (let i = 0; i < position.count; i++) {
    const x = toRoofEdge(position.getX(i), width / 2, roof[0] / 2);
    const y = toRoofEdge(position.getY(i), depth / 2, roof[1] / 2);
    const hangs = Math.abs(x) > roof[0] / 2 || Math.abs(y) > roof[1] / 2;
    position.setXYZ(i, x, y, (hangs ? HEM : ROOF) + 0.5 * Math.sin(0.2 * x));
  }
  sheet.computeVertexNormals();
  return sheet;
}

/** Moves the line of corners next to the rim to the edge of the roof. */
function toRoofEdge(at: number, rim: number, edge: number): number {
  const part = Math.abs(at) / rim;
  return part > 0.4 && part < 0.9 ? Math.sign(at) * edge : at;
}
