import type { JoinWay } from '../../../page/handles/lobbyHandles';
import { fieldsOf } from '../../../rules/outsideRecord';
import { isSameBuild } from '../invitation/fields';
import { advertise, createRoom, stopAdvertising } from './advertising';
import { canAct, dropRoom, isEngaged, type Provider } from './providerState';

/** Into a room that was found nearby. */
export async function joinTarget(provider: Provider, target: unknown, slot?: number): Promise<void> {
  const { options, nearby, rules } = provider;
  if (options.occupied() || isEngaged(provider)) throw new Error('请先离开当前对战房间，再加入直连房间');
  if (!target || !isSameBuild(fieldsOf(target).rules, rules)) throw new Error('双方游戏版本不一致，请先更新');
  await changeRoom(provider, async () => {
    const { offer, exchange } = await nearby.request('join', { target });
    if (!canAct(provider)) throw new Error('直连加入已取消');
    const answer = await createRoom(provider).join(offer as string, options.profile(), slot);
    await nearby.request('answer', { exchange, answer });
  });
}

/** Into the room of an invitation that came as a text. `send` brings the answer to its host. */
export async function joinCode(
  provider: Provider,
  offer: string,
  send: (answer: string) => unknown,
  slot?: number,
  { byHand }: JoinWay = {},
): Promise<void> {
  const { options } = provider;
  if (options.occupied() || isEngaged(provider)) throw new Error('请先离开当前房间');
  await changeRoom(provider, async () => {
    if (!canAct(provider)) throw new Error('已取消连接');
    const answer = await createRoom(provider).join(offer, options.profile(), slot, byHand);
    await send(answer);
  });
}

/** Gives the player's own room up for another. When he gets nowhere, he has one again, and sees those of others. */
async function changeRoom(provider: Provider, enter: () => Promise<void>): Promise<void> {
  provider.generation++;
  dropRoom(provider);
  await stopAdvertising(provider);
  try {
    await enter();
  } catch (error) {
    dropRoom(provider);
    provider.timers.start('advertise', 0, () => void advertise(provider));
    throw error;
  }
}
