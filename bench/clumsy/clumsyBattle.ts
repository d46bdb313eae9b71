import type { SeatCommand } from '../../src/direct/authority/session';
import { openedRoom, type SeatedBattle } from '../../src/direct/authority/testing/seatedBattle';
import { show } from '../../src/direct/authority/testing/seatPage';
import type { EraChoice } from '../../src/records/battleTypes';
import { Dice } from '../soak/dice';
import { type ClumsyPlayer, clumsyPlayer, fumble } from './clumsyPlayers';

export interface ClumsyPlan {
  seed: number;
  era: EraChoice;
  /** Of the battle. */
  seconds: number;
  /** How often each of them does something, per step. */
  haste: number;
}

/** Seconds between two looks at the battle. */
const STEP = 0.2;
/** So much nearer the armies begin, that they needn't march for a minute before anybody falls. */
const HEAD_START = 1500;

/**
 * Four clumsy players fight a battle. Throws at the first command that the session throws out, and answers how often
 * each kind of answer came, as in "battle.order late".
 */
export function playClumsily({ seed, era, seconds, haste }: ClumsyPlan): Map<string, number> {
  const dice = new Dice(seed);
  const settings = { count: 3, rocket: 3, artillery: 18, ownEra: era, enemyEra: era, modernWaves: -1 };
  const battle = openedRoom({ seed, settings });
  for (const a of battle.s.units) a.x += HEAD_START;
  const players = battle.roster.map(({ player }) => clumsyPlayer(player));
  const answers = new Map<string, number>();
  for (let step = 0; step * STEP < seconds && !battle.session.getResult(); step++) {
    battle.session.advance(STEP);
    battle.clock.now += 1000 * STEP;
    for (const clumsy of players) {
      deliver(battle, clumsy, step);
      read(battle, clumsy, answers);
      if (!dice.chance(haste)) continue;
      // 0 to 300 ms on the way.
      const at = step + Math.floor(3 * dice.next());
      for (const command of fumble(clumsy, dice)) clumsy.sent.push({ at, command });
    }
  }
  battle.session.dispose();
  return answers;
}

function deliver(battle: SeatedBattle, clumsy: ClumsyPlayer, step: number): void {
  const { sent } = clumsy;
  for (const { at, command } of sent) if (at <= step) carryOut(battle, clumsy, command);
  clumsy.sent = sent.filter(({ at }) => at > step);
}

function carryOut(battle: SeatedBattle, { player, unanswered }: ClumsyPlayer, command: SeatCommand): void {
  if (battle.session.getResult()) return;
  unanswered.push(command.type);
  try {
    battle.command(player, JSON.parse(JSON.stringify(command)));
  } catch (cause) {
    throw new Error(`Thrown out after ${battle.s.elapsed} s: ${JSON.stringify(command)}`, { cause });
  }
}

function read(
  battle: SeatedBattle,
  { player, page, markers, unanswered }: ClumsyPlayer,
  answers: Map<string, number>,
): void {
  for (const packet of battle.mail(player)) {
    show(page, packet);
    if (packet.type === 'battle.alert' && packet.player === player) markers.push(packet.markerId);
    if (packet.type !== 'battle.ack') continue;
    const { kind = 'done' } = (packet.result ?? {}) as { kind?: string };
    const answer = `${unanswered.shift()} ${kind}`;
    answers.set(answer, (answers.get(answer) ?? 0) + 1);
  }
}
