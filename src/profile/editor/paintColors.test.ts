/*
 * Checks the colour presets, the way from hex to sliders and back, and the drawing of patterns,
 * with a plain object as the canvas so that no browser is needed.
 */
import { expect, test } from 'vitest';
import { colorPresets, hsl, toHsl } from './paintColors';
import { drawPaint } from './paintRaster';

test('the colours to begin with come hue by hue after the greys', () => {
  const presets = colorPresets();
  // 8 neutrals and 14 hues of 4 shades make 64, with no two alike.
  expect(new Set(presets).size).toBe(64);
  expect(presets.slice(6, 12)).toEqual(['#080808', '#f2eee3', '#931f1f', '#e02929', '#d68585', '#e0c2c2']);
});

test('a colour that goes through the sliders comes back the same', () => {
  const colors = [...colorPresets(), '#000000', '#010203', '#fefffe', '#00ff7f', '#7f00ff'];
  expect(colors.map((color) => hsl(toHsl(color)))).toEqual(colors);
});

test('a canvas of any size shows the same part of a pattern, in opaque colours', () => {
  const colors = ['#102030', '#405060', '#708090'];
  const bytesOf = (width: number, height: number) => {
    const data = new Uint8ClampedArray(width * height * 4);
    const context = { createImageData: () => ({ data }) as ImageData, putImageData() {} };
    drawPaint({ width, height, getContext: () => context }, { colors, pattern: 'vertical' });
    return data;
  };
  // Stripes are 8 wide in a pattern of 80: each takes one pixel of ten.
  expect([...bytesOf(10, 1)].slice(0, 12)).toEqual([16, 32, 48, 255, 64, 80, 96, 255, 112, 128, 144, 255]);
  // At 20 pixels each step is 4 pattern units, so pixel 1, at 4, is still in the first stripe and
  // pixel 2, at 8, begins the second.
  expect([...bytesOf(20, 3)].slice(4, 12)).toEqual([16, 32, 48, 255, 64, 80, 96, 255]);
});
