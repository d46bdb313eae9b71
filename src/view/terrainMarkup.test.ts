/*
 * Checks, with a small fake of an SVG element and of the serializer, that attributes set on the
 * page leave no trace in the text from `terrainMarkup`.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { terrainMarkup } from './terrainMarkup';

afterEach(() => vi.unstubAllGlobals());

/** The map as far as the picture copies it: attributes in the order in which they were given. */
function mapWith(given: Record<string, string>) {
  const attributes = new Map(Object.entries(given));
  return {
    attributes,
    // The clone gets a map of its own, so removing attributes from it leaves the original as it
    // was.
    cloneNode: () => mapWith(Object.fromEntries(attributes)),
    getAttributeNames: () => [...attributes.keys()],
    removeAttribute: (name: string) => attributes.delete(name),
    setAttribute: (name: string, value: string) => attributes.set(name, value),
    querySelector: () => null,
    querySelectorAll: () => [],
  };
}

test('the same ground is the same picture, whatever the page has done with the map since', () => {
  // Writes attributes in insertion order, so a leftover or a changed order would make the two
  // texts differ.
  const serializeToString = ({ attributes }: ReturnType<typeof mapWith>) => JSON.stringify([...attributes]);
  vi.stubGlobal(
    'XMLSerializer',
    vi.fn(function XMLSerializer() {
      return { serializeToString };
    }),
  );
  const picture = (given: Record<string, string>) =>
    terrainMarkup(mapWith(given) as unknown as SVGSVGElement, { WIDTH: 400, HEIGHT: 200 });
  const later = picture({ viewBox: '0 0 9 9', style: 'visibility: hidden', id: 'map' });
  expect(later).toBe(picture({ id: 'map' }));
});
