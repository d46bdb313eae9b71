/*
 * Lets a host leave an offer under a code and a guest leave one answer to it, which the host
 * collects by polling. All of it lives in a map in memory, shared by the handlers of one route.
 * The order is open, join, answer, poll; closing or the passing of time ends an invitation. Each
 * request first drops what has expired, so the actions need not look at `until` themselves.
 */
import { randomBytes } from 'node:crypto';
import { type Fields, fieldsOf } from '../../src/rules/outsideRecord';
import { checkSummary } from '../roomSummary';
import { jsonOf, Refusal, type Route } from '../route';
import type { Hall, Resident } from './hall';
import type { Lobby } from './lobby';

/** A room on a player's own device, open to one guest. */
interface Invitation {
  code: string;
  host: string;
  offer: string;
  listed: boolean;
  /** Shown to others as the host has sent them: pages check what they show. */
  roster: unknown;
  settings: unknown;
  /**
   * On the clock of `hall.now()`; at exactly this time the invitation still holds.
   */
  until: number;
  guest?: string;
  answer?: string;
}

/** ms. */
const VALID = 60_000;
const MOST_OF_ONE = 4;
const MOST_OF_ALL = 100;

/** Carries the texts by which two devices find each other. It has no part in what they do then. */
export function createPairRoute({ hall }: Lobby): Route {
  const invitations = new Map<string, Invitation>();

  const find = (code: unknown, isWanted: (invitation: Invitation) => boolean): Invitation => {
    const found = typeof code === 'string' ? invitations.get(code) : undefined;
    // An unknown code and one the player may not use get the same refusal, so he cannot tell them
    // apart.
    if (!found || !isWanted(found)) throw new Refusal(404, '邀请码无效或已过期');
    return found;
  };
  const open = (host: string, { offer, listed, roster, settings }: Fields) => {
    if (typeof offer !== 'string' || offer === '') throw new Refusal(400);
    checkSummary({ roster, settings });
    const own = [...invitations.values()].filter((each) => each.host === host);
    // Leaves room for the new one: with four of his own the first is deleted and three stay, with
    // three or fewer none goes. Done before the common limit is checked, so a host who already has
    // four is not turned away by it.
    for (const { code } of own.slice(0, -MOST_OF_ONE + 1)) invitations.delete(code);
    if (invitations.size >= MOST_OF_ALL) throw new Refusal(429, '邀请过多，请稍后再试');
    // Seven bytes make 14 hex digits.
    const code = randomBytes(7).toString('hex').toUpperCase();
    const until = hall.now() + VALID;
    invitations.set(code, { code, host, offer, listed: listed === true, roster, settings, until });
    return { code };
  };
  const actions = new Map<unknown, (player: string, given: Fields) => object>([
    ['open', open],
    [
      'poll',
      (player, { code }) => {
        // `guest` is set together with `answer`, so it is known whenever there is an answer.
        // Polling removes nothing and may be repeated.
        const { answer, guest } = find(code, ({ host }) => host === player);
        return answer === undefined ? {} : { answer, approved: approved(hall, guest) };
      },
    ],
    [
      'close',
      (player, { code }) => {
        invitations.delete(find(code, ({ host }) => host === player).code);
        return {};
      },
    ],
    [
      'list',
      (player) => {
        const open = [...invitations.values()].filter((each) => each.listed && each.answer === undefined);
        const others = open.filter(({ host }) => host !== player);
        return { rooms: others.map((each) => listing(hall, each)) };
      },
    ],
    [
      'join',
      (player, { code }) => {
        // Joining reserves nothing: several guests may fetch the offer until one of them answers.
        const { offer, host } = find(code, (each) => each.host !== player && each.answer === undefined);
        return { offer, approved: approved(hall, host) };
      },
    ],
    [
      'answer',
      (player, { code, answer }) => {
        if (typeof answer !== 'string' || answer === '') throw new Refusal(400);
        // Finds nothing once an answer is there, so the first guest to answer wins.
        const invitation = find(code, (each) => each.host !== player && each.answer === undefined);
        Object.assign(invitation, { answer, guest: player });
        return {};
      },
    ],
  ]);
  return {
    methods: ['POST'],
    limit: 256 * 1024,
    answer(call) {
      const player = hall.welcome(call.player.id);
      for (const { code, until } of [...invitations.values()])
        if (until < hall.now()) invitations.delete(code);
      const given = fieldsOf(jsonOf(call));
      // The map holds just the names above, so a missing or unknown action gives undefined and is
      // refused.
      const action = actions.get(given.action);
      if (!action) throw new Refusal(400);
      return { json: action(player.id, given) };
    },
  };
}

function listing(hall: Hall, { code, host, roster, settings }: Invitation): object {
  // If the host is no longer a resident, name and rank are undefined and drop out of the JSON.
  const { name, rank } = hall.residents.get(host) ?? ({} as Partial<Resident>);
  return { code, name, rank, roster, settings };
}

/** Battles between devices are not counted here. */
function approved(hall: Hall, player = ''): object {
  const { name = '', rank = 0 } = hall.residents.get(player) ?? {};
  return { name, rank, battles: 0, wins: 0 };
}
