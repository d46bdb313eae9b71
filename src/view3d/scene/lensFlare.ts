import { Color, Vector2 } from 'three';
import { FULL_VIEW, type FullViewMaterial, fullViewMaterial } from './fullView';
import type { Scene } from './scene';

/** Below this nobody sees it. */
const FAINT = 0.015;
/** From steeper above the light is out of sight. */
const STEEPEST = 75;

// A streak across the light, its bloom, a veil over the view, and three rings on the line through the middle.
const FRAGMENT = `uniform float strength;
uniform vec3 tint;
uniform vec2 light;
uniform float aspect;
varying vec2 vUv;

void main() {
	vec2 p = ( vUv - light ) * vec2( aspect, 1.0 );
	float r = length( p );
	float star = exp( -340.0 * abs( p.y ) ) * exp( -3.5 * abs( p.x ) )
		+ 0.3 * exp( -240.0 * abs( p.x ) ) * exp( -12.0 * abs( p.y ) );
	float ghosts = 0.0;
	for ( int i = 1; i <= 3; i ++ ) {
		vec2 centre = light + 0.63 * float( i ) * ( 0.5 - light );
		vec2 g = ( vUv - centre ) * vec2( aspect, 1.0 );
		float h = max( abs( g.x ), abs( 0.5 * g.x + 0.866 * g.y ) );
		ghosts += 0.08 * exp( -180.0 * abs( h - ( 0.045 + 0.022 * float( i ) ) ) );
	}
	float glow = 0.32 * star + 0.8 * exp( -19.0 * r ) + 0.06 * exp( -2.8 * r ) + ghosts;
	gl_FragColor = vec4( tint, clamp( glow * strength, 0.0, 0.55 ) );
	#include <colorspace_fragment>
}`;

export type FlareMaterial = FullViewMaterial<ReturnType<typeof flareUniforms>>;

function flareUniforms() {
  return {
    strength: { value: 0 },
    tint: { value: new Color('#f5f6df') },
    /** Near the top, a little right of the middle. */
    light: { value: new Vector2(0.55, 0.96) },
    aspect: { value: 1 },
  };
}

export function createFlareMaterial(): FlareMaterial {
  return fullViewMaterial(FRAGMENT, flareUniforms(), true);
}

/** The light from the window flashes up in the lens while the camera leans down, and fades at once. */
export function renderFlare(scene: Scene): void {
  const { camera, renderer, flareMaterial } = scene;
  stepFlare(scene, performance.now());
  if (!renderer || scene.flareStrength < FAINT || camera.pitch > STEEPEST) return;
  const { rect } = camera;
  flareMaterial.uniforms.strength.value = scene.flareStrength;
  flareMaterial.uniforms.aspect.value = rect.w / rect.h;
  renderer.setViewport(rect.x, scene.h - rect.y - rect.h, rect.w, rect.h);
  renderer.render(scene.flareScene, FULL_VIEW);
}

/** `now` in page ms. */
export function stepFlare(
  scene: Pick<Scene, 'camera' | 'flareAt' | 'flarePitch' | 'flareStrength' | 'reducedMotion'>,
  now: number,
): void {
  const { pitch } = scene.camera;
  const dt = Math.min(0.1, (now - (scene.flareAt ?? now)) / 1000);
  const lift = Math.max(0, (scene.flarePitch ?? pitch) - pitch);
  scene.flareAt = now;
  scene.flarePitch = pitch;
  scene.flareStrength = scene.reducedMotion.matches
    ? 0
    : Math.min(0.85, Math.max(scene.flareStrength * Math.exp(-3 * dt), 0.12 * lift));
}
