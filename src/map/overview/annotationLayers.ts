import { markerOpacity } from '../../page/fullView';
import { element } from '../../page/pageElements';
import type { BattlePage } from '../../page/pageState';
import type { Formation, Point } from '../../records/battleTypes';
import { regimentName } from '../commands/regimentName';
import { svgElement } from '../ground/svgElement';
import { syncCommanderMarker } from './commanderPlanMarker';

/** Everything on the vector map that fades with the annotations. */
const FADING = '#targetMarkers, #terrain text, .depot text, .lab-label, .capture-zone';

/** What the target dots were last built from. */
let targetMarkup = '';

/** Keeps the annotations that are elements of the page in step with those on the canvas. */
export function updateMarkers(page: BattlePage): void {
  syncCommanderMarker(page);
  const opacity = String(markerOpacity(page));
  for (const note of element('worldScene', SVGGElement).querySelectorAll<SVGElement>(FADING)) {
    if (note.style.opacity !== opacity) note.style.opacity = opacity;
  }
  updateTargetDots(page);
}

function updateTargetDots({ projection, state }: BattlePage): void {
  const targets = state.formations.filter(hasTarget);
  const markup = targets
    .map(({ id, number, main, goal }) => `${id}|${number}|${main}|${goal.x}|${goal.y}|${projection.scale}`)
    .join('\n');
  if (markup === targetMarkup) return;
  targetMarkup = markup;
  element('targetMarkers', SVGGElement).replaceChildren(
    ...targets.map((formation) => targetDot(formation, projection.scale)),
  );
}

type Sent = Formation & { goal: Point };

function hasTarget(formation: Formation): formation is Sent {
  return formation.explicit && formation.goal !== null;
}

/** Hidden on the page: it tells tools and screen readers where a regiment is going. */
function targetDot(formation: Sent, scale: number): SVGElement {
  const { id, main, goal } = formation;
  return svgElement('circle', {
    'data-formation-target': id,
    'data-purpose': 'target_dot',
    'aria-label': `${regimentName(formation)}目标`,
    cx: goal.x,
    cy: goal.y,
    r: 1.75 / scale,
    fill: main ? '#ffe484' : '#a2efff',
    stroke: main ? '#e3cb89' : '#bdd4ad',
    'stroke-width': 0.75 / scale,
    'pointer-events': 'none',
    visibility: 'hidden',
  });
}
