/*
 * Lets two players connect through a short code. The host's side makes an offer, has a code opened
 * for it and polls until a guest's answer comes; the guest's side types or picks a code, fetches
 * the offer and sends an answer back. Both run inside `attempt`, which numbers them and turns
 * failures into a status line. They share one `CodeDialog`, whose `code` and `poll` say what
 * `clear` has to take back. A public list refreshes beside all this, independent of the attempts.
 */
import { failureWords } from '../../direct/client/failureWords';
import type { DirectProvider } from '../../page/handles/lobbyHandles';
import { fieldsOf, listOf } from '../../rules/outsideRecord';
import { reasonOf } from '../../rules/reasonOf';
import { part } from '../frame/lobbyFrame';
import type { Lobby } from '../lobby';
import { type Markup, markup, nameMarkup, setMarkup } from '../markup';
import { idOf, shortText } from '../outside/members';
import { confirmedPeer } from './confirmedPeer';
import { freshInvitation } from './freshInvitation';
import { openDialog } from './pairingDialog';
import { closeCode, pairRequest, textIn } from './worldAdverts';

/** One player reads a code out, the other one types it. */
interface CodeDialog {
  lobby: Lobby;
  provider: DirectProvider;
  dialog: HTMLDialogElement;
  /** The player's own, while others may use it. */
  code: string;
  /**
   * The timer for the next question about a guest. It starts only after an answer has come, so
   * polls of one code do not overlap.
   */
  poll: ReturnType<typeof setTimeout> | undefined;
  /** Rises with every attempt: what comes of an older one counts no more. */
  turn: number;
}

const CODE_ANSWER_MS = 6000;
const LIST = 5000;
const POLL = 1200;
const MOST_ROOMS = 64;

export function pairDialog(lobby: Lobby): void {
  const { directProvider: provider } = lobby;
  if (!provider) return;
  // The cleanup names two constants that are declared below it, so it must not run before both
  // lines have.
  const dialog = openDialog('code-dialog', dialogMarkup(), () => {
    clearInterval(listing);
    clear(pairing);
  });
  const pairing: CodeDialog = { lobby, provider, dialog, code: '', poll: undefined, turn: 0 };
  const listing = setInterval(() => void refreshPairList(pairing), LIST);
  part(dialog, 'make-code').addEventListener(
    'click',
    () => void attempt(pairing, () => createInvitationCode(pairing)),
  );
  dialog.querySelector('form')?.addEventListener('submit', (event) => {
    event.preventDefault();
    joinTyped(pairing);
  });
  part(dialog, 'pair-list').addEventListener('click', ({ target }) => {
    const code =
      target instanceof Element ? target.closest<HTMLElement>('[data-code]')?.dataset.code : undefined;
    // A click between the buttons finds no code. An empty one would pass here and be turned down
    // by `readCode`.
    if (code === undefined) return;
    part<HTMLInputElement>(dialog, 'pair-code').value = code;
    joinTyped(pairing);
  });
  // The interval first fires after five seconds; this call fills the list at once.
  void refreshPairList(pairing);
}

/** A code as people write it: in groups, in small letters. Nothing when it is no code. */
export function readCode(text: string): string | null {
  // For example `ab12-cd34 ef56-78` becomes `AB12CD34EF5678`, which has the 14 hexadecimal digits
  // that are asked for. One digit more or less gives null.
  const code = text.replace(/[\s-]/g, '').toUpperCase();
  return /^[0-9A-F]{14}$/.test(code) ? code : null;
}

function dialogMarkup(): Markup {
  return markup`
    <form>
      <h2>世界房间 · 玩家主机</h2>
      <p>平台仅交换地址，房主运行战局。只邀请可信玩家，保持窗口打开。公开邀请会向大厅玩家提供连接地址。</p>
      <div class="pair-list"></div>
      <label class="switch"><input type="checkbox" class="is-listed"><span>在大厅公开本次邀请</span></label>
      <button type="button" class="make-code">生成邀请码</button>
      <p class="dialog-status" role="status"></p>
      <input type="text" class="pair-code" aria-label="邀请码" placeholder="输入对方邀请码" autocomplete="off" spellcheck="false" maxlength="24">
      <footer>
        <button type="submit" class="primary join-code">加入</button>
        <button type="button" class="quiet close">关闭</button>
      </footer>
    </form>`;
}

/**
 * Handles its own failures and shows them in the list, so a failed refresh neither ends an attempt
 * nor overwrites the status line.
 */
async function refreshPairList({ lobby, dialog }: CodeDialog): Promise<void> {
  if (!dialog.open) return;
  const list = part(dialog, 'pair-list');
  try {
    const { rooms } = fieldsOf(await pairRequest(lobby, { action: 'list' }, CODE_ANSWER_MS));
    const buttons = listOf(rooms).slice(0, MOST_ROOMS).flatMap(listingMarkup);
    // `setMarkup` leaves an unchanged list alone and otherwise gives the focus back to the button
    // with the same code, so the refresh does not disturb somebody using the keyboard.
    setMarkup(list, buttons.length > 0 ? markup`${buttons}` : markup`暂无公开邀请，也可输入私人房间码`);
  } catch (failure) {
    setMarkup(list, markup`${reasonOf(failure)}`);
  }
}

function listingMarkup(value: unknown): Markup[] {
  const { code, name, rank } = fieldsOf(value);
  if (!idOf(code)) return [];
  // Only a missing rank is left out; 0 is still shown.
  const checked = rank === undefined || rank === null ? '' : ` · 已核对段位 ${shortText(idOf(rank))}`;
  return [
    markup`<button type="button" data-code="${idOf(code)}">加入 ${nameMarkup(shortText(name))}${checked}</button>`,
  ];
}

/**
 * The button stays disabled while the code waits for a guest; `attempt` frees it again after a
 * failure.
 */
async function createInvitationCode(pairing: CodeDialog): Promise<void> {
  const { lobby, provider, dialog, turn } = pairing;
  part<HTMLButtonElement>(dialog, 'make-code').disabled = true;
  const offer = await freshInvitation(provider);
  // Read after the wait for the offer, so a tick changed in the meantime still counts.
  const listed = part<HTMLInputElement>(dialog, 'is-listed').checked;
  const { code } = fieldsOf(await pairRequest(lobby, { action: 'open', offer, listed }, CODE_ANSWER_MS));
  // While the request was under way the dialog may have closed or a join may have begun. `clear`
  // could not know this code then, as `pairing.code` was not set yet, so it is closed here.
  if (!dialog.open || pairing.turn !== turn) {
    closeCode(lobby, idOf(code));
    return;
  }
  pairing.code = idOf(code);
  const status = part(dialog, 'dialog-status');
  status.classList.add('selectable');
  status.textContent = `${pairing.code} （最长 60 秒，每次邀请一人）`;
  await waitForGuest(pairing, pairing.code, offer);
}

async function waitForGuest(pairing: CodeDialog, code: string, offer: string): Promise<void> {
  const { lobby, provider, dialog } = pairing;
  // A guest's answer fits one offer only. Once the provider has another, waiting is pointless, and
  // the error makes `attempt` take the code back.
  if (!dialog.open || !lobby.options.isDirectVisible() || provider.invitation() !== offer) {
    throw new Error('邀请已更新，请重新生成');
  }
  const { answer, approved } = fieldsOf(await pairRequest(lobby, { action: 'poll', code }, CODE_ANSWER_MS));
  // `clear` empties `pairing.code`, so an answer that arrives after a join has begun is dropped
  // here.
  if (!dialog.open || pairing.code !== code) return;
  if (typeof answer !== 'string') {
    // Each later poll is an attempt of its own, because the first one has ended by the time the
    // timer fires and could no longer catch a failure.
    pairing.poll = setTimeout(() => void attempt(pairing, () => waitForGuest(pairing, code, offer)), POLL);
    return;
  }
  await provider.acceptCode(offer, answer);
  confirmedPeer(lobby, approved);
  dialog.close();
}

function joinTyped(pairing: CodeDialog): void {
  const { dialog } = pairing;
  // A second press on an invitation would break off what the first has begun.
  if (part<HTMLButtonElement>(dialog, 'join-code').disabled) return;
  const code = readCode(part<HTMLInputElement>(dialog, 'pair-code').value);
  if (code) void attempt(pairing, () => joinByCode(pairing, code));
  else say(pairing, '请输入完整邀请码');
}

async function joinByCode(pairing: CodeDialog, code: string): Promise<void> {
  const { lobby, provider, dialog } = pairing;
  // The player's own invitation ends before he becomes a guest, and its timer with it; a later
  // poll would raise `turn`, and a failure of this join would go unseen.
  clear(pairing);
  say(pairing, '正在连接…');
  setBusy(pairing, true);
  const { offer, approved } = fieldsOf(await pairRequest(lobby, { action: 'join', code }, CODE_ANSWER_MS));
  if (!dialog.open) return;
  // Handed to the provider, which calls it with the answer it has made; the code tells the service
  // whose offer is meant.
  const send = (answer: string) => pairRequest(lobby, { action: 'answer', code, answer }, CODE_ANSWER_MS);
  await provider.joinCode?.(textIn(offer), send);
  confirmedPeer(lobby, approved);
  dialog.close();
}

async function attempt(pairing: CodeDialog, step: () => Promise<void>): Promise<void> {
  // Raised before the step starts, so the step can read its own number from `pairing.turn`. If an
  // invitation has 1 and a join then gets 2, a late failure of the first finds 2 and stays silent.
  const turn = ++pairing.turn;
  try {
    await step();
  } catch (failure) {
    if (pairing.turn !== turn) return;
    clear(pairing);
    say(pairing, failureWords(failure));
    setBusy(pairing, false);
  }
}

/** Takes the player's code back. */
function clear(pairing: CodeDialog): void {
  clearTimeout(pairing.poll);
  // Does nothing when no code is open, so it may be called repeatedly.
  if (pairing.code) closeCode(pairing.lobby, pairing.code);
  pairing.code = '';
}

function say({ dialog }: CodeDialog, text: string): void {
  part(dialog, 'dialog-status').textContent = text;
}

function setBusy({ dialog }: CodeDialog, busy: boolean): void {
  // Both buttons together, since making a code and joining by one exclude each other. `joinTyped`
  // also reads this state to ignore a second press.
  for (const name of ['make-code', 'join-code']) part<HTMLButtonElement>(dialog, name).disabled = busy;
}
