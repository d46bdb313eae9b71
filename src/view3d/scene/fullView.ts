import { Mesh, OrthographicCamera, PlaneGeometry, Scene, type ShaderMaterial } from 'three';

/** Looks at a picture that fills the view. */
export const FULL_VIEW = new OrthographicCamera(-1, 1, 1, -1, 0, 1);

/** For shaders that draw over the whole view; `vUv` is the place in it. */
export const FULL_VIEW_VERTEX = `varying vec2 vUv;
void main() {
	vUv = uv;
	gl_Position = vec4( position.xy, 0.0, 1.0 );
}`;

export function fullView(material: ShaderMaterial): Scene {
  const quad = new Mesh(new PlaneGeometry(2, 2), material);
  quad.frustumCulled = false;
  const scene = new Scene();
  scene.add(quad);
  return scene;
}
