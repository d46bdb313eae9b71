const SVG = 'http://www.w3.org/2000/svg';

/** An element of the vector map. Texts of a received battle reach the page through `children` only. */
export function svgElement(
  name: string,
  attributes: Readonly<Record<string, string | number>>,
  ...children: (Node | string)[]
): SVGElement {
  const element = document.createElementNS(SVG, name);
  for (const [attribute, value] of Object.entries(attributes)) element.setAttribute(attribute, String(value));
  element.append(...children);
  return element;
}
