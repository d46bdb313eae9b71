import { MeshLambertMaterial, NoBlending } from 'three';
import { insertCode, patchMaterial } from '../scene/shaderPatches';

const PASSED = 'varying float vCloudOpacity;';

/** Each instance has an opacity of its own, the attribute `cloudOpacity`. Drawn solid until a cloud fades. */
export function cloudMaterial(): MeshLambertMaterial {
  const material = new MeshLambertMaterial({
    color: '#e6efff',
    emissive: '#cbd8dc',
    emissiveIntensity: 0.38,
    vertexColors: true,
    transparent: true,
    blending: NoBlending,
  });
  patchMaterial(material, 'cloud-opacity', (parts) => {
    const declared = `attribute float cloudOpacity;\n${PASSED}`;
    insertCode(parts, 'vertexShader', 'after', '#include <common>', declared);
    insertCode(parts, 'vertexShader', 'after', '#include <begin_vertex>', 'vCloudOpacity = cloudOpacity;');
    insertCode(parts, 'fragmentShader', 'after', '#include <common>', PASSED);
    const faded = 'diffuseColor.a *= vCloudOpacity;';
    insertCode(parts, 'fragmentShader', 'after', '#include <color_fragment>', faded);
  });
  return material;
}
