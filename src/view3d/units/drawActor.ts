import { isMotor } from '../../battle/motion/movementKinds';
import { formationHighlighted } from '../../page/presentation/viewerTeams';
import { renderOptions } from '../../page/renderOptions';
import type { Actor, BattleState } from '../../records/battleTypes';
import { markStrength } from '../../rules/weapons/shotFlight';
import { add } from './addPart';
import { drawBlockFigure } from './blockFigures';
import { poseFigure } from './figure';
import { drawLowActor } from './lowPolyFigures';
import { heightFor } from './standing';
import type { Units } from './units';
import { highlight, shrinking } from './writePart';

const FLASH_MS = 900;

/** Draws an actor and, while his regiment shines up, a ring around him. `detail`: he is near. */
export function drawActor(units: Units, a: Actor, s: BattleState, detail = true): void {
  const ring = ringStrength(units, a, s);
  highlight.chosen = ring > 0;
  highlight.marked = markStrength(a, s.elapsed);
  if (renderOptions().detail !== 'low') shrinkBlocks(units, a);
  try {
    renderActor(units, a, s, detail);
    if (ring > 0) drawRing(units, a, ring);
  } finally {
    highlight.chosen = false;
    highlight.marked = 0;
    shrinking.scale = 1;
  }
}

/** The figure with its weapon, textured or of plain boxes. */
function renderActor(units: Units, a: Actor, s: BattleState, detail = true): void {
  poseFigure(units, a, s.elapsed);
  const textured = renderOptions().detail === 'low';
  if (textured || (a.type === 'vehicle' && a.era === '2030')) drawLowActor(units, a, s, detail);
  else drawBlockFigure(units, a, s, detail);
}

/** How brightly the ring around an actor shines: 1 when his regiment was just chosen, 0 when it was not. */
function ringStrength(units: Units, a: Actor, s: BattleState): number {
  const flash = units.flash();
  if (!flash || flash.id !== a.formationId) return 0;
  const now = performance.now();
  if (!formationHighlighted(a, flash, s.network?.player, now)) return 0;
  return Math.min(1, Math.max(0, (flash.until - now) / (flash.duration || FLASH_MS)));
}

function drawRing(units: Units, a: Actor, strength: number): void {
  const radius = a.type === 'vehicle' ? 24 : a.modernRole ? 16 : 13;
  const z = heightFor(units, a) + 1.5;
  add(units, 'selectionRing', a.x, a.y, z, radius, radius, 1, a.heading, '#ffffff', 0.78 * strength);
}

/** Block figures are built too large. */
function shrinkBlocks(units: Units, a: Actor): void {
  shrinking.x = a.x;
  shrinking.y = a.y;
  shrinking.z = heightFor(units, a);
  shrinking.scale = a.flying || a.modernRole || isMotor(a) ? 0.6 : 0.4;
}
