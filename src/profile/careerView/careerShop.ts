/*
 * Builds the shop page: the balance, the choice of a product, and the shelf of that product. Each
 * choice goes through browse, which stores it and has the whole page drawn again, so the shelves
 * keep nothing themselves and read everything from the account and the choices. They hand their
 * items to shopRow, together with an action that asks the account to buy.
 */
import { newElement } from '../../page/newElement';
import {
  categories,
  positions,
  slotKey,
  tacticKinds,
  tacticPositions,
  tacticRegiments,
} from '../../rules/loadout/tacticTables';
import { factionKey, prices } from '../../rules/loadout/unitTables';
import { decorationSlots, decorations } from '../career/careerTables';
import { choiceRow, pushButton } from './careerParts';
import type { CareerChoices, CareerScreen, ShopProduct } from './careerScreen';
import { emblem } from './emblem';
import { type ShopItem, shopRow } from './shopItem';

const PRODUCTS = [
  ['decoration', '装饰'],
  ['preset', '个人配置'],
  ['slot', '战术槽'],
] as const;
const KINDS = [
  ['rank', '军衔'],
  ['medal', '军功章'],
] as const;
/**
 * The Record type makes the compiler ask for a shelf when a product is added. The functions stand
 * further down, which works because function declarations are hoisted.
 */
const SHELVES: Readonly<Record<ShopProduct, (screen: CareerScreen) => Node[]>> = {
  decoration: decorationShelf,
  preset: presetShelf,
  slot: slotShelf,
};

export function shopPage(screen: CareerScreen): Node[] {
  const { account, chosen } = screen;
  const products = choiceRow('商品', PRODUCTS, chosen.product, (product) => browse(screen, { product }));
  return [
    newElement('div', { className: 'shop-counter' }, wallet(account.balance), products),
    ...SHELVES[chosen.product](screen),
  ];
}

export function wallet(coins: number): HTMLElement {
  return newElement(
    'p',
    { className: 'career-wallet' },
    newElement('img', { src: emblem('coins', 9), alt: '' }),
    `${coins} 金币`,
  );
}

function browse({ chosen, say, redraw }: CareerScreen, choice: Partial<CareerChoices>): void {
  // Changes the dialog's own object in place, which is why the choice is still there at the next
  // opening. It must come before redraw, which reads it.
  Object.assign(chosen, choice);
  say('');
  redraw();
}

function decorationShelf(screen: CareerScreen): Node[] {
  const { account, chosen, redraw } = screen;
  const { kind, direction } = chosen;
  const { equipped } = account.career;
  const sides = Object.entries(decorationSlots).map(([slot, [side]]) => [slot, side] as const);
  const choices = newElement(
    'div',
    { className: 'shop-choices' },
    choiceRow('装饰对象', KINDS, kind, (chosenKind) => browse(screen, { kind: chosenKind })),
    choiceRow('装饰方向', sides, direction, (slot) => browse(screen, { direction: slot })),
  );
  if (equipped[kind][direction]) {
    const undress = () => {
      // Names the direction, where the button on the ladder page passes the kind alone. The page
      // is drawn again only if the account reports a change.
      if (account.equipDecoration(kind, null, direction)) redraw();
    };
    choices.append(pushButton('卸下本方向装饰', undress));
  }
  const rows = decorationItems(screen).map((item) => shopRow(screen, item));
  return [choices, newElement('div', { className: 'shop-emblems' }, ...rows)];
}

/** Each is shown as it would look beside everything that the player wears already. */
function decorationItems({ account, chosen }: CareerScreen): ShopItem[] {
  const { kind, direction } = chosen;
  // The computed key reads career.rank or career.medal, so the preview has the player's real
  // level.
  const { owned, equipped, [kind]: level } = account.career;
  // Of 2 emblems × 6 directions × 3 designs = 36 decorations, the 3 of the chosen place remain.
  const offered = Object.entries(decorations).filter(
    ([, [of, , , slot]]) => of === kind && slot === direction,
  );
  // In the preview the offered id is spread in last, so it replaces what is worn in its direction
  // and leaves the others.
  return offered.map(([id, [, label, cost]]) => ({
    label,
    cost,
    isOwned: owned.includes(id),
    isWorn: equipped[kind][direction] === id,
    preview: emblem(kind, level, { ...equipped[kind], [direction]: id }),
    // Set for owned decorations too, unlike unlockRow, which gives null once something is owned.
    take: () => account.buyDecoration(id),
  }));
}

function presetShelf(screen: CareerScreen): Node[] {
  // Presets are labelled from 1, but their keys are made from the index, which starts at 0.
  const factions = screen.account.factionPresets.map((_, i) => {
    return unlockRow(screen, `个人阵营 ${i + 1}`, prices.personalFaction, factionKey(i));
  });
  return [shelf(...factions, unlockRow(screen, '个人涂装', prices.personalPaint, 'personalPaint'))];
}

function slotShelf(screen: CareerScreen): Node[] {
  const { regiment } = screen.chosen;
  const regiments = newElement('select');
  regiments.setAttribute('aria-label', '兵团');
  for (const each of tacticRegiments) {
    regiments.add(new Option(each === 'roamer' ? '游兵' : `兵团 ${each}`, String(each)));
  }
  // Has to wait for the options: a select can't take a value that none of them has.
  regiments.value = String(regiment);
  regiments.addEventListener('change', () => {
    const { value } = regiments;
    // A select gives only text, while regiments are numbers apart from 'roamer'; "3" must become 3
    // again.
    browse(screen, { regiment: value === 'roamer' ? value : Number(value) });
    // browse has replaced this select by a new one, so that one is looked up and focused, and a
    // keyboard user can go on choosing.
    document.querySelector<HTMLElement>('#careerContent select')?.focus();
  });
  // One row for each pair of kind and position. The key includes the regiment, so the same row can
  // be owned for one regiment and not for another.
  const rows = tacticKinds.flatMap((kind) =>
    tacticPositions.map((position) => {
      const label = `${categories[kind]} · ${positions[position]}`;
      return unlockRow(screen, label, prices.tacticalSlot, slotKey(regiment, kind, position));
    }),
  );
  return [regiments, shelf(...rows)];
}

function shelf(...rows: HTMLElement[]): HTMLElement {
  return newElement('div', { className: 'shop-shelf' }, ...rows);
}

function unlockRow(screen: CareerScreen, label: string, cost: number, key: string): HTMLElement {
  const { account } = screen;
  // A key that is missing counts as not owned.
  const isOwned = account.unlocks[key] === true;
  return shopRow(screen, { label, cost, isOwned, take: isOwned ? null : () => account.buy(key) });
}
