/*
 * Runs the page's end of a worker that plays one battle. What the page wants goes out through the
 * request queue; what the battle writes comes back as numbered packets for the listener. A start
 * and one join per player are queued at once, yet none goes out before the worker has said `ready`
 * with the same rules. The ledger keeps a packet until it has left, and except for commands the
 * queue moves on only after that. Queue and ledger share one run of request numbers and one
 * deadline timer. A fault caught in `guard` closes the pipe for good.
 */
import { byteLength } from '../../../network/wire/wireText';
import { type Fields, fieldsOf, isWhole } from '../../../rules/outsideRecord';
import { reasonOf } from '../../../rules/reasonOf';
import { SEATS } from '../../../rules/roomSeats';
import { type DirectRules, MAX_COMMAND, MAX_STATE } from '../../directRules';
import { closeOnce } from '../closeOnce';
import { type Environment, pageEnvironment } from '../environment';
import { createTimers } from '../namedTimers';
import type { AuthorityOptions, AuthorityPacket, AuthorityPipe, AuthorityStatus } from './authorityTypes';
import { createLedger } from './packetLedger';
import { createRequestQueue, type Wish } from './requestQueue';

const AUTHORITY_ANSWER_MS = 10_000;
const LAST_SAVE = 2000;
const SLOW = 'Direct authority slow peer; snapshot required';

export function createAuthorityPipe(options: AuthorityOptions): AuthorityPipe {
  checkSeats(options);
  const { worker, localPlayer, remotePlayers, listener, environment = pageEnvironment } = options;
  const rules = { ...options.rules };
  // A deep copy, so that what the caller later changes in his room alters neither the start
  // request nor the question whether the battle can be saved.
  const room = structuredClone(options.room);
  const { clock } = environment;
  const timers = createTimers(clock);
  const created = clock.now();
  const players = [localPlayer, ...remotePlayers];
  const ledger = createLedger(clock.now, AUTHORITY_ANSWER_MS);
  let state: AuthorityStatus['state'] = 'starting';
  // Counts queued requests and delivery reports together. A number therefore belongs to one of
  // them alone, and `response` can tell which of them is answered.
  let lastRequest = 0;
  let lastPacket = 0;
  let joined = 0;
  let activationAsked = false;
  let finished = false;
  const isInitialized = () => joined === players.length;
  // Doesn't look at `state`: `close` has already set it to closed when it asks this.
  const canBeSaved = () => Boolean(room.saveHeader) && isInitialized() && !finished;

  const { close } = closeOnce(
    () => {
      state = 'closed';
      timers.stopAll();
      // Has to come before `saveAndEnd`, which sets its own `onmessage` to hear that the save is
      // done. Clearing the handlers afterwards would take that away, and the worker would run
      // until the time limit.
      worker.onmessage = worker.onerror = worker.onmessageerror = null;
      if (canBeSaved()) saveAndEnd(worker, environment);
      else worker.terminate();
      queue.clear();
      ledger.clear();
    },
    (reason) => listener.closed?.(reason),
  );
  // A throw anywhere in the work closes the pipe, with `fault` as the reason or else the error's
  // own. The answer is false when the pipe is closed afterwards, even if the work itself didn't
  // throw.
  const guard = (work: () => void, fault?: string): boolean => {
    try {
      work();
    } catch (error) {
      close(fault ?? reasonOf(error));
    }
    return state !== 'closed';
  };
  const queue = createRequestQueue({
    timers,
    clock,
    lastPacket: () => lastPacket,
    hasLeft: ledger.hasLeft,
    post(wish) {
      const request = ++lastRequest;
      guard(() => worker.postMessage({ ...wish, request }), 'Direct authority unavailable');
      return request;
    },
  });
  const goOn = () => {
    if (state === 'ready') queue.dispatch();
    watch();
  };
  // One timer serves all deadlines, so this must run again whenever a request, packet or report
  // comes or goes. If the oldest packet came at 3000 and nothing expires sooner, a call at 4000
  // sets the timer to 13,000 - 4000 = 9000 ms. Without a deadline no timer runs.
  const watch = () => {
    timers.stop('deadline');
    if (state === 'closed') return;
    const start = state === 'starting' ? created + AUTHORITY_ANSWER_MS : Infinity;
    const first = Math.min(start, queue.expires(), ledger.expires());
    if (first < Infinity) timers.start('deadline', first - clock.now(), () => close(SLOW));
  };
  // Time in the queue counts too: the joins are added at creation, so the last of them has the
  // same ten seconds as the start. As the wait is equal for all, the head of the queue is always
  // the first to expire.
  const ask = (wish: Wish, size = 0) => queue.add(wish, size, clock.now() + AUTHORITY_ANSWER_MS);

  /** A player is in the battle when all that he has to see of it has left. */
  const finishCurrent = () => {
    const current = queue.current();
    if (!current || current.through === null) return;
    const { type } = current.wish;
    // A command is done with its answer. The others also wait for their output: a join answered
    // when packet 7 was the last stays current until 7 and all before it have left, so `delivered`
    // calls this again.
    if (type !== 'command' && !ledger.hasLeft(current.through)) return;
    queue.next();
    if (type === 'join') {
      joined++;
      if (isInitialized()) listener.ready?.();
    }
    goOn();
  };

  const command = (player: string, text: unknown): boolean => {
    if (state === 'closed') return false;
    return guard(() => {
      // Too long a text or a full queue closes the whole pipe, not just this command. The length
      // is looked at first, which spares counting the bytes of a huge text.
      if (typeof text !== 'string' || text.length > MAX_COMMAND) throw new Error('Direct command limit');
      const size = byteLength(text);
      if (size > MAX_COMMAND || !queue.hasRoom(size)) throw new Error('Direct command backlog');
      ask({ type: 'command', player, text }, size);
      goOn();
    });
  };

  const delivered = (packet: number) => {
    // A second `done` for the same packet ends here, so the worker is told once.
    if (state === 'closed' || !ledger.deliver(packet)) return;
    guard(() => {
      const request = ++lastRequest;
      ledger.report(request);
      worker.postMessage({ type: 'delivered', id: packet, request });
      watch();
      finishCurrent();
      // Somebody may have waited for it.
      goOn();
    }, 'Direct authority delivery failed');
  };

  const answers: Record<string, (message: Fields) => void> = {
    started({ rules: told }) {
      const current = queue.current();
      if (current?.wish.type !== 'start' || current.started || !isSame(told, rules))
        throw new Error('Direct authority start mismatch');
      current.started = true;
    },
    disconnected({ reason }) {
      throw new Error(`Direct seat disconnected: ${reason}`);
    },
    saveFailed: () => listener.saveFailed?.(),
    finished() {
      if (finished || !isInitialized()) throw new Error('Invalid direct finish');
      finished = true;
    },
    response({ ok, error, request }) {
      if (ok !== true) throw new Error(`Direct authority request failed: ${error}`);
      // Asked first, because delivery reports are answered while another request may be current.
      // Such an answer only takes a deadline away.
      if (ledger.confirm(request)) {
        watch();
        return;
      }
      const current = queue.current();
      const isAwaited = current !== null && current.request === request && current.through === null;
      if (!isAwaited || (current.wish.type === 'start' && !current.started))
        throw new Error('Direct authority response mismatch');
      // Messages of a worker arrive in order, so whatever the battle wrote before this answer has
      // already been counted in `lastPacket`.
      current.through = lastPacket;
      finishCurrent();
    },
  };

  const hear = (message: Fields) => {
    if (state === 'starting') {
      const isFitting = message.type === 'ready' && isSame(message.rules, rules);
      if (!isFitting || (options.localFrames === true && message.localFrames !== true))
        throw new Error('Direct authority rule mismatch');
      state = 'ready';
      goOn();
      return;
    }
    // `hasOwn` keeps inherited names out: a message of type `toString` goes to `takePacket`, which
    // refuses it like any other unknown type.
    const answer = Object.hasOwn(answers, String(message.type)) ? answers[String(message.type)] : takePacket;
    answer(message);
  };

  const takePacket = (message: Fields) => {
    const { player, id, binary, data, localFrame } = message;
    const isKnown = message.type === 'packet' && players.includes(player as string);
    const isNext = isWhole(id, lastPacket + 1);
    const isData = data instanceof ArrayBuffer && data.byteLength >= 1 && data.byteLength <= MAX_STATE;
    const isLocal = localFrame === true && options.localFrames === true && player === localPlayer;
    if (
      !isKnown ||
      !isNext ||
      !isData ||
      typeof binary !== 'boolean' ||
      !(localFrame === undefined || isLocal)
    )
      throw new Error('Invalid direct authority output');
    const packet = id as number;
    const seat = player as string;
    lastPacket = packet;
    const size = data.byteLength;
    // Must precede the listener, which may call `done` at once. Without the entry `delivered`
    // would ignore that call, and the packet would then wait until its deadline closes the pipe.
    ledger.add(packet, seat, size);
    watch();
    const handed: AuthorityPacket = { id: packet, binary, data: new Uint8Array(data) };
    if (isLocal) handed.localFrame = true;
    const done = () => delivered(packet);
    const taken =
      seat === localPlayer ? listener.local?.(handed, done) : listener.remote?.(seat, handed, done);
    if (taken !== true) throw new Error('Direct authority output refused');
  };

  const first: Wish = { type: 'start', room };
  if (options.prepareOpening === true) first.prepareOpening = true;
  if (options.localFrames === true) first.localFramesPlayer = localPlayer;
  ask(first);
  for (const player of players) ask({ type: 'join', player });
  worker.onmessage = ({ data }) => void guard(() => hear(fieldsOf(data)));
  worker.onerror = worker.onmessageerror = () => close('Direct authority worker failed');
  watch();
  return {
    localCommand: (text) => command(localPlayer, text),
    remoteCommand: (text, player) => remotePlayers.includes(player) && command(player, text),
    activate() {
      // True means that the activation is queued, not that the battle has begun. It is taken once,
      // and not before every player has joined.
      const isReady = state === 'ready' && isInitialized() && options.prepareOpening === true;
      if (!isReady || activationAsked) return false;
      activationAsked = true;
      ask({ type: 'activate' });
      goOn();
      return true;
    },
    checkpoint() {
      if (state === 'closed' || !canBeSaved()) return;
      // Carries no request number and stays out of the queue, so no answer to it is awaited.
      guard(() => worker.postMessage({ type: 'checkpoint' }), 'Direct authority unavailable');
    },
    delivered,
    status() {
      const { packets, bytes, reports } = ledger.counts();
      return {
        state,
        initialized: isInitialized(),
        canRematch: finished && queue.isEmpty() && packets === 0 && reports === 0,
        queuedCommands: queue.commands(),
        queuedBytes: queue.bytes(),
        pendingPackets: packets,
        pendingBytes: bytes,
        acknowledgments: reports,
        timers: timers.count(),
      };
    },
    close: (reason = 'Direct authority closed') => close(reason),
  };
}

/**
 * Runs before the pipe touches the worker; when it throws, the worker still runs and stays with
 * the caller. Players without duplicates, a roster of equal length and a seat for each player
 * together make the two match one to one: players a and b with a roster of a and a fail, as b has
 * no seat.
 */
function checkSeats(options: AuthorityOptions): void {
  const { worker, rules, room, localPlayer, remotePlayers, localFrames } = options;
  const { protocol, channel, navigation } = rules ?? {};
  const isBuild =
    protocol === 1 && (channel === 'desktop' || (channel === 'mobile' && navigation === 'mobile-reserved'));
  const players = [localPlayer, ...remotePlayers];
  const roster = room?.roster ?? [];
  const isFull = players.length >= 2 && players.length <= SEATS && new Set(players).size === players.length;
  const isSeated =
    roster.length === players.length && players.every((one) => roster.some(({ player }) => player === one));
  const isHosted = localFrames !== true || roster[0]?.player === localPlayer;
  if (typeof worker?.terminate !== 'function' || !isBuild || !isFull || !isSeated || !isHosted)
    throw new Error('Trusted direct authority seats required');
}

/** The same fields with the same values. */
function isSame(told: unknown, rules: DirectRules): boolean {
  // The count of fields matters as well: without it an additional field in `told` would go
  // unnoticed.
  const entries = Object.entries(rules);
  const given = fieldsOf(told);
  return (
    Object.keys(given).length === entries.length && entries.every(([name, value]) => given[name] === value)
  );
}

/** The battle can go on later: its worker gets a moment to store it. */
function saveAndEnd(worker: Worker, { clock }: Environment): void {
  const end = () => {
    worker.onmessage = null;
    waiting.stop();
    worker.terminate();
  };
  // Whichever comes first ends the worker: its `closed` message or these 2000 ms. A worker that no
  // longer answers can't live on.
  const waiting = clock.after(LAST_SAVE, end);
  worker.onmessage = ({ data }) => fieldsOf(data).type === 'closed' && end();
  try {
    worker.postMessage({ type: 'closeAndSave' });
  } catch {
    end();
  }
}
