/*
 * Checks what a player earns and buys: coins, ranks, shop goods, paints, faction icons, tactics
 * and officers. All tests share one page and its storage, which starts with a prepared account, so
 * they depend on their order: the last one needs the paint chosen before it, and leaves the page
 * unable to store. Battles are started through fight, which keeps the page's own battle object in
 * a global, where later steps can change or read it.
 */
import type { Page } from 'playwright-core';
import { beforeAll, expect, test } from 'vitest';
import { decorations } from '../../src/profile/career/careerTables';
import { emblem } from '../../src/profile/careerView/emblem';
import type { BattleState } from '../../src/records/battleTypes';
import { battlePages, openDialogs, startBattle } from './battlePage';

/**
 * Gives only the type. The variable exists in the browser, where fight sets it, and not in the
 * test's own process.
 */
declare global {
  /** The battle that the page has started last, itself and no copy. */
  var fought: BattleState | undefined;
}

/** One victory is missing to the seventh rank. */
const CAREER = { battles: 35, wins: 35, own: 500, enemy: 2000, wonSeconds: 14_000, experiencePoints: 560 };
/**
 * chooseIcon sends these same bytes both times, so only the declared type decides between refusal
 * and acceptance.
 */
const PICTURE =
  'iVBORw0KGgoAAAANSUhEUgAAAAIAAAACCAIAAAD91JpzAAAAEElEQVR42mN4oKkJRAwQCgAkYgTJ744RdAAAAABJRU5ErkJggg==';

const openBattlePage = battlePages();
let page: Page;
let troubles: string[];

beforeAll(async () => {
  ({ page, troubles } = await openBattlePage());
  // Without a listener Playwright dismisses the browser's questions, which would answer no to
  // them.
  page.on('dialog', (question) => void question.accept());
  const account = { version: 4, terminalId: 'a', initialGrant: true, launchReset: true, career: CAREER };
  await page.evaluate(
    (text) => localStorage.setItem('orv-tactical-points-v1', text),
    JSON.stringify(account),
  );
  // The account was written behind the back of a running page; the reload makes the page start
  // from it.
  await page.reload();
});

test('a browser can read every emblem, whatever is worn on it', async () => {
  const levels = Array.from({ length: 10 }, (_, level) => level);
  // Five kinds at levels 0 to 9 make 50 pictures. Each decoration then adds one more, worn at
  // level 5 on the kind and in the direction that its table entry names.
  const pictures = (['rank', 'medal', 'coins', 'rating', 'merit'] as const).flatMap((picture) =>
    levels.map((level) => emblem(picture, level)),
  );
  for (const [id, [kind, , , direction]] of Object.entries(decorations)) {
    pictures.push(emblem(kind, 5, { [direction]: id }));
  }
  const faults = await page.evaluate((addresses) => {
    // The address is a data URL, and the picture is what follows its first comma, percent-encoded.
    const texts = addresses.map((address) => decodeURIComponent(address.slice(address.indexOf(',') + 1)));
    const read = texts.map((text) => new DOMParser().parseFromString(text, 'image/svg+xml'));
    // DOMParser does not throw on broken XML but answers a document with a parsererror element.
    // Readable pictures add nothing to the list.
    return read.flatMap((picture) => picture.querySelector('parsererror')?.textContent ?? []);
  }, pictures);
  expect(faults).toEqual([]);
});

test('a victory brings coins, and what they buy is there in the next battle and after a reload', async () => {
  await fight();
  await page.evaluate(() => {
    if (!fought) throw new Error('There is no battle to win');
    // Puts base 1 into the hands of side 0 and has the match judged at once, so no battle has to
    // be fought out.
    fought.bases[1].capturedBy = 0;
    window.OrvaneRiVoDesignModel.evaluateMatch(fought, 'barracks_capture');
  });
  await page.click('#restartMatch');
  expect(await coins()).toBe('金币 600');

  await page.click('#deploymentRank');
  // The stored career has 35 wins, and this victory is the one that was missing for the marked
  // rank.
  expect(await page.textContent('#careerContent [aria-current] th')).toBe('少尉');
  await page.click('#careerTabs >> text=金币商城');
  await page.click('[aria-label="购买上 · 三棱冠，100金币"]');
  expect(await page.textContent('.shop-item:first-child button')).toBe('已装备');
  await page.click('#careerContent >> text=战术槽');
  await page.click('[aria-label="购买布防 · 主要，100金币"]');
  await page.click('#closeCareer');
  // 600 less 100 for the decoration and 100 for the tactics slot.
  expect(await coins()).toBe('金币 400');

  await page.click('#paintChoiceLabel');
  await page.click('#personalEditor [title="解锁"]');
  await page.click('#personalEditor [title="三叶"]');
  await page.click('#personalEditor [title="#e02929"]');
  await page.click('#personalEditor >> text=确定');
  await expect.poll(isPaintChosen).toBe('true');
  // Another paint is in use as soon as it is looked at, and the dialog behind says so.
  for (const [paint, chosen] of [
    ['新涂装', 'false'],
    ['涂装 1', 'true'],
  ]) {
    await page.click('#paintChoiceLabel');
    await page.selectOption('.paint-choice select', paint);
    await page.click('#personalEditor [title="关闭"]');
    await expect.poll(isPaintChosen).toBe(chosen);
  }

  await page.click('[data-personal="faction"]');
  await page.click('.faction-roles [title="解锁"]');
  // An image declared as text must be refused with a message and leave the chooser usable for the
  // next try.
  await chooseIcon('text/plain');
  await expect.poll(() => page.textContent('#personalEditor [role="status"]')).toMatch(/^请选择不超过2MB/);
  await chooseIcon('image/png');
  await page.click('[title="应用裁切"]');
  // Takes the third button of every role, so that none is left with its former icon.
  for (const role of await page.locator('.faction-role').all()) await role.locator('button').nth(2).click();
  await page.click('#personalEditor >> text=确定');
  expect(await openDialogs(page)).toEqual(['deploymentDialog']);
  // The unlocked paint and the unlocked faction have together taken 200 of the 400.
  expect(await coins()).toBe('金币 200');
  await page.click('#closeDeployment');

  await fight();
  await page.click('#regimentTactics');
  // The slot bought before this battle has to be open in it.
  expect(await page.getAttribute('[title="布防 · 主要"]', 'data-locked')).toBe('false');
  await page.click('.tactical-choices >> text=短促反击');
  await page.click('[data-tactical-officer="1"]');
  await page.click('[title="升级副官 · 100金币"]');
  await page.keyboard.press('Escape');
  expect(await page.isVisible('#regimentTacticsPanel')).toBe(false);
  // Sets keep each value once, so a single entry in a list means that all units of the battle
  // share it. They are spread into arrays to be sent out of the page.
  const battle = await page.evaluate(() => ({
    factions: [...new Set(fought?.units.map(({ faction }) => faction))],
    patterns: [...new Set(fought?.units.map(({ personalPaint }) => personalPaint?.pattern))],
    profile: fought?.personalProfiles?.$local,
  }));
  // Further fields of the profile are ignored, but the lists must match in length: one unit with
  // another faction would fail.
  expect(battle).toMatchObject({
    factions: ['india'],
    patterns: ['trefoil'],
    profile: {
      paint: { colors: ['#e02929', '#e3e5d0', '#263c37'] },
      officers: { 0: { level: 2 } },
      tactics: { 'regiment:1:defend:primary': { id: 'counter', shape: '强盾', useDefaultCondition: true } },
    },
  });

  await page.reload();
  await page.click('#launchDeployment');
  // The officer's upgrade took 100 of the 200. The second battle was not decided, so it brought
  // nothing.
  expect(await coins()).toBe('金币 100');
  expect(await isPaintChosen()).toBe('true');
  expect(await page.getAttribute('[data-personal="faction"]', 'aria-checked')).toBe('true');
  // The icon was given as PNG and is kept as a JPEG inside the address itself, so it needs no file
  // after the reload.
  expect(await page.getAttribute('[data-personal="faction"] img', 'src')).toMatch(/^data:image\/jpeg/);
  expect(troubles).toEqual([]);
});

test('a paint that the device can not keep in use is not shown as the chosen one', async () => {
  await page.click('#paintChoiceLabel');
  // Changes the prototype, so every write to localStorage or sessionStorage fails from here on
  // until the page is loaded again.
  await page.evaluate(() => {
    Storage.prototype.setItem = () => {
      throw new Error('The disk is full');
    };
  });
  await page.selectOption('.paint-choice select', '新涂装');
  expect(await page.textContent('#personalEditor [role="status"]')).toBe('金币不足或终端保存失败');
  // The list has to fall back to the paint in use, not stay on the one that could not be stored.
  expect(await page.inputValue('.paint-choice select')).toBe('0');
  await page.click('#personalEditor [title="关闭"]');
  expect(await isPaintChosen()).toBe('true');
});

async function fight(): Promise<void> {
  await page.evaluate(() => {
    const model = window.OrvaneRiVoDesignModel;
    const { start } = model;
    // Wraps the model's start to get hold of the battle, and must do so before startBattle presses
    // the button. A second call on the same page wraps the first wrapper, which does no harm, as
    // both keep the same battle.
    model.start = (battle, count, faction) => {
      globalThis.fought = battle;
      return start(battle, count, faction);
    };
  });
  // Two seconds of the battle are skipped once its goals are given.
  await startBattle(page, 2);
}

function coins(): Promise<string | null> {
  return page.textContent('#careerCoins');
}

function isPaintChosen(): Promise<string | null> {
  return page.getAttribute('#paintChoiceLabel', 'aria-pressed');
}

async function chooseIcon(mimeType: string): Promise<void> {
  const buffer = Buffer.from(PICTURE, 'base64');
  // The name has no ending, so the type is told by mimeType alone.
  await page.setInputFiles('.icon-chooser input', { name: 'icon', mimeType, buffer });
}
