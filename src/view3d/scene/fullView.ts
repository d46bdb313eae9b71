/*
 * Builds small scenes that run a fragment shader over the whole view: `fullViewMaterial` makes the
 * material, `fullView` puts it on a square, and `FULL_VIEW` is the camera to render it with.
 */
import { type IUniform, Mesh, OrthographicCamera, PlaneGeometry, Scene, ShaderMaterial } from 'three';

/** Looks at a picture that fills the view. */
export const FULL_VIEW = new OrthographicCamera(-1, 1, 1, -1, 0, 1);

/** `vUv` is the place in the view. */
const CORNERS = `varying vec2 vUv;
void main() {
	vUv = uv;
	gl_Position = vec4( position.xy, 0.0, 1.0 );
}`;

export type FullViewMaterial<Uniforms> = ShaderMaterial & { uniforms: Uniforms };

export function fullViewMaterial<Uniforms extends Record<string, IUniform>>(
  fragmentShader: string,
  uniforms: Uniforms,
  transparent = false,
): FullViewMaterial<Uniforms> {
  const look = { transparent, depthTest: false, depthWrite: false };
  const material = new ShaderMaterial({ vertexShader: CORNERS, fragmentShader, uniforms, ...look });
  // The caller's own object stays in use, so values set on it later reach the shader.
  return Object.assign(material, { uniforms });
}

export function fullView(material: ShaderMaterial): Scene {
  const quad = new Mesh(new PlaneGeometry(2, 2), material);
  // The vertex shader places the corners without any camera matrix, so culling by the camera would
  // have no meaning.
  quad.frustumCulled = false;
  const scene = new Scene();
  scene.add(quad);
  return scene;
}
