/*
 * Plays battles in a browser page that behaves like a touch phone, and once like a large touch
 * screen, and checks that fingers can reach, press, drag and bring back what they need. The first
 * two suites open their page in beforeAll and keep it in shared variables, so their tests depend
 * on order: each goes on from the panel, dialog or phase in which the one before it left the page.
 * The last two suites open a page inside their single test, under local names that hide the shared
 * ones. Touches are followed by polling where the page may answer late, and every suite ends by
 * expecting an empty list of troubles.
 */
import type { Page } from 'playwright-core';
import { beforeAll, describe, expect, test } from 'vitest';
import { battlePages, distance, openDialogs, phase, showsControls, startBattle } from './battlePage';
import { type Fingers, fingersOn, hardToPress, middleOf } from './fingers';

/**
 * Filled anew by the beforeAll of each suite that shares a page, so the helpers below work on the
 * page of the suite that is running and must not be called before that hook.
 */
let page: Page;
let troubles: string[];
let fingers: Fingers;

const phone = (width: number, height: number) => ({
  query: '?android=1',
  device: { viewport: { width, height }, isMobile: true, hasTouch: true },
});
/**
 * Only the first formation is asked, which is enough to see where an order sends the troops. The
 * answer is undefined while there is no formation.
 */
const goal = () => page.evaluate(() => orvaneRiVoDesign?.getState().formations[0]?.goal);
/**
 * An empty string stands for no open panel. A page that never set the attribute would answer
 * undefined, which the tests do not accept as closed.
 */
const openPanel = () => page.evaluate(() => document.body.dataset.mobilePanel);

/** The controls come with a second tap, and stay for five seconds only: these begin anew right before the press. */
async function pressOnceShown(control: string, free: { x: number; y: number }): Promise<void> {
  // One try of the poll. It answers true only when the control was already visible before any tap,
  // so the press that follows comes right after the display time was begun anew.
  const shown = async () => {
    // Controls that are hidden stay hidden here, so that only a tap on the ground can bring them
    // back.
    await page.evaluate(() => !OrvaneRiVoMobile?.actions?.hidden && OrvaneRiVoMobile?.showActions?.());
    if (await page.isVisible(control)) return true;
    await fingers.tap(free);
    // This is false even when the tap has worked: the next try, half a second later, finds the
    // control and first restarts its time.
    return false;
  };
  await expect.poll(shown, { interval: 500 }).toBe(true);
  await fingers.tap(control);
}

// The first column only fills the title. All five tests run in order for one position of the phone
// and then, on a new page, for the other.
describe.each([
  ['across', 844, 390],
  ['upright', 390, 844],
])('a battle on a phone that is held %s', (_, width, height) => {
  const openBattlePage = battlePages(phone(width, height));
  /** Ground on which nothing else stands. */
  const free = { x: width * 0.6, y: height * 0.3 };

  beforeAll(async () => {
    ({ page, troubles } = await openBattlePage());
    fingers = await fingersOn(page);
  });

  test('begins with choices that a finger reaches', async () => {
    await fingers.tap('#launchDeployment');
    await expect.poll(() => openDialogs(page)).toEqual(['deploymentDialog']);
    const scrolled = () => page.$eval('.deployment-body', ({ scrollTop }) => scrollTop);
    // The swipe below is judged by scrollTop alone, so the list has to stand at 0 before it
    // begins.
    await expect.poll(scrolled).toBe(0);
    await expect.poll(() => hardToPress(page, '#deploymentDialog')).toEqual([]);
    const button = await middleOf(page, '#mapChoices button');
    // The swipe starts on a button, so a drag across the choices has to scroll them. The finger
    // moves 150 pixels up, and anything beyond 50 counts, because the exact distance is not what
    // matters.
    await fingers.swipe(button, { x: button.x, y: button.y - 150 });
    await expect.poll(scrolled).toBeGreaterThan(50);

    await fingers.tap('#deployButton');
    await expect.poll(() => phase(page)).toBe('targeting');
    // A share of the screen serves both positions: at 844 by 390 the finger lands near 380, 215,
    // upright near 176, 464. This tap gives the first goal, and the battle runs from then on.
    await fingers.tap({ x: width * 0.45, y: height * 0.55 });
    await expect.poll(() => phase(page)).toBe('running');
  });

  test('is led by orders from the tactics panel, which leaves the map to them', async () => {
    await pressOnceShown('#mobileTactics', free);
    await expect.poll(openPanel).toBe('tactics');
    await expect.poll(() => hardToPress(page, '#commandPanel')).toEqual([]);
    await fingers.tap('[data-command="rush"]');
    // The panel has to close by itself once the order is chosen, or it could lie over the goal
    // that is tapped next.
    await expect.poll(openPanel).toBe('');
    // Nothing lies over the enemy's barracks.
    const barracks = await page.evaluate(() => orvaneRiVoDesign?.getState().bases[1]);
    // The function runs in the page and cannot see variables of this test, so the barracks go in
    // as an argument. Their place in the world becomes a point on the screen for the finger.
    const shown = await page.evaluate((at) => at && orvaneRiVoDesign?.worldToScreen(at.x, at.y), barracks);
    await fingers.tap(shown ?? free);
    // This distance is measured in the world, not in pixels, and leaves room for a tap that is not
    // quite exact.
    await expect.poll(async () => distance(await goal(), barracks)).toBeLessThan(60);
  });

  test('shows all its controls at once without crowding', async () => {
    await pressOnceShown('#mobileHand', free);
    await expect.poll(() => page.isVisible('#mobileActions')).toBe(true);
    await expect.poll(() => hardToPress(page)).toEqual([]);
  });

  test('has panels whose switches a finger reaches', async () => {
    await pressOnceShown('#performanceToggle', free);
    // All of them at once: they are as large as the screen allows.
    await expect.poll(() => hardToPress(page, '.performance-options', 23)).toEqual([]);
    const wrecks = '[data-performance-section="detail"] button';
    await fingers.tap(wrecks);
    await expect.poll(() => page.getAttribute(wrecks, 'aria-pressed')).toBe('true');
    await fingers.tap('.performance-close');

    await pressOnceShown('#regimentTactics', free);
    await expect.poll(() => hardToPress(page, '#regimentTacticsPanel')).toEqual([]);
    await fingers.tap('.tactical-officers button');
    await expect.poll(() => page.isVisible('.officer-strategy')).toBe(true);
    // The tap on an officer brings up strategies, so the panel is measured a second time with them
    // in it.
    await expect.poll(() => hardToPress(page, '#regimentTacticsPanel')).toEqual([]);
    await page.keyboard.press('Escape');
  });

  test('ends with a result', async () => {
    await pressOnceShown('#mobileNav', free);
    await expect.poll(openPanel).toBe('nav');
    await expect.poll(() => hardToPress(page, '#topBar')).toEqual([]);
    await fingers.tap('#surrenderGame');
    // The whole list is compared here and below, so the question must be gone by the time the
    // result is open.
    await expect.poll(() => openDialogs(page)).toEqual(['matchActionDialog']);
    await expect.poll(() => hardToPress(page, '#matchActionDialog')).toEqual([]);
    await fingers.tap('#confirmMatchAction');
    await expect.poll(() => openDialogs(page)).toEqual(['resultDialog']);
    await expect.poll(() => hardToPress(page, '#resultDialog')).toEqual([]);
  });

  test('leaves a way from the finished battlefield to the menu', async () => {
    // The result dialog is still open from the test before.
    await fingers.tap('#observeMatch');
    await fingers.tap('#closeReference');
    await pressOnceShown('#mobileNav', free);
    await expect.poll(openPanel).toBe('nav');
    expect(troubles).toEqual([]);
  });
});

describe('the controls of a phone', () => {
  const openBattlePage = battlePages(phone(844, 390));
  const free = { x: 560, y: 110 };
  const shownActions = () => page.isVisible('#mobileActions');

  beforeAll(async () => {
    ({ page, troubles } = await openBattlePage());
    fingers = await fingersOn(page);
    await startBattle(page);
  });

  test('are moved by a long press, all keys of the dial together', async () => {
    await pressOnceShown('#mobileHand', free);
    await pressOnceShown('#mobileHand', free);
    // The key that is measured is not the one that is carried. If the dial moves as one, a sound
    // key at 700, 300 ends within 2 pixels of 640, 250.
    const before = await middleOf(page, '#soundToggle');
    await fingers.carry('[data-mobile-action="火炮齐射"]', { x: -60, y: -50 });
    const after = await middleOf(page, '#soundToggle');
    expect(distance(after, { x: before.x - 60, y: before.y - 50 })).toBeLessThan(2);
    // It was no order to fire.
    expect(await page.evaluate(() => orvaneRiVoDesign?.getState().inputMode.kind)).toBe('none');

    const menu = await middleOf(page, '#mobileNav');
    await fingers.carry('#mobileNav', { x: -300, y: 40 });
    expect(distance(await middleOf(page, '#mobileNav'), { x: menu.x - 300, y: menu.y + 40 })).toBeLessThan(2);
    // Letting go after a long press must not count as a tap on the menu key, while the plain tap
    // after it must still open the panel.
    expect(await openPanel()).toBe('');
    await fingers.tap('#mobileNav');
    await expect.poll(openPanel).toBe('nav');
  });

  test('give way to a press beside them, which means nothing else', async () => {
    // A tap on the map would show them.
    const hidesBadges = () =>
      page.$eval('#worldBadges', ({ classList }) => classList.contains('badges-idle'));
    // The badges have to be idle before the tap, or finding them idle afterwards would prove
    // nothing. The menu panel is still open from the test before, and the tap has to close it
    // without reaching the map.
    await expect.poll(hidesBadges).toBe(true);
    await fingers.tap({ x: 60, y: 350 });
    await expect.poll(openPanel).toBe('');
    await expect.poll(shownActions).toBe(true);
    expect(await hidesBadges()).toBe(true);
  });

  test('hide after a while, and a tap that brings them back presses none of them', async () => {
    await page.evaluate(() => OrvaneRiVoMobile?.showActions?.());
    // The place is taken while the key is shown. Later the finger aims at this point, where the
    // hidden key will come back.
    const key = await middleOf(page, '[data-mobile-action="侦察"]');
    await expect.poll(shownActions).toBe(false);
    // The tap comes before the look, so the poll ends with the first tap after which the controls
    // are seen.
    const shown = async () => {
      await fingers.tap(key);
      return shownActions();
    };
    await expect.poll(shown, { interval: 500 }).toBe(true);
    expect(await page.evaluate(() => orvaneRiVoDesign?.getState().inputMode.kind)).toBe('none');
  });

  test('turn the screen upright for the battle, and back for what comes before one', async () => {
    // The handle refers to the array inside the page, so each jsonValue reads it afresh and also
    // finds what was pushed after this call.
    const turns = await page.evaluateHandle(() => {
      const asked: string[] = [];
      globalThis.OrvScreenHost = { setOrientation: (orientation) => void asked.push(orientation) };
      return asked;
    });
    await pressOnceShown('#mobileOrientation', free);
    await expect.poll(() => turns.jsonValue()).toEqual(['portrait']);
    const dialog = page.locator('#deploymentDialog');
    // Opening the dialog directly is enough to ask for landscape, and closing it asks for portrait
    // again. The list keeps all requests, so it grows from one entry to three.
    await dialog.evaluate((shown: HTMLDialogElement) => shown.showModal());
    await dialog.evaluate((shown: HTMLDialogElement) => shown.close());
    await expect.poll(() => turns.jsonValue()).toEqual(['portrait', 'landscape', 'portrait']);
  });

  test('follow the way back of the phone: panel by panel, but never out of a battle', async () => {
    const back = () => page.evaluate(() => OrvaneRiVoMobile?.back?.());
    await back();
    expect(await openPanel()).toBe('nav');
    await back();
    expect(await openPanel()).toBe('');
    // Like the first call, this one starts without an open panel. The tap on the pause button must
    // then leave none open either.
    await back();
    await fingers.tap('#pauseButton');
    await expect.poll(openPanel).toBe('');
    // A click from within the page works wherever the button is. The way back then has to close
    // whatever dialog this opened.
    await page.evaluate(() => document.getElementById('newGame')?.click());
    await back();
    expect(await openDialogs(page)).toEqual([]);
    await page.evaluate(() => document.getElementById('cleanScreen')?.click());
    await back();
    expect(await page.isVisible('#topBar')).toBe(true);
    expect(troubles).toEqual([]);
  });
});

describe('the 3D view of a phone', () => {
  // A small picture, because every pixel is computed without a graphics card.
  const openBattlePage = battlePages({ ...phone(560, 320), threeD: true });

  test('one finger beside the map turns the 3D view; a long press moves the place for it, and it stays there', async () => {
    const { page, troubles } = await openBattlePage();
    const fingers = await fingersOn(page);
    await startBattle(page);
    const view = () => page.evaluate(() => orvaneRiVoDesign?.getView());
    // It makes room while goals are chosen.
    await page.waitForSelector('.rotation-upper', { state: 'visible' });
    // Measured once, before anything moves: both the swipe and the expected new place are reckoned
    // from here.
    const zone = await middleOf(page, '.rotation-upper');
    await fingers.swipe('.rotation-upper', { x: zone.x + 60, y: zone.y - 100 });
    await expect.poll(async () => (await view())?.projection).toBe('perspective');
    const turned = await view();
    expect(turned?.pitch).toBeLessThan(80);

    await fingers.carry('.rotation-upper', { x: 90, y: -40 });
    const moved = { x: zone.x + 90, y: zone.y - 40 };
    expect(distance(await middleOf(page, '.rotation-upper'), moved)).toBeLessThan(2);
    // The yaw must be exactly as before, since a long press moves the zone and must not turn the
    // view along with it.
    expect((await view())?.yaw).toBe(turned?.yaw);

    // After an order nobody sees it, and whoever taps there means the map.
    const isClean = () => page.evaluate(() => document.body.classList.contains('clean-screen'));
    await page.evaluate(() => document.querySelector<HTMLElement>('[data-option="侦察"]')?.click());
    expect(await isClean()).toBe(true);
    await expect
      .poll(async () => {
        // The tap is repeated until the page has an element of this class; until then the answer
        // is null, which is not truthy.
        await fingers.tap({ x: 300, y: 200 });
        return page.$('.command-clean-ready');
      })
      .toBeTruthy();
    await fingers.tap(moved);
    await expect.poll(isClean).toBe(false);

    await page.reload();
    // The reload discards every object of the old page, so the controls must exist again before
    // the zone is measured.
    await page.waitForFunction(() => OrvaneRiVoMobile?.actions);
    expect(distance(await middleOf(page, '.rotation-upper'), moved)).toBeLessThan(2);
    expect(troubles).toEqual([]);
  });
});

describe('a large touch screen, which has the controls of a desktop', () => {
  const openBattlePage = battlePages({ device: { viewport: { width: 1600, height: 900 }, hasTouch: true } });

  test('brings them back after an order with a tap that presses none of them', async () => {
    const { page, troubles } = await openBattlePage();
    const fingers = await fingersOn(page);
    await startBattle(page);
    // Taken before the order, because the order hides the controls and the last tap has to land
    // where this button was.
    const arrow = await middleOf(page, '[data-signal="arrow"]');
    await fingers.tap('[data-signal="target"]');
    await fingers.tap({ x: 600, y: 400 });
    expect(await showsControls(page)).toBe(false);
    await fingers.tap(arrow);
    expect(await showsControls(page)).toBe(true);
    expect(troubles).toEqual([]);
  });
});
