/*
 * Runs one battle authority in a worker and translates between its calls and the page's messages.
 * serveAuthority connects the authority's callbacks to postMessage, installs the handler and then
 * reports 'ready'. A numbered request goes through answer to its entry in REQUESTS and gets a
 * response; 'checkpoint' and 'closeAndSave' are handled apart from that and need no number. The
 * shared Worker record carries the save header from start to activate, which begins the regular
 * saves, and to save, which stores the header together with a snapshot.
 */
import { OrvaneRiVoDesignModel } from '../../battle/battleModel';
import { pack } from '../../network/wire/battlePack';
import { createEncoder } from '../../network/wire/frameEncoder';
import { type Fields, fieldsOf, isWhole } from '../../rules/outsideRecord';
import { reasonOf } from '../../rules/reasonOf';
import type { SaveHeader } from '../directRoom';
import type { DirectRules } from '../directRules';
import { openResumeStore, type ResumeStore } from '../resumeStore';
import { matchKey } from '../roomSettings';
import { type Authority, type AuthorityRoom, createAuthority, type SeatFault } from './authorityHost';
import { createBattle } from './battleSession';
import { mobileAuthorityModel } from './mobileAuthorityModel';
import type { PacketMessage } from './seatTransport';

/** The thread that the battle has for itself. */
export interface WorkerScope {
  postMessage(message: AuthorityMessage, transfer?: ArrayBuffer[]): void;
  onmessage: ((event: { data: unknown }) => void) | null;
  close(): void;
}

/** What the page hears of its battle. Every request gets one response. */
export type AuthorityMessage =
  | PacketMessage
  | { type: 'ready'; rules: DirectRules; localFrames: true }
  | { type: 'started'; rules: DirectRules }
  | { type: 'finished' }
  | { type: 'disconnected'; player: string; reason: SeatFault }
  | { type: 'saveFailed' }
  | { type: 'response'; request: number; ok: true }
  | { type: 'response'; request: unknown; ok: false; error: string }
  | { type: 'closed' };

interface Worker {
  scope: WorkerScope;
  authority: Authority;
  store: ResumeStore;
  /** Only a battle that has one is saved. */
  header: SaveHeader | null;
  /**
   * True from the start of a save until it has ended either way. A save asked for meanwhile is
   * dropped, not queued.
   */
  saving: boolean;
}

/** ms between two saves. */
const SAVE_TIME = 15_000;
/**
 * The most characters of a reason that go to the page; a parser's message may quote a long input.
 */
const ERROR_LENGTH = 200;

/** Lets a page run a shared battle in this thread. */
export function serveAuthority(scope: WorkerScope, rules: DirectRules, store = openResumeStore()): void {
  const model = mobileAuthorityModel(OrvaneRiVoDesignModel);
  const authority = createAuthority(model, createBattle, { createEncoder, pack }, rules, {
    losslessRows: true,
    sparsePoses: true,
    // The buffer is transferred, not copied: after this call it is detached in this thread and
    // cannot be read or sent again.
    send: (message) => scope.postMessage(message, [message.data]),
    started: () => scope.postMessage({ type: 'started', rules }),
    finished: () => scope.postMessage({ type: 'finished' }),
    disconnected: (player, reason) => scope.postMessage({ type: 'disconnected', player, reason }),
  });
  const worker: Worker = { scope, authority, store, header: null, saving: false };
  // The promise can be dropped because answer turns what its handlers throw into a response.
  scope.onmessage = ({ data }) => void answer(worker, fieldsOf(data));
  // Posted after the handler is in place, so a page that replies to it at once is heard.
  scope.postMessage({ type: 'ready', rules, localFrames: true });
}

async function answer(worker: Worker, message: Fields): Promise<void> {
  const { scope } = worker;
  const { type, request } = message;
  try {
    if (type === 'checkpoint') {
      await save(worker);
    } else if (type === 'closeAndSave') {
      // The snapshot comes from the living authority, so saving precedes dispose. A failed write
      // is reported inside save and does not keep the worker from closing.
      await save(worker);
      worker.authority.dispose();
      scope.postMessage({ type: 'closed' });
      scope.close();
    } else {
      // Checked before the type, so an unknown type without a number is refused for its number.
      if (!isWhole(request, 1)) throw new Error('Invalid authority request');
      const handle = REQUESTS.get(type);
      if (!handle) throw new Error('Unknown authority request');
      // Waits for handlers that return a promise, so the answer to 'start' comes after the store
      // has been read and the battle started.
      await handle(worker, message);
      scope.postMessage({ type: 'response', request, ok: true });
    }
  } catch (error) {
    // The number is sent back even when it was refused, such as 1.5, so that the page can match
    // it; a missing one becomes 0.
    scope.postMessage({
      type: 'response',
      request: request || 0,
      ok: false,
      error: reasonOf(error).slice(0, ERROR_LENGTH),
    });
  }
}

const REQUESTS = new Map<unknown, (worker: Worker, message: Fields) => void | Promise<void>>([
  ['start', start],
  ['join', ({ authority }, { player }) => authority.join(player as string)],
  ['command', ({ authority }, { player, text }) => authority.command(player as string, text)],
  ['activate', activate],
  ['delivered', ({ authority }, { id }) => authority.delivered(id as number)],
  ['leave', ({ authority }, { player }) => authority.leave(player as string)],
  ['dispose', ({ authority }) => authority.dispose()],
]);

async function start(worker: Worker, { room, prepareOpening, localFramesPlayer }: Fields): Promise<void> {
  const wanted = room as AuthorityRoom | undefined;
  // Set anew at each start: a room without a header also removes the one from an earlier start.
  worker.header = wanted?.saveHeader ?? null;
  // A page only says that it wants to go on: the battle itself comes from the store.
  const goesOn = fieldsOf(room).resume === true;
  const resume = wanted && goesOn ? await worker.store.readSnapshot(wanted) : null;
  const local = localFramesPlayer as string | undefined;
  // The page's resume flag is replaced by the stored snapshot or by null, so the authority gets no
  // bare true.
  worker.authority.start(wanted && { ...wanted, resume }, prepareOpening === true, local);
}

function activate(worker: Worker): void {
  // Comes first: if it throws, no saving begins and the page gets the reason.
  worker.authority.activate();
  if (!worker.header) return;
  // Not awaited, so the response to 'activate' does not wait for the store.
  void save(worker);
  setInterval(() => void save(worker), SAVE_TIME);
}

/** One save at a time; when there is nothing to save, the last one stays. */
async function save(worker: Worker): Promise<void> {
  const { authority, store, header, scope } = worker;
  if (!header || worker.saving) return;
  worker.saving = true;
  try {
    // Asked before the store is touched. The callback takes a new snapshot when the store calls
    // it, because the battle may have moved on by then.
    if (authority.checkpoint()) {
      await store.writeResume(() => {
        const snapshot = authority.checkpoint();
        return snapshot && { header, record: { match: matchKey(header.room), snapshot } };
      });
    }
  } catch {
    scope.postMessage({ type: 'saveFailed' });
  } finally {
    // Also reached after a failure, so the next interval tries again.
    worker.saving = false;
  }
}
