/*
 * Draws what stands or lies on the ground: wrecks, the fallen, the forces, engineers and mist. The
 * layers share the frame of the current drawing, which answers who may be seen, and leave the
 * figures themselves to the sprite modules. Between drawings only the places of the mist are kept.
 */
import type { BattlePage } from '../../page/pageState';
import { fogOwn } from '../../page/presentation/fogViews';
import type { Actor } from '../../records/battleTypes';
import { OrvaneRiVoTerrain } from '../../rules/battlefield/terrainModule';
import { drawMist, mistSites } from '../../view/groundMist';
import { drawActor } from '../sprites/actorDrawing';
import { hitPose } from '../sprites/recoil';
import { drawWreck } from '../sprites/wreckDrawing';
import { type DrawnFrame, isOwnOrObserved, isShown } from './drawnFrame';

const FALLEN_SECONDS = 1.4;

export function drawWrecks(page: BattlePage, frame: DrawnFrame): void {
  if (page.renderOptions.wrecks === 'off') return;
  for (const wreck of page.state.wrecks) if (isOwnOrObserved(page, frame, wreck)) drawWreck(page, wreck);
}

/** Soldiers that were just killed. Vehicles leave wrecks instead. */
export function drawFallen({ ctx, state }: BattlePage): void {
  ctx.fillStyle = '#d2bc91';
  for (const effect of state.hitEffects) {
    const { type } = effect;
    // A hit that did not kill leaves nobody lying here.
    if (!effect.killed || type === 'vehicle' || type === 'artillery') continue;
    if (type === 'rocket' || type === 'aircraft') continue;
    const age = state.elapsed - effect.time;
    if (age >= FALLEN_SECONDS) continue;
    const recoil = hitPose(effect, state.elapsed);
    ctx.save();
    // Halfway through, at 0.7 s, the body is drawn with an alpha of 0.5.
    ctx.globalAlpha = Math.max(0, 1 - age / FALLEN_SECONDS);
    ctx.translate(effect.x + recoil.x, effect.y + recoil.y);
    ctx.rotate(effect.heading + recoil.turn);
    ctx.fillRect(-5, -2, 10, 4);
    ctx.restore();
  }
}

/** Everybody on the field, the enemy over the player's units and the small ones on top. */
export function drawForces(page: BattlePage, frame: DrawnFrame): void {
  const { autonomous, enemies, isReplay, scouts, supportUnits, units } = page.state;
  // In a running battle the player's own units and supports skip the sight test. In a replay they
  // are tested like the others, since the viewer's side may then be another one.
  drawAll(page, frame, units, isReplay);
  drawAll(page, frame, enemies, true);
  drawAll(page, frame, supportUnits, isReplay);
  drawAll(page, frame, autonomous, true);
  drawAll(page, frame, scouts, true);
}

function drawAll(page: BattlePage, frame: DrawnFrame, actors: readonly Actor[], filtered = false): void {
  for (const actor of actors) if (!filtered || isShown(page, frame, actor)) drawActor(page, actor);
}

export function drawEngineers(page: BattlePage, frame: DrawnFrame): void {
  const { state } = page;
  for (const lab of state.research) {
    if (lab.status !== 'travelling' && lab.status !== 'building') continue;
    // An engineer of the viewer's side always shows. For others it is the engineer that must be in
    // sight, not the laboratory.
    if (fogOwn(state, lab) || frame.observed(lab.engineer)) drawActor(page, lab.engineer);
  }
}

/**
 * The mist sites of one map, kept because they would otherwise be worked out again for each
 * drawing.
 */
let sites: { map: string; at: ReturnType<typeof mistSites> } | null = null;

export function drawGroundMist({ ctx, renderOptions, state }: BattlePage): void {
  const { groundMist, thickFog } = renderOptions;
  if (!groundMist && !thickFog) return;
  // Also true on the first call, when `sites` is still null. A change of map replaces the sites,
  // so old ones cannot carry over.
  if (sites?.map !== state.mapId) sites = { map: state.mapId, at: mistSites(OrvaneRiVoTerrain) };
  drawMist(ctx, sites.at, state.elapsed, thickFog);
}
