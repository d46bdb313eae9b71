/*
 * Lays translucent sheets over the mist sites, each bent once to the terrain when it is built.
 * After that only the shader moves: the shared `time` uniform shifts the folds of all sheets
 * together, without touching their vertices.
 */
import { DoubleSide, Group, Mesh, PlaneGeometry, ShaderMaterial } from 'three';
import { type MistSite, mistSites } from '../../view/groundMist';
import type { Scene } from '../scene/scene';

/**
 * Makes cells of 175 by 175 units; the ground is sampled only at their corners.
 */
const SHEET = { width: 1400, height: 700, columns: 8, rows: 4 };
/** Above the ground. */
const HEIGHT = 60;

/**
 * Hands on uv, which runs from 0 to 1 across the sheet, so that the rim can be found at any size.
 */
const PLACE = `varying vec2 vSheet;
void main() {
	vSheet = uv;
	gl_Position = projectionMatrix * modelViewMatrix * vec4( position, 1.0 );
}`;

/** Folds drift slowly through a sheet that fades towards its rim. */
const MIST = `uniform float time;
varying vec2 vSheet;
void main() {
	vec2 rim = min( vSheet, 1.0 - vSheet );
	float edge = smoothstep( 0.0, 0.22, rim.x ) * smoothstep( 0.0, 0.25, rim.y );
	float folds = 0.66 + 0.08 * sin( 9.0 * vSheet.x + 4.5 * vSheet.y + 0.08 * time )
		+ 0.06 * cos( 9.5 * vSheet.y - 3.5 * vSheet.x + 0.05 * time );
	gl_FragColor = vec4( 0.79, 0.83, 0.82, edge * clamp( folds, 0.4, 0.85 ) * 0.09 );
	#include <colorspace_fragment>
}`;

/** Sheets of mist over the low ground. They share one material, whose uniform `time` is the battle's clock. */
export function makeGroundMist(scene: Pick<Scene, 'T' | 'scene' | 'groundMist'>): void {
  const material = new ShaderMaterial({
    vertexShader: PLACE,
    fragmentShader: MIST,
    uniforms: { time: { value: 0 } },
    transparent: true,
    depthWrite: false,
    side: DoubleSide,
  });
  const mist = new Group();
  for (const site of mistSites(scene.T)) {
    const sheet = new Mesh(sheetOver(scene, site), material);
    sheet.position.set(site.x, -site.y, site.z);
    mist.add(sheet);
  }
  scene.groundMist = mist;
  scene.scene.add(mist);
}

/** Follows the ground below it. */
function sheetOver({ T }: Pick<Scene, 'T'>, site: MistSite): PlaneGeometry {
  const sheet = new PlaneGeometry(SHEET.width, SHEET.height, SHEET.columns, SHEET.rows);
  const { position } = sheet.attributes;
  for (let i = 0; i < position.count; i++) {
    // The plane's y points up while map y points down, hence the minus.
    const ground = T.heightAt(site.x + position.getX(i), site.y - position.getY(i));
    // The mesh itself is raised by site.z, so that is taken off here. With ground at 40 and site.z
    // 30, the vertex gets 70 and ends at 100.
    position.setZ(i, ground + HEIGHT - site.z);
  }
  return sheet;
}
