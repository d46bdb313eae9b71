/*
 * Draws the finished picture of the scene once more over the whole canvas, with blur and the
 * colours of a style. The scene is first drawn into the target, whose colour and depth the
 * material reads; the depth tells the shader how far away a pixel is. `gradePost` sets what
 * depends on the style and keeps until the next style, while `drawPost` sets lens, focus and shake
 * for the frame and then draws.
 */
import {
  Color,
  DepthTexture,
  HalfFloatType,
  type Texture,
  UnsignedByteType,
  Vector2,
  Vector3,
  type WebGLRenderer,
  WebGLRenderTarget,
} from 'three';
import type { RenderStyle } from '../../view/renderStyles';
import type { ShakeOffset } from './cameraShake';
import { FULL_VIEW, type FullViewMaterial, fullViewMaterial } from './fullView';
import type { Scene } from './scene';

// The blur of a shaken view, and the colours of the chosen style. `style` is neutral for "none".
const FRAGMENT = `uniform sampler2D colorMap;
uniform sampler2D depthMap;
uniform vec2 size;
uniform float near;
uniform float far;
uniform float focus;
uniform float enabled;
uniform vec2 motion;
uniform vec3 styleTint;
uniform vec3 styleTone;
uniform float softness;
varying vec2 vUv;

float distanceAt( vec2 at ) {
	return near * far / ( far - ( far - near ) * texture2D( depthMap, at ).x );
}

// What is much nearer or farther does not bleed into a pixel.
vec3 neighbour( vec2 at, float here, vec3 own ) {
	return abs( distanceAt( at ) - here ) > max( 40.0, 0.12 * here ) ? own : texture2D( colorMap, at ).rgb;
}

void main() {
	vec3 own = texture2D( colorMap, vUv ).rgb;
	float here = distanceAt( vUv );
	float band = smoothstep( 0.12, 0.43, abs( vUv.y - 0.5 ) );
	float blur = clamp( abs( here - focus ) / focus - 0.2, 0.0, 1.0 ) * enabled * band;
	vec2 reach = ( 2.4 * blur + motion + softness ) / size;
	vec3 color = 0.4 * own + 0.15 * (
		neighbour( vUv + vec2( reach.x, 0.0 ), here, own ) +
		neighbour( vUv - vec2( reach.x, 0.0 ), here, own ) +
		neighbour( vUv + vec2( 0.0, reach.y ), here, own ) +
		neighbour( vUv - vec2( 0.0, reach.y ), here, own ) );
	float grey = dot( color, vec3( 0.2126, 0.7152, 0.0722 ) );
	color = grey + ( color - grey ) * styleTone.x;
	color = max( vec3( 0.0 ), ( color - 0.18 ) * styleTone.y + 0.18 ) * styleTone.z * styleTint;
	gl_FragColor = vec4( color, 1.0 );
	#include <colorspace_fragment>
}`;

export type PostMaterial = FullViewMaterial<ReturnType<typeof postUniforms>>;

/**
 * Apart from the missing textures, these values leave a picture as it is: without any reach all
 * five samples hit the same pixel, and their weights 0.4 + 4 * 0.15 add up to 1.
 */
function postUniforms() {
  return {
    colorMap: { value: null as Texture | null },
    depthMap: { value: null as Texture | null },
    size: { value: new Vector2(1, 1) },
    near: { value: 0.1 },
    far: { value: 10_000_000 },
    focus: { value: 1000 },
    enabled: { value: 0 },
    motion: { value: new Vector2() },
    styleTint: { value: new Color('#ffffff') },
    /** Saturation, contrast and brightness. */
    styleTone: { value: new Vector3(1, 1, 1) },
    softness: { value: 0 },
  };
}

export function createPostMaterial(): PostMaterial {
  return fullViewMaterial(FRAGMENT, postUniforms());
}

/** Where the scene is drawn when its picture is worked on afterwards. */
export function createPostTarget({ extensions }: WebGLRenderer, material: PostMaterial): WebGLRenderTarget {
  // Eight bits are too few for linear colours, but some phones have no more.
  const fine = extensions.has('EXT_color_buffer_float') || extensions.has('EXT_color_buffer_half_float');
  // Starts at one by one, like the uniform `size`; both need the real size before a frame is
  // drawn. The depth texture is there because the shader cannot read an ordinary depth buffer.
  const target = new WebGLRenderTarget(1, 1, {
    type: fine ? HalfFloatType : UnsignedByteType,
    depthTexture: new DepthTexture(1, 1),
  });
  // Bound once, here: a target that takes this one's place has to be bound to the material again.
  material.uniforms.colorMap.value = target.texture;
  material.uniforms.depthMap.value = target.depthTexture;
  return target;
}

/**
 * The shader applies saturation first, then contrast around 0.18, then brightness and tint. With a
 * contrast of 1.5 a value of 0.38 becomes 0.2 * 1.5 + 0.18 = 0.48. Softness widens the blur even
 * when nothing shakes.
 */
export function gradePost({ postMaterial: { uniforms } }: Scene, style: Readonly<RenderStyle>): void {
  uniforms.styleTint.value.set(style.tint);
  uniforms.styleTone.value.set(style.saturation, style.contrast, style.brightness);
  uniforms.softness.value = style.softness;
}

/** Brings the drawn picture to the canvas. `focus`: how far the camera's focus is from the lens. */
export function drawPost(scene: Scene, renderer: WebGLRenderer, focus: number, shake: ShakeOffset): void {
  const { uniforms } = scene.postMaterial;
  // Must be the lens that wrote the depth, or the distances come out wrong: the shader turns depth
  // 0 into `near` and depth 1 into `far`.
  uniforms.near.value = scene.renderLens.near;
  uniforms.far.value = scene.renderLens.far;
  // The shader divides by this, so it must not be zero.
  uniforms.focus.value = focus;
  // Scales the blur of what is out of focus; without a shake there is none. With focus 1000 and
  // strength 0.5, a pixel 1500 away gets (0.5 - 0.2) * 1.1 = 0.33 near the upper and lower edge,
  // and its samples lie 2.4 * 0.33, about 0.8, pixels off. The middle of the view stays free of
  // it.
  uniforms.enabled.value = 2.2 * shake.strength;
  uniforms.motion.value.set(0.35 * shake.x, 0.35 * shake.y);
  // The whole canvas, not just the camera's rectangle, since the target holds the complete
  // picture.
  renderer.setViewport(0, 0, scene.w, scene.h);
  renderer.render(scene.post, FULL_VIEW);
}
