// Paints the board behind the launch dialog: `node tools/board/paint.mjs` after a change of board.svg. Its chalk comes
// from filters that would cost a slow machine a moment at every repaint, so the page gets a picture.
import { readFileSync, writeFileSync } from 'node:fs';
import { resolve } from 'node:path';
import { chromium } from 'playwright-core';
import { findChromium } from '../chromium.mjs';

const [WIDTH, HEIGHT] = [1920, 1200];
const drawing = readFileSync(resolve(import.meta.dirname, 'board.svg'), 'base64');
const picture = resolve(import.meta.dirname, '../../pages/offline/game/styles/board.webp');

const browser = await chromium.launch({ executablePath: findChromium() });
try {
  const page = await browser.newPage();
  const painted = await page.evaluate(paint, { drawing, width: WIDTH, height: HEIGHT });
  writeFileSync(picture, Buffer.from(painted.split(',')[1], 'base64'));
} finally {
  await browser.close();
}

async function paint({ drawing, width, height }) {
  const image = new Image();
  image.src = `data:image/svg+xml;base64,${drawing}`;
  await image.decode();
  const canvas = document.createElement('canvas');
  canvas.width = width;
  canvas.height = height;
  canvas.getContext('2d').drawImage(image, 0, 0, width, height);
  return canvas.toDataURL('image/webp', 0.82);
}
