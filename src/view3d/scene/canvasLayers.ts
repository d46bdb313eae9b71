import {
  type BufferGeometry,
  CanvasTexture,
  LinearFilter,
  Mesh,
  MeshBasicMaterial,
  SRGBColorSpace,
} from 'three';
import type { Scene } from './scene';

export type CanvasLayerKey = 'fogTexture' | 'actorTexture';
export type CanvasLayerMesh = Mesh<BufferGeometry, MeshBasicMaterial>;

export interface CanvasSize {
  width: number;
  height: number;
}

/** The annotations lie over everything, units included. */
const ANNOTATIONS_ORDER = 900;

/** Lays the two canvases of the map on the ground. The fog is not drawn itself: the shaders read it. */
export function layCanvases(scene: Scene): void {
  scene.fogTextureMesh = layer(scene, scene.fog, 1);
  scene.fogTextureMesh.visible = false;
  scene.actorTextureMesh = layer(scene, scene.actors, 2);
  scene.actorTextureMesh.material.depthTest = false;
  scene.actorTextureMesh.renderOrder = ANNOTATIONS_ORDER;
  updateCanvasTexture(scene, 'fogTexture', scene.fog);
  updateCanvasTexture(scene, 'actorTexture', scene.actors);
}

/** Uploads a canvas with the next frame. A texture can't change its size, so a resized canvas gets a new one. */
export function updateCanvasTexture(scene: Scene, key: CanvasLayerKey, source: HTMLCanvasElement): void {
  const { width, height } = source;
  const size = scene.canvasSizes[key];
  let texture = scene[key];
  if (!texture || size.width !== width || size.height !== height) {
    texture?.dispose();
    texture = canvasTexture(source);
    scene[key] = texture;
    scene.canvasSizes[key] = { width, height };
    showOn(scene[`${key}Mesh`], texture);
    if (key === 'fogTexture') scene.fogUniform.value = texture;
  }
  texture.needsUpdate = true;
}

function layer({ scene, ground }: Scene, canvas: HTMLCanvasElement, level: number): CanvasLayerMesh {
  const mesh = new Mesh(ground.geometry, new MeshBasicMaterial({ transparent: true, depthWrite: false }));
  mesh.name = canvas.id;
  mesh.position.z = level;
  mesh.renderOrder = level;
  scene.add(mesh);
  return mesh;
}

function canvasTexture(canvas: HTMLCanvasElement): CanvasTexture {
  const texture = new CanvasTexture(canvas);
  texture.colorSpace = SRGBColorSpace;
  texture.minFilter = LinearFilter;
  texture.magFilter = LinearFilter;
  texture.generateMipmaps = false;
  return texture;
}

function showOn(mesh: CanvasLayerMesh | null, texture: CanvasTexture): void {
  if (!mesh) return;
  mesh.material.map = texture;
  mesh.material.needsUpdate = true;
}
