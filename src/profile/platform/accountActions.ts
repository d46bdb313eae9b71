/*
 * Puts the fields and buttons for a platform account on the panel, with the requests behind them.
 * A guest gets those for signing in, an owner those for his account, and linking by code is
 * offered apart from both. Where an answer is to replace the account in use, it goes to
 * `selectAccount`; reading progress and buying a slot first upload what is still waiting.
 */
import type { AccountAnswer } from './accountAnswer';
import { rememberName, selectAccount, switchLogin } from './accountLogin';
import { type AccountPanel, addButton, addField, addRow, say } from './accountPanel';
import { cloudRequest } from './accountService';
import { uploadJournal } from './accountUpload';
import { activeAccount, readJournal } from './journalStore';
import { type PlatformPolicy, policyOf } from './platformPolicy';
import { applyName } from './playerName';
import { playRewardVideo } from './rewardVideo';

const NAME_LENGTH = 12;
const CODE_LENGTH = 32;

/** For a guest: a new account, or one that he has. */
export function offerLogin(panel: AccountPanel): void {
  const row = addRow(panel);
  const name = addField(row, '账号名', { autocomplete: 'username' });
  const password = addField(row, '密码（可留空）', { type: 'password', autocomplete: 'current-password' });
  // The fields are read at the press, not when the row is built. Both buttons share them and
  // differ in the action.
  const login = (action: string) =>
    switchLogin(panel.link, { action, name: name.value, password: password.value });
  addButton(panel, row, '新增账号', () => login('register'));
  addButton(panel, row, '登录账号', () => login('select'));
}

/** What the owner of an account can do with it. What costs or earns coins asks that this device plays with it. */
export function offerAccount(panel: AccountPanel, answer: AccountAnswer): void {
  const policy = policyOf(answer.access);
  // The session's account need not be the one in use on this device. If they differ, neither the
  // slot nor the adverts are offered.
  const isActive = answer.player === activeAccount(panel.link.storage);
  offerPassword(panel);
  if (isActive && policy.slotCoins) offerSlot(panel, answer, policy.slotCoins);
  offerName(panel, answer);
  if (isActive) offerAdverts(panel, answer, policy);
  const button = (text: string, work: () => unknown) => addButton(panel, panel.actions, text, work);
  button('读取平台进度', async () => {
    // Has to come first: if records are still waiting it throws, and the journal isn't replaced.
    await uploadEverything(panel, answer.player);
    selectAccount(panel.link, await cloudRequest(panel.link, { action: 'read' }));
  });
  button('关联另一台设备', async () => {
    const { code } = await cloudRequest(panel.link, { action: 'invite' });
    say(panel, `${code} （两分钟内有效，仅供本人另一台设备使用）`);
  });
}

/** For everybody: to play here as on another device, by the code that this one shows. */
export function offerLink(panel: AccountPanel): void {
  const row = addRow(panel);
  const code = addField(row, '本人另一台设备的关联码', { maxLength: CODE_LENGTH });
  addButton(panel, row, '登录已有账号', async () => {
    const answer = await cloudRequest(panel.link, { action: 'link', code: code.value });
    rememberName(panel.link, answer.name, answer.player);
    selectAccount(panel.link, answer);
  });
}

function offerPassword(panel: AccountPanel): void {
  const row = addRow(panel);
  const password = addField(row, '新密码（可留空）', { type: 'password', autocomplete: 'new-password' });
  addButton(panel, row, '修改密码', async () => {
    await cloudRequest(panel.link, { action: 'password', password: password.value });
    // If the request throws, this isn't reached and the field keeps what was typed.
    password.value = '';
    say(panel, '密码已更新');
  });
}

function offerSlot(panel: AccountPanel, { player, revision }: AccountAnswer, price: number): void {
  addButton(panel, panel.actions, `增加一个账号名额 · ${price}金币`, async () => {
    // Refusing ends here, before the upload and the request. The price asked is the one sent.
    if (!confirm(`使用 ${price} 金币增加一个账号名额？`)) return;
    await uploadEverything(panel, player);
    selectAccount(panel.link, await cloudRequest(panel.link, { action: 'buySlot', revision, price }));
  });
}

function offerName(panel: AccountPanel, answer: AccountAnswer): void {
  // Moves on with each rename, as `rememberName` is also given the name before: from A to B and
  // then to C, the second call passes B. It is taken from the answer, not from the field.
  let { name } = answer;
  const row = addRow(panel);
  const field = addField(row, '玩家名', { value: name, maxLength: NAME_LENGTH });
  addButton(panel, row, '保存玩家名', async () => {
    const renamed = await cloudRequest(panel.link, { action: 'rename', name: field.value });
    rememberName(panel.link, renamed.name, renamed.player, name);
    name = renamed.name;
    applyName(name);
    say(panel, '已保存，重新组房后使用新名字');
  });
}

function offerAdverts(panel: AccountPanel, answer: AccountAnswer, policy: PlatformPolicy): void {
  const host = globalThis.OrvRewardedAds;
  // Needs the advert host on the page, the policy and the service's channel together.
  if (host && policy.admob && answer.channels.admob) {
    addButton(panel, panel.actions, '观看激励视频', async () => {
      const { unit, id } = await cloudRequest(panel.link, { action: 'adClaim' });
      await host.show(unit, id);
      // Showing the video adds no coins here; the player has to read his progress later.
      say(panel, '等待广告平台核验，请稍后读取平台进度');
    });
  }
  if (policy.ads) {
    addButton(panel, panel.actions, '观看广告领取奖励', () => playRewardVideo(panel, answer, policy));
  }
}

/** What this device hasn't told the platform would be lost with the journal that is replaced. */
async function uploadEverything({ link }: AccountPanel, player: string): Promise<void> {
  await uploadJournal(link);
  // Asks the journal itself whether the upload took everything: with one record left this throws,
  // with none or without a journal it passes.
  if (readJournal(link.storage, player)?.ops.length) {
    throw new Error('仍有待核对记录，已保留。请联网后重试');
  }
}
