/*
 * Gives orders in a paused battle through the command panel, the choices beside a target and a
 * line drawn on the ground, and reads the formations back to check goals, tasks and routes. Places
 * on the ground are written in world coordinates and turned into screen points just before the
 * pointer goes there, so they do not depend on the view. All tests share one page and run in order
 * on the same formations, which is why several press Escape to end an order that is still open.
 */
import type { Page } from 'playwright-core';
import { beforeAll, expect, test } from 'vitest';
import type { Formation, Point } from '../../src/records/battleTypes';
import { battlePages, distance, phase } from './battlePage';
import { middleOf } from './fingers';

const openBattlePage = battlePages();
let page: Page;
let troubles: string[];

beforeAll(async () => {
  ({ page, troubles } = await openBattlePage());
  await page.click('#launchStart');
  await page.waitForFunction(() => orvaneRiVoDesign?.getPhase() === 'targeting');
  // A badge may cover a place and take the tap, so up to five places are tried, from y 700 to
  // 1500, until the phase changes.
  for (let i = 0; i < 5 && (await phase(page)) === 'targeting'; i++) await tap({ x: 1500, y: 700 + i * 200 });
  await page.waitForFunction(() => orvaneRiVoDesign?.getPhase() === 'running');
  // Orders are also given while the clock stands still, and a busy machine then changes nothing.
  await page.click('#pauseButton');
});

test('the panel divides the forces, says what it waits for, and the next tap sends everybody', async () => {
  await page.click('#countButtons [data-count="3"]');
  expect(await page.textContent('#countLabel')).toContain('现在为 3 个可选兵团');
  await page.click('[data-command="advance"]');
  expect(await page.textContent('#taskName')).toMatch(/^推进 \/ /);
  // The whole list is compared, so this also shows that no other command is still marked as
  // pressed.
  expect(await pressed('#commands [data-command]')).toEqual(['推进']);
  expect(await page.textContent('#targetProgressText')).toBe('3个兵团 · 推进目标待定');
  const target = { x: 2300, y: 1100 };
  await tap(target);
  expect(await page.isVisible('#targetProgress')).toBe(false);
  // The goals need only lie near the target, because the regiments do not have to share one point.
  for (const { goal } of await formations()) expect(distance(goal, target)).toBeLessThan(60);
  expect(troubles).toEqual([]);
});

test('what officers order is not shown as the command of the player', async () => {
  await page.click('[data-command="advance"]');
  await page.keyboard.press('Escape');
  // The text is kept from before the officers act, and must read the same after they have given
  // orders and been recalled.
  const command = await page.textContent('#taskName');
  await page.click('#officerDistribution');
  await expect.poll(async () => (await formations()).filter((f) => f.officerId).length).toBeGreaterThan(0);
  await page.click('#officerRecall');
  expect(await page.textContent('#taskName')).toBe(command);
  await page.click('#countButtons [data-count="3"]');
  // Choosing a number asks for a target again, and the command it names is still the last one of
  // the player, to advance.
  expect(await page.textContent('#targetProgressText')).toBe('3个兵团 · 推进目标待定');
  await page.keyboard.press('Escape');
  expect(troubles).toEqual([]);
});

test('the pace is chosen beside the target, and the way there turns nobody', async () => {
  await page.click('[data-command="rush"]');
  await tap({ x: 2300, y: 1400 });
  // The facing is read before the pointer sets off. On its way to the choice it passes over the
  // map, and that must not turn anyone.
  const [{ orderFacing }] = await formations();
  const choice = await middleOf(page, '#orderChoice [data-choice="advance"]');
  await page.mouse.move(choice.x, choice.y);
  await page.mouse.down();
  await page.mouse.up();
  for (const ordered of await formations())
    expect(ordered).toMatchObject({ orderTask: 'advance', orderFacing });
  expect(await page.textContent('#taskName')).toMatch(/^推进 \/ /);
  expect(troubles).toEqual([]);
});

test('a choice that the player has moved stands beside the goal of the next order', async () => {
  const advance = '#orderChoice [data-choice="advance"]';
  // Gives the same order at the same target each time, so that two results differ only by what the
  // player did to the choice in between.
  const order = async () => {
    await page.click('[data-command="rush"]');
    await tap({ x: 2300, y: 1400 });
    return middleOf(page, advance);
  };
  const place = await order();
  await page.mouse.move(place.x, place.y);
  await page.mouse.down();
  // The button has to be held until the page marks it as dragged, and only then may the pointer
  // move.
  await page.waitForSelector('.button-dragging');
  await page.mouse.move(place.x + 90, place.y + 60);
  await page.mouse.up();
  expect(distance(await middleOf(page, advance), { x: place.x + 90, y: place.y + 60 })).toBeLessThan(2);
  await page.keyboard.press('Escape');
  // The shift of 90 and 60 pixels must be forgotten: the choice is back at its first place, not at
  // the one it was dragged to.
  expect(distance(await order(), place)).toBeLessThan(2);
  await page.keyboard.press('Escape');
  expect(troubles).toEqual([]);
});

test('a regiment marches along the line that is drawn after a tap on its badge', async () => {
  await page.keyboard.press('Escape');
  await tap({ x: 3000, y: 400 });
  const badge = await middleOf(page, '.world-badge[data-formation="main_1"]');
  await page.mouse.click(badge.x, badge.y);
  expect(await page.textContent('#targetProgressText')).toBe('1兵团 · 目标待定');

  // The first point only starts the line. After the split, bends[0] is the corner and bends[1] the
  // end.
  const [start, ...bends] = [
    { x: 1200, y: 1300 },
    { x: 1700, y: 1800 },
    { x: 2600, y: 1500 },
  ];
  await moveTo(start);
  await page.mouse.down();
  // Twelve steps for each leg give the page points along the way. With a single jump it would see
  // only the corners.
  for (const bend of bends) await moveTo(bend, 12);
  await page.mouse.up();
  const route = (await formations()).find(({ id }) => id === 'main_1')?.marchRoute?.points ?? [];
  expect(distance(route.at(-1), bends[1])).toBeLessThan(20);
  // The route need not have a point exactly on the corner, so its nearest one counts. An empty
  // route gives Infinity and fails.
  expect(Math.min(...route.map((point) => distance(point, bends[0])))).toBeLessThan(60);
  expect(troubles).toEqual([]);
});

async function formations(): Promise<Formation[]> {
  // What comes back is a copy made at this moment, so it has to be read again after every order.
  return (await page.evaluate(() => orvaneRiVoDesign?.getState().formations)) ?? [];
}

async function tap(place: Point): Promise<void> {
  await moveTo(place);
  await page.mouse.down();
  await page.mouse.up();
}

async function moveTo(place: Point, steps = 1): Promise<void> {
  const point = await page.evaluate(({ x, y }) => orvaneRiVoDesign?.worldToScreen(x, y), place);
  // If the page gives no screen point, the pointer stays where it is, and a press that follows
  // lands there.
  if (point) await page.mouse.move(point.x, point.y, { steps });
}

function pressed(buttons: string): Promise<string[]> {
  return page.$$eval(`${buttons}[aria-pressed="true"] span`, (labels) =>
    labels.map((label) => label.textContent ?? ''),
  );
}
