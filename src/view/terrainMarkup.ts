import type { Terrain } from '../rules/battlefield/terrainModule';

const WIDTH = 2048;
/** What moves, and what is written, has no place in the picture of the ground. */
const LEFT_OUT = '#facilities, #targetMarkers, #focus, #support, text';

/**
 * The map as a picture of its own, whatever the view. `groundOnly`: for a mesh that ends at the battlefield's outline
 * and carries its props as models. With a clipped picture its edge would take on the emptiness outside.
 */
export function terrainMarkup(
  svg: SVGSVGElement,
  terrain: Pick<Terrain, 'WIDTH' | 'HEIGHT'>,
  groundOnly = false,
): string {
  const copy = svg.cloneNode(true) as SVGSVGElement;
  // The page gives the map attributes in an order of its own. The same ground must be the same text.
  for (const name of copy.getAttributeNames()) copy.removeAttribute(name);
  copy.setAttribute('xmlns', 'http://www.w3.org/2000/svg');
  copy.setAttribute('width', String(WIDTH));
  copy.setAttribute('height', String(Math.round((WIDTH * terrain.HEIGHT) / terrain.WIDTH)));
  copy.setAttribute('viewBox', `0 0 ${terrain.WIDTH} ${terrain.HEIGHT}`);
  copy.querySelector('#worldScene')?.removeAttribute('transform');
  for (const part of copy.querySelectorAll(LEFT_OUT)) part.remove();
  if (groundOnly) {
    copy.querySelector('#themeProps')?.remove();
    copy.querySelector('#terrain')?.removeAttribute('clip-path');
  }
  return new XMLSerializer().serializeToString(copy);
}
