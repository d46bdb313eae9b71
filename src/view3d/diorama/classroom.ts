import {
  CanvasTexture,
  Color,
  CubeCamera,
  type CubeTexture,
  type Group,
  HemisphereLight,
  LinearMipmapLinearFilter,
  Scene,
  SRGBColorSpace,
  WebGLCubeRenderTarget,
  type WebGLRenderer,
} from 'three';
import type { Terrain } from '../../rules/battlefield/terrainModule';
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

function bakeRoom(renderer: WebGLRenderer): CubeTexture {
  const room = new Scene();
  room.background = new Color('#c6e1ec');
  const light = new HemisphereLight('#f7fcff', '#818682', 2.7);
  light.position.set(0, 0, 1);
  room.add(light);
  const lesson = new CanvasTexture(paintLesson());
  lesson.colorSpace = SRGBColorSpace;
  furnish(room, lesson);

  const target = new WebGLCubeRenderTarget(512, {
    generateMipmaps: true,
    minFilter: LinearMipmapLinearFilter,
  });
  // The scene knows only the texture.
  target.texture.addEventListener('dispose', () => target.dispose());
  const eye = new CubeCamera(10, 40000, target);
  eye.position.set(0, -4000, 0);
  eye.update(renderer, room);
  // The picture is all that is kept.
  releaseModel(room);
  lesson.dispose();
  return target.texture;
}
