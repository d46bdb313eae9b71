/*
 * Opens the account panel and fills it in two rounds: first from the journal on this device, then
 * from the service's answer. In between the session is opened and the waiting records are
 * uploaded, so that the answer can take them into account. If one of these steps throws, its
 * message is shown and what the first round drew stays.
 */
import { countOf } from '../../rules/outsideRecord';
import { offerAccount, offerLink, offerLogin } from './accountActions';
import type { AccountAnswer, AccountReceipt } from './accountAnswer';
import type { AccountLink } from './accountLink';
import { playWith } from './accountLogin';
import { type AccountPanel, addButton, line, say, showPanel } from './accountPanel';
import { cloudRequest, ensureSession } from './accountService';
import { uploadJournal } from './accountUpload';
import { type AccountJournal, activeAccount, readJournal } from './journalStore';

/** The player's one screen for his platform account. Done when all is there that can be had. */
export async function openAccountDialog(link: AccountLink): Promise<void> {
  // A second call while the dialog stands adds nothing.
  if (document.getElementById('accountDialog')) return;
  const panel = showPanel(link);
  const journal = activeJournal(link);
  if (journal) {
    const { data, ops } = journal;
    panel.summary.textContent = `本机金币 ${countOf(data.balance)} · 待核对 ${ops.length} 项`;
  }
  // Offered before the service is asked, so that the way back is there without a connection.
  if (activeAccount(link.storage)) {
    addButton(panel, panel.actions, '返回本机旧记录', () => playWith(link));
  }
  try {
    await ensureSession(link);
    await uploadJournal(link);
    showAnswer(panel, await cloudRequest(link, { action: 'read' }));
  } catch (error) {
    say(panel, (error as Error).message);
  }
}

function showAnswer(panel: AccountPanel, answer: AccountAnswer): void {
  const { link, summary, actions } = panel;
  // Read anew, as the upload may have emptied the list that the first round counted.
  const journal = activeJournal(link);
  const waiting = journal?.ops.length ?? 0;
  summary.textContent = summaryOf(answer, journal, activeAccount(link.storage));
  // An empty text clears the line. The upload's own reason, if there is one, goes before the
  // general message.
  say(panel, waiting ? link.uploadError || '本机进度尚未上传' : '');
  const who = answer.bound
    ? `账号 ${answer.player} · ${answer.name} · 自定义解锁券 ${countOf(answer.data?.tickets)}`
    : '本机访客';
  const rest = waiting ? ` · 待上传 ${waiting} 项` : '';
  actions.append(line('p', who + rest, 'account-who selectable'));
  if (answer.receipts.length > 0) actions.append(receiptList(answer.receipts));
  if (answer.bound) offerAccount(panel, answer);
  else offerLogin(panel);
  offerLink(panel);
}

function summaryOf(answer: AccountAnswer, journal: AccountJournal | null, active: string): string {
  if (!answer.bound) return '当前使用本机记录';
  const { player, data, revision } = answer;
  const platform = `账号 ${player.slice(0, 8)} · 平台金币 ${countOf(data?.balance)} · 进度 ${revision}`;
  // If the session's account is the active one, both revisions are shown, such as 7 on the
  // platform and 5 here. Without a journal the device's is 0.
  const here = player === active ? `当前设备进度 ${journal?.revision ?? 0}` : '当前使用本机记录';
  return `${platform} · ${here}`;
}

function receiptList(receipts: readonly AccountReceipt[]): HTMLElement {
  const section = document.createElement('details');
  const texts = receipts.map(({ kind, issued, detail }) => {
    return line('p', `${new Date(issued).toLocaleString('zh-CN')} ${receiptText(kind, detail)}`);
  });
  section.append(line('summary', '最近平台核对记录'), ...texts);
  return section;
}

function receiptText(kind: unknown, detail: AccountReceipt['detail']): string {
  switch (kind) {
    case 'settlement':
      return `${detail.matched === true ? '一致' : '已调整'} +${detail.credit} 金币 · 段位 ${detail.rank}`;
    case 'ad':
      return `广告奖励 +${detail.coins} 金币`;
    case 'declined':
      return `未通过 · ${detail.operation}`;
    // An unknown kind still gets its line in the list, with the time alone.
    default:
      return '';
  }
}

function activeJournal({ storage }: AccountLink): AccountJournal | null {
  // An empty id means that no platform account is in use, so there is no journal to read.
  const active = activeAccount(storage);
  return active ? readJournal(storage, active) : null;
}
