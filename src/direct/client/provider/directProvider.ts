/*
 * Joins the lobby page to the player's direct room: it turns calls of the page into steps on one
 * shared provider record, and tells subscribers of the outcome. Actions that must not overlap go
 * through runExclusive, which shares the busy flag with advertise. Changes of visibility,
 * discovery, world or ownership adjust the record and then call advertise, which opens, announces
 * or withdraws the room. Changes of the room itself arrive at onChange, which compares its status
 * with what is on offer. Whoever overrides a running round raises provider.generation, so that the
 * round finds itself outdated after its wait.
 */
import type { DirectProvider } from '../../../page/handles/lobbyHandles';
import { isAllowed } from '../directOwner';
import { pageEnvironment } from '../environment';
import { failureWords } from '../failureWords';
import { createTimers } from '../namedTimers';
import { advertise, positionsOf, stopAdvertising } from './advertising';
import { joinCode, joinTarget } from './joining';
import { BUSY } from './nearbyBridge';
import { hearNearby } from './nearbyEvents';
import {
  canAct,
  canInvite,
  type DirectProviderOptions,
  dropRoom,
  isEngaged,
  notify,
  type Provider,
  type ProviderView,
  statusOf,
  viewOf,
} from './providerState';

/** The lobby's way to rooms between devices, and what the page tells it of them. */
export interface DirectPlayProvider extends DirectProvider {
  getState(): ProviderView;
  /** The room is not as it was. */
  changed(): void;
  /**
   * To be called when the answer of occupied() may have changed. It is compared with the last one
   * known, so extra calls do no harm.
   */
  ownershipChanged(): void;
  /** Others are in his room, or a battle: then the player can't just go elsewhere. */
  hasCompany(): boolean;
  /**
   * Asks the owner again whether direct play is allowed, then advertises or revokes accordingly.
   */
  refresh(): Promise<void>;
  /** The device may no longer play with others. */
  revoke(): void;
  dispose(): void;
}

/** ms after a change of seats until others hear of it. */
const POSITIONS = 350;
const NOT_READY = '请等待直连房间准备好';

export function createDirectProvider(options: DirectProviderOptions): DirectPlayProvider {
  const provider = createProvider(options);
  const { environment, nearby, subscribers, timers } = provider;
  const unsubscribe = nearby.subscribe((event) => hearNearby(provider, event));
  const exclusive = <Result>(action: () => Promise<Result>) => runExclusive(provider, action);
  return {
    getState: () => viewOf(provider),
    subscribe(changed) {
      subscribers.add(changed);
      // A new subscriber gets the present view at once and needn't wait for the next change.
      changed(viewOf(provider));
      return () => void subscribers.delete(changed);
    },
    move(slot) {
      if (!provider.session?.move(slot)) throw new Error('该位置已占用或战局已开始');
    },
    toggleVoice: () => provider.session?.audio.toggle(),
    stopVoice: () => provider.session?.audio.stop(),
    muteVoice: (muted) => provider.session?.audio.mute(muted),

    setWorld: (on) => setWorld(provider, on),
    setDiscovery(on) {
      if (provider.enabled === on) return;
      provider.enabled = on;
      if (!on) withdrawInvitation(provider);
      // Called for both directions: when the player can't act, advertise ends the announcement
      // instead of opening a room.
      void advertise(provider);
      notify(provider);
    },
    setVisible: (visible) => setVisible(provider, visible),

    invitation: () => invitationOf(provider),
    async renewInvitation() {
      // Called for its error alone: without a valid invitation there is nothing to renew.
      invitationOf(provider);
      // A guest who has answered depends on this invitation, so it must not be replaced under him.
      if (provider.busy || statusOf(provider).isAnswered) throw new Error(BUSY);
      // The room and the provider each hold the invitation. Both have to let go, or the next round
      // would offer the old one again.
      provider.session?.clearInvite();
      provider.invitation = null;
      await advertise(provider);
      return invitationOf(provider);
    },
    async acceptCode(offer, answer) {
      // An answer fits just the invitation it was made for. After a renewal the older code is
      // refused here, before it reaches the room.
      if (offer !== invitationOf(provider)) throw new Error('邀请已更新，请重新生成房间码');
      // The renewal would clear the invitation while its guest is still connecting.
      timers.stop('renewal');
      await provider.session?.accept(answer);
    },
    joinCode: (offer, send, slot, way) => exclusive(() => joinCode(provider, offer, send, slot, way)),
    join: (room, slot) => exclusive(() => joinTarget(provider, provider.rooms.get(room), slot)),
    // The scan runs inside the exclusive action, so the provider stays busy until the camera has
    // finished and the room found has been joined or refused.
    scan: () => exclusive(async () => joinTarget(provider, (await nearby.request('scan')).descriptor)),
    qr: () =>
      exclusive(async () => {
        // The descriptor comes from the nearby service when it has announced the room, so before
        // that there is nothing to show.
        if (!provider.descriptor || !canInvite(provider)) throw new Error('等待本机房间准备好后再显示二维码');
        await nearby.request('qr');
      }),
    resume: () =>
      exclusive(async () => {
        const { session } = provider;
        const { resume } = options;
        if (options.occupied() || !session || !resume) throw new Error('请先让原玩家加入直连房间');
        await session.restore(await resume.load(provider.rules));
      }),
    replace: () =>
      exclusive(async () => {
        // Listeners run to their end within dispatchEvent, so they are done before the battle is
        // replaced.
        environment.events.dispatchEvent(new Event('orv-replace-hosted'));
        if (!provider.session?.replace()) throw new Error('无法重新开战');
      }),
    start: () =>
      exclusive(async () => {
        if (options.occupied()) throw new Error('请先离开当前世界房间');
        if (!provider.session?.start()) throw new Error('请等待双方准备');
      }),
    async leave() {
      // Leaving isn't exclusive, so it works during a busy action too. Raising the generation
      // makes a running round outdated. The stop is awaited before advertising, or it could take
      // back the new announcement.
      provider.generation++;
      dropRoom(provider);
      await stopAdvertising(provider);
      await advertise(provider);
    },

    changed: () => onChange(provider),
    ownershipChanged: () => onOwnership(provider),
    hasCompany: () => isEngaged(provider),
    refresh: () => refresh(provider),
    revoke: () => revoke(provider),
    dispose() {
      // Marked first, with the generation raised, so that work still waiting can tell on its
      // return that it is no longer wanted.
      provider.disposed = true;
      provider.generation++;
      timers.stopAll();
      unsubscribe();
      void stopAdvertising(provider);
      subscribers.clear();
    },
  };
}

/**
 * The rules are read once and stay the same for the provider's life. It begins invisible, so no
 * room is offered before setVisible. Starting wasOccupied from the present answer makes
 * onOwnership react to real changes alone.
 */
function createProvider(options: DirectProviderOptions): Provider {
  const { client, nearby, owner, occupied, environment = pageEnvironment } = options;
  return {
    options,
    environment,
    client,
    nearby,
    rules: owner.info().rules,
    timers: createTimers(environment.clock),
    subscribers: new Set(),
    rooms: new Map(),
    enabled: true,
    visible: false,
    disposed: false,
    busy: false,
    generation: 0,
    savedMatch: false,
    session: null,
    descriptor: null,
    invitation: null,
    hosted: null,
    message: '',
    wasOccupied: occupied(),
    world: false,
    looksAtWorld: false,
    positions: '',
    refreshing: null,
  };
}

/**
 * Runs one action of the player at a time. A call made meanwhile fails at once and doesn't queue.
 */
async function runExclusive<Result>(provider: Provider, action: () => Promise<Result>): Promise<Result> {
  const { disposed, busy, enabled, visible, options } = provider;
  if (busy || disposed) throw new Error(BUSY);
  if (!enabled || !visible || !isAllowed(options.owner.info())) throw new Error('请先在世界之战中开启直连');
  // Nothing is awaited between the check and this line, so two calls in a row can't both get
  // through.
  provider.busy = true;
  provider.message = '';
  notify(provider);
  try {
    return await action();
  } catch (error) {
    // The view shows the message, while the caller still gets the error itself.
    provider.message = failureWords(error);
    throw error;
  } finally {
    // Must come before onChange, which leaves advertising alone while busy is set.
    provider.busy = false;
    // Meanwhile the invitation may have run out, and could not be renewed.
    onChange(provider);
  }
}

function invitationOf(provider: Provider): string {
  const { options, invitation } = provider;
  if (!canAct(provider) || options.occupied() || !invitation) throw new Error(NOT_READY);
  return invitation;
}

/** Nobody may come in while the player doesn't look. Guests who sit there stay. */
function withdrawInvitation(provider: Provider): void {
  provider.invitation = null;
  const { state, hostSide } = statusOf(provider);
  // A waiting host may have guests, so just the open invitation is cleared. In the states of the
  // next line the whole room goes.
  if (state === 'waiting' && hostSide) provider.session?.clearInvite();
  if (provider.session && ['connecting', 'inviting', 'authenticating'].includes(state)) dropRoom(provider);
}

function setWorld(provider: Provider, on: boolean): void {
  // The wish is noted even when it can't be met yet. With company in the room the switch waits,
  // and onChange tries it again with each change.
  provider.looksAtWorld = on;
  if (provider.world === on || isEngaged(provider)) return;
  provider.world = on;
  // Links are created with or without servers depending on world, so a room from before the switch
  // can't be carried over.
  if (provider.session) dropRoom(provider);
  const generation = ++provider.generation;
  provider.message = '';
  // The new room waits until the stop has been answered, as a late stop could end its
  // announcement. The generation shows whether something newer has taken over by then.
  void stopAdvertising(provider).then(() => {
    if (provider.generation === generation && !provider.busy && canAct(provider)) void advertise(provider);
  });
  notify(provider);
}

function setVisible(provider: Provider, visible: boolean): void {
  if (provider.visible === visible) return;
  provider.visible = visible;
  if (visible) void findSavedMatch(provider);
  else withdrawInvitation(provider);
  void advertise(provider);
  notify(provider);
}

async function findSavedMatch(provider: Provider): Promise<void> {
  const { resume } = provider.options;
  if (!resume) return;
  // A failure to read the header counts as having no saved match.
  provider.savedMatch = await resume.header(provider.rules).then(Boolean, () => false);
  notify(provider);
}

function onChange(provider: Provider): void {
  // Comes before the values are read, since it may drop the room and the invitation.
  setWorld(provider, provider.looksAtWorld);
  const { timers, world, invitation, session, busy } = provider;
  const { needsInvite, canInvite, hostSide, state } = statusOf(provider);
  const hasMoved = () => JSON.stringify(positionsOf(provider)) !== provider.positions;
  if (!world && hostSide && canInvite && invitation && hasMoved()) {
    // Each change starts the wait afresh, so several moves are told together: changes at 0 and 200
    // ms are announced at 550 ms. The conditions are checked again then, as the seats may be back
    // where they were.
    timers.start('positions', POSITIONS, () => {
      if (!provider.world && canAct(provider) && provider.invitation && hasMoved()) void advertise(provider);
    });
  }
  if (needsInvite && canAct(provider)) {
    // The old invitation no longer serves the next seat. While busy it is just cleared, and the
    // end of the running action or round looks for a new one.
    provider.invitation = null;
    if (!busy) void advertise(provider);
  } else if (['waiting', 'loading', 'battle'].includes(state) && !canInvite) {
    // No seat can be offered now. A round still running must not announce one after this.
    provider.generation++;
    void stopAdvertising(provider);
  } else if (state === 'closed' && session && !busy) {
    // The room is gone, or the way into another one: the player gets his own again.
    timers.start('advertise', 0, () => void advertise(provider));
  }
  notify(provider);
}

/** The player has sat down in a room of the lobby service, or has left it. */
function onOwnership(provider: Provider): void {
  const { options, client, wasOccupied, visible } = provider;
  const isOccupied = options.occupied();
  // During a battle wasOccupied stays as it was, so a later call still notices the change.
  if (isOccupied === wasOccupied || client.active) return;
  provider.wasOccupied = isOccupied;
  const { state } = statusOf(provider);
  if (isOccupied && state !== 'idle' && state !== 'closed') dropRoom(provider);
  if (visible) void advertise(provider);
}

async function refresh(provider: Provider): Promise<void> {
  const { enabled, visible, disposed, environment, client, options } = provider;
  const { owner } = options;
  if (!enabled || !visible || disposed || environment.isHidden() || client.active) return;
  if (owner.refresh) {
    const wasAllowed = isAllowed(owner.info());
    // Calls that overlap share one request. If it fails, the owner's last known answer decides.
    provider.refreshing ??= owner
      .refresh()
      .catch(() => {})
      .finally(() => {
        provider.refreshing = null;
      });
    await provider.refreshing;
    if (provider.disposed) return;
    if (!isAllowed(owner.info())) {
      // Revoking is for the moment when permission is lost. If it was missing before, telling the
      // subscribers is enough.
      if (wasAllowed) revoke(provider);
      else notify(provider);
      return;
    }
  }
  if (!provider.busy && canAct(provider)) await advertise(provider);
}

/**
 * Ends the client's part first, then outdates any running round, so that it can't leave the room
 * announced.
 */
function revoke(provider: Provider): void {
  provider.client.revoke();
  provider.generation++;
  void stopAdvertising(provider);
  notify(provider);
}
