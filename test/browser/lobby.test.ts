/*
 * Takes players through the rooms of the server: they meet, write, fight, return, visit each
 * other's trophies and speak. Each player is a page in its own browser profile, and what one does
 * is awaited on the other with polls. Tests that need 3D or sound launch a browser of their own,
 * and close it themselves in a finally block, because the shared hooks know only the common one.
 * One test mixes invented records into the server's answers to see how the page bears them.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { HOSTILE_ROOMS } from '../../src/lobby/testing/hostileRecords';
import { openDialogs, phase } from './battlePage';
import { launchChromium, type OpenedPage, openPage } from './chromium';
import { servedGame } from './servedGame';

const game = servedGame();

/** A player with a name who looks at the choices before a battle. */
async function openPlayer(host: string, name: string): Promise<OpenedPage> {
  const address = `http://${host}:${game.port}/offline/game/`;
  const opened = await openPage(game.browser, address, undefined, {
    viewport: { width: 1024, height: 640 },
  });
  await opened.page.click('#launchDeployment');
  await opened.page.fill('#playerName', name);
  return opened;
}

const enter = (page: Page) => page.click('#worldBattleButton');
const home = '.home-room-slot';
/**
 * The name must fit exactly, so a room whose name merely contains this one is not taken for it.
 */
const roomOf = (name: string) => `.world-rooms .room-row:has(b bdi:text-is("${name}的房间"))`;
const text = (page: Page, selector: string) => page.textContent(selector);

test('two players find each other, choose, write, fight, return and fight again', async () => {
  const { page: ann, troubles } = await openPlayer('127.0.0.1', '阿明');
  // The handle points to this very element. If the list is painted anew while Ben arrives, the
  // element leaves the document, and the check below notices it.
  const microphone = await ann.waitForSelector('#deploymentDialog .panel-microphone .icon');
  const { page: ben, troubles: others } = await openPlayer('second.localhost', '小红');
  // A button that is painted anew loses the finger on it.
  expect(await microphone.evaluate(({ isConnected }) => isConnected)).toBe(true);
  await ann.click('[data-map="snow"]');
  await enter(ann);
  await enter(ben);
  await expect.poll(() => text(ben, `${roomOf('阿明')} .map`)).toBe('雪原');
  // His cursor stands in his name while the other one sits down.
  await ann.click(`${home} .own-player-name`);
  await ben.click(`${roomOf('阿明')} [data-slot="3"]`);
  await expect.poll(() => text(ann, `${home} .right-team`)).toContain('小红');

  await ben.fill('.lobby-chat .chat-input', '<b>准备好了</b>');
  await ben.keyboard.press('Enter');
  // The tags must arrive as text. If the page read them as markup, the paragraph would contain
  // only the words between them.
  await expect.poll(() => text(ann, '.lobby-chat .chat-message p')).toBe('<b>准备好了</b>');
  await ann.click('.lobby-chat .reply');
  expect(await ann.inputValue('.lobby-chat .chat-input')).toBe('@小红 ');

  // Nothing that a guest reads meanwhile stays over the battle, and whoever closes it is among the rooms.
  await ben.click('#gameLobbyDialog .panel-hosted');
  await ben.click('[data-close-dialog="delegatedDialog"]');
  expect(await openDialogs(ben)).toEqual(['gameLobbyDialog']);
  // The panel is opened a second time so that it is there when the battle begins, which has to
  // close it.
  await ben.click('#gameLobbyDialog .panel-hosted');
  await ann.click(`${home} [data-start]`);
  for (const page of [ann, ben]) await expect.poll(() => openDialogs(page)).toEqual([]);
  const elapsed = () => ben.evaluate(() => orvaneRiVoDesign?.getState().elapsed);
  await expect.poll(elapsed).toBeGreaterThan(0.5);

  // Ann goes to the rooms while the battle runs on. Her room shows that it is being fought, and
  // its button takes her back into the same battle.
  await ann.click('#returnLobby');
  await expect.poll(() => text(ann, `${home} .room-state`)).toBe('作战中');
  await ann.click(`${home} [data-battle]`);
  await expect.poll(() => openDialogs(ann)).toEqual([]);
  await expect.poll(() => phase(ann)).toBe('running');
  await ann.click('#newGame');
  await ann.click('#hostMatchAction');
  // Now the host has a panel open over the rooms while her battle waits. It has to vanish as soon
  // as the connection is ready.
  await ann.click('#gameLobbyDialog .panel-hosted');
  await expect.poll(() => ann.evaluate(() => OrvDirectGame?.api?.ready)).toBe(true);
  await expect.poll(() => openDialogs(ann)).toEqual([]);

  await ben.click('#surrenderGame');
  await ben.click('#confirmMatchAction');
  await expect.poll(() => text(ann, '#resultTitle')).toBe('胜利了');
  await expect.poll(() => openDialogs(ben)).toEqual(['resultDialog']);
  // The new battle needs the press of both: the dialogs are expected to close only after the
  // second.
  await ann.click('#rematch');
  await ben.click('#rematch');
  for (const page of [ann, ben]) await expect.poll(() => openDialogs(page)).toEqual([]);

  await expect.poll(elapsed).toBeGreaterThan(0.5);
  await ben.click('#surrenderGame');
  await ben.click('#confirmMatchAction');
  // This time they part: Ann goes back to her room and starts from there, while Ben still has the
  // result before him.
  await ann.click('#restartMatch');
  await ben.click('#observeMatch');
  await ann.click(`${home} [data-start]`);
  // He still reads how the last one ended, and is taken along.
  await expect.poll(() => phase(ben)).toBe('running');
  expect(await ben.isVisible('#commandPanel')).toBe(true);
  expect([...troubles, ...others]).toEqual([]);
});

test('rooms of strangers run no code, keep to their place, and leave the others to be found', async () => {
  const { page, troubles } = await openPlayer('127.0.0.1', '小兰');
  await openPlayer('127.0.0.1', '阿华');
  // The route below reads this variable anew for each answer. At first the request has already run
  // out, and when ten minutes are added later, the next answer brings it back to life.
  let end = Date.now();
  await page.route('**/api/lobby/rooms', async (route) => {
    const answer = await route.fetch();
    const state = await answer.json();
    // The quote in the id, the slash and dots in the room and the name of 500 characters each try
    // another place: a selector, an address and the layout.
    const requests = [{ id: 'r"', room: 'x/..', name: '长'.repeat(500), slot: 3, expires_at: end }];
    // The fields are spread last, so a record that has an id of its own keeps it. The others get
    // one with a quote and a bracket in it.
    const strangers = HOSTILE_ROOMS.map(([, fields], index) => ({ id: `bad"] ${index}`, ...fields }));
    await route.fulfill({
      response: answer,
      json: { ...state, requests, rooms: [...strangers, 5, ...state.rooms] },
    });
  });
  await page.route('**/ping', (route) => route.fulfill({ json: { kind: 'lobby' } }));
  await enter(page);
  const cards = page.locator('.world-rooms .room-row');
  await expect.poll(() => cards.count()).toBeGreaterThan(HOSTILE_ROOMS.length);
  // Collects the texts of cards taller than 230 pixels, and at the end by how much the column is
  // too wide. A single 0 therefore means that no card is too tall and nothing sticks out sideways.
  const crooked = await cards.evaluateAll((rows) => {
    const [column] = document.getElementsByClassName('world-column');
    const tall = rows.filter((row) => row.clientHeight > 230).map((row) => row.textContent);
    return [...tall, column.scrollWidth - column.clientWidth];
  });
  expect(crooked).toEqual([0]);
  // The request had run out, and gets a new end.
  end += 600_000;
  // The wait begins before the click, so the request cannot slip by. The room "x/.." must be
  // encoded as "x%2F..", or its slash would lead to another path.
  const vote = page.waitForRequest('**/rooms/x%2F../vote');
  await page.click('[title="同意加入"]');
  expect((await vote).postDataJSON()).toEqual({ id: 'r"', approve: true });
  // The altered answers still contain the request, so the page itself has to keep away what has
  // been voted on.
  await expect.poll(() => page.locator('.join-request').count()).toBe(0);

  await page.fill('.room-search', '阿华');
  await expect.poll(() => page.locator('.world-rooms .room-row:visible').count()).toBe(1);
  await page.click(`${roomOf('阿华')} [data-slot="4"]`);
  await expect.poll(() => text(page, `${roomOf('阿华')} .mine`)).toContain('小兰');
  expect(await page.evaluate(() => 'hacked' in globalThis)).toBe(false);
  // Answers may still be on their way when the test ends. Their handlers are taken off first, and
  // errors from those still running are ignored.
  await page.unrouteAll({ behavior: 'ignoreErrors' });
  expect(troubles).toEqual([]);
});

test('a player arranges his trophies, and others look at them', async () => {
  const painter = await launchChromium({ threeD: true });
  try {
    // Only the room is drawn in 3D: the battlefield would keep the machine busy.
    const flatMap = () => {
      // The browser's own function is taken before it is replaced, because the replacement calls
      // it for every other canvas.
      const { getContext } = HTMLCanvasElement.prototype;
      const onlyRooms = function (this: HTMLCanvasElement, kind: string, ...rest: unknown[]) {
        // The start of the name covers webgl and webgl2 alike. Null is what a browser returns for
        // a kind of drawing that it lacks, so the battle falls back to its flat map.
        const isBattle = this.id === 'sceneCanvas' && kind.startsWith('webgl');
        return isBattle ? null : Reflect.apply(getContext, this, [kind, ...rest]);
      };
      Object.assign(HTMLCanvasElement.prototype, { getContext: onlyRooms });
    };
    const address = `http://127.0.0.1:${game.port}/offline/game/`;
    const { page: owner } = await openPage(painter, address, flatMap);
    await owner.click('#launchDeployment');
    await owner.fill('#playerName', '主人');
    await enter(owner);
    await owner.click(`${home} [data-space]`);
    await owner.click('.orv-personal-space .add-cell');
    await owner.selectOption('.orv-personal-space [data-property="item"]', 'starter-paint');
    await owner.click('.orv-personal-space .save-space');
    // The visitor comes only after the server has confirmed the trophies, otherwise he might look
    // at a room that is still empty.
    await expect.poll(() => text(owner, '.orv-personal-space .dialog-status')).toBe('已保存');

    const { page: visitor, troubles } = await openPage(painter, address, flatMap);
    await visitor.click('#launchDeployment');
    await enter(visitor);
    await visitor.click(`${roomOf('主人')} [data-space]`);
    await visitor.selectOption('.orv-personal-space .cell-list', { label: '3' });
    expect(await visitor.inputValue('.orv-personal-space [data-property="item"]')).toBe('starter-paint');
    // The visitor sees the same form as the owner, but has no way to save it.
    expect(await visitor.isDisabled('.orv-personal-space .save-space')).toBe(true);
    await visitor.keyboard.press('Escape');
    await expect.poll(() => visitor.locator('.orv-personal-space').count()).toBe(0);
    expect(troubles).toEqual([]);
  } finally {
    await painter.close();
  }
});

/** A microphone that beeps, and pages that may talk to each other on a machine without a network. */
const BEEPING = [
  '--use-fake-device-for-media-stream',
  '--use-fake-ui-for-media-stream',
  '--allow-loopback-in-peer-connection',
  '--autoplay-policy=no-user-gesture-required',
];

test('devices find each other by a public invitation and by a code', async () => {
  const connected = await launchChromium({ flags: BEEPING });
  try {
    const device = { permissions: ['microphone'], viewport: { width: 1024, height: 640 } };
    const [host, guest] = await Promise.all(
      ['房主', '来客'].map(async (name) => {
        const address = `http://127.0.0.1:${game.port}/offline/game/?direct=1`;
        const { page } = await openPage(connected, address, undefined, device);
        await page.waitForFunction(() => OrvDirectGame?.direct);
        await page.click('#launchDeployment');
        await page.fill('#playerName', name);
        await page.evaluate(() => void OrvDirectGame?.api?.open('world'));
        return page;
      }),
    );
    const act = (page: Page, name: string) => page.click(`[data-direct-action="${name}"]:not(:disabled)`);
    // Here the guest needs no code: the host's room stands in his list, and slot 4 belongs to the
    // right team.
    await guest.click('.direct-room-row:has-text("房主") [data-direct-slot="4"]');
    await expect.poll(() => text(host, `${home} .right-team`)).toContain('来客');
    const checked = '平台已核对 · 房主 · 见习预备役 · 0 局 0 胜';
    await expect.poll(() => text(guest, '.identity-bar .lobby-notice')).toBe(checked);
    // He leaves again, so that the same room can be reached a second time by the code alone.
    await act(guest, 'leave');

    for (const page of [host, guest]) {
      await act(page, 'more');
      await act(page, 'pair');
    }
    await host.click('.make-code');
    // Gives the part before the first space. While there is no text it is empty, does not fit the
    // pattern, and the poll goes on.
    const code = async () => (await text(host, '.code-dialog .dialog-status'))?.split(' ')[0] ?? '';
    await expect.poll(code).toMatch(/^[0-9A-F]{14}$/);
    // The code is shown in capitals and typed in small letters: both have to lead to the room.
    await guest.fill('.pair-code', (await code()).toLowerCase());
    await guest.click('.join-code');
    await expect.poll(() => text(host, `${home} .right-team`)).toContain('来客');
  } finally {
    await connected.close();
  }
});

/** The loudest that comes from a teammate within two seconds; 1 for a beep. */
const loudness = (page: Page) =>
  page.evaluate(async () => {
    const audio = document.querySelector<HTMLAudioElement>('.lobby-audio audio');
    // Without a teammate's sound there is no element or no stream, and that counts as silence.
    if (!(audio?.srcObject instanceof MediaStream)) return 0;
    const context = new AudioContext();
    const analyser = context.createAnalyser();
    // The analyser only listens and is not connected to any output.
    context.createMediaStreamSource(audio.srcObject).connect(analyser);
    const wave = new Float32Array(analyser.fftSize);
    let most = 0;
    // A hundred looks, 20 milliseconds apart, make two seconds. By default the analyser holds 2048
    // samples, about 43 milliseconds at 48 kHz, so one look overlaps the next and a short beep is
    // not missed.
    for (let look = 0; look < 100; look++) {
      await new Promise((resolve) => setTimeout(resolve, 20));
      analyser.getFloatTimeDomainData(wave);
      most = Math.max(most, ...wave);
    }
    await context.close();
    // Rounding turns a peak of 0.8 into 1 and a faint noise of 0.1 into 0, so the tests can
    // compare with whole numbers.
    return Math.round(most);
  });

test('teammates hear each other, also on a phone, whoever called and whenever he switched his microphone on', async () => {
  const talker = await launchChromium({ flags: BEEPING });
  try {
    const permissions = ['microphone'];
    const address = `http://127.0.0.1:${game.port}/offline/game/`;
    const pages: Page[] = [];
    // The second player has a phone with a touch screen and the address of the Android app, the
    // first a desktop window. The pages are added in this order, on which the names below rely.
    for (const [name, query, device] of [
      ['左一', '', { viewport: { width: 1024, height: 640 } }],
      ['左二', '?android=1', { viewport: { width: 844, height: 390 }, isMobile: true, hasTouch: true }],
    ] as const) {
      const { page } = await openPage(talker, address + query, undefined, { permissions, ...device });
      await page.click('#launchDeployment');
      await page.fill('#playerName', name);
      await enter(page);
      pages.push(page);
    }
    const [ann, ben] = pages;
    // Slot 1 is in the left team like Ann's own seat, which makes the two teammates.
    await ben.click(`${roomOf('左一')} [data-slot="1"]`);
    await expect.poll(() => text(ann, `${home} .left-team`)).toContain('左二');
    const speak = (page: Page) => page.click('.voice-tools .panel-microphone');
    await speak(ann);
    await speak(ben);
    await expect.poll(() => loudness(ben)).toBe(1);
    // Both switch off, and silence has to follow. The next round then begins with microphones that
    // have been used before.
    await speak(ben);
    await speak(ann);
    await expect.poll(() => loudness(ben)).toBe(0);
    // Ann speaks first and Ben hears her, then Ben joins in while she is still on. So each is
    // heard once, on a connection that the other has used already.
    for (const [speaker, listener] of [
      [ann, ben],
      [ben, ann],
    ]) {
      await speak(speaker);
      await expect.poll(() => loudness(listener)).toBe(1);
    }
    // Slot 4 is in the other team. With the change of sides Ann's page has to remove his sound
    // element altogether, not just fall silent.
    await ben.click(`${roomOf('左一')} [data-slot="4"]`);
    await expect.poll(() => ann.locator('.lobby-audio audio').count()).toBe(0);
  } finally {
    await talker.close();
  }
});
