/*
 * Checks the drawn maps through their markup. For each theme the text must come out identical
 * twice, contain no failed numbers and hold one group for each thing; two more tests cover an
 * unknown theme and the older oasis ground.
 */
import { describe, expect, test } from 'vitest';
import { definitions } from '../../rules/battlefield/mapThemes';
import { OrvaneRiVoTerrain as T } from '../../rules/battlefield/terrainModule';
import { props } from '../../rules/battlefield/themeProps';
import { legacyOasisGround } from '../ground/legacyOasisGround';
import { propIcon } from './propIcons';
import { surfaceMarkup } from './themeGround';
import { preview } from './themePreview';

const themes = definitions.map((theme) => theme.id);

describe.each(themes)('the ground of %s', (id) => {
  const objects = props(id);

  test('is the same each time and carries an icon for everything that stands on it', () => {
    const markup = surfaceMarkup(T, id, objects);
    expect(surfaceMarkup(T, id, objects)).toBe(markup);
    expect(markup).not.toMatch(/NaN|undefined|Infinity/);
    for (const { kind } of objects) expect(propIcon(kind)).not.toBe('');
    // Splitting yields one piece more than there are matches, hence the minus one.
    expect(markup.split('<g transform="translate(').length - 1).toBe(objects.length);
  });
});

test('an unknown theme lends the colours of the first one and no things', () => {
  const oasis = preview('oasis');
  // Plain objects inherit this name, so a careless lookup would find something.
  const unknown = preview('constructor');
  // Without its closing tag, the unknown picture must be exactly how the oasis one begins.
  expect(oasis.startsWith(unknown.slice(0, -'</svg>'.length))).toBe(true);
  expect(propIcon('constructor')).toBe('');
});

test('the old oasis is scattered the same way each time', () => {
  const markup = legacyOasisGround(T);
  expect(legacyOasisGround(T)).toBe(markup);
  expect(markup).not.toMatch(/NaN|undefined/);
});
