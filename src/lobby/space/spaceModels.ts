/*
 * Builds trophies from a few plain meshes around x = 0 and z = 0, standing at about y = 0, so that
 * the scene can place and scale each as one group. Every mesh gets its own geometry and material,
 * which the caller has to dispose of.
 */
import { BoxGeometry, CylinderGeometry, Group, Mesh, MeshStandardMaterial } from 'three';
import type { SpaceItem } from './spaceRules';

type Three = readonly [x: number, y: number, z: number];
type Color = number | string;

export function box([x, y, z]: Three, size: Three, color: Color): Mesh {
  const material = new MeshStandardMaterial({ color, roughness: 0.65, metalness: 0.08 });
  const mesh = new Mesh(new BoxGeometry(...size), material);
  mesh.position.set(x, y, z);
  return mesh;
}

/** What stands in a cell, at the size of one that is 1.4 wide and 1.1 high. */
export function itemModel({ kind, color }: SpaceItem): Group {
  const parts = kind === 'model' ? tank(color) : kind === 'medal' ? medal(color) : paintCan(color);
  return new Group().add(...parts);
}

function tank(color: string): Mesh[] {
  const track = (z: number) => box([0, 0.06, z], [0.95, 0.13, 0.1], 0x53636d);
  // Positions are middles: the hull reaches from 0.06 to 0.30 and the turret from 0.29 to 0.49, so
  // no gap shows between them.
  return [
    box([0, 0.18, 0], [0.85, 0.24, 0.48], color),
    box([0, 0.39, 0], [0.45, 0.2, 0.35], 0xb8c8b0),
    box([0.38, 0.44, 0], [0.58, 0.06, 0.06], 0x648376),
    track(0.25),
    track(-0.25),
  ];
}

function medal(color: string): Mesh[] {
  const material = new MeshStandardMaterial({ color, metalness: 0.65, roughness: 0.25 });
  const disc = new Mesh(new CylinderGeometry(0.24, 0.24, 0.06, 16), material);
  // A cylinder stands upright along y; a quarter turn makes its flat side face the viewer.
  disc.rotation.x = Math.PI / 2;
  disc.position.y = 0.4;
  return [disc, box([0, 0.68, 0], [0.18, 0.25, 0.04], 0xa95860), box([0, 0, 0], [0.6, 0.05, 0.3], 0xf4f5f2)];
}

function paintCan(color: string): Mesh[] {
  return [box([0, 0.27, 0], [0.5, 0.5, 0.45], color), box([0, 0.55, 0], [0.55, 0.05, 0.5], 0xf5f7f7)];
}
