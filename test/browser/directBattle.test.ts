/*
 * Lets two players, each in a browser profile of his own, meet in rooms that their devices link
 * directly, and follows them through joining, talking, losing the link, resuming and leaving. The
 * pages reach one server under two host names. The tests act on one page and poll the other,
 * because news takes its time to cross. The helpers bring both players to the same room, by copied
 * texts, by a code or by a click on a seat, and `expectTogether` settles that they have arrived.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { openDialogs, phase } from './battlePage';
import { launchChromium, type OpenedPage, openPage } from './chromium';
import { servedGame } from './servedGame';

/** Pages of one machine find each other also without a network, and hear a voice that nobody speaks. */
const FLAGS = [
  '--allow-loopback-in-peer-connection',
  '--use-fake-device-for-media-stream',
  '--use-fake-ui-for-media-stream',
];

/**
 * The flags belong to the whole browser and can only be given at its launch, so this file brings
 * its own launch function.
 */
const game = servedGame(() => launchChromium({ flags: FLAGS }));

/** Lets a test cut the lines of a page. */
function keepLinks(): void {
  // The original class is taken before the window gets the new one, so the subclass extends the
  // browser's own and not itself.
  const { RTCPeerConnection: Connection } = window;
  const links: RTCPeerConnection[] = [];
  window.RTCPeerConnection = class extends Connection {
    constructor(configuration?: RTCConfiguration) {
      super(configuration);
      // Every connection is kept, also those that have long ended: closing one twice does no harm.
      // After a reload the script runs again and starts with an empty list.
      links.push(this);
    }
  };
  Object.assign(window, {
    cutLinks() {
      for (const link of links) link.close();
    },
  });
}

/** A player among the rooms of other devices. */
async function openPlayer(host: string, name: string): Promise<OpenedPage> {
  const address = `http://${host}:${game.port}/offline/game/?direct=1`;
  const opened = await openPage(game.browser, address, keepLinks, { permissions: ['microphone'] });
  await opened.page.click('#launchDeployment');
  await opened.page.fill('#playerName', name);
  // The name is typed first, so that the rooms are entered under it.
  await openRooms(opened.page);
  return opened;
}

async function openRooms(page: Page): Promise<void> {
  await page.waitForFunction(() => OrvDirectGame?.direct);
  // `void` keeps the promise from being returned. Otherwise evaluate would wait until it settles.
  await page.evaluate(() => void OrvDirectGame?.api?.open('direct'));
}

const text = (page: Page, selector: string) => page.textContent(selector);
const room = '.home-room-slot';
const act = (page: Page, action: string) => page.click(`[data-direct-action="${action}"]`);
/**
 * Without a game on the page this gives 0, so a poll for a greater number simply goes on.
 */
const seconds = (page: Page) => page.evaluate(() => orvaneRiVoDesign?.getState().elapsed ?? 0);

async function expectTogether(ann: Page, ben: Page): Promise<void> {
  // Both pages are asked for both players: one side alone could already show a guest whose own
  // page has not arrived yet.
  for (const page of [ann, ben]) {
    await expect.poll(() => text(page, `${room} .left-team`)).toContain('阿明');
    await expect.poll(() => text(page, `${room} .right-team`)).toContain('小红');
  }
}

async function copyTexts(ann: Page, ben: Page): Promise<void> {
  const field = '.manual-dialog textarea';
  for (const page of [ann, ben]) {
    await act(page, 'more');
    await act(page, 'manual');
  }
  // Pressed before any answer is pasted, this brings the notice of a renewed invitation. Waiting
  // for it keeps the next click from coming too early.
  await ann.click('.manual-dialog .accept');
  await expect.poll(() => text(ann, '.manual-dialog .dialog-status')).toContain('邀请已更新');
  await ann.click('.manual-dialog .invite');
  // The texts appear only when the browser has prepared them, hence the polls. The order is fixed:
  // Ann's offer goes to Ben, his answer comes back to her, and her second press on accept
  // completes the link.
  await expect.poll(() => ann.inputValue(field)).toContain('"offer"');
  await ben.fill(field, await ann.inputValue(field));
  await ben.click('.manual-dialog .reply');
  await expect.poll(() => ben.inputValue(field)).toContain('"answer"');
  await ann.fill(field, await ben.inputValue(field));
  await ann.click('.manual-dialog .accept');
  await ben.click('.manual-dialog .close');
}

test('two players join by copied texts, talk, lose their link, and go on with the same battle to its end', async () => {
  const { page: ann, troubles } = await openPlayer('127.0.0.1', '阿明');
  const { page: ben, troubles: others } = await openPlayer('second.localhost', '小红');
  await copyTexts(ann, ben);
  await expectTogether(ann, ben);
  for (const page of [ann, ben]) await page.click('#gameVoiceToolbar .panel-microphone');
  for (const page of [ann, ben]) {
    await expect.poll(() => text(page, '#gameVoiceToolbar .panel-microphone')).toContain('通话 1');
  }

  // Ben leaves his account panel open on purpose: the start of the battle has to close it, as the
  // check for open dialogs shows.
  await ben.click('.panel-account');
  await act(ann, 'start');
  for (const page of [ann, ben]) await expect.poll(() => seconds(page)).toBeGreaterThan(1);
  expect(await openDialogs(ben)).toEqual([]);
  // Whoever speaks goes on speaking in the battle.
  expect(await text(ben, '#teamVoiceButton')).toContain('通话 1');
  // Only Ben's page cuts its connections, but both players have to be told. The cast is needed
  // because `keepLinks` adds the function while the page runs.
  await ben.evaluate(() => (window as unknown as { cutLinks(): void }).cutLinks());
  for (const page of [ann, ben]) {
    await expect.poll(() => text(page, '#battleNotices')).toContain('直连已断开');
  }
  // Remembered for later: Ben's page forgets the battle with its reload, and has to come past this
  // time after the resumption.
  const reached = await seconds(ann);

  // One of them has even closed the game meanwhile.
  await ben.reload();
  await openRooms(ben);
  await ann.click('#returnLobby');
  // Ben returns through the row in the list of rooms. The copied texts are not needed a second
  // time.
  await ben.click('.direct-room-row .room-actions [data-direct-join]');
  await expectTogether(ann, ben);
  // The next seat is being offered: until then the room takes no other wish.
  await ann.waitForFunction(() => document.querySelector('[data-direct-action="start"]:enabled'));
  await act(ann, 'resume');
  await expect.poll(() => seconds(ben)).toBeGreaterThan(reached);

  await ben.click('#surrenderGame');
  await ben.click('#confirmMatchAction');
  await expect.poll(() => text(ann, '#resultTitle')).toBe('胜利了');
  await expect.poll(() => text(ben, '#resultTitle')).toBe('再接再厉');
  // For a moment he is asked to wait, until all have the end of the battle: then he presses again.
  const pressRematch = () =>
    ann.evaluate(() => document.querySelector<HTMLElement>('#resultDialog[open] #rematch')?.click());
  await expect.poll(() => pressRematch().then(() => phase(ann))).toBe('running');
  await expect.poll(() => phase(ben)).toBe('running');
  for (const page of [ann, ben]) await expect.poll(() => seconds(page)).toBeGreaterThan(0);
  expect([...troubles, ...others]).toEqual([]);
});

test('friends go from the rooms of the server to those nearby, and back', async () => {
  // Promise.all keeps the order of the hosts, so Ann is the first page even if Ben's is ready
  // sooner.
  const [ann, ben] = await Promise.all(
    ['127.0.0.1', 'second.localhost'].map(async (host, index) => {
      const { page } = await openPage(game.browser, `http://${host}:${game.port}/offline/game/`);
      await page.click('#launchDeployment');
      await page.fill('#playerName', ['阿明', '小红'][index]);
      await page.click('#worldBattleButton');
      return page;
    }),
  );
  // The seat is sought in the row with Ann's name, and slot 3 stands in the right team. The same
  // selector serves again at the end, when Ben returns.
  const seat = '.world-rooms .room-row:has-text("阿明的房间") [data-slot="3"]';
  await ben.click(seat);
  await expect.poll(() => text(ann, `${room} .right-team`)).toContain('小红');

  // She goes first, though somebody sits in her room. He leaves it on his way.
  await ann.click('[data-source-filter="direct"]');
  await ben.click('.deployment-back');
  await ben.click('#nearbyBattleButton');
  await ben.click('.direct-room-row:has-text("阿明") [data-direct-slot="3"]');
  await expectTogether(ann, ben);

  // A press on 世界之战 costs nobody his company. Without any it leads to the same rooms from everywhere.
  await ben.evaluate(() => document.getElementById('networkEntry')?.click());
  await expect.poll(() => text(ben, '.identity-bar .lobby-notice')).toBe('请先离开当前房间再切换');
  await expectTogether(ann, ben);
  await act(ben, 'leave');
  await ben.click('[data-source-filter="world"]');
  await ann.click('.deployment-back');
  await ann.click('#worldBattleButton');
  // The click waits until the seat exists and is enabled, which it need not be as soon as Ann has
  // entered.
  await ben.click(`${seat}:enabled`);
  await expect.poll(() => text(ann, `${room} .right-team`)).toContain('小红');
});

test('a code brings two players together, and whoever is left alone in his room fights the computer', async () => {
  const { page: ann } = await openPlayer('127.0.0.1', '阿明');
  const { page: ben } = await openPlayer('second.localhost', '小红');
  for (const page of [ann, ben]) {
    await page.evaluate(() => void OrvDirectGame?.api?.open('world'));
    await act(page, 'more');
    await act(page, 'pair');
  }
  await ann.click('.code-dialog .make-code');
  await expect.poll(() => text(ann, '.code-dialog .dialog-status')).toMatch(/^[0-9A-F]{14}/);
  // The status line begins with the code of fourteen hexadecimal digits. What follows the first
  // space is cut off.
  const [code] = (await text(ann, '.code-dialog .dialog-status'))?.split(' ') ?? [];
  await ben.fill('.code-dialog .pair-code', code);
  await ben.click('.code-dialog .join-code');
  await expectTogether(ann, ben);
  // Ben's page vanishes without a press on leave, so Ann's room has to notice by itself that he is
  // gone.
  await ben.close();
  await expect.poll(() => text(ann, `${room} .right-team`)).not.toContain('小红');
  await expect.poll(() => text(ann, `${room} .room-state`)).toBe('等待加入');
  await act(ann, 'solo');
  await expect.poll(() => phase(ann)).toBe('targeting');
  expect(await openDialogs(ann)).toEqual([]);
});
