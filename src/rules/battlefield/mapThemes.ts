export type ThemeId = 'oasis' | 'dunes' | 'snow' | 'mud' | 'crystal' | 'dream' | 'neon' | 'warzone';

/** How a map is dressed: its name, its palette for the map art, and where its props begin to be drawn. */
export interface MapTheme {
  id: ThemeId;
  label: string;
  base: string;
  hill: string;
  shade: string;
  channel: string;
  sky: string;
  sun: string;
  seed: number;
}

export const definitions: readonly Readonly<MapTheme>[] = (
  [
    ['oasis', '绿洲', '#90a876', '#c5cc94', '#5e947e', '#68b9bd', '#fff9e9', '#fff1d1', 61],
    ['dunes', '沙丘', '#dfbd80', '#f5dba5', '#bd885d', '#c6a67c', '#fff2db', '#ffe2b3', 172],
    ['snow', '雪原', '#dae9ed', '#fbffff', '#abc5d4', '#8dbdcc', '#e5f5ff', '#f6fbff', 283],
    ['mud', '泥泞', '#675c49', '#a99470', '#344d44', '#789a91', '#e4eddf', '#ffe5c3', 327],
    ['crystal', '晶华', '#b2d4e6', '#e3f3f5', '#927fbd', '#82d4d0', '#e1e9ff', '#ffffff', 358],
    ['dream', '梦境', '#f5c6dc', '#fff3e9', '#d798bb', '#9de0da', '#fff0fa', '#fff4e8', 394],
    ['neon', '霓彩', '#18283a', '#315267', '#121c2a', '#2ca9b3', '#d5e9ff', '#dff8ff', 447],
    ['warzone', '战区', '#8c765f', '#b19a7a', '#55483f', '#6d7f78', '#f3e5cf', '#ffe7bf', 503],
  ] as const
).map(([id, label, base, hill, shade, channel, sky, sun, seed]) =>
  Object.freeze({ id, label, base, hill, shade, channel, sky, sun, seed }),
);

/** An unknown id gives the first theme. */
export function get(id: string): Readonly<MapTheme> {
  return definitions.find((theme) => theme.id === id) ?? definitions[0];
}
