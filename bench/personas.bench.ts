import { OrvaneRiVoOpponent } from '../src/ai/opponent/opponentModule';
import { OrvaneRiVoDesignModel as M } from '../src/battle/battleModel';
import { planningClock } from '../src/battle/motion/planningClock';
import type { BattleState, EraChoice } from '../src/records/battleTypes';
import { MiddlingPlayer } from './personas/middlingPlayer';

// `npm run bench -- personas [FIRST SEED] [SEEDS] [ERA] [PERSONA]`: how strong the computer's personas are, and how
// long matches against them last. The era is cross, 1970 or 2030. A run is over when all battles are fought or the
// time is up; several runs with other seeds can go side by side.

export const long = true;

const MINUTES = 30;
/** Battle time after which a match counts as undecided. */
const LIMIT = 1800;
const FORMATIONS = 3;
/** As in the game: the guns of a finished laboratory fire for one such step at a time. */
const STEP = 0.05;

const PLAYERS = {
  idle: 'a player who gives no order',
  middling: 'a player of middling skill',
  officers: "the player's officers",
};
type Player = keyof typeof PLAYERS;
const players = Object.keys(PLAYERS) as Player[];

interface Fight {
  persona: string;
  player: Player;
  end: string;
  won: boolean;
  seconds: number;
}

export function bench(): void {
  const [first = 1, seeds = 1] = process.argv.slice(3, 5).map(Number);
  const [era = 'cross', chosen] = process.argv.slice(5);
  const personas = OrvaneRiVoOpponent.PERSONAS.filter((persona) => !chosen || persona === chosen);
  const { now } = planningClock;
  // How many routes fit into a step must not depend on the machine.
  planningClock.now = () => 0;
  const fights = fightAll(personas, first, seeds, era as EraChoice);
  planningClock.now = now;
  for (const player of players) {
    console.log(`\nagainst ${PLAYERS[player]}`);
    for (const persona of personas) {
      const own = fights.filter((fight) => fight.persona === persona && fight.player === player);
      if (own.length > 0) tell(persona, own);
    }
  }
}

function fightAll(personas: readonly string[], first: number, seeds: number, era: EraChoice): Fight[] {
  const until = performance.now() + MINUTES * 60_000;
  const fights: Fight[] = [];
  for (let seed = first; seed < first + seeds; seed++) {
    for (const player of players) {
      for (const persona of personas) {
        if (performance.now() >= until) return fights;
        const fight = play(persona, player, seed, era);
        fights.push(fight);
        console.log(`seed ${seed}  ${persona}  ${player}  ${fight.end} after ${fight.seconds} s`);
      }
    }
  }
  return fights;
}

function play(persona: string, player: Player, seed: number, era: EraChoice): Fight {
  const s = M.create(seed);
  s.opponentPersona = persona;
  s.aiProfile = OrvaneRiVoOpponent.profileFor(persona);
  s.eraChoices = [era, era];
  M.start(s, FORMATIONS, 'china');
  for (let i = 0; i < FORMATIONS; i++) M.mapClick(s, 1400, (M.HEIGHT * (i + 0.5)) / FORMATIONS);
  if (player === 'officers') M.delegate(s);
  const step = s.delegated ? M.stepDelegated : M.step;
  const commander = player === 'middling' ? new MiddlingPlayer() : null;
  while (s.phase === 'running' && s.elapsed < LIMIT) {
    commander?.play(s);
    step(s, STEP);
  }
  const fight = { persona, player, end: endOf(s), won: s.phase === 'defeat', seconds: Math.round(s.elapsed) };
  M.dispose(s);
  return fight;
}

function endOf({ phase, result }: BattleState): string {
  if (!result) return 'undecided';
  const winner = phase === 'defeat' ? 'computer' : phase === 'victory' ? 'player' : 'nobody';
  return `${winner} by ${result.reason}`;
}

function tell(persona: string, fights: readonly Fight[]): void {
  const ends = new Map<string, number>();
  for (const { end } of fights) ends.set(end, (ends.get(end) ?? 0) + 1);
  const wins = fights.filter(({ won }) => won).length;
  const lengths = fights.map(({ seconds }) => seconds).sort((a, b) => a - b);
  const median = lengths[Math.floor(lengths.length / 2)];
  const how = [...ends].map(([end, count]) => `${count} × ${end}`).join(', ');
  console.log(`${persona}  won ${wins} of ${fights.length}, half of them within ${median} s: ${how}`);
}
