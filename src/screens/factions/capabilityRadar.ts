import { flagImage } from '../../page/factionFlag';
import type { Era, FactionId } from '../../records/battleTypes';

const AXES = ['战车', '战士', '战略', '意志', '训练'];
const RADIUS = 55;

/** What the chart takes from the battle model. */
export interface CapabilityTable {
  combat: { capabilities(faction: string, era?: string): readonly number[] };
}

/** Only ids of flags and factions that the game knows may stand here: the label becomes markup. */
export interface ChartedFaction {
  id: FactionId;
  label: string;
  color: string;
}

/** The chart of a faction's five abilities as markup text, with the flag in its middle and the name below. */
export function radar(
  { id, label, color }: ChartedFaction,
  model: CapabilityTable,
  era: Era = '1970',
): string {
  const russian = id === 'soviet' && era === '2030';
  const name = russian ? '俄罗斯' : label;
  const ratings = model.combat.capabilities(id, era);
  const spoken = AXES.map((axis, i) => `${axis}${ratings[i]}`).join('，');
  return (
    '<svg xmlns="http://www.w3.org/2000/svg" class="capability-chart" viewBox="0 0 180 170" role="img" ' +
    `aria-label="${name}能力：${spoken}">` +
    [0.33, 0.66, 1].map((share) => grid(share)).join('') +
    `<polygon points="${pentagon((i) => (RADIUS * Math.min(100, ratings[i])) / 100)}" ` +
    `fill="${color}44" stroke="${color}" stroke-width="2"/>` +
    AXES.map((axis, i) => axisLabel(i, `${axis} ${ratings[i]}`)).join('') +
    `<image href="${flagImage(russian ? 'russia' : id)}" x="70" y="63" width="40" height="40"/></svg>` +
    `<strong>${name}</strong>`
  );
}

function grid(share: number): string {
  return `<polygon points="${pentagon(() => RADIUS * share)}" fill="none" stroke="#d2d7d4"/>`;
}

function pentagon(distance: (axis: number) => number): string {
  return AXES.map((_, i) => {
    const angle = direction(i);
    return `${round(90 + Math.cos(angle) * distance(i))},${round(83 + Math.sin(angle) * distance(i))}`;
  }).join(' ');
}

function axisLabel(axis: number, text: string): string {
  const angle = direction(axis);
  const x = round(90 + Math.cos(angle) * 76);
  const y = round(85 + Math.sin(angle) * 72);
  return `<text x="${x}" y="${y}" text-anchor="middle">${text}</text>`;
}

function direction(axis: number): number {
  return ((-90 + 72 * axis) * Math.PI) / 180;
}

function round(value: number): number {
  return Math.round(value * 100) / 100;
}
