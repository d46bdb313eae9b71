import { redrawView, wake } from '../../page/pageActivity';
import { element } from '../../page/pageElements';
import type { BattlePage } from '../../page/pageState';
import { HEIGHT, WIDTH } from '../../rules/battlefield/battlefieldLayout';
import { OrvaneRiVoTerrain } from '../../rules/battlefield/terrainModule';
import { terrainMarkup } from '../../view/terrainMarkup';

// The vector map is turned into a picture once; a moving view then copies pixels. Until there is a picture, and when
// there can't be one, the vector map itself is shown.

/** Makes a new picture when the ground has changed. Only the newest one is ever shown. */
export function refreshOverviewTerrain(page: BattlePage): void {
  const markup = terrainMarkup(element('terrainMap', SVGSVGElement), OrvaneRiVoTerrain);
  if (markup === page.overviewMarkup) return;
  page.overviewMarkup = markup;
  page.overviewSource = null;
  cancelLoad(page);

  const image = new Image();
  const url = URL.createObjectURL(new Blob([markup], { type: 'image/svg+xml' }));
  page.overviewLoad = { image, url };
  image.onload = () => {
    URL.revokeObjectURL(url);
    if (page.overviewLoad?.image !== image) return;
    page.overviewLoad = null;
    page.overviewSource = copyPixels(image);
    page.overviewRasterStamp = '';
    redrawView(page);
    wake(page);
  };
  image.onerror = () => {
    URL.revokeObjectURL(url);
    if (page.overviewLoad?.image !== image) return;
    page.overviewLoad = null;
    page.overviewMarkup = '';
  };
  image.src = url;
}

/** Shows the picture as the view lies now, or else the vector map. */
export function drawOverviewTerrain(page: BattlePage): void {
  const { overviewSource: source, renderSize, projection: p } = page;
  const shown = !page.camera.is3D && source !== null && !(source instanceof Image && !source.complete);
  const vector = element('terrainMap', SVGSVGElement).style;
  const visibility = shown ? 'hidden' : 'visible';
  if (vector.visibility !== visibility) vector.visibility = visibility;
  if (page.overviewRaster) page.overviewRaster.hidden = !shown;
  if (!shown) return;

  page.overviewRaster ??= makeRaster();
  const raster = page.overviewRaster;
  const { w, h, dpr } = renderSize;
  const address = source instanceof Image ? source.src : '';
  const stamp = `${address}|${w}|${h}|${dpr}|${p.a}|${p.b}|${p.c}|${p.d}|${p.x}|${p.y}`;
  if (stamp === page.overviewRasterStamp) return;
  page.overviewRasterStamp = stamp;

  const width = Math.round(w * dpr);
  const height = Math.round(h * dpr);
  if (raster.width !== width) raster.width = width;
  if (raster.height !== height) raster.height = height;
  const context = raster.getContext('2d');
  if (!context) return;
  context.setTransform(1, 0, 0, 1, 0, 0);
  context.clearRect(0, 0, width, height);
  context.setTransform(dpr * p.a, dpr * p.b, dpr * p.c, dpr * p.d, dpr * p.x, dpr * p.y);
  context.drawImage(source, 0, 0, WIDTH, HEIGHT);
}

function cancelLoad(page: BattlePage): void {
  const load = page.overviewLoad;
  if (!load) return;
  load.image.onload = null;
  load.image.onerror = null;
  load.image.src = '';
  URL.revokeObjectURL(load.url);
  page.overviewLoad = null;
}

/** A vector image would be drawn anew for every view; its pixels are not. */
function copyPixels(image: HTMLImageElement): HTMLCanvasElement | HTMLImageElement {
  const canvas = document.createElement('canvas');
  canvas.width = image.naturalWidth;
  canvas.height = image.naturalHeight;
  const context = canvas.getContext('2d');
  if (!context || canvas.width === 0 || canvas.height === 0) return image;
  try {
    context.drawImage(image, 0, 0);
    return canvas;
  } catch {
    return image;
  }
}

function makeRaster(): HTMLCanvasElement {
  const canvas = document.createElement('canvas');
  canvas.id = 'overviewTerrain';
  canvas.style.cssText = 'position:absolute;inset:0;width:100%;height:100%;z-index:0;pointer-events:none';
  element('groundScene').prepend(canvas);
  return canvas;
}
