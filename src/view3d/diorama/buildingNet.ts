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
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import { camouflageCanvas } from '../../view/camouflageNet';

interface NetSize {
  /** Of the sheet over the roof. */
  width: number;
  depth: number;
  /** Around the walls. */
  skirt: readonly [w: number, d: number, h: number];
}

const BARRACKS: NetSize = { width: 136, depth: 94, skirt: [124, 82, 37] };
const LABORATORY: NetSize = { width: 80, depth: 64, skirt: [70, 54, 37] };

// Made once per page, for all buildings of all battles.
const shapes = new Map<NetSize, BufferGeometry>();
let cloth: MeshStandardMaterial | null = null;

/** Hangs the camouflage net over a building. */
export function hangNet(building: Object3D, lab: boolean): void {
  const size = lab ? LABORATORY : BARRACKS;
  let shape = shapes.get(size);
  if (!shape) {
    shape = netShape(size);
    shapes.set(size, shape);
  }
  cloth ??= netCloth();
  const net = new Mesh(shape, cloth);
  net.name = 'camouflage-net';
  net.receiveShadow = true;
  building.add(net);
}

function netCloth(): MeshStandardMaterial {
  const map = new CanvasTexture(camouflageCanvas());
  map.colorSpace = SRGBColorSpace;
  return new MeshStandardMaterial({ map, roughness: 1, side: DoubleSide, alphaTest: 0.2 });
}

function netShape({ width, depth, skirt }: NetSize): BufferGeometry {
  const roof = new PlaneGeometry(width, depth, 6, 4);
  const { position } = roof.attributes;
  for (let i = 0; i < position.count; i++) {
    const x = position.getX(i);
    const edge = Math.max(Math.abs(x) / (width / 2), Math.abs(position.getY(i)) / (depth / 2));
    position.setZ(i, 51 - 7 * edge ** 2 + 0.5 * Math.sin(0.2 * x));
  }
  roof.computeVertexNormals();
  return mergeGeometries([roof, new BoxGeometry(...skirt).translate(0, 0, 26)]);
}
