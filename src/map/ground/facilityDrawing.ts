/*
 * Paints barracks, laboratories and capture circles on the page's canvas, in map coordinates. When
 * the 3D scene shows its models, only the circles are painted here. One alpha fades circles and
 * labels together, while the buildings themselves stay opaque.
 */
import type { Visible } from '../../page/handles/visible';
import type { BattlePage } from '../../page/pageState';
import { fogOwn } from '../../page/presentation/fogViews';
import type { Lab } from '../../records/battleTypes';
import { camouflageCanvas } from '../../view/camouflageNet';
import { annotationAlpha } from '../overview/drawnFrame';
import { drawLabel } from '../overview/mapLabel';
import { mapArt } from '../sprites/mapArt';
import { CAPTURE_COLORS } from './facilityElements';

const LAB_OUTLINES = ['#e6ecd7', '#e6a592'];

/** Barracks and laboratories under their nets, and the circles in which a barracks is captured. */
export function drawFacilities(page: BattlePage, observed: Visible): void {
  const { camera, scene, state } = page;
  const alpha = annotationAlpha(page);
  // Until the scene is ready, the flat drawings stand in for the models even in 3D.
  const models = camera.is3D && scene?.ready === true;
  if (!models) drawBarracks(page);
  if (alpha > 0) drawCaptureCircles(page, alpha);
  if (models) return;
  for (const lab of state.research) {
    // A laboratory that is neither the viewer's own nor observed is left out altogether, label
    // included.
    if (fogOwn(state, lab) || observed(lab)) drawLaboratory(page, lab, alpha);
  }
}

function drawBarracks({ ctx, state }: BattlePage): void {
  const net = camouflageCanvas();
  const { bases, ruins } = mapArt();
  const { finale } = state;
  // Stays null unless the battle ended with a destroyed barracks, so at most one base is drawn as
  // a ruin, and without its net.
  const ruined = finale?.reason === 'barracks_destroyed' ? finale.baseId : null;
  for (const { id, x, y, team } of state.bases) {
    // The picture reaches from y - 110 to y + 70, so the base's point lies 20 below its middle.
    ctx.drawImage((id === ruined ? ruins : bases)[team], x - 100, y - 110, 200, 180);
    if (id !== ruined) ctx.drawImage(net, x - 64, y - 67, 128, 82);
  }
}

function drawCaptureCircles({ ctx, projection, state }: BattlePage, alpha: number): void {
  ctx.save();
  ctx.globalAlpha = alpha;
  // Dividing by the scale offsets the zoom: at a scale of 0.5 the line is 4 map units wide. The
  // dashes are not divided and shrink with the map.
  ctx.lineWidth = 2 / projection.scale;
  ctx.setLineDash([12, 10]);
  for (const { x, y, team, captureRadius } of state.bases) {
    ctx.strokeStyle = CAPTURE_COLORS[team];
    ctx.beginPath();
    ctx.arc(x, y, captureRadius, 0, 2 * Math.PI);
    ctx.stroke();
  }
  ctx.restore();
}

function drawLaboratory(page: BattlePage, { x, y, team, status, label }: Lab, alpha: number): void {
  const { ctx } = page;
  ctx.save();
  ctx.translate(x, y);
  ctx.fillStyle = status === 'researching' ? '#adc0b6' : '#788783';
  ctx.strokeStyle = LAB_OUTLINES[team];
  ctx.lineWidth = 2;
  ctx.fillRect(-19, -12, 38, 29);
  ctx.strokeRect(-19, -12, 38, 29);
  ctx.beginPath();
  ctx.moveTo(-25, -12);
  ctx.lineTo(0, -28);
  ctx.lineTo(25, -12);
  ctx.closePath();
  ctx.fill();
  ctx.stroke();
  ctx.fillStyle = '#dcebe6';
  ctx.fillRect(-8, -4, 16, 12);
  ctx.drawImage(camouflageCanvas(), -23, -26, 46, 43);
  ctx.restore();
  // The label is placed in map coordinates, so the shift to the laboratory had to be undone first.
  if (alpha === 0) return;
  ctx.save();
  ctx.globalAlpha = alpha;
  drawLabel(page, label, x, y + 42, '#fff4bf');
  ctx.restore();
}
