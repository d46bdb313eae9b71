import { ownEntry } from '../../rules/outsideRecord';
import { decorations } from '../career/careerTables';
import { decorationShapes } from './decorationShapes';
import { BODIES, type EmblemPicture, framed, type MetalTones } from './emblemBodies';

/** Direction → decoration. */
export type WornDecorations = Readonly<Record<string, string>>;

/** Copper, silver and gold: the lowest level that is made of it, and its tones. */
const METALS: readonly (readonly [number, MetalTones])[] = [
  [7, { shade: '#654821', light: '#fff4d2', mid: '#b7894e' }],
  [3, { shade: '#4a575f', light: '#f5fcff', mid: '#8d9da7' }],
  [0, { shade: '#654538', light: '#ffe5d1', mid: '#ad725a' }],
];

/** Where a direction lies on the rank emblem, and on all others. */
const ANCHORS: Readonly<Record<string, readonly [rank: string, others: string]>> = {
  back: ['120 65', '120 65'],
  top: ['120 8', '120 8'],
  bottom: ['120 112', '120 112'],
  left: ['46 72', '87 76'],
  right: ['194 72', '153 76'],
  front: ['120 77', '120 103'],
};

/** An emblem as the address of an image, with what the player wears on it. Levels go from 0 to 9. */
export function emblem(picture: EmblemPicture, level: number, worn: WornDecorations = {}): string {
  const tones = METALS.find(([lowest]) => level >= lowest)?.[1] ?? METALS[0][1];
  const layer = (direction: string) => decorationLayer(picture, direction, worn[direction], tones);
  const behind = ['back', 'top', 'bottom', 'left', 'right'].map(layer).join('');
  const before = layer('front');
  const decorated = behind !== '' || before !== '';
  const ground = picture === 'rank' ? '' : '<ellipse cx="120" cy="112" rx="99" ry="15" fill="url(#shadow)"/>';
  const markup =
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="${viewBox(picture, decorated)}">` +
    `${paints(tones)}${ground}${behind}${BODIES[picture](tones, level)}${before}</svg>`;
  return `data:image/svg+xml,${encodeURIComponent(markup)}`;
}

function viewBox(picture: EmblemPicture, decorated: boolean): string {
  if (picture === 'rank') return '0 -8 240 140';
  return decorated ? '54 -8 132 142' : '76 8 88 114';
}

/** What an older or foreign record names and this game doesn't know is not drawn. */
function decorationLayer(
  picture: EmblemPicture,
  direction: string,
  id: string | undefined,
  tones: MetalTones,
): string {
  const decoration = id === undefined ? undefined : ownEntry(decorations, id);
  if (!decoration) return '';
  const [onRank, onOthers] = ANCHORS[direction];
  const mirror = direction === 'right' ? ' scale(-1 1)' : '';
  const place = `translate(${picture === 'rank' ? onRank : onOthers})${mirror}`;
  const shapes = decorationShapes[direction][decoration[4]];
  return `<g transform="${place}" ${framed(tones)} color="${tones.light}">${shapes}</g>`;
}

function paints({ shade, light, mid }: MetalTones): string {
  return (
    '<defs><linearGradient id="metal" x1="0" y1="0" x2=".35" y2="1">' +
    `${stop(0, light)}${stop(0.32, mid)}${stop(0.46, light)}${stop(0.72, mid)}${stop(1, shade)}` +
    '</linearGradient><linearGradient id="enamel" x1="0" y1="0" x2=".2" y2="1">' +
    `${stop(0, '#315b62')}${stop(1, '#12272f')}</linearGradient><radialGradient id="shadow">` +
    '<stop offset="0" stop-color="#1b252a" stop-opacity=".52"/>' +
    '<stop offset="1" stop-color="#1b252a" stop-opacity="0"/></radialGradient></defs>'
  );
}

function stop(offset: number, color: string): string {
  return `<stop offset="${offset}" stop-color="${color}"/>`;
}
