import { BufferAttribute, BufferGeometry, DoubleSide, Mesh, MeshBasicMaterial } from 'three';
import type { SceneHandle } from '../../page/handles/sceneHandles';
import type { BattlePage } from '../../page/pageState';
import type { MarkerEntry } from '../../page/state/signalState';
import { colors } from '../../rules/markers/mapMarkers';
import type { MarkerGeometry } from '../../rules/markers/markerShapes';
import { triangles } from '../../rules/markers/markerTriangles';
import { markersShown } from './markersShown';

const OPACITY = 0.78;
const FRONT_OPACITY = 0.6 * OPACITY;
/** Share of an arrow's length at which it has its full colour. */
const FULL_COLOUR = 0.85;

/** Keeps the marker's mark on the ground of the 3D view; runs in every frame. */
export function syncMesh(page: BattlePage, entry: MarkerEntry): void {
  const { scene, camera } = page;
  const ready = scene?.ready ? scene : null;
  // The 3D view was made anew and knows nothing of the old one's marks.
  if (entry.mesh && ready && entry.mesh.parent !== ready.scene) releaseMesh(entry);
  if (!entry.mesh && entry.geometry && ready && camera.is3D) {
    entry.mesh = drapedMesh(ready, entry, entry.geometry);
    ready.scene.add(entry.mesh);
  }
  if (entry.mesh) entry.mesh.visible = camera.is3D && markersShown(page);
}

/** The next frame builds it again for a marker that is still there. */
export function releaseMesh(entry: MarkerEntry): void {
  const { mesh } = entry;
  if (!mesh) return;
  mesh.removeFromParent();
  mesh.geometry.dispose();
  for (const material of [mesh.material].flat()) material.dispose();
  entry.mesh = null;
}

function drapedMesh(scene: SceneHandle, entry: MarkerEntry, shape: MarkerGeometry): Mesh {
  const corners = Float32Array.from(scene.drapeMarker(triangles(shape, () => 0)));
  const geometry = new BufferGeometry();
  geometry.setAttribute('position', new BufferAttribute(corners, 3));
  const fades = entry.kind === 'arrow';
  if (fades) geometry.setAttribute('color', new BufferAttribute(arrowFade(entry, corners), 4));
  const material = new MeshBasicMaterial({
    color: colors[entry.color],
    vertexColors: fades,
    transparent: true,
    opacity: entry.kind === 'front' ? FRONT_OPACITY : OPACITY,
    side: DoubleSide,
    depthWrite: false,
    // A little towards the camera, or the ground would show through.
    polygonOffset: true,
    polygonOffsetFactor: -2,
    polygonOffsetUnits: -2,
  });
  const mesh = new Mesh(geometry, material);
  mesh.renderOrder = -1;
  mesh.userData.markerId = entry.markerId;
  return mesh;
}

/** White in every corner, clear at the arrow's start and full towards its head. */
function arrowFade({ x, y, endX = x, endY = y }: MarkerEntry, corners: Float32Array): Float32Array {
  const dx = endX - x;
  // The scene's y runs up the map.
  const dy = y - endY;
  const full = FULL_COLOUR * (dx * dx + dy * dy);
  const fade = new Float32Array((corners.length / 3) * 4).fill(1);
  for (let i = 0; i < corners.length / 3; i++) {
    const along = (corners[3 * i] - x) * dx + (corners[3 * i + 1] + y) * dy;
    fade[4 * i + 3] = Math.min(1, Math.max(0, along / full));
  }
  return fade;
}
