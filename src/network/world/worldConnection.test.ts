import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { fakeDocument } from '../../session/testing/testPage';
import { leaveBattle, suspend } from './leaveBattle';
import { goToBackground, returnToPage } from './pageAbsence';
import { sendCommand } from './sendCommand';
import { RequestFailure } from './serviceRequests';
import { sessionTable } from './sessionTable';
import { connectedSession, type FarEnd, type TestSession, welcome } from './testing/testSession';
import { retryNow, wakeConnection } from './worldConnection';
import type { WorldSession } from './worldSession';

let world: TestSession;

beforeEach(() => {
  fakeDocument();
  vi.spyOn(console, 'error').mockImplementation(() => {});
  world = connectedSession();
});

afterEach(() => {
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

const commands = ({ sent }: FarEnd) =>
  sent.filter(({ type }) => type !== 'battle.ping').map(({ type, sequence }) => `${type} ${sequence}`);

/** Something is heard, so that the line counts as good. */
const stayAlive = async (ms: number) => {
  for (let left = ms; left > 0; left -= 1000) {
    world.line().heard(1);
    await world.pass(Math.min(left, 1000));
  }
};

test('a lost line is found again, and only what the battle has not heard is said once more', async () => {
  const { session, pass, lines, panel } = world;
  for (const type of ['battle.regroup', 'battle.recon', 'battle.rocket']) sendCommand(session, { type });
  await pass(200);
  lines[0].packet({ type: 'battle.ack', sequence: 1 });
  lines[0].closed(1006, '');
  expect(panel.at(-1)).toMatch(/^连接中断。.*正在自动重连。$/);
  expect(sendCommand(session, { type: 'battle.surrender' })).toBe(false);
  await pass(1450);
  expect(lines.length).toBe(1);
  await pass(50);
  expect(panel.at(-1)).toMatch(/^正在重连（第1次）/);
  welcome(lines[1], 2);
  await pass(200);
  expect(commands(lines[1])).toEqual(['battle.rocket 3']);
  expect(panel.at(-1)).toBe('');
});

test.each<[string, string, () => unknown]>([
  ['has been silent', '战局同步中断，正在恢复连接。', () => world.pass(22_000)],
  ['brings what can not be read', '同步数据不完整，正在重新获取当前战局。', () => world.line().damaged('')],
  [
    'brings a battle that can not be shown',
    '战局数据应用失败，正在重新获取当前战局。',
    () => {
      world.bridge.snapshot.mockImplementation(() => {
        throw new Error('No actors');
      });
      world.line().packet({ type: 'battle.snapshot', state: {} });
    },
  ],
  [
    'never greets',
    '服务器未完成连接，正在重新获取当前战局。',
    async () => {
      world.line().closed(1006, '');
      await world.pass(1500);
      await stayAlive(12_000);
    },
  ],
])('a line that %s is given up for another one', async (_, text, goWrong) => {
  await goWrong();
  const given = world.line();
  await world.pass(50);
  expect(given.code).toBe(4000);
  expect(world.panel).toContain(text);
  expect(world.session.diagnostics.map(({ detail }) => detail)).toContain(text);
  await world.pass(1500);
  expect(world.line()).not.toBe(given);
});

test.each([
  [4001, '战局已在另一个窗口中继续。点“重试连接”可在此窗口接着打。'],
  [4002, '战局已关闭，请返回大厅。'],
  [1008, '服务器断开了连接。点“重试连接”可回到战局。'],
])('after the code %i the page comes back only when its player wants to', async (code, text) => {
  const { session, pass, lines, panel } = world;
  lines[0].closed(code, '');
  wakeConnection(session);
  await pass(20_000);
  expect([lines.length, panel.at(-1)]).toEqual([1, text]);
  expect(session.address.clear).toHaveBeenCalledTimes(code === 4002 ? 1 : 0);
  retryNow(session);
  await pass(50);
  expect(lines.length).toBe(2);
});

test.each([
  ['the next battle of a room is entered at once, and hears no order for the last one', 4003, 50, 0],
  ['a server that has started anew gets the orders that it has not confirmed', 1012, 1550, 1],
])('%s', async (_, code, wait, orders) => {
  const { session, pass, lines } = world;
  sendCommand(session, { type: 'battle.surrender' });
  await pass(50);
  lines[0].closed(code, '');
  await pass(wait);
  welcome(lines[1]);
  await pass(50);
  expect(commands(lines[1])).toHaveLength(orders);
});

test('the longer a server is gone, the more rarely it is asked; once it refuses, no more', async () => {
  const { session, pass, request, panel } = world;
  const asked: number[] = [];
  request.mockImplementation(async () => {
    asked.push(session.clock.now());
    if (asked.length < 9) throw new RequestFailure('网络连接失败', true);
    throw new RequestFailure('这场战局已不在服务器上', false, 409);
  });
  const lostAt = session.clock.now();
  world.line().closed(1006, '');
  await pass(100_000);
  const waits = asked.map((at, i) => at - (asked[i - 1] ?? lostAt));
  expect(waits).toEqual([1500, 1500, 3000, 4500, 6000, 7500, 9000, 10_000, 10_000]);
  expect(panel.at(-1)).toBe('这场战局已不在服务器上。请检查网络，或返回大厅查看房间状态。');
});

test('a player who looks elsewhere comes back into the same battle, with his last orders', async () => {
  const { session, pass, lines } = world;
  sendCommand(session, { type: 'battle.regroup' });
  sendCommand(session, { type: 'battle.recon' });
  world.hidden = true;
  goToBackground(session);
  expect(lines[0].open).toBe(false);
  await pass(60_000);
  expect(lines.length).toBe(1);
  world.hidden = false;
  returnToPage(session);
  await pass(50);
  welcome(lines[1], 1);
  await pass(50);
  expect(commands(lines[1])).toEqual(['battle.recon 2']);
});

test('whoever has left a battle is not drawn back into it by a late answer', async () => {
  const { session, pass, request, lines } = world;
  request.mockImplementation(() => new Promise((resolve) => session.clock.after(3000, () => resolve({}))));
  lines[0].closed(1006, '');
  await pass(2000);
  leaveBattle(session);
  await pass(20_000);
  expect([lines.length, session.access]).toEqual([1, null]);
});

test.each([
  ['leaves the battle for good', leaveBattle, 4004],
  ['goes to the rooms, closes the page or loads it anew', suspend, null],
  ['looks elsewhere', goToBackground, null],
])('a player who %s closes his line with the code %s', (_, go, code) => {
  go(world.session);
  expect(world.lines).toMatchObject([{ open: false, code }]);
});

test.each([
  ['looks elsewhere', (session: WorldSession) => goToBackground(session), false],
  ['closes his page', (session: WorldSession) => goToBackground(session, true), true],
  ['leaves the game', (session: WorldSession) => void sessionTable(session, () => {}).suspend(true), true],
])('the lobby hears of a player who %s whether his page is still there', (_, go, closed) => {
  const heard = vi.fn(async (_url: string, _request: { body: string }) => new Response());
  vi.stubGlobal('fetch', heard);
  go(world.session);
  expect(JSON.parse(heard.mock.lastCall?.[1].body ?? '')).toMatchObject({ away: true, closed });
});

test('a page that was asleep asks a young line for a sign of life, and gives an old one up', async () => {
  const { session, pass, lines } = world;
  await stayAlive(1000);
  const sent = lines[0].sent.length;
  wakeConnection(session);
  expect(lines[0].sent.slice(sent)).toEqual([{ type: 'battle.ping', at: session.clock.now() }]);
  await pass(12_050);
  wakeConnection(session);
  expect(lines[0].code).toBe(4000);
});

test.each([
  ['who watches', { type: 'battle.order' }, '观战中，不能下达作战指令', { spectator: true }, null],
  ['before his first target', { type: 'battle.order' }, '请先点击地图布置首次出兵目的地', {}, {}],
  ['who is cut off', { type: 'battle.deploy' }, '等待服务器连接或上一条指令确认', {}, null],
])('a player %s hears why his order is not sent', (_, command, text, access, networkOpening) => {
  const { session, status } = world;
  Object.assign(session.access ?? {}, access);
  world.line().packet({ type: 'battle.snapshot', state: { networkOpening } });
  if (command.type === 'battle.deploy') world.line().open = false;
  expect(sendCommand(session, command)).toBe(false);
  expect(status.at(-1)).toBe(text);
});
