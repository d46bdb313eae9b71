/*
 * Uploads journals through a page whose service is a function here: it notes request bodies in
 * sent and takes its reply from answers, or the usual one once that queue is empty. Changes get
 * into the journal by writeJournal or by account calls such as selectPaint; the tests then look at
 * what was sent and what journal, account and uploadError hold.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { uploadJournal } from './accountUpload';
import { readJournal, writeJournal } from './journalStore';
import { PLAYER, platformPage } from './testing/testLink';

let sent: { ops: unknown[]; revision: number }[];
/** What the service answers to the next upload; the usual answer when there is nothing more. */
let answers: Response[];

beforeEach(() => {
  sent = [];
  answers = [];
});
afterEach(() => vi.useRealTimers());

const usual = (revision: number, more = {}) =>
  Response.json({ bound: true, player: PLAYER, name: '阿明', revision, data: { balance: 7 }, ...more });

const page = () =>
  platformPage(new Map(), async (_, request) => {
    sent.push(JSON.parse(String(request?.body)));
    // The request is already counted, so the first usual reply carries revision 6 and the second
    // 7.
    return answers.shift() ?? usual(5 + sent.length);
  });

// Two texts of 15,000 characters stay below the LONGEST_BATCH of 36,000, three do not. One of
// 40,000 exceeds it alone, but a batch never shrinks below one change.
test.each([
  ['twelve at a time', Array(30).fill(''), [12, 12, 6]],
  ['fewer when they are long', Array(4).fill('x'.repeat(15_000)), [2, 2]],
  ['a very long one alone', ['x'.repeat(40_000), ''], [1, 1]],
])('changes are uploaded in order, %s', async (_, texts, sizes) => {
  const link = page();
  const ops = texts.map((text, index) => ({ name: 'saveProfile', args: [text, index] }));
  // confirmBatch compares settlement ids pairwise; with none on either side they all agree, and
  // the whole batch is taken off.
  writeJournal(link.storage, PLAYER, { revision: 5, data: {}, ops, settlements: ops.map(() => ({})) });
  await uploadJournal(link);
  expect(sent.map(({ ops }) => ops.length)).toEqual(sizes);
  expect(sent.flatMap((batch) => batch.ops)).toEqual(ops);
  expect(sent.map(({ revision }) => revision)).toEqual(sizes.map((_, index) => 5 + index));
});

test('the confirmed record takes the place of the one here, but for the matches of this device', async () => {
  const link = page();
  const token = link.account.beginMatch();
  // A match that only begins is no change to upload, so this puts one into the journal.
  link.account.selectPaint(-1);
  answers = [usual(9, { adjusted: true, data: { balance: 7, nextMatch: 40, currentMatch: { key: 'x' } } })];
  await uploadJournal(link);
  expect(link.account).toMatchObject({ balance: 7, nextMatch: 1, currentMatch: { token } });
  expect(readJournal(link.storage, PLAYER)).toMatchObject({ revision: 9, ops: [], adjusted: true });
});

// In the first row the revision matches but the settlement id doesn't: no change is confirmed, and
// only the revision moves to 6. In the second, 9 is not the revision that was sent, so the answer
// is dropped.
test.each([
  ['another page has confirmed the same changes', { revision: 5, ops: [{ name: 'next', args: [] }] }, 6],
  ['the account was selected anew', { revision: 9, ops: [] }, 9],
])('an answer takes nothing away when meanwhile %s', async (_, { revision, ops }, after) => {
  const texts = new Map<string, string>();
  const link = platformPage(texts, async () => {
    const settlements = ops.map(() => ({ id: 'next' }));
    // The 'next' change left over in the first row is sent at once; this refusal ends the loop
    // before it could be confirmed.
    if (sent.push({ ops: [], revision }) > 1) return new Response(null, { status: 500 });
    writeJournal(link.storage, PLAYER, { revision, data: { balance: 9 }, ops, settlements });
    return usual(6);
  });
  link.account.selectPaint(-1);
  await uploadJournal(link);
  expect(readJournal(link.storage, PLAYER)).toMatchObject({ revision: after, data: { balance: 9 }, ops });
});

test.each([
  ['no JSON', new Response('<html>'), '账号同步失败，请重新进入大厅'],
  ['no record', Response.json({ revision: 6, data: 7 }), '账号同步失败，请重新进入大厅'],
  ['a refusal', Response.json({ error: '请重新登录此账号' }, { status: 403 }), '请重新登录此账号'],
])('after an answer that holds %s everything waits for the next upload', async (_, answer, reason) => {
  const link = page();
  answers = [answer];
  link.account.selectPaint(-1);
  await uploadJournal(link);
  expect([link.uploadError, readJournal(link.storage, PLAYER)?.ops.length]).toEqual([reason, 1]);
  await uploadJournal(link);
  expect([link.uploadError, readJournal(link.storage, PLAYER)?.ops.length]).toEqual(['', 0]);
});

test('a busy service is asked again after three seconds', async () => {
  vi.useFakeTimers();
  const link = page();
  // cloudRequest reads 425 as 'busy', the one reason for which uploadAll sets a timer, here of
  // 3000 ms.
  answers = [new Response(null, { status: 425 })];
  link.account.selectPaint(-1);
  await uploadJournal(link);
  await vi.advanceTimersByTimeAsync(2900);
  expect(sent).toHaveLength(1);
  await vi.advanceTimersByTimeAsync(200);
  expect(sent).toHaveLength(2);
});

test('words among the numbers of the policy spoil no battle', async () => {
  const link = page();
  answers = [usual(6, { access: { policy: { promotionCoins: 'many', soloPercent: 100 } } })];
  link.account.selectPaint(-1);
  await uploadJournal(link);
  const losses = { infantry: 1, vehicles: 0 };
  const victory = { outcome: 'victory', elapsed: 300, ownLosses: losses, enemyLosses: losses } as const;
  // The upload has passed the policy on to account.rules, by which these battles are scored.
  const awards = [1, 2, 3].map(() => link.account.settle(link.account.beginMatch() || '', victory));
  expect(awards).toMatchObject([{ experience: 20 }, {}, { experience: 20, reward: 100 }]);
});
