import { MeshLambertMaterial, type MeshLambertMaterialParameters } from 'three';
import { insertCode, patchMaterial } from '../scene/shaderPatches';

// Every instance has an opacity of its own, the attribute `cloudOpacity`.

/** From this opacity on a cloud is solid. */
export const SOLID = 0.999;
/** From this one on its solid shape shows through. */
const FIRM = 0.5;

const LOOK: MeshLambertMaterialParameters = {
  emissive: '#cbd8dc',
  emissiveIntensity: 0.38,
  vertexColors: true,
};

/** Draws the solid clouds alone. */
export function solidMaterial(): MeshLambertMaterial {
  const material = new MeshLambertMaterial({ ...LOOK, color: '#e6efff' });
  patchCloud(material, 'solid-clouds', SOLID, '');
  return material;
}

/** Clouds that one can look through: soft at the rim, and harder the more solid they get. */
export function hazeMaterial(solid: MeshLambertMaterial): MeshLambertMaterial {
  const material = seeThrough(solid, false);
  patchCloud(material, 'hazy-clouds', 0, HAZE);
  return material;
}

/**
 * Drawn over the haze, this lets a cloud grow into its solid shape, whose puffs hide each other by their depth. Without
 * it the cloud would jump when it gets solid.
 */
export function firmMaterial(solid: MeshLambertMaterial): MeshLambertMaterial {
  const material = seeThrough(solid, true);
  patchCloud(
    material,
    'firm-clouds',
    FIRM,
    `diffuseColor.a *= smoothstep( ${FIRM.toFixed(1)}, ${SOLID}, vCloudOpacity );`,
  );
  return material;
}

const HAZE = `float facing = dot( normalize( vNormal ), normalize( vViewPosition ) );
float soft = smoothstep( 0.0, 0.8, facing ) * mix( 0.2, 1.0, smoothstep( -0.48, 0.2, vAboveBase ) );
diffuseColor.a *= vCloudOpacity * mix( soft, 1.0, smoothstep( 0.4, 1.0, vCloudOpacity ) );`;

function seeThrough(solid: MeshLambertMaterial, depthWrite: boolean): MeshLambertMaterial {
  const material = new MeshLambertMaterial({ ...LOOK, transparent: true, depthWrite });
  // One record: who colours the clouds colours all kinds.
  material.color = solid.color;
  return material;
}

const PASSED = 'varying float vCloudOpacity;\nvarying float vAboveBase;';

/** Leaves out clouds below an opacity. */
function patchCloud(material: MeshLambertMaterial, key: string, least: number, faded: string): void {
  patchMaterial(material, key, (parts) => {
    const declared = `attribute float cloudOpacity;\n${PASSED}`;
    // A puff whose corners all lie in one place outside the view takes no pixel.
    const placed = `vCloudOpacity = cloudOpacity;
vAboveBase = position.z;
if ( cloudOpacity < ${least.toFixed(3)} ) gl_Position = vec4( 0.0, 0.0, 2.0, 1.0 );`;
    insertCode(parts, 'vertexShader', 'after', '#include <common>', declared);
    insertCode(parts, 'vertexShader', 'after', '#include <project_vertex>', placed);
    insertCode(parts, 'fragmentShader', 'after', '#include <common>', PASSED);
    insertCode(parts, 'fragmentShader', 'after', '#include <color_fragment>', faded);
  });
}
