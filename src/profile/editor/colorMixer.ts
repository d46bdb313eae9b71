/*
 * Builds the tabs, picker, swatches and sliders for the paint's colours. Whatever the player uses,
 * the new colour goes through mix into the paint, and the function added to the bench's followers
 * sets the controls from there. No control sets another directly, and until that function first
 * runs, none shows the paint.
 */
import { newElement } from '../../page/newElement';
import { setAttr, setStyle } from '../../page/writeChanges';
import { type PaintBench, showChange } from './paintBench';
import { colorPresets, type Hsl, hsl, toHsl } from './paintColors';

const COLORS = ['底色', '纹理', '暗色'];
const SLIDERS: readonly (readonly [keyof Hsl, string, number])[] = [
  ['hue', '色相', 360],
  ['saturation', '饱和度', 100],
  ['lightness', '明度', 100],
];

/** Changes one of the paint's three colours at a time. */
export function colorMixer(bench: PaintBench): HTMLElement {
  const { paint, followers } = bench;
  // Index into paint.colors, shared by all handlers and by the follower.
  let edited = 0;
  const sliders = SLIDERS.map(([part, label, max]) => {
    const slider = newElement('input', { type: 'range', min: '0', max: String(max), step: '1' });
    // mix and mixture are defined further down, which works because the listener can't run before
    // colorMixer has returned.
    slider.addEventListener('input', () => mix(hsl(mixture())));
    return { part, slider, row: newElement('label', {}, label, slider) };
  });
  const mixture = () => {
    const parts: Hsl = { hue: 0, saturation: 0, lightness: 0 };
    for (const { part, slider } of sliders) parts[part] = slider.valueAsNumber;
    return parts;
  };
  const mix = (color: string) => {
    paint.colors[edited] = color;
    showChange(bench);
  };
  const picker = newElement('input', { type: 'color' });
  picker.setAttribute('aria-label', '自定义颜色');
  picker.addEventListener('input', () => mix(picker.value));

  const tabs = COLORS.map((label, i) => {
    const choose = () => {
      edited = i;
      // The paint hasn't changed, but the controls must now show another of its colours.
      showChange(bench);
    };
    return newElement('button', { type: 'button', onclick: choose }, label);
  });
  const swatches = colorPresets().map((color) => {
    const swatch = newElement('button', { type: 'button', title: color, onclick: () => mix(color) });
    swatch.setAttribute('aria-label', color);
    swatch.style.background = color;
    return swatch;
  });

  followers.push(() => {
    const color = paint.colors[edited];
    picker.value = color;
    // What the player has set stays: black has no hue, and would take it from him on the way through.
    if (hsl(mixture()) !== color) {
      // Reached when the colour came from a swatch, the picker or another tab. Setting a slider
      // from code fires no input event, so this doesn't mix again, and the slider's rounding to
      // whole steps doesn't touch the paint.
      const parts = toHsl(color);
      for (const { part, slider } of sliders) slider.valueAsNumber = parts[part];
    }
    tabs.forEach((tab, i) => {
      setAttr(tab, 'aria-pressed', i === edited);
      setStyle(tab, '--color', paint.colors[i]);
    });
    // The title holds the preset's text, so a swatch is marked only if the paint has the colour in
    // exactly the same spelling.
    for (const swatch of swatches) setAttr(swatch, 'aria-pressed', swatch.title === color);
  });

  const presets = newElement('div', { className: 'color-presets' }, ...swatches);
  presets.setAttribute('role', 'group');
  presets.setAttribute('aria-label', '预设颜色');
  return newElement(
    'div',
    { className: 'color-mixer' },
    newElement('div', { className: 'color-tabs' }, ...tabs, picker),
    presets,
    ...sliders.map(({ row }) => row),
  );
}
