/*
 * Builds the SVG elements for capture zones, depots and laboratories, and the list rows for the
 * own laboratories. Both containers are emptied and filled anew on each call, so readouts must
 * look their elements up again afterwards. Ids and data attributes made from the records are what
 * ties an element to its laboratory or base.
 */
import { element } from '../../page/pageElements';
import type { BattlePage } from '../../page/pageState';
import type { Base, Lab, Team } from '../../records/battleTypes';
import { localBases } from '../view/ownSide';
import { svgElement } from './svgElement';

/**
 * Indexed by team, as are the colours below; the depots get their team from localBases, the
 * capture zones straight from the state.
 */
const OWN_NAMES = ['本方兵营', '敌方兵营'];
const DEPOT_COLORS = ['#cbdbb0', '#d39f8d'];
const LAB_COLORS = ['#d1c18a', '#bd9380'];
export const CAPTURE_COLORS = ['#c8edff', '#ffcbb1'];

/** Builds the elements in which the readouts keep what they know of barracks and laboratories. */
export function buildFacilities(page: BattlePage): void {
  const { state } = page;
  // Later children lie on top: capture zones at the bottom, then depots, then laboratories.
  element('facilities', SVGGElement).replaceChildren(
    ...state.bases.map(captureZone),
    ...localBases(page).map(depot),
    ...state.research.map(laboratory),
  );
  // Only team 0 gets rows in the list, though the map holds the laboratories of both teams.
  const own = state.research.filter((lab) => lab.team === 0);
  element('techList').replaceChildren(...own.map(researchRow));
}

/**
 * The label starts empty, 30 above the circle: a base at y = 500 with a radius of 120 has it at
 * 350. The zone takes no pointer events, so that it doesn't catch taps meant for what lies
 * beneath.
 */
function captureZone({ x, y, team, captureRadius }: Base): SVGElement {
  return svgElement(
    'g',
    { class: 'capture-zone', 'data-capture-base': team, 'pointer-events': 'none' },
    svgElement('circle', {
      cx: x,
      cy: y,
      r: captureRadius,
      fill: 'none',
      stroke: CAPTURE_COLORS[team],
      'stroke-width': 2,
      'stroke-dasharray': '12 10',
    }),
    svgElement('text', { class: 'capture-label', x, y: y - captureRadius - 30, 'text-anchor': 'middle' }),
  );
}

/**
 * The group is moved to the base, so the shapes inside are drawn around 0,0.
 */
function depot({ x, y, team }: Base): SVGElement {
  const outline = { fill: 'none', stroke: DEPOT_COLORS[team] };
  return svgElement(
    'g',
    { class: 'depot', transform: `translate(${x} ${y})` },
    svgElement('circle', { ...outline, r: 44, 'stroke-dasharray': '7 6' }),
    svgElement('path', { ...outline, d: 'M-25-9 0-27 25-9 25 24-25 24Z', 'stroke-width': 3 }),
    svgElement('text', { y: -64, 'text-anchor': 'middle' }, OWN_NAMES[team]),
  );
}

function laboratory({ id, x, y, team, label }: Lab): SVGElement {
  return svgElement(
    'g',
    { id: `lab-${id}`, class: 'lab', transform: `translate(${x} ${y})` },
    labShape(team),
    svgElement('text', { class: 'lab-label', y: 52, 'text-anchor': 'middle' }, label),
  );
}

/**
 * The parts share one outline and add their own attributes to it. The progress arc is two half
 * circles of radius 32 that start at the top and run clockwise, just outside the ring of 27.
 */
function labShape(team: Team): SVGElement {
  const outline = { fill: 'none', stroke: LAB_COLORS[team] };
  return svgElement(
    'g',
    { class: 'lab-shape' },
    svgElement('circle', { ...outline, r: 27 }),
    svgElement('path', {
      ...outline,
      class: 'foundation',
      d: 'M-15 13H15M-12 10V-7H12V10M-16-7 0-18 16-7',
      'stroke-width': 2,
      'stroke-dasharray': '3 3',
    }),
    svgElement('path', { ...outline, class: 'lab-roof', d: 'M-16-7 0-19 16-7V14H-16Z' }),
    // Its length counts as 100, so that a dash of p shows p per cent.
    svgElement('path', {
      ...outline,
      class: 'progress-arc',
      d: 'M0-32A32 32 0 0 1 0 32A32 32 0 0 1 0-32',
      pathLength: 100,
      'stroke-width': 3,
    }),
  );
}

/**
 * The ids value- and progress- plus the laboratory's id mark the two parts that change. A rebuilt
 * row begins again with the text for a laboratory to which nobody has been sent.
 */
function researchRow({ id, label }: Lab): HTMLElement {
  const row = document.createElement('div');
  const name = document.createElement('span');
  const value = document.createElement('span');
  const track = document.createElement('div');
  const fill = document.createElement('i');
  row.className = 'tech-row';
  name.textContent = `${label} 研究所`;
  value.id = `value-${id}`;
  value.textContent = '待派遣';
  track.className = 'tech-track';
  fill.id = `progress-${id}`;
  track.append(fill);
  row.append(name, value, track);
  return row;
}
