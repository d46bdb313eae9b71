/*
 * Writes the ground of the current map into the page's vector elements, then passes the change on
 * to the overview picture, the 3D scene if there is one, and the mini map. The theme and its list
 * of objects are looked up once and shared by the views that need them.
 */
import { BASES, MINES } from '../../battle/state/battleTables';
import { element } from '../../page/pageElements';
import type { BattlePage } from '../../page/pageState';
import { setAttr } from '../../page/writeChanges';
import { HEIGHT, WIDTH } from '../../rules/battlefield/battlefieldLayout';
import { boundary } from '../../rules/battlefield/battlefieldOutline';
import { get, type MapTheme } from '../../rules/battlefield/mapThemes';
import { OrvaneRiVoTerrain } from '../../rules/battlefield/terrainModule';
import { props } from '../../rules/battlefield/themeProps';
import { surfaceMarkup } from '../art/themeGround';
import { localBases } from '../view/ownSide';
import { legacyOasisGround, riverLine } from './legacyOasisGround';
import { refreshOverviewTerrain } from './overviewRaster';

/** Dresses the battlefield in the theme of the battle's map, on every map that shows it. */
export function terrain(page: BattlePage): void {
  const { scene, state } = page;
  const theme = get(state.mapId);
  const objects = props(theme.id, [...BASES, ...MINES]);
  const legacy = theme.id === 'oasis' && state.legacyOasis;

  const outline = boundary.map(({ x, y }) => `${x},${y}`).join(' ');
  setAttr(element('terrainBounds', SVGPolygonElement), 'points', outline);
  // Written before refreshOverviewTerrain runs, because that builds its markup from the map
  // element and does nothing when the markup is unchanged.
  element('terrain', SVGGElement).innerHTML = legacy
    ? legacyOasisGround(OrvaneRiVoTerrain)
    : surfaceMarkup(OrvaneRiVoTerrain, theme.id, objects);
  element('mapShell').dataset.map = theme.id;
  refreshOverviewTerrain(page);
  // A scene that isn't ready gets no map here, though its texture is still refreshed below.
  if (scene?.ready) scene.setMap(theme.id, objects);
  scene?.refreshTexture(true);
  miniMap(page, theme);
}

/**
 * Indexed by team.
 */
const BASE_COLORS = ['#d7e1bd', '#d8a68f'];

function miniMap(page: BattlePage, theme: Readonly<MapTheme>): void {
  const map = element('miniMap', SVGSVGElement);
  // The camera writes the frame only when the view changes.
  const frame = map.querySelector('#miniViewport')?.getAttribute('points') ?? '';
  // A square of 36 centred on the base: x = 500 gives a left edge at 482 and a right one at 518.
  const bases = localBases(page).map(
    ({ x, y, team }) =>
      `<rect x="${x - 18}" y="${y - 18}" width="36" height="36" fill="${BASE_COLORS[team]}"/>`,
  );
  setAttr(map, 'viewBox', `0 0 ${WIDTH} ${HEIGHT}`);
  // This throws away the old frame polygon, so the new one takes over the points read above;
  // otherwise the frame would stay empty until the view next changes.
  map.innerHTML =
    `<rect width="${WIDTH}" height="${HEIGHT}" fill="${theme.base}"/>` +
    `<polyline points="${riverLine(OrvaneRiVoTerrain)}" fill="none" stroke="${theme.channel}" stroke-width="74"/>` +
    `${bases.join('')}<polygon id="miniViewport" points="${frame}" fill="none" stroke="#fff" stroke-width="12"/>`;
}
