/*
 * Draws what is left of destroyed units, with a shadow below, and lets fresh wrecks burn. The
 * option decides between a modelled hulk, scrap made of two boxes, and nothing. While one wreck is
 * written, the shared `shrinking` record holds its place on the ground and a scale below 1, so
 * that its parts shrink together towards that point.
 */
import type { Visible } from '../../page/handles/visible';
import { fogOwn } from '../../page/presentation/fogViews';
import { renderOptions } from '../../page/renderOptions';
import type { BattleState, Wreck } from '../../records/battleTypes';
import { noise } from '../../rules/formations/stableNoise';
import { OrvaneRiVoLowModels } from '../models/lowModels';
import { add } from './addPart';
import { makeBatch } from './batchTable';
import { explosion } from './blasts';
import { drawGroundShadow } from './groundShadow';
import { isInView, WIDE_MARGIN } from './sight';
import { heightFor } from './standing';
import type { Units } from './units';
import { shrinking } from './writePart';

/**
 * In battle time, counted from the wreck's own `time`.
 */
const BURNING_SECONDS = 5;

export function drawWrecks(units: Units, s: BattleState, observed: Visible): void {
  const options = renderOptions();
  if (options.wrecks === 'off') return;
  const realistic = options.wrecks === 'realistic';
  for (const wreck of s.wrecks) {
    if (!isInView(units, wreck, WIDE_MARGIN) || !(fogOwn(s, wreck) || observed(wreck))) continue;
    shrinking.x = wreck.x;
    shrinking.y = wreck.y;
    shrinking.z = heightFor(units, wreck);
    // At 0.6 a box of 18.75 comes out 11.25 long.
    shrinking.scale = options.detail === 'low' ? 0.7 : 0.6;
    if (realistic) {
      drawGroundShadow(units, wreck, shrinking.z, 34, 24);
      drawHulk(units, wreck);
    } else {
      drawGroundShadow(units, wreck, shrinking.z, 25.5, 18);
      drawScrap(units, wreck);
    }
    // Must be back at 1 before anything else is written, the fire included, or that would shrink
    // towards this wreck too.
    shrinking.scale = 1;
    if (s.phase === 'running' && s.elapsed - wreck.time < BURNING_SECONDS)
      burn(units, wreck, s.elapsed, observed);
  }
}

function drawHulk(units: Units, wreck: Wreck): void {
  const kind = OrvaneRiVoLowModels.wreckKind(wreck);
  const key = `wreck-${kind}`;
  // The batch of a kind is made when its first wreck comes into view; later ones only add an
  // instance.
  if (!units.batches.has(key)) {
    makeBatch(units, key, OrvaneRiVoLowModels.wreckGeometry(kind), {
      shadows: true,
      texture: OrvaneRiVoLowModels.wreckTexture(),
    });
  }
  add(units, key, wreck.x, wreck.y, heightFor(units, wreck) + 1, 1, 1, 1, wreck.heading, '#ffffff');
}

/** A crooked box, and a piece that fell off. */
function drawScrap(units: Units, wreck: Wreck): void {
  const { x, y, heading } = wreck;
  const z = heightFor(units, wreck);
  // Drawn from the id, or from `x` without one, so the scrap looks the same in each frame. A value
  // of 0.9 makes `aside` 0.4: the loose piece lies 5.4 off in `x` and is turned by a further 1.8.
  const own = noise(wreck.id ?? String(x), 26);
  const aside = own - 0.5;
  add(units, 'body', x, y, z + 3, 18.75, 11.25, 4.5, heading, '#464a45', 1, 0.7 * aside);
  add(units, 'detail', x + 13.5 * aside, y + 6, z + 5.25, 9, 8.25, 3.75, heading + 2 * own, '#62655a');
}

function burn(units: Units, wreck: Wreck, time: number, observed: Visible): void {
  // The place yields the same number in each frame, so the blast keeps its id while it burns.
  const id = Math.floor(wreck.x + wreck.y);
  explosion(units, { id, position: wreck, time: wreck.time, kind: 'cannon', armor: true }, time, observed);
}
