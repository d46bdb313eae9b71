import { element } from '../../page/pageElements';
import { telemetryActive } from '../../page/telemetryActive';
import { setPageVariable, setStyle } from '../../page/writeChanges';

const GROUPS = ['performanceLeft', 'performanceRight'];
/** Page ms. */
const PERIOD = 1000;
/** Pixels at the top of the map that the clock always gets. */
const LEAST_HUD = 32;

let lastFit = Number.NEGATIVE_INFINITY;

/** Gathers the readouts in one strip, each group in a box that can be scaled as a whole. */
export function mountMetrics(): void {
  const strip = document.createElement('div');
  strip.id = 'battleTelemetry';
  for (const id of GROUPS) {
    const group = element(id);
    const metrics = document.createElement('div');
    metrics.className = 'hud-metrics';
    metrics.append(...group.childNodes);
    group.append(metrics);
    group.hidden = false;
    strip.append(group);
  }
  element('mapShell').append(strip);
}

export function fitMetricsWhenDue(): void {
  if (telemetryActive() && performance.now() - lastFit >= PERIOD) fitMetrics();
}

/** Makes the readouts as small as the narrower window needs, and says where the room below the clock begins. */
export function fitMetrics(): void {
  lastFit = performance.now();
  const groups = GROUPS.map((id) => {
    const outer = element(id);
    const inner = outer.querySelector<HTMLElement>('.hud-metrics');
    const { offsetWidth: width = 0, offsetHeight: height = 0 } = inner ?? {};
    return { outer, inner, width, height, room: outer.offsetWidth };
  });
  const room = Math.max(1, groups[0].room);
  const scale = Math.min(1, room / Math.max(1, ...groups.map(({ width }) => width)));
  const hudBottom =
    element('performanceBar').getBoundingClientRect().bottom -
    element('mapShell').getBoundingClientRect().top;

  for (const { outer, inner, width, height, room: across } of groups) {
    const shift = Math.max(0, (across - width * scale) / 2);
    setStyle(outer, 'height', `${Math.ceil(height * scale)}px`);
    if (inner) setStyle(inner, 'transform', `translateX(${shift}px) scale(${scale})`);
  }
  setPageVariable('--battle-hud-bottom', `${Math.max(LEAST_HUD, Math.round(hudBottom))}px`);
}
