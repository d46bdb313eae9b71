/*
 * Builds a see-through stand from one acrylic block with bright edges and two thin plates, centred
 * under a field that runs from 0 to WIDTH in x and from 0 down to -HEIGHT in y.
 */
import {
  BoxGeometry,
  EdgesGeometry,
  Group,
  LineBasicMaterial,
  LineSegments,
  Mesh,
  MeshStandardMaterial,
} from 'three';
import type { Terrain } from '../../rules/battlefield/terrainModule';

/** The clear block between two plates that carries the battlefield. */
export function pedestal({ WIDTH, HEIGHT }: Pick<Terrain, 'WIDTH' | 'HEIGHT'>): Group {
  const group = new Group();
  group.position.set(WIDTH / 2, -HEIGHT / 2, 0);

  const block = new BoxGeometry(0.93 * WIDTH, 0.9 * HEIGHT, 1050);
  const acrylic = new Mesh(
    block,
    new MeshStandardMaterial({
      color: '#d8eef0',
      transparent: true,
      opacity: 0.12,
      roughness: 0.16,
      metalness: 0.05,
      depthWrite: false,
    }),
  );
  // Lines of their own keep the outline visible, as the faces have an opacity of only 0.12.
  const edges = new LineSegments(
    new EdgesGeometry(block),
    new LineBasicMaterial({ color: '#eafbff', transparent: true, opacity: 0.55 }),
  );
  // With a depth of 1050 the block reaches from -425 to -1475, so each plate, 12 thick, overlaps
  // one of its ends.
  acrylic.position.z = -950;
  edges.position.z = -950;
  group.add(acrylic, edges);

  const plate = new BoxGeometry(0.94 * WIDTH, 0.91 * HEIGHT, 12);
  const pane = new MeshStandardMaterial({
    color: '#d8e8e6',
    transparent: true,
    opacity: 0.22,
    roughness: 0.2,
    depthWrite: false,
  });
  for (const z of [-423, -1474]) {
    const mesh = new Mesh(plate, pane);
    mesh.position.z = z;
    group.add(mesh);
  }
  return group;
}
