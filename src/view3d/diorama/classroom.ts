import {
  CanvasTexture,
  Color,
  CubeCamera,
  type CubeTexture,
  type Group,
  HemisphereLight,
  LinearMipmapLinearFilter,
  type PerspectiveCamera,
  Scene,
  SRGBColorSpace,
  WebGLCubeRenderTarget,
  type WebGLRenderer,
  WebGLRenderTarget,
} from 'three';
import type { Terrain } from '../../rules/battlefield/terrainModule';
import { capabilities, samples } from '../scene/capabilities';
import { FULL_VIEW, fullView, fullViewMaterial } from '../scene/fullView';
import { releaseModel } from '../scene/release';
import { furnish } from './classroomFurniture';
import { paintLesson } from './lessonBoard';
import { pedestal } from './pedestal';

export interface Classroom {
  /** The room as one sees it from the table: the background, and what shining things mirror. */
  background: CubeTexture;
  pedestal: Group;
}

export function classroom(renderer: WebGLRenderer, terrain: Pick<Terrain, 'WIDTH' | 'HEIGHT'>): Classroom {
  return { background: bakeRoom(renderer), pedestal: pedestal(terrain) };
}

/** Edge of a face of the room's picture, in pixels. */
const FACE = 512;

const COPY = `uniform sampler2D picture;
varying vec2 vUv;
void main() {
	gl_FragColor = texture2D( picture, vUv );
}`;

function bakeRoom(renderer: WebGLRenderer): CubeTexture {
  const room = new Scene();
  room.background = new Color('#c6e1ec');
  const light = new HemisphereLight('#f7fcff', '#818682', 2.7);
  light.position.set(0, 0, 1);
  room.add(light);
  const lesson = new CanvasTexture(paintLesson());
  lesson.colorSpace = SRGBColorSpace;
  furnish(room, lesson);
  const picture = drawAround(renderer, room);
  lesson.dispose();
  releaseModel(room);
  return picture;
}

/**
 * From the table one sees each pixel of this picture large, so its edges have to be smooth. A cube can't be drawn
 * that way: each face is drawn flat first and then copied.
 */
function drawAround(renderer: WebGLRenderer, room: Scene): CubeTexture {
  const cube = new WebGLCubeRenderTarget(FACE, {
    generateMipmaps: true,
    minFilter: LinearMipmapLinearFilter,
  });
  const eye = new CubeCamera(10, 40000, cube);
  eye.position.set(0, -4000, 0);
  eye.updateMatrixWorld();
  eye.coordinateSystem = renderer.coordinateSystem;
  eye.updateCoordinateSystem();

  const flat = new WebGLRenderTarget(FACE, FACE, { samples: samples(4, capabilities(renderer)) });
  const copy = fullView(fullViewMaterial(COPY, { picture: { value: flat.texture } }));
  for (const [face, lens] of (eye.children as PerspectiveCamera[]).entries()) {
    renderer.setRenderTarget(flat);
    renderer.render(room, lens);
    renderer.setRenderTarget(cube, face);
    renderer.render(copy, FULL_VIEW);
  }
  renderer.setRenderTarget(null);
  releaseModel(copy);
  flat.dispose();
  // Whoever gets the texture knows nothing of the cube.
  cube.texture.addEventListener('dispose', () => cube.dispose());
  return cube.texture;
}
