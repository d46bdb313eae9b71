/*
 * Builds the buttons and rows of the deployment dialog, without listeners and without any state.
 * Each button carries its choice in its dataset, and the dialog's code reads the same keys back,
 * both to act on a press and to mark what is chosen. Renaming a key here therefore needs the same
 * change there. The small helpers at the end nest: `radio` and `textChoice` build on `choice`,
 * which makes the plain button.
 */
import { preview } from '../../map/art/themePreview';
import { flagImage } from '../../page/factionFlag';
import type { EraChoice } from '../../records/battleTypes';
import { definitions as maps } from '../../rules/battlefield/mapThemes';
import { type CapabilityTable, type ChartedFaction, radar } from '../factions/capabilityRadar';
import { COUNTS, ERA_CHOICES, FORCE_CHOICES, type ForceKind, PAINTS_2030 } from './deploymentPreferences';

// Only the charts' pentagons are shown; a flag lies over their middle.
const CHART_VIEW = '30 23 120 120';
/**
 * Stands in for a capability chart on the random and the personal card. It uses the same view as
 * the real charts: x from 30 to 150 and y from 23 to 143, which holds the outer pentagon with its
 * corners from 38 to 142 and from 28 to 127.
 */
const EMPTY_CHART =
  `<svg xmlns="http://www.w3.org/2000/svg" class="capability-chart" viewBox="${CHART_VIEW}" aria-hidden="true">` +
  '<g fill="none" stroke-width="2"><path d="M90 28 142 66 122 127H58L38 66Z" stroke="#879990"/>' +
  '<path d="M90 47 124 72 111 112H69L56 72Z" stroke="#acbab1"/></g></svg>';

// The bands of the random map lean by this much over the card, which is 180 wide.
const LEAN = 48;

/**
 * The rows appear in this order. `text` turns a stored value into its label: a scout share of 0.5
 * reads 50%, and a negative number of waves reads as unlimited.
 */
const FORCE_ROWS: readonly { kind: ForceKind; label: string; text(value: number): string }[] = [
  { kind: 'artillery', label: '火炮', text: String },
  { kind: 'rocket', label: '火箭炮', text: String },
  { kind: 'scouts', label: '侦察兵', text: (share) => (share ? `${share * 100}%` : '0') },
  { kind: 'modernWaves', label: '军援', text: (waves) => (waves < 0 ? '无限' : `${waves}次`) },
];
/**
 * `side` is also the name of the field in the chosen values that the row's buttons set.
 */
const ERA_ROWS = [
  { side: 'ownEra', label: '我军起始' },
  { side: 'enemyEra', label: '敌军起始' },
] as const;
const ERA_TEXTS: Readonly<Record<EraChoice, string>> = { 1970: '1970', 2030: '2030', cross: '跨时代' };

/** The faction buttons: a random one, the player's own and every faction of the game. */
export function factionChoices(
  factions: readonly ChartedFaction[],
  model: CapabilityTable,
): HTMLButtonElement[] {
  const random = radio({ faction: 'random' }, '随机阵营');
  // Setting the markup replaces all content, so the badge and the caption must be appended
  // afterwards.
  random.innerHTML = EMPTY_CHART;
  random.append(badge(flagPicture('random')), caption('随机'));

  const personal = radio({ personal: 'faction' }, '个人阵营');
  personal.title = '个人阵营';
  personal.innerHTML = EMPTY_CHART;
  // The badge stays empty here; the dialog finds it by its class and puts the player's own icon
  // in.
  personal.append(badge(), caption('个人'));

  const named = factions.map((faction) => {
    const button = radio({ faction: faction.id });
    button.innerHTML = radar(faction, model);
    const chart = button.querySelector('.capability-chart');
    // Crops the chart to the same square as the empty one, so that all cards line up.
    chart?.setAttribute('viewBox', CHART_VIEW);
    // The chart stands there without its words.
    button.title = chart?.getAttribute('aria-label') ?? '';
    button.append(badge(flagPicture(faction.id)));
    return button;
  });
  return [random, personal, ...named];
}

export function mapChoices(): HTMLButtonElement[] {
  const random = radio({ map: 'random' }, '随机地图');
  random.innerHTML = mosaic();
  random.append(caption('随机'));
  const named = maps.map(({ id, label }) => {
    const button = radio({ map: id }, label);
    button.innerHTML = preview(id);
    button.append(caption(label));
    return button;
  });
  return [random, ...named];
}

export function paintChoices(): HTMLButtonElement[] {
  const personal = choice({ personal: 'paint' }, '个人涂装');
  // The dialog looks this button up by its id to show the personal paint on it.
  personal.id = 'paintChoiceLabel';
  personal.title = '个人涂装';
  const lines = document.createElement('span');
  lines.append('个人', document.createElement('br'), '涂装');
  personal.append(lines);

  const stock = PAINTS_2030.map(({ id, label, base, trim }) => {
    const button = choice({ paint: id }, `2030年代${label}`);
    const swatch = document.createElement('i');
    swatch.className = 'paint-swatch';
    // Old browsers take one place for each colour.
    const stripes = `${base} 0,${base} 6px,${trim} 6px,${trim} 9px,${base} 9px,${base} 14px`;
    swatch.style.background = `repeating-linear-gradient(135deg,${stripes})`;
    button.append(swatch, caption(label));
    return button;
  });
  return [personal, ...stock];
}

export function countChoices(): HTMLButtonElement[] {
  // Datasets hold strings, so the dialog turns the count back into a number before it compares or
  // stores it.
  return COUNTS.map((count) => textChoice({ deployCount: `${count}` }, `${count}`));
}

export function personaChoices(personas: readonly string[]): HTMLButtonElement[] {
  return personas.map((persona) => textChoice({ persona }, persona));
}

/** The rows of the support forces, and below them the two eras in which the sides begin. */
export function forceRows(): HTMLElement[] {
  // Both kinds of row end up in one container, and the dataset keys tell them apart: `forceKind`
  // with `forceValue`, or `eraSide` with `eraChoice`.
  const forces = FORCE_ROWS.map(({ kind, label, text }) =>
    row(
      label,
      FORCE_CHOICES[kind].map((value) =>
        textChoice({ forceKind: kind, forceValue: `${value}` }, text(value)),
      ),
    ),
  );
  const eras = ERA_ROWS.map(({ side, label }) =>
    row(
      label,
      ERA_CHOICES.map((era) => textChoice({ eraSide: side, eraChoice: era }, ERA_TEXTS[era])),
    ),
  );
  return [...forces, ...eras];
}

/** All maps at once, each in a leaning band of its own card. */
function mosaic(): string {
  // The bands share the card's width plus the lean, since the top edge is shifted left by the lean
  // while the bottom edge is not. With six maps each would be (180 + 48) / 6 = 38 wide, and
  // together they would reach from 0 to 228 at the bottom and from -48 to 180 at the top, which
  // covers the card.
  const width = (180 + LEAN) / maps.length;
  const bands = maps.map(({ id }, i) => {
    const left = i * width;
    // The slight overlap keeps a hairline gap from showing between neighbours.
    const right = left + width + 0.2;
    // Runs from the top left corner clockwise. With six maps the first band would reach from -48
    // to -9.8 at the top and from 0 to 38.2 at the bottom.
    const outline = `${left - LEAN},0 ${right - LEAN},0 ${right},62 ${left},62`;
    return (
      `<clipPath id="map-band-${i}"><polygon points="${outline}"/></clipPath>` +
      `<g clip-path="url(#map-band-${i})">${preview(id)}</g>`
    );
  });
  // The view is stretched to the card without regard to its proportions. The first map's base
  // colour lies under the bands, so the list of maps must not be empty.
  return (
    '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 180 62" preserveAspectRatio="none" aria-hidden="true">' +
    `<rect width="180" height="62" fill="${maps[0].base}"/>${bands.join('')}</svg>`
  );
}

function row(label: string, buttons: HTMLButtonElement[]): HTMLElement {
  const group = document.createElement('div');
  group.className = 'force-row';
  group.setAttribute('role', 'group');
  // Names the group for assistive technology with the same words that the span shows.
  group.setAttribute('aria-label', label);
  const name = document.createElement('span');
  name.textContent = label;
  group.append(name, ...buttons);
  return group;
}

function radio(values: Record<string, string>, name?: string): HTMLButtonElement {
  const button = choice(values, name);
  // `aria-checked` is not set here; the dialog adds it when it renders.
  button.setAttribute('role', 'radio');
  return button;
}

function textChoice(values: Record<string, string>, text: string): HTMLButtonElement {
  const button = choice(values);
  button.textContent = text;
  return button;
}

function choice(values: Record<string, string>, name?: string): HTMLButtonElement {
  const button = document.createElement('button');
  // The default type would submit a surrounding form.
  button.type = 'button';
  // Keys in camel case become attributes with hyphens: `deployCount` is written as
  // `data-deploy-count`.
  Object.assign(button.dataset, values);
  // Without a name given here, the button is named by its content or its title.
  if (name) button.setAttribute('aria-label', name);
  return button;
}

function badge(picture?: HTMLImageElement): HTMLElement {
  const place = document.createElement('span');
  place.className = 'faction-badge';
  if (picture) place.append(picture);
  return place;
}

function flagPicture(id: string): HTMLImageElement {
  const picture = new Image();
  // An empty text marks the flag as decoration, as the button has a name of its own.
  picture.alt = '';
  picture.src = flagImage(id);
  return picture;
}

function caption(text: string): HTMLElement {
  const line = document.createElement('strong');
  line.textContent = text;
  return line;
}
