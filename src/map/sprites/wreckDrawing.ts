/*
 * Paints one wreck in a frame of its own, moved by the pose of its hit and turned to its heading,
 * so that sprite and glow share one origin. The glow lies over the sprite and ends after
 * BURNING_SECONDS, or at once when effects or fire are switched off.
 */
import type { BattlePage } from '../../page/pageState';
import type { Wreck } from '../../records/battleTypes';
import { wreckKind } from '../../view/wreckKind';
import { mapArt, wreckStyle } from './mapArt';
import { detailedWreckSprite } from './realisticWrecks';
import { hitPose } from './recoil';

const BURNING_SECONDS = 14;

/** In world units, on the canvas of the actors. */
export function drawWreck(page: BattlePage, wreck: Wreck): void {
  const { ctx, renderOptions, state } = page;
  const recoil = hitPose(wreck.hit, state.elapsed);
  const { kind, variant } = wreckStyle(wreck);
  ctx.save();
  ctx.translate(wreck.x + recoil.x, wreck.y + recoil.y);
  ctx.rotate((wreck.heading || 0) + recoil.turn);
  if (renderOptions.wrecks === 'realistic') {
    ctx.drawImage(detailedWreckSprite(wreckKind(wreck)), -32, -24, 64, 48);
  } else {
    ctx.drawImage(mapArt().wrecks[kind][variant], -24, -18, 48, 36);
  }
  const age = state.elapsed - wreck.time;
  if (age < BURNING_SECONDS && renderOptions.effects && renderOptions.fire) drawGlow(ctx, age, variant);
  ctx.restore();
}

function drawGlow(ctx: CanvasRenderingContext2D, age: number, variant: number): void {
  // Fades evenly: 0.65 at first, 0.325 after 7 of the 14 seconds. It multiplies, so that an alpha
  // set before still counts.
  ctx.globalAlpha *= 0.65 * (1 - age / BURNING_SECONDS);
  ctx.fillStyle = '#ec9e47';
  ctx.beginPath();
  ctx.ellipse(-3, 2, 2 + 0.6 * Math.sin(8 * age + variant), 1.8, 0, 0, 2 * Math.PI);
  ctx.fill();
}
