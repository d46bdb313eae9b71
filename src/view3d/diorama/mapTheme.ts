/*
 * Changes a battlefield scene from one map theme to another. setMap resolves the id and stops if
 * that theme already stands; otherwise it renews the mist, replaces the props and recolours
 * lights, clouds, ground and cut edge. The state lives in the scene: mapId remembers the theme,
 * and themedDecorations holds the group to release at the next change.
 */
import { Mesh, MeshStandardMaterial, type Object3D, type Texture } from 'three';
import { renderOptions } from '../../page/renderOptions';
import { get, type ThemeId } from '../../rules/battlefield/mapThemes';
import type { ThemeProp } from '../../rules/battlefield/themeProps';
import { makeDecorations } from '../decorations/propDecorations';
import { releaseModel } from '../scene/release';
import type { Scene } from '../scene/scene';
import { dressModel } from './modelDress';

/** How light plays on a theme. */
interface ThemeLook {
  clouds: string;
  /**
   * From 0 for a mirror to 1 for fully matt.
   */
  roughness: number;
  metalness: number;
  /** How strongly the ground mirrors the classroom; 0 for not at all. */
  reflection: number;
  /** Tints the cut edge of the ground. */
  section: string;
}

/**
 * The Record type demands an entry for every ThemeId, so setMap can look one up without a
 * fallback.
 */
const LOOKS: Record<ThemeId, ThemeLook> = {
  oasis: { clouds: '#ffffff', roughness: 0.85, metalness: 0, reflection: 0, section: '#e5efcd' },
  dunes: { clouds: '#ffffff', roughness: 0.85, metalness: 0, reflection: 0, section: '#ffe3b7' },
  snow: { clouds: '#ffffff', roughness: 0.85, metalness: 0, reflection: 0, section: '#d1eafa' },
  mud: { clouds: '#ffffff', roughness: 0.32, metalness: 0.08, reflection: 0.45, section: '#dbdec5' },
  crystal: { clouds: '#ffffff', roughness: 0.13, metalness: 0.5, reflection: 1.4, section: '#d5e6ff' },
  dream: { clouds: '#fff0f6', roughness: 0.85, metalness: 0, reflection: 0, section: '#f6c6e0' },
  neon: { clouds: '#ffffff', roughness: 0.24, metalness: 0.22, reflection: 0.45, section: '#203a50' },
  warzone: { clouds: '#ffffff', roughness: 0.85, metalness: 0, reflection: 0, section: '#d0b28b' },
};

/** Dresses the battlefield for a map: what stands on it, its light and its ground. */
export function setMap(scene: Scene, id: string, objects: readonly ThemeProp[]): void {
  const theme = get(id);
  // Compares the resolved id, not the given one, so an unknown name changes nothing while its
  // fallback stands. New objects for the same map are ignored too.
  if (theme.id === scene.mapId) return;
  scene.mapId = theme.id;
  renewMist(scene);
  scene.projectCloudShadows();
  scene.mapObjects = objects;
  scene.shadowMapId = null;
  decorate(scene, theme.id, objects);
  scene.hemisphere.color.set(theme.sky);
  scene.sun.color.set(theme.sun);
  applyLook(scene, LOOKS[theme.id]);
  // Where the shadow map doesn't update by itself, the old props would otherwise keep their
  // shadows.
  if (scene.renderer) scene.renderer.shadowMap.needsUpdate = true;
}

/**
 * Replaces a mist that exists and never starts a first one. If neither the option nor the render
 * style asks for mist any more, the old one just goes.
 */
function renewMist(scene: Scene): void {
  if (!scene.groundMist) return;
  releaseModel(scene.groundMist);
  scene.groundMist = null;
  if (renderOptions().groundMist || scene.renderStyle === 'mist') scene.makeGroundMist();
}

function decorate(scene: Scene, theme: ThemeId, objects: readonly ThemeProp[]): void {
  // Nothing here removes the old group from the scene graph, so releaseModel has to do that as
  // well as free it.
  if (scene.themedDecorations) releaseModel(scene.themedDecorations);
  scene.themedDecorations = null;
  // Leaves themedDecorations at null, so the next change has nothing to release.
  if (objects.length === 0) return;
  const decorations = makeDecorations(scene.T, objects);
  // Comes before dressModel, whose fog works with copies of the materials: the copies then start
  // out with the reflection.
  if (theme === 'crystal') mirrorRoom(decorations, scene.reflectiveEnvironment);
  scene.scene.add(decorations);
  dressModel(scene, decorations);
  scene.themedDecorations = decorations;
}

/** Crystals sparkle with the windows of the classroom. */
function mirrorRoom(decorations: Object3D, room: Texture | null): void {
  decorations.traverse((node) => {
    // A mesh with an array of materials fails this check too and keeps its look.
    if (!(node instanceof Mesh) || !(node.material instanceof MeshStandardMaterial)) return;
    node.material.envMap = room;
    node.material.envMapIntensity = 1.8;
  });
}

function applyLook(scene: Scene, look: ThemeLook): void {
  scene.cloudMesh?.material.color.set(look.clouds);
  scene.section?.material.color.set(look.section);
  const { material } = scene.ground;
  material.roughness = look.roughness;
  material.metalness = look.metalness;
  // At 0 the map is taken off, not just dimmed.
  material.envMap = look.reflection > 0 ? scene.reflectiveEnvironment : null;
  material.envMapIntensity = look.reflection;
  material.bumpScale = 0;
  // With or without a room to mirror, the ground has another program.
  material.needsUpdate = true;
}
