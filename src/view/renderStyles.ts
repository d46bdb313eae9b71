/** A colour grade. The flat map takes only `filter`, a CSS text that is empty for none. */
export interface RenderStyle {
  label: string;
  saturation: number;
  contrast: number;
  brightness: number;
  tint: string;
  /** Extra blur of the 3D picture, in device pixels. */
  softness: number;
  filter: string;
}

export const styles: Readonly<Record<string, Readonly<RenderStyle>>> = {
  none: style('无', 1, 1, 1, '#ffffff', 0),
  soft: style('柔光', 0.92, 0.94, 1.04, '#ffffff', 0.6),
  mist: style('地雾', 1, 1, 1, '#ffffff', 0),
  cool: style('冷灰', 0.62, 1.02, 0.98, '#e3edf5', 0),
  damage: style('战损', 0.48, 1.12, 0.92, '#eee8e2', 0),
  sun: style('高阳', 0.95, 1.03, 1.13, '#fff5e4', 0),
  nostalgia: style('怀旧', 0.58, 0.94, 1.03, '#fff1df', 0, 'sepia(0.16) '),
};

function style(
  label: string,
  saturation: number,
  contrast: number,
  brightness: number,
  tint: string,
  softness: number,
  first = '',
): Readonly<RenderStyle> {
  const plain = saturation === 1 && contrast === 1 && brightness === 1;
  const filter = `${first}saturate(${saturation}) contrast(${contrast}) brightness(${brightness})`;
  return Object.freeze({
    label,
    saturation,
    contrast,
    brightness,
    tint,
    softness,
    filter: plain ? '' : filter,
  });
}
