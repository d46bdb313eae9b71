/*
 * Draws the career badges and the rank label from the current state of the account. refreshBadges
 * makes the texts and passes them to paintBadge, which keeps what it last drew in the element's
 * data-variant and stops early when nothing has changed.
 */
import { newElement } from '../../page/newElement';
import { element } from '../../page/pageElements';
import type { TerminalAccount } from '../account/terminalAccount';
import { type CareerRecord, careerScores, combatRating } from '../career/careerRecord';
import { picture } from './careerParts';
import { rankName } from './careerTexts';
import { emblem, type WornDecorations } from './emblem';
import type { EmblemPicture } from './emblemBodies';

/** Coins, rating and merit have no levels: they are always gold. */
const GOLD = 9;
/** These show the emblem alone. */
const UNCAPTIONED = ['launchRank', 'deploymentRank'];

/** Shows the career on the launch and the deployment dialog. Comes after every change of the account. */
export function refreshBadges({ career, balance }: TerminalAccount): void {
  const rank = rankName(career.rank);
  paintBadge(career, 'launchRank', 'rank', rank);
  paintBadge(career, 'deploymentRank', 'rank', rank);
  const caption = newElement('span', {}, `${rank} ${career.rank * 10}`);
  // This label doesn't go through paintBadge, so it is rebuilt at each call.
  element('deploymentRankLabel').replaceChildren(picture(careerEmblem(career, 'rank')), caption);
  paintBadge(career, 'deploymentCombatRating', 'rating', `战斗力 ${combatRating(career)}`);
  paintBadge(career, 'personalSpaceButton', 'medal', `军功章 ${career.medal + 1}级`);
  paintBadge(career, 'careerMerit', 'merit', `战功 ${careerScores(career).merit}`);
  paintBadge(career, 'careerCoins', 'coins', `金币 ${balance}`);
}

function paintBadge(career: CareerRecord, id: string, kind: EmblemPicture, label: string): void {
  const badge = element(id);
  // The label carries the level or amount, the JSON the decorations, so a change of either
  // repaints. Whatever else the picture comes to depend on must be added here, or the badge stays
  // as it was.
  const variant = `${label}:${JSON.stringify(wornOn(career, kind))}`;
  if (badge.dataset.variant === variant) return;
  badge.dataset.variant = variant;
  badge.replaceChildren(picture(careerEmblem(career, kind)));
  if (UNCAPTIONED.includes(id)) {
    // The picture has an empty alt text, so without a caption the button needs its name from here.
    badge.setAttribute('aria-label', `军衔：${label}`);
  } else {
    badge.append(newElement('span', {}, label));
    badge.title = label;
  }
}

function careerEmblem(career: CareerRecord, kind: EmblemPicture): string {
  // Only rank and medal are fields of the career with a level of their own.
  const level = kind === 'rank' || kind === 'medal' ? career[kind] : GOLD;
  return emblem(kind, level, wornOn(career, kind));
}

function wornOn({ equipped }: CareerRecord, kind: EmblemPicture): WornDecorations {
  return kind === 'rank' || kind === 'medal' ? equipped[kind] : {};
}
