import { randomUUID } from 'node:crypto';
import { type Fields, fieldsOf } from '../src/rules/outsideRecord';
import { checkSummary } from './roomSummary';
import { jsonOf, Refusal, type Route, readJson } from './route';

/** A page that looks for others, and the room that it may have open. */
interface Device {
  /** By which guests reach it. By its own name it speaks for its room. */
  exchange: string;
  seenAt: number;
  offer: string;
  /** Shown to others as it has sent it: pages check what they show. */
  room: ({ id: string } & Record<string, unknown>) | null;
  /** Somebody has the offer. A second one would find nobody behind it. */
  isTaken: boolean;
  answers: string[];
}

/** ms after which a page that says nothing is gone. */
const SILENCE = 5000;
const MOST_DEVICES = 100;
/** That wait for a host. His offer goes to one guest. */
const MOST_ANSWERS = 4;
const GONE = '房间已关闭或已有人加入，请重新选择';

/** Lets the pages of this machine find each other, as an app does with devices around it. */
export function createNearbyRoute(now = Date.now, looked: (player: string) => void = () => {}): Route {
  const devices = new Map<string, Device>();

  const deviceOf = (page: string): Device => {
    const known = devices.get(page);
    if (!known && devices.size >= MOST_DEVICES) throw new Refusal(429, '附近设备过多');
    const device = known ?? newDevice();
    device.seenAt = now();
    devices.set(page, device);
    return device;
  };
  const findHost = (isWanted: (device: Device, page: string) => boolean): Device => {
    const [, host] = [...devices].find(([page, device]) => device.room && isWanted(device, page)) ?? [];
    if (!host) throw new Refusal(404, GONE);
    return host;
  };
  const actions = new Map<unknown, (page: string, given: Fields) => object>([
    [
      'start',
      (page, { offer, summary }) => {
        const device = deviceOf(page);
        // The same offer may come again, because somebody has changed his seat.
        const isTaken = device.isTaken && offer === device.offer;
        const room = typeof offer === 'string' ? roomOf(offer, summary) : null;
        Object.assign(device, { offer: room ? offer : '', room, isTaken });
        return { descriptor: room };
      },
    ],
    [
      'stop',
      (page) => {
        devices.delete(page);
        return {};
      },
    ],
    [
      'look',
      (page) => {
        const device = deviceOf(page);
        const others = [...devices].filter(([name, { room, isTaken }]) => name !== page && room && !isTaken);
        return { rooms: others.map(([, { room }]) => room), answers: device.answers.splice(0) };
      },
    ],
    [
      'join',
      (page, { target }) => {
        const { id } = fieldsOf(target);
        const host = findHost(({ room }, name) => name !== page && room?.id === id);
        if (host.isTaken) throw new Refusal(409, GONE);
        host.isTaken = true;
        return { offer: host.offer, exchange: host.exchange };
      },
    ],
    [
      'answer',
      (_page, { exchange, answer }) => {
        if (typeof answer !== 'string') throw new Refusal(400);
        const { answers } = findHost((device) => device.exchange === exchange);
        if (answers.length >= MOST_ANSWERS) throw new Refusal(409, GONE);
        answers.push(answer);
        return {};
      },
    ],
  ]);
  return {
    methods: ['POST'],
    limit: 256 * 1024,
    answer(call) {
      for (const [page, { seenAt }] of devices) if (now() - seenAt > SILENCE) devices.delete(page);
      const given = fieldsOf(jsonOf(call));
      const action = actions.get(given.op);
      if (!action || typeof given.page !== 'string' || given.page.length > 64) throw new Refusal(400);
      if (given.op === 'look') looked(call.player.id);
      return { json: action(given.page, given) };
    },
  };
}

function newDevice(): Device {
  return { exchange: randomUUID(), seenAt: 0, offer: '', room: null, isTaken: false, answers: [] };
}

/** The offer says which room it is about, and which build its host has. */
function roomOf(offer: string, summary: unknown): Device['room'] {
  const { positions, profile, settings } = fieldsOf(summary);
  const { room, rules } = fieldsOf(readJson(offer));
  if (typeof room !== 'string') return null;
  const shown = { id: room, rules, positions, profile, settings };
  checkSummary(shown);
  return shown;
}
